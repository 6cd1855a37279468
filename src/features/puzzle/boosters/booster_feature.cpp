#include "features/puzzle/boosters/booster_feature.h"

#include "components/game.h"
#include "device/debug_console.h"
#include "engine/platform/phone.h"
#include "features/puzzle/boosters/booster_systems.h"
#include "framework/saving/user_data.h"

namespace {

// Every level begins with the wings put away.
struct DisableBoostersInLevelLoadSystem final : UnfilteredReactiveSystem<GameEntity> {
    DisableBoostersInLevelLoadSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::LevelType().Added()}) {}

    void Trigger() override { board().areSnakeWingsReady(false); }
};

struct BoosterUserDataSystem final : ReactiveSystem<CoilvaneEntity>, IInitializeSystem {
    BoosterUserDataSystem() : ReactiveSystem(board(), {CoilvaneMatcher::BoosterCount().Added()}) {}

    void Initialize() override {
        const std::int32_t first = Configs::Boosters->InitBoostersAmount;
        for (const BoosterType type : BoosterService::Kinds) {
            CoilvaneEntity& kind = board().CreateEntity();
            kind.AddBoosterType(type);
            kind.AddBoosterCount(std::max(UserData::Instance().GetInt(key(type), first), 0));
        }
    }

    void Execute(Entities kinds) override {
        for (CoilvaneEntity& kind : kinds)
            UserData::Instance().SetInt(key(kind.boosterType().Value), kind.boosterCount().Value);
    }

private:
    static std::string key(BoosterType type) { return "BoosterCount" + BoosterService::Name(type) + "Key"; }
};

struct BoostersCheats final : IInitializeSystem {
    void Initialize() override {
        const auto addTen = [] {
            for (const BoosterType type : BoosterService::Kinds) BoosterService::AddBoosters(type, 10);
        };
        DebugConsole::option({"Boosters", "AddBoosters", addTen});
    }
};

}  // namespace

BoosterFeature::BoosterFeature() {
    Add<DisableBoostersInLevelLoadSystem>();
    Add<BoosterUserDataSystem>();
    Add<BoosterWingsSystem>();
    Add<BoosterRocketSystem>();
    Add<BoosterTimeFreezeSystem>();
    if (Phone::isDebugBuild()) Add<BoostersCheats>();
}
