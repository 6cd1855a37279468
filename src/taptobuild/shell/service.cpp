/*
 * Opens the building mode over the snake game and takes it down again. A request entity reaches
 * Start() through OpenGameSystem; Start() swaps scene and camera and adds the feature list to the
 * barrier. Stop() goes back in four parts with a frame between them: endRules(), endEntities(),
 * unloadScene(), handBack(). Their order matters, since each takes away something that the earlier
 * ones still use. features_ stays set until the last part, so Start() is refused throughout.
 */
#include "taptobuild/shell/service.h"

#include "app/app_systems.h"
#include "components/app.h"
#include "components/audio.h"
#include "components/game.h"
#include "components/game_state.h"
#include "components/input.h"
#include "components/tap_to_build.h"
#include "components/tap_to_build_tutorial.h"
#include "device/debug_console.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "engine/core/asset_library.h"
#include "engine/core/wait.h"
#include "engine/render/camera.h"
#include "engine/sound/sound.h"
#include "features/shared/settings/saga_map_config.h"
#include "framework/helpers/object_pool.h"
#include "framework/saving/stored_values.h"
#include "taptobuild/shell/delayed_calls.h"

namespace TapToBuild {

// The blockers are kept by who asked, so a caller takes out its own entry and leaves those of
// others in place. The set is changed through a pointer, and the component is then replaced by
// that same pointer.
static void hideSnakeGameUi(Identity who, bool isHidden) {
    if (Configs::SagaMap->SagaMapEnabled) game().isMainMenu(!isHidden);
    if (!game().hasGameUiBlockers()) return;
    const auto blockers = game().gameUiBlockers().Value;
    if (isHidden)
        blockers->insert(who);
    else
        blockers->erase(who);
    game().ReplaceGameUiBlockers(blockers);
}

void TapToBuildService::requestOpen() { mode().CreateEntity().isTapToBuildOpenGameRequest(true); }

void TapToBuildService::Start() {
    if (features_) return;
    mode().isTapToBuildGameActive(true);
    hideSnakeGameUi(this, true);

    previousScene_ = &World::activeScene();
    scene_ = &World::addScene("TapToBuild");
    // Made active before the features are initialized, so that what they create without a parent
    // lands in the mode's scene and goes with it.
    World::activeScene(*scene_);
    previousCamera_ = game().hasCamera() ? game().camera().Value : nullptr;
    if (previousCamera_) previousCamera_->object().active(false);

    features_ = std::make_shared<GameFeatures>();
    app().appSystemsViewBarrier().Value->Add(features_).CommitChanges();
    initializeMembers(*features_);
    app().isTapToBuildSeenByPlayer(true);
}

// Each step leaves flags that the pass before the next one carries out.
Task<> TapToBuildService::Stop() {
    // The exchange tests and sets in one step, so a second call during the waits returns at once.
    // With no features_ it isn't reached, and isClosing_ stays false.
    if (!features_ || std::exchange(isClosing_, true)) co_return;
    endRules();
    co_await Wait::frame();
    endEntities();
    co_await Wait::frame();
    unloadScene();
    co_await Wait::frame();
    handBack();
}

void TapToBuildService::endRules() {
    app().isAsyncLoading(true);
    mode().isTapToBuildQuitting(true);
    const auto modals =
        GameMatcher::AllOf(GameMatcher::ModalCategory(), GameMatcher::LinkedTapToBuildEntity());
    for (GameEntity& modal : game().GetEntities(modals)) modal.isDestroyed(true);
    for (const AudioEntity& sound : audio().GetEntities(AudioMatcher::PooledAudioSource())) {
        if (const Ref<SoundSource> source = sound.pooledAudioSource().Value) source->stop();
    }

    // Calls still waiting would otherwise run while the mode is being taken down. handBack() kills
    // once more, for those added since.
    whileOpen().kill();
    // Runs while the mode's entities still exist: the tracking system, for one, reads the visit's
    // counters from them here.
    for (ITearDownSystem* feature : features_->tearDownSystems())
        guarded(feature->systemClass().name(), [&] { feature->TearDown(); });
    // Drops what the reactive systems have collected and stops them, so that the destruction in
    // the next steps sets off none of the mode's rules.
    features_->ClearReactiveSystems();
    features_->DeactivateReactiveSystems();
    Systems& barrier = *app().appSystemsViewBarrier().Value;
    // features_ still owns the list after this, until handBack().
    barrier.Remove(features_.get());
    barrier.CommitChanges();

    if (previousCamera_) {
        game().ReplaceCamera(previousCamera_);
        previousCamera_->object().active(true);
    }
}

template <class View>
static void destroyViews(ObjectPool<Ref<View>>& pool) {
    for (const Ref<View>& view : pool.drain()) {
        // Only a Behaviour has a scene object to destroy here; a view that isn't one is skipped.
        if (auto* behaviour = dynamic_cast<Behaviour*>(view.object())) behaviour->object().destroy();
    }
}

void TapToBuildService::endEntities() {
    for (GameEntity& view : game().GetEntities(GameMatcher::LinkedTapToBuildEntity())) view.isDestroyed(true);
    for (TapToBuildEntity& entity : mode().GetEntities()) {
        // The pool is reached through its entity, so its views go before the entity does.
        if (entity.hasTapToBuildObjectPool()) destroyViews(*entity.tapToBuildObjectPool().Value);
        entity.isDestroyed(true);
    }
    for (TapToBuildTutorialEntity& entity : tutorial().GetEntities()) entity.Destroy();
    if (input().hasTapToBuildInputState()) input().RemoveTapToBuildInputState();
}

// The scene takes along whatever was made without a parent, so what the snake game needs again moves out.
void TapToBuildService::unloadScene() {
    const auto poolsOfThisVisit = GameMatcher::AllOf(GameMatcher::ObjectPool(), GameMatcher::EntityId());
    for (GameEntity& pool : game().GetEntities(poolsOfThisVisit)) {
        destroyViews(*pool.objectPool().Value);
        pool.Destroy();
    }
    // The loop runs over a copy, since moving a root out changes the scene's own list.
    for (SceneObject* root : std::vector(scene_->roots())) {
        if (root->get<SoundSource>()) World::moveToScene(*root, *previousScene_);
    }
    World::removeScene(*std::exchange(scene_, nullptr));
    World::activeScene(*previousScene_);
}

// The settings go last: views and rules may read them until their own end.
static void forgetSettings() {
    // A copy again, because removing a config changes the catalog that is being walked.
    for (const std::shared_ptr<Config>& config : std::vector(ConfigCatalog::all())) {
        const std::string feature = config->feature();
        if (feature.starts_with("TapToBuild") && feature != "TapToBuildBalancingTest")
            ConfigCatalog::RemoveConfig(*config);
    }
}

void TapToBuildService::handBack() {
    // Entities that were only marked as destroyed and are still here go at once.
    for (TapToBuildEntity& straggler : mode().GetEntities()) straggler.Destroy();
    whileOpen().kill();
    // From here on isOpen() is false. There is no wait in this method, so the steps below follow
    // in the same frame.
    features_ = nullptr;
    isClosing_ = false;
    forgetSettings();
    hideSnakeGameUi(this, false);
    app().isAsyncLoading(false);
}

namespace {

struct OpenGameSystem final : ReactiveSystem<TapToBuildEntity> {
    explicit OpenGameSystem(std::vector<const IGroup*> rejectGroups)
        : ReactiveSystem(mode(), {TapToBuildMatcher::TapToBuildOpenGameRequest().Added()}),
          rejectGroups_(std::move(rejectGroups)) {}

