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

// Runs in the pass after the bounds of a level were set.
struct DynamicCameraSystem : ReactiveSystem<CoilvaneEntity> {
    DynamicCameraSystem();
    void Execute(Entities entities) final;
};
// The same behind all that start a level, so that its very first picture shows it whole.
struct FirstPictureSystem final : DynamicCameraSystem {};

class CameraFeature final : public Feature {
public:
    CameraFeature();
};
