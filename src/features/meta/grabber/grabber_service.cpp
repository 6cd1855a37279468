/*
 * Runs a visit to the grabber from opening to closing. Start loads two templates under a loading
 * cover and hands over to enter, which records the scene, camera and pause state before putting
 * its own in place; Stop calls leave, which puts them back. visit_ ties the two together:
 * uncancelled means open or opening, and cancelling it also stops an opening that is still
 * loading.
 */
#include "features/meta/grabber/grabber_service.h"

#include "components/app.h"
#include "components/game.h"
#include "components/game_state.h"
#include "components/tap_to_build.h"
#include "engine/render/camera.h"
#include "engine/scene/template.h"
#include "engine/sound/sound.h"
#include "features/meta/grabber/grabber_data.h"
#include "ui/screens/game_ui_view.h"

namespace Grabber {

namespace {

// That mode swaps scene and camera too, and the two would hand back each other's.
bool isAnotherGameOpen() { return TapToBuild::mode().isTapToBuildGameActive(); }

// The displays of special levels and the lessons heed only the second set of blockers.
void hideSnakeGameUi(Identity who, bool isHidden) {
    if (game().hasDefaultGameUiBlockers()) blockDefaultGameUi(game(), who, isHidden);
    if (game().hasGameUiBlockers()) blockGameUi(game(), who, isHidden);
}

// Tied to a scope so that the flag drops on every way out of a coroutine, exceptions included. A
// copy would drop it a second time, so none can be made.
struct LoadingCover {
    LoadingCover() { app().isAsyncLoading(true); }
    LoadingCover(const LoadingCover&) = delete;
    ~LoadingCover() { app().isAsyncLoading(false); }
};

}  // namespace

Task<> GrabberService::Start() {
    // A second call while open or opening ends here, as does one during the frame that Stop waits
    // for.
    if (!visit_.isCancelled() || isClosing_ || isAnotherGameOpen()) co_return;
    // The local copy belongs to this opening: if it is stopped and another Start replaces visit_
    // during the loads, the check before enter still asks about this one.
    const Cancellation visit = visit_ = Cancellation();
    const LoadingCover cover;
    try {
        const auto& catalog = GrabberAddressableAssetsCatalog::current();
        // Both loads are requested before either is awaited, so the second needn't wait for the
        // first to finish.
        canvas_ = Addressables::load<Template>(catalog.GrabberCanvasRef.address());
        camera_ = Addressables::load<Template>(catalog.GrabberCameraRef.address());
        co_await canvas_.task();
        co_await camera_.task();
        if (!visit.isCancelled()) enter();
    } catch (...) {
        leave();
        throw;
    }
}

Task<> GrabberService::Stop() {
    if (visit_.isCancelled() || isAnotherGameOpen()) co_return;
    const LoadingCover cover;
    leave();
    isClosing_ = true;
    co_await Wait::frame();  // until the scene's objects and entities are gone
    isClosing_ = false;
}

void GrabberService::CleanUp() {
    // Both marks are needed, so an entity that has only one is left alone.
    const auto own = GameMatcher::AllOf(GameMatcher::CleanUpWithLevel(), GameMatcher::GrabberEntity());
    for (GameEntity& entity : game().GetEntities(own)) entity.isDestroyed(true);
}

void GrabberService::enter() {
    previousCamera_ = game().hasCamera() ? game().camera().Value : nullptr;
    wasPaused_ = gameState().isPause();
    previousScene_ = &World::activeScene();
    scene_ = &World::addScene("Grabber");
    // Made active before the templates are instantiated, so that their objects land in this scene
    // and go when leave removes it.
    World::activeScene(*scene_);

    ZunderView& cameraView = TemplateOf<ZunderView>(camera_.result<Template>()).instantiate();
    TemplateOf<SceneObject>(canvas_.result<Template>()).instantiate();
    if (previousCamera_) previousCamera_->object().active(false);
    game().ReplaceCamera(cameraView.get<ViewCamera>());
    // ReplaceCamera has to come first: the entity linked here is the one that holds the camera.
    cameraView.Link(Contexts::sharedInstance(), *game().cameraEntity());

    hideSnakeGameUi(this, true);
    gameState().isPause(true);  // or a level's clock would run out unseen
    game().CreateEntity().isStartGrabberRequest(true);
}

void GrabberService::leave() {
    // Cancelled before the check on scene_, because a visit that is still loading has no scene yet
    // but must not go on to enter.
    visit_.cancel();
    if (!scene_) return;
    game().isGrabberLevelActive(false);
    CleanUp();
    if (previousCamera_) {
        game().ReplaceCamera(previousCamera_);
        previousCamera_->object().active(true);
    }
    if (app().hasAppCamera() && app().appCamera().Value) app().appCamera().Value->object().active(false);

    // The sound sources that were made meanwhile belong to the whole game's pool.
    for (SceneObject* root : std::vector(scene_->roots())) {
        // The loop walks a copy of the roots, since moving one out changes the scene's own list.
        // It has to run before removeScene, or the sources would go with the scene.
        if (root->get<SoundSource>()) World::moveToScene(*root, *previousScene_);
    }
    // scene_ is cleared in the same step, so a further call to leave stops at the check above.
    World::removeScene(*std::exchange(scene_, nullptr));
    World::activeScene(*previousScene_);

    hideSnakeGameUi(this, false);
    // Not simply false, as the game may have been paused before the visit.
    gameState().isPause(wasPaused_);
}

}  // namespace Grabber
