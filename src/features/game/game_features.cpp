#include "features/game/game_features.h"

#include "app/app_systems.h"
#include "app/data_manager.h"
#include "app/lighting.h"
#include "app/new_day.h"
#include "app/settings_sync.h"
#include "components/app.h"
#include "components/coilvane.h"
#include "components/features.h"
#include "components/game.h"
#include "engine/platform/phone.h"
#include "engine/scene/template.h"
#include "features/economy/rewards/reward_view.h"
#include "features/game/main_features.h"
#include "features/meta/notifications/churn_notifications.h"
#include "features/puzzle/board/board_camera.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/config/configs.h"
#include "framework/helpers/random_service.h"
#include "framework/helpers/text_helpers.h"
#include "framework/services/oskeln_service.h"
#include "ui/screens/banner.h"

namespace {

// Raising a unique flag makes an entity for it. Where the end of the frame takes the flag alone, the entity
// would stay for good, with nothing but the tag of its game.
class BurySpentSignalsSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit BurySpentSignalsSystem(Contexts& contexts)
        : ReactiveSystem(
              contexts.game,
              {GameMatcher::BoosterJustBought().Removed(), GameMatcher::CameraMoved().Removed(),
               GameMatcher::LevelContinueTrigger().Removed(), GameMatcher::SkinScreenClosed().Removed()}) {}

protected:
    bool Filter(GameEntity& entity) override {
        return entity.hasGameTag() && entity.GetComponentIndices().size() == 1;
    }
    void Execute(Entities entities) override {
        for (GameEntity& entity : entities) entity.isDestroyed(true);
    }
};

}  // namespace

GameFeatures::GameFeatures(Contexts& contexts) {
    if (Phone::isDebugBuild()) Add<DebugTimeFeature>();
    Add<InitializationFeature>();
    Add<InitializeNewDaySystem>(contexts);
    Add<GameSessionUserDataSystem>(contexts);
    Add<CameraFeature>(contexts);
    Add<GameWrapperFeature>(contexts);
    Add<SettingsFeature>(contexts);
    Add<CoilvaneEventSystems>(contexts);
    Add<CoilvaneCleanupSystems>(contexts);
    Add<BurySpentSignalsSystem>(contexts);
    Add<NotificationsFeature>();
    Add<RewardsFeature>();
    Add<PersistentGameDataFeature>(contexts);
    Add<UiBannerFeature>(contexts);
    Add<LightingFeature>(contexts);
}

void InitializeGameSystem::Initialize() {
    RandomService::Game = Random(RandomService::App());
    GameStateService::Instance().IsGameReady(true);
}

GameWrapperFeature::GameWrapperFeature(Contexts& contexts) {
    Add<InitializeGameWrapperSystem>(contexts);
    Add<GameFeaturesAfterLoadingMainSceneSystem>(contexts);
}

void InitializeGameWrapperSystem::Initialize() { loadScene(Configs::Coilvane->GameWrapperTargetSceneName); }

// The flag goes first: the same switch then still drops the main features, before the scene below them goes.
void InitializeGameWrapperSystem::TearDown() {
    contexts_.coilvane.isGameBarrierCreated(false);
    for (const auto& scene : World::scenes()) {
        if (scene->name() == Configs::Coilvane->GameWrapperTargetSceneName) return World::removeScene(*scene);
    }
}

void GameBarrier::whenStarted() {
    Contexts& contexts = Contexts::sharedInstance();
    contexts.app.appSystemsViewBarrier().Value->Execute();
    contexts.coilvane.isGameBarrierCreated(true);
}

GameFeaturesAfterLoadingMainSceneSystem::GameFeaturesAfterLoadingMainSceneSystem(Contexts& contexts)
    : ReactiveSystem(contexts.coilvane, {CoilvaneMatcher::GameBarrierCreated().AddedOrRemoved()}),
      contexts_(contexts) {}

void GameFeaturesAfterLoadingMainSceneSystem::Execute(Entities) {
    logDebug("GameFeaturesAfterLoadingMainSceneSystem", Colorize("Execute", {0, 1, 0, 1}));
    CoilvaneContext& coilvane = contexts_.coilvane;
    Systems& barrier = *contexts_.app.appSystemsViewBarrier().Value;
    const bool isThere = coilvane.hasGameFeaturesAfterLoadingMainScene();
    if (coilvane.isGameBarrierCreated() && !isThere) {
        const auto features = std::make_shared<GameFeaturesAfterLoadingMainScene>(contexts_);
        features->CommitChanges();
        initializeMembers(*features);
        barrier.Add(features).CommitChanges();
        coilvane.SetGameFeaturesAfterLoadingMainScene(features);
    } else if (!coilvane.isGameBarrierCreated() && isThere) {
        const auto features = coilvane.gameFeaturesAfterLoadingMainScene().Value;
        features->TearDown();
        barrier.Remove(features.get());
        barrier.CommitChanges();
        coilvane.RemoveGameFeaturesAfterLoadingMainScene();
    }
}
