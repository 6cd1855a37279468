/*
 * Picks values from the main settings: a number from an interval, the variant of a versioned list,
 * and the XP a level needs.
 */
#include "taptobuild/shell/main_config.h"

#include "framework/helpers/random_service.h"
#include "framework/helpers/sequences.h"

namespace TapToBuild {

int Interval::Random() const { return RandomService::Game.integer(Min, Max + 1); }

template <class T>
static const T& versionOf(const std::vector<T>& versions, int version) {
    // Static, so that the returned reference stays valid.
    static const T plain;
    if (versions.empty()) return plain;
    // A negative version becomes a huge unsigned number and so also means the first entry.
    return versions[std::size_t(version) < versions.size() ? std::size_t(version) : 0];
}

const SpawnDupesConfig& ScriptableTapToBuildConfig::Dupes() const {
    return versionOf(DupeConfigs, DupeConfigVersion);
}

const SpawnIapCratesConfig& ScriptableTapToBuildConfig::IapCrates() const {
    return versionOf(IapCrateConfigs, IapCratesConfigVersion);
}

int ScriptableTapToBuildConfig::GetXpRequiredToLevelUp(int level) const {
    // Levels count from 1: level 1 reads index 0.
    const std::int32_t* xp = GetAtIndexClamped(LevelXpThresholds, level - 1);
    return xp ? *xp : 0;
}

}  // namespace TapToBuild
