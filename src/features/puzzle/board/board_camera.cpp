#include "features/puzzle/board/board_camera.h"

#include "components/app.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/scene/template.h"
#include "features/puzzle/board/camera_service.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/shared/settings/plexen3d_config.h"

void CameraContainerView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    contexts.game.ReplaceCameraContainer(&object());
}

void InitializeCameraSystem::Initialize() {
    CameraContainerView& view =
        TemplateOf<CameraContainerView>(AssetLibrary::load<Template>("Coilvane Camera")).instantiate();
    GameEntity& entity = contexts_.game.CreateEntity();
    view.Link(contexts_, entity);
    entity.AddView(Ref<IView>(&view));
    contexts_.game.ReplaceCamera(view.Camera.get());
    showAppCamera(false);
}

void InitializeCameraSystem::TearDown() {
    contexts_.game.cameraContainer().Value->destroy();
    showAppCamera(true);
}

void InitializeCameraSystem::showAppCamera(bool isShown) const {
    if (contexts_.app.hasAppCamera() && contexts_.app.appCamera().Value)
        contexts_.app.appCamera().Value->object().active(isShown);
}

DynamicCameraSystem::DynamicCameraSystem(Contexts& contexts)
    : ReactiveSystem(contexts.coilvane, {CoilvaneMatcher::DynamicCameraBounds().Added()}),
      contexts_(contexts) {}

void DynamicCameraSystem::Execute(Entities entities) {
    if (contexts_.game.hasCameraContainer()) contexts_.game.cameraContainer().Value->rotation({});
    SceneObject& camera = contexts_.game.camera().Value->object();
    Tween::completeAll(camera);  // a tremble would end where the last level had the camera
    const bool isInSpace = contexts_.coilvane.isPlexen3DEnabled();
    const Quaternion tilt = Quaternion::euler(isInSpace ? Configs::Plexen3D->StartTilt : Vector3{});
    camera.position(tilt * CameraService::CalculateDynamicCameraPosition());
    camera.rotation(tilt * entities.back().dynamicCameraBounds().CameraRotation);
    contexts_.game.isCameraMoved(true);
    for (CoilvaneEntity& snake : contexts_.coilvane.GetGroup(CoilvaneMatcher::Snake()).GetEntities()) {
        snake.snake().SnakeController->computer->rebuild();
    }
}

// While another game has put its own camera in place, the change waits for the board's to come back.
void RefitCameraSystem::Execute() {
    GameContext& game = Contexts::sharedInstance().game;
    if (windowSize_ == Window::size() || !game.hasCameraContainer()) return;
    if (!game.camera().Value->object().isBelow(*game.cameraContainer().Value)) return;
    windowSize_ = Window::size();
    if (!coilvane_.hasDynamicCameraBounds() || !game.hasLevelType()) return;
    const DynamicCameraBoundsComponent bounds = coilvane_.dynamicCameraBounds();
    coilvane_.ReplaceDynamicCameraBounds(bounds.CameraRotation, bounds.MinPoint, bounds.MaxPoint);
}
