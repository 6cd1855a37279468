#include "taptobuild/objects/spawn_options.h"

#include "ecs/contexts.h"
#include "framework/helpers/random_service.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/store/store_config.h"

namespace TapToBuild {

std::string SpawnChestOption::GetRandomObjectId() const {
    int sum = 0;
    for (const SpawnChestWeight& crate : Weights) sum += crate.Weight;
    if (sum < 1) return {};
    int drawn = RandomService::Game.integer(0, sum);
    for (const SpawnChestWeight& crate : Weights) {
        drawn -= crate.Weight;
        if (drawn < 0) return crate.ObjectId;
    }
    return Weights.front().ObjectId;
}

const SpawnChestOptionConfig& optionForLevel(const std::vector<SpawnChestOptionConfig>& options, int level) {
    const SpawnChestOptionConfig* best = &options.front();
    for (const SpawnChestOptionConfig& option : options) {
        if (level >= option.Level && option.Level > best->Level) best = &option;
    }
    return *best;
}

RefreshSpawnChestOptionsSystem::RefreshSpawnChestOptionsSystem()
    : UnfilteredReactiveSystem(
          mode(), {TapToBuildMatcher::PlayerLevel().Added(), TapToBuildMatcher::LoadedBoard().Added()}) {}

void RefreshSpawnChestOptionsSystem::Trigger() {
    if (!mode().hasLoadedBoard()) return;
    const SpawnCrateConfig& crates = loadedBoard().CrateSpawns;
    if (crates.SpawnChestOptions.empty()) return;
    const int level = playerLevel();
    const bool hasVideoCrates = Configs::TapToBuildRewardedVideos->ArePremiumChestsUnlocked(level);
    const bool hasPurchasedCrates = level >= Configs::TapToBuild->IapCrates().UnlockLevel;
    mode().ReplaceCurrentSpawnChestOptions(
        std::make_shared<SpawnChestOption>(optionForLevel(crates.SpawnChestOptions, level).Weights),
        hasVideoCrates ? crates.SpawnableRvCrateId : "",
        hasPurchasedCrates ? crates.SpawnableIapCrateId : "");
}

}  // namespace TapToBuild
