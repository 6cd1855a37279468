// What covers and shapes the land: clouds that hide it until a level is reached, vines that evolutions beside
// them cut back, and raised ground.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

namespace TapToBuild {

// What stands under clouds is Obscured; what comes out from under them is discovered.
struct ObscurementSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    ObscurementSystem();

    void Trigger() override;
};

// Only the areas that come next tell their level.
struct AdjustLockedAreaLevelDisplaysSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    AdjustLockedAreaLevelDisplaysSystem();

    void Trigger() override;
};

struct UnlockVineSystem final : ReactiveSystem<TapToBuildEntity> {
    UnlockVineSystem();

    bool Filter(TapToBuildEntity& object) override { return object.isEvolved() && object.hasBoardPosition(); }
    void Execute(Entities evolved) override;
};

// Gives objects their views as soon as no cloud hides them.
class ObscuredAssetFeature final : public Feature {
public:
    ObscuredAssetFeature();
};

class ElevationFeature final : public Feature {
public:
    ElevationFeature();
};

}  // namespace TapToBuild
