/*
 * Reads progress and the level being played straight from the components of the game context, and
 * derives a few answers from them and the level settings. Nothing is stored here, so each call
 * sees the present state. A reader that tests for its component first falls back to 0, −1 or an
 * empty text; the others take the component as given, so it must exist before they are called. The
 * functions on names and sizes at the end work on their arguments alone.
 */
#include "features/shared/levels/level_service.h"

#include <charconv>

#include "components/game.h"
#include "ecs/contexts.h"
#include "features/shared/levels/level_config.h"
#include "features/shared/levels/replay_order.h"
#include "features/shared/settings/level_settings.h"

std::int32_t LevelService::CompletedLevels() { return game().completedLevels().Value; }
std::int32_t LevelService::HighestLevel() { return game().highestLevel().Value; }
std::int32_t LevelService::LevelCount() { return game().levelCount().Value; }

std::int32_t LevelService::RemovedLowerLevels() {
    // The setting is a share of the table, and the cast drops the fraction: 0.25 of 90 rows is
    // 22.5, so 22 rows are left out.
    return std::int32_t(Configs::Level->RemovedLowerLevels * float(LevelCount()));
}

std::int32_t LevelService::ConvertLevelIndex(std::int32_t running) {
    return replayedRow(running, RemovedLowerLevels(), LevelCount(), Configs::Level->ShuffleEnabled);
}

std::int32_t LevelService::BonusPlayedLevels() {
    return game().hasBonusPlayedLevels() ? game().bonusPlayedLevels().Value : 0;
}
std::int32_t LevelService::BossPlayedLevels() {
    return game().hasBossPlayedLevels() ? game().bossPlayedLevels().Value : 0;
}
std::int32_t LevelService::Plexen3DPlayedLevels() {
    return game().hasPlexen3DPlayedLevels() ? game().plexen3DPlayedLevels().Value : 0;
}

// --- the level being played ---

bool LevelService::IsPlayingLevel() { return game().hasLevelType(); }
bool LevelService::isUndecided() {
    // The kind alone doesn't tell, since it can still be set when the level has been won or lost.
    return IsPlayingLevel() && !game().isLevelComplete() && !game().isLevelFailed();
}
std::int32_t LevelService::CurrentLevel() { return game().currentLevel().Value; }
std::int32_t LevelService::CurrentLevelID() { return game().currentLevelID().Value; }
std::int32_t LevelService::CurrentLevelVariant() { return game().currentLevelVariant().Value; }
std::int32_t LevelService::LastShownLevel() {
    return game().hasLastShownLevel() ? game().lastShownLevel().Value : -1;
}

std::string LevelService::CurrentLevelType() {
    return game().hasLevelType() ? game().levelType().Value : std::string();
}

std::int32_t LevelService::GetNormalizedIteration() {
    // Passes 0, 2 and 4 give 0, passes 1 and 3 give 1; before any pass is recorded the board stays
    // unturned.
    return game().hasCurrentLevelIteration() ? game().currentLevelIteration().Value % 2 : 0;
}

LevelService::Name LevelService::SplitLevelName(std::string_view name) {
    const auto number = [](std::string_view text) {
        std::int32_t value = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        // The number must fill the whole text: "12a" gives 0 rather than 12, as do an empty text
        // and one too large for 32 bits.
        return error == std::errc() && end == text.data() + text.size() ? value : 0;
    };
    const std::size_t line = name.find('_');
    if (line == name.npos) return {number(name), 0};
    const std::string_view variant = name.substr(line + 1);
    // Anything after a second underscore is dropped, so "12_3_7" is level 12, variant 3.
    return {number(name.substr(0, line)), number(variant.substr(0, variant.find('_')))};
}

// A propeller's reach counts from a place two units beside its middle, on both sides.
Box LevelService::CalculateLevelSize(const LevelConfig& level) {
    constexpr float Far = std::numeric_limits<float>::infinity();
    // The corners start inside out, so the first thing included replaces both.
    Vector3 low{Far, Far, Far}, high = -low;
    const auto include = [&](Vector3 from, Vector3 to) {
        low = {std::min(low.x, from.x), std::min(low.y, from.y), std::min(low.z, from.z)};
        high = {std::max(high.x, to.x), std::max(high.y, to.y), std::max(high.z, to.z)};
    };
    LevelConfig::eachPath(level, [&](const SplineConfig& path) {
        for (const Vector3& point : path.GetPoints()) include(point, point);
    });
    for (const PropellerConfig& propeller : level.Propellers) {
        // With ArmSize 3 at x 10 and z 0 the middle is (12, 0, 2) and the reach 12: x runs from 0
        // to 24, z from −10 to 14. The height counts as 0, whatever the position says.
        const float reach = 4 * propeller.ArmSize;
        const Vector3 middle{propeller.Position.x + 2, 0, propeller.Position.z + 2};
        include(middle - Vector3(reach, 0, reach), middle + Vector3(reach, 0, reach));
    }
    // Still inside out means that nothing was included; the infinite corners must not get into a
    // box.
    return low.x > high.x ? Box{} : Box::between(low, high);
}

float LevelService::GetFadeoutDistance(Vector3 size) {
    // The longest side decides, whatever its sign: a size of (20, 0, 40) gives 70.
    return 1.75f * std::max({std::abs(size.x), std::abs(size.y), std::abs(size.z)});
}