    void Execute(Entities requests) override {
        for (TapToBuildEntity& request : requests) request.Destroy();
        // A group's count serves as the condition: with counts of 0 and 0 the mode opens, with 0
        // and 1 it doesn't. Several requests in one pass lead to a single Start().
        if (std::ranges::none_of(rejectGroups_, &IGroup::count)) TapToBuildService::Instance().Start();
    }

private:
    const std::vector<const IGroup*> rejectGroups_;
};

struct GamePauseSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    GamePauseSystem()
        : UnfilteredReactiveSystem(mode(), {TapToBuildMatcher::TapToBuildGameActive().AddedOrRemoved()}) {}

    // Stop() doesn't reset the flag itself. It goes with the mode's entities, and its removal
    // triggers this again and lifts the pause.
    void Trigger() override { gameState().isPause(mode().isTapToBuildGameActive()); }
};

// Leaving the mode ends on the map, wherever it was opened.
void startFromConsole() {
    if (Configs::SagaMap->SagaMapEnabled && !game().isMainMenu())
        throw std::logic_error("The map must be open for that");
    TapToBuildService::Instance().Start();
}

}  // namespace

EntranceFeature::EntranceFeature(std::vector<const IGroup*> rejectGroups) {
    Add<OpenGameSystem>(std::move(rejectGroups));
    Add<GamePauseSystem>();
    // Kept in app(), so it isn't swept away with the mode's entities.
    Add<StoredValue>(app(), AppMatcher::TapToBuildSeenByPlayer(), "TapToBuildIdle.SeenByPlayer");
    DebugConsole::option({"TapToBuild", "StartTapToBuild", &startFromConsole});
    DebugConsole::option({"TapToBuild", "StopTapToBuild", [] { TapToBuildService::Instance().Stop(); }});
}

}  // namespace TapToBuild
