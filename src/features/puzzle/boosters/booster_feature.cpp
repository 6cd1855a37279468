#include "features/puzzle/boosters/booster_feature.h"

#include "components/game.h"
#include "device/debug_console.h"
#include "engine/platform/phone.h"
#include "features/puzzle/boosters/booster_systems.h"
#include "framework/config/configs.h"
#include "framework/saving/user_data.h"

namespace {

// Every level begins with the wings put away.
class DisableBoostersInLevelLoadSystem final : public UnfilteredReactiveSystem<GameEntity> {
public:
    explicit DisableBoostersInLevelLoadSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.game, {GameMatcher::LevelType().Added()}),
          coilvane_(contexts.coilvane) {}

protected:
    void Trigger() override { coilvane_.areSnakeWingsReady(false); }

private:
    CoilvaneContext& coilvane_;
};

class BoosterUserDataSystem final : public ReactiveSystem<CoilvaneEntity>, public IInitializeSystem {
public:
    explicit BoosterUserDataSystem(Contexts& contexts)
        : ReactiveSystem(contexts.coilvane, {CoilvaneMatcher::BoosterCount().Added()}),
          coilvane_(contexts.coilvane) {}

    void Initialize() override {
        const std::int32_t first = Configs::Boosters->InitBoostersAmount;
        for (const BoosterType type : BoosterService::Kinds) {
            CoilvaneEntity& kind = coilvane_.CreateEntity();
            kind.AddBoosterType(type);
            kind.AddBoosterCount(std::max(UserData::Instance().GetInt(key(type), first), 0));
        }
    }

protected:
    bool Filter(CoilvaneEntity& kind) override { return kind.hasBoosterCount(); }
    void Execute(Entities kinds) override {
        for (CoilvaneEntity& kind : kinds)
            UserData::Instance().SetInt(key(kind.boosterType().Value), kind.boosterCount().Value);
    }

private:
    static std::string key(BoosterType type) { return "BoosterCount" + BoosterService::Name(type) + "Key"; }

    CoilvaneContext& coilvane_;
};

class BoostersCheats final : public IInitializeSystem {
public:
    void Initialize() override {
        const auto addTen = [] {
            for (const BoosterType type : BoosterService::Kinds) BoosterService::AddBoosters(type, 10);
        };
        DebugConsole::option({"Boosters", "AddBoosters", addTen});
    }
};

}  // namespace

BoosterFeature::BoosterFeature(Contexts& contexts) {
    Add<DisableBoostersInLevelLoadSystem>(contexts);
    Add<BoosterUserDataSystem>(contexts);
    Add<BoosterWingsSystem>(contexts);
    Add<BoosterRocketSystem>(contexts);
    Add<BoosterTimeFreezeSystem>(contexts);
    if (Phone::isDebugBuild()) Add<BoostersCheats>();
}
