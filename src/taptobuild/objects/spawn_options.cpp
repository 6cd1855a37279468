#include "taptobuild/objects/spawn_options.h"

#include "ecs/contexts.h"
#include "framework/helpers/random_service.h"
#include "taptobuild/objects/object_config.h"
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

static std::vector<std::string> cratesToCome() {
    std::vector<std::string> crates;
    const auto& options = loadedBoard().CrateSpawns.SpawnChestOptions;
    if (options.empty()) return crates;
    const SpawnChestOptionConfig& current = optionForLevel(options, playerLevel());
    for (const SpawnChestOptionConfig& option : options) {
        if (&option != &current && option.Level <= current.Level) continue;
        for (const SpawnChestWeight& crate : option.Weights) {
            if (crate.Weight > 0) crates.push_back(crate.ObjectId);
        }
    }
    return crates;
}

bool isCrateToCome(const std::string& crateId) { return std::ranges::count(cratesToCome(), crateId) > 0; }

bool isObjectToCome(const std::string& objectId) {
    const BoardObjectConfig* wanted = findObject(objectId);
    const auto becomesIt = [&](const GuaranteedLootObjectConfig& loot) {
        const BoardObjectConfig* item = findObject(loot.ContainedObjectId);
        return item && wanted && grownTo(*item, wanted->Level) == wanted;
    };
    return std::ranges::any_of(cratesToCome(), [&](const std::string& crateId) {
        const ResourceNodeObjectConfig* crate = findResourceNode(crateId);
        const ResourceNodeLootObjectConfig* loot = crate ? findLoot(crate->LootId) : nullptr;
        return loot && std::ranges::any_of(loot->GuaranteedLootObjects, becomesIt);
    });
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
