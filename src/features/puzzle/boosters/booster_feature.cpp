/*
 * Sets up the booster rules: the counts are loaded and stored per kind, ready wings are put away
 * when a level type is set, and the systems for wings, rockets and time freeze are added. Each
 * kind has one board entity that carries its type and its count, and the stored value follows that
 * count.
 */
#include "features/puzzle/boosters/booster_feature.h"

#include "components/game.h"
#include "device/debug_console.h"
#include "engine/platform/phone.h"
#include "features/puzzle/boosters/booster_systems.h"
#include "framework/helpers/collections.h"
#include "framework/saving/player_prefs.h"
#include "framework/saving/stored_values.h"

namespace {

// Every level begins with the wings put away.
struct DisableBoostersInLevelLoadSystem final : UnfilteredReactiveSystem<GameEntity> {
    DisableBoostersInLevelLoadSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::LevelType().Added()}) {}

    void Trigger() override { board().areSnakeWingsReady(false); }
};

// The kind's name is part of the key, so renaming a kind would lose the count that players have
// saved.
std::string keyOf(BoosterType type) { return "BoosterCount" + BoosterService::Name(type) + "Key"; }

void loadCounts() {
    const std::int32_t first = Configs::Boosters->InitBoostersAmount;
    for (const BoosterType type : GetAllValues<BoosterType>()) {
        CoilvaneEntity* kind = GetEntityWithBoosterType(board(), type);
        // An entity that exists is taken again, so that loading twice doesn't leave two counts for
        // one kind.
        if (!kind) kind = &board().CreateEntity();
        kind->ReplaceBoosterType(type);
        // A kind without a saved count starts with the initial amount. A saved number below zero
        // is raised to zero: -2 becomes 0.
        kind->ReplaceBoosterCount(std::max(PlayerPrefs::GetInt(keyOf(type), first), 0));
    }
}
void storeCount(const CoilvaneEntity& kind) {
    PlayerPrefs::SetInt(keyOf(kind.boosterType().Value), kind.boosterCount().Value);
}

struct BoostersCheats final : IInitializeSystem {
    void Initialize() override {
        const auto addTen = [] {
            for (const BoosterType type : GetAllValues<BoosterType>()) BoosterService::AddBoosters(type, 10);
        };
        DebugConsole::option({"Boosters", "AddBoosters", addTen});
    }
};

}  // namespace

BoosterFeature::BoosterFeature() {
    Add<DisableBoostersInLevelLoadSystem>();
    Add<StoredValue>(board(), CoilvaneMatcher::BoosterCount(), &loadCounts, &storeCount);
    Add<BoosterWingsSystem>();
    Add<BoosterRocketSystem>();
    Add<BoosterTimeFreezeSystem>();
    if (Phone::isDebugBuild()) Add<BoostersCheats>();
}
