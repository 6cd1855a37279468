#include "features/puzzle/boosters/booster_feature.h"

#include "device/debug_console.h"
#include "engine/platform/phone.h"
#include "features/puzzle/boosters/booster_systems.h"
#include "framework/config/configs.h"
#include "framework/saving/user_data.h"

BoosterFeature::BoosterFeature(Contexts& contexts) {
    Add<DisableBoostersInLevelLoadSystem>(contexts);
    Add<BoosterUserDataSystem>(contexts);
    Add<BoosterWingsSystem>(contexts);
    Add<BoosterRocketSystem>(contexts);
    Add<BoosterTimeFreezeSystem>(contexts);
    if (Phone::isDebugBuild()) Add<BoostersCheats>();
}

DisableBoostersInLevelLoadSystem::DisableBoostersInLevelLoadSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::LevelType().Added()}), coilvane_(contexts.coilvane) {}

static std::string countKey(BoosterType type) { return "BoosterCount" + BoosterService::Name(type) + "Key"; }

BoosterUserDataSystem::BoosterUserDataSystem(Contexts& contexts)
    : ReactiveSystem(contexts.coilvane, {CoilvaneMatcher::BoosterCount().Added()}),
      coilvane_(contexts.coilvane) {}

void BoosterUserDataSystem::Initialize() {
    for (const BoosterType type : BoosterService::Kinds) {
        CoilvaneEntity& kind = coilvane_.CreateEntity();
        kind.AddBoosterType(type);
        kind.AddBoosterCount(
            std::max(UserData::Instance().GetInt(countKey(type), Configs::Boosters->InitBoostersAmount), 0));
    }
}

void BoosterUserDataSystem::Execute(Entities kinds) {
    for (CoilvaneEntity& kind : kinds)
        UserData::Instance().SetInt(countKey(kind.boosterType().Value), kind.boosterCount().Value);
}

void BoostersCheats::Initialize() {
    const auto addTen = [] {
        for (const BoosterType type : BoosterService::Kinds) BoosterService::AddBoosters(type, 10);
    };
    DebugConsole::option({"Boosters", "AddBoosters", addTen});
}
