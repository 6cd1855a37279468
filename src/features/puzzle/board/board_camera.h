// The camera above the board: it comes with the game, and climbs for each level until all of it is seen.
#pragma once

#include "components/coilvane.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"
#include "engine/render/camera.h"
#include "ui/views/zunder_view.h"

// Carries the camera and stands at the origin, so that turning it takes the camera around the level.
class CameraContainerView final : public ZunderView {
public:
    Ref<ViewCamera> Camera;
    FIELDS(ZunderView, Camera)

    void Link(Contexts& contexts, GameEntity& entity) override;
};

// Stands behind all that start a level, so that its very first picture is taken from there.
struct DynamicCameraSystem final : ReactiveSystem<CoilvaneEntity> {
    DynamicCameraSystem();
    void Execute(Entities entities) override;
};

class CameraFeature final : public Feature {
public:
    CameraFeature();
};
