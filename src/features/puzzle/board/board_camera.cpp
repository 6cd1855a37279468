#include "features/puzzle/board/board_camera.h"

#include "components/app.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/platform/window.h"
#include "engine/scene/template.h"
#include "features/puzzle/board/camera_service.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/shared/settings/plexen3d_config.h"

void CameraContainerView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    game().ReplaceCameraContainer(&object());
}

DynamicCameraSystem::DynamicCameraSystem()
    : ReactiveSystem(board(), {CoilvaneMatcher::DynamicCameraBounds().Added()}) {}

void DynamicCameraSystem::Execute(Entities entities) {
    if (game().hasCameraContainer()) game().cameraContainer().Value->rotation({});
    SceneObject& camera = game().camera().Value->object();
    Tween::completeAll(camera);  // a tremble would end where the last level had the camera
    const bool isInSpace = board().isPlexen3DEnabled();
    const Quaternion tilt = Quaternion::euler(isInSpace ? Configs::Plexen3D->StartTilt : Vector3{});
    camera.position(tilt * CameraService::CalculateDynamicCameraPosition());
    camera.rotation(tilt * entities.back().dynamicCameraBounds().CameraRotation);
    game().isCameraMoved(true);
    for (CoilvaneEntity& snake : board().GetGroup(CoilvaneMatcher::Snake()).GetEntities()) {
        snake.snake().SnakeController->computer->rebuild();
    }
}

namespace {

// Puts the camera into the scene; the application's own one rests until the game goes.
struct InitializeCameraSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override {
        CameraContainerView& view =
            TemplateOf<CameraContainerView>(AssetLibrary::load<Template>("Coilvane Camera")).instantiate();
        GameEntity& entity = game().CreateEntity();
        view.Link(Contexts::sharedInstance(), entity);
        entity.AddView(Ref<IView>(&view));
        game().ReplaceCamera(view.Camera.get());
        showAppCamera(false);
    }

    void TearDown() override {
        game().cameraContainer().Value->destroy();
        showAppCamera(true);
    }

private:
    static void showAppCamera(bool isShown) {
        if (app().hasAppCamera() && app().appCamera().Value)
            app().appCamera().Value->object().active(isShown);
    }
};

// A window can change its shape in the middle of a level. While another game has put its own camera in place,
// the change waits for the board's to come back.
struct RefitCameraSystem final : IExecuteSystem {
    void Execute() override {
        if (windowSize_ == Window::size() || !game().hasCameraContainer()) return;
        if (!game().camera().Value->object().isBelow(*game().cameraContainer().Value)) return;
        windowSize_ = Window::size();
        if (!board().hasDynamicCameraBounds() || !game().hasLevelType()) return;
        const DynamicCameraBoundsComponent bounds = board().dynamicCameraBounds();
        board().ReplaceDynamicCameraBounds(bounds.CameraRotation, bounds.MinPoint, bounds.MaxPoint);
    }

private:
    Vector2Int windowSize_ = Window::size();
};

}  // namespace

CameraFeature::CameraFeature() {
    Add<InitializeCameraSystem>();
    Add<RefitCameraSystem>();
    Add<DynamicCameraSystem>();
}
