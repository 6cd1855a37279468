/*
 * Starts the game in two stages. GameFeatures holds what runs from the beginning and loads the
 * main scene; the GameBarrier in that scene then raises a flag on the board. A reactive system
 * answers the flag by building the main features and adding them to the running barrier, and takes
 * them out again when the flag falls. The flag and the pointer to those features, both kept on the
 * board, tell which stage the game is in.
 */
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
#include "ecs/reactive_system.h"
#include "engine/platform/phone.h"
#include "engine/scene/template.h"
#include "features/economy/rewards/reward_view.h"
#include "features/game/main_features.h"
#include "features/meta/notifications/churn_notifications.h"
#include "features/puzzle/board/board_camera.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/helpers/random_service.h"
#include "framework/helpers/text_helpers.h"
#include "framework/services/oskeln_service.h"
#include "ui/screens/banner.h"

namespace {

struct InitializeGameSystem final : IInitializeSystem {
    void Initialize() override {
        // The game's generator is seeded with a draw from the application's, so its sequence
        // depends on how far that one has been used.
        RandomService::Game = Random(RandomService::App());
        GameStateService::Instance().IsGameReady(true);
    }
};

struct InitializationFeature final : Feature {
    InitializationFeature() { Add<InitializeGameSystem>(); }
};

// Raising a unique flag makes an entity for it. Where the end of the frame takes the flag alone, the entity
// would stay for good, with nothing but the tag of its game.
struct BurySpentSignalsSystem final : ReactiveSystem<GameEntity> {
    BurySpentSignalsSystem()
        : ReactiveSystem(
              game(),
              {GameMatcher::BoosterJustBought().Removed(), GameMatcher::CameraMoved().Removed(),
               GameMatcher::LevelContinueTrigger().Removed(), GameMatcher::SkinScreenClosed().Removed()}) {}

    bool Filter(GameEntity& entity) override {
        // One component that is the tag means nothing else is left. An entity that still carries
        // another component is kept, even though its signal has gone.
        return entity.hasGameTag() && entity.GetComponentIndices().size() == 1;
    }
    void Execute(Entities entities) override {
        // Sets a mark instead of destroying the entity in the middle of the pass.
        for (GameEntity& entity : entities) entity.isDestroyed(true);
    }
};

// Loads the main scene, and takes it down with the game.
struct InitializeGameWrapperSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override { loadScene(Configs::Coilvane->GameWrapperTargetSceneName); }
    // The flag goes first: the same switch then still drops the main features, before the scene below them
    // goes.
    void TearDown() override {
        board().isGameBarrierCreated(false);
        for (const auto& scene : World::scenes()) {
            if (scene->name() == Configs::Coilvane->GameWrapperTargetSceneName)
                return World::removeScene(*scene);
        }
    }
};

// The main features come and go with the main scene.
struct GameFeaturesAfterLoadingMainSceneSystem final : ReactiveSystem<CoilvaneEntity> {
    GameFeaturesAfterLoadingMainSceneSystem()
        : ReactiveSystem(board(), {CoilvaneMatcher::GameBarrierCreated().AddedOrRemoved()}) {}

    void Execute(Entities) override {
        logDebug("GameFeaturesAfterLoadingMainSceneSystem", Colorize("Execute", {0, 1, 0, 1}));
        Systems& barrier = *app().appSystemsViewBarrier().Value;
        const bool isThere = board().hasGameFeaturesAfterLoadingMainScene();
        if (board().isGameBarrierCreated() && !isThere) {
            // The list is committed and its members initialized before the barrier gets it, so no
            // pass of the barrier meets a feature that has not been set up. The pointer on the
            // board is what keeps a second list from being built.
            const auto features = std::make_shared<GameFeaturesAfterLoadingMainScene>();
            features->CommitChanges();
            initializeMembers(*features);
            barrier.Add(features).CommitChanges();
            board().SetGameFeaturesAfterLoadingMainScene(features);
        } else if (!board().isGameBarrierCreated() && isThere) {
            // This copy of the pointer keeps the features alive until the end of the block, while
            // the barrier and the board let go of theirs.
            const auto features = board().gameFeaturesAfterLoadingMainScene().Value;
            // Torn down before they leave the barrier, as they will get no further call through
            // it.
            features->TearDown();
            barrier.Remove(features.get());
            barrier.CommitChanges();
            board().RemoveGameFeaturesAfterLoadingMainScene();
        }
    }
};

}  // namespace

GameFeatures::GameFeatures() {
    Contexts& contexts = Contexts::sharedInstance();
    if (Phone::isDebugBuild()) Add<DebugTimeFeature>();
    Add<InitializationFeature>();
    Add<InitializeNewDaySystem>(contexts);
    Add<GameSessionUserDataSystem>(contexts);
    Add<CameraFeature>();
    Add<GameWrapperFeature>();
    Add<SettingsFeature>(contexts);
    Add<CoilvaneEventSystems>(contexts);
    Add<CoilvaneCleanupSystems>(contexts);
    Add<BurySpentSignalsSystem>();
    Add<NotificationsFeature>();
    Add<RewardsFeature>();
    Add<PersistentGameDataFeature>(contexts);
    Add<UiBannerFeature>(contexts);
    Add<LightingFeature>(contexts);
}

void GameBarrier::whenStarted() {
    // The flag is raised after this pass, so the pass itself still runs without the main features.
    app().appSystemsViewBarrier().Value->Execute();
    board().isGameBarrierCreated(true);
}

GameWrapperFeature::GameWrapperFeature() {
    // This system loads the scene and lowers the flag at the end; the next one answers the flag by
    // adding or dropping the main features.
    Add<InitializeGameWrapperSystem>();
    Add<GameFeaturesAfterLoadingMainSceneSystem>();
}
