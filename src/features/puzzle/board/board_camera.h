// The camera above the board: it comes with the game, and climbs for each level until all of it is seen.
#pragma once

#include "components/coilvane.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "ui/views/zunder_view.h"

// Carries the camera and stands at the origin, so that turning it takes the camera around the level.
class CameraContainerView final : public ZunderView {
public:
    Ref<ViewCamera> Camera;
    FIELDS(ZunderView, Camera)

    void Link(Contexts& contexts, GameEntity& entity) override;
};

// Puts the camera into the scene; the application's own one rests until the game goes.
struct InitializeCameraSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override;
    void TearDown() override;

private:
    void showAppCamera(bool isShown) const;
};

// Runs in the pass after the bounds of a level were set.
struct DynamicCameraSystem final : ReactiveSystem<CoilvaneEntity> {
    DynamicCameraSystem();

    bool Filter(CoilvaneEntity& entity) override { return entity.hasDynamicCameraBounds(); }
    void Execute(Entities entities) override;
};

// A window can change its shape in the middle of a level.
struct RefitCameraSystem final : IExecuteSystem {
    void Execute() override;

private:
    Vector2Int windowSize_ = Window::size();
};

class CameraFeature final : public Feature {
public:
    CameraFeature() {
        Add<InitializeCameraSystem>();
        Add<RefitCameraSystem>();
        Add<DynamicCameraSystem>();
    }
};
