// What covers and shapes the land: clouds that hide it until a level is reached, vines that evolutions beside
// them cut back, and raised ground.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

namespace TapToBuild {

// What stands under clouds is Obscured; what comes out from under them is discovered.
class ObscurementSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit ObscurementSystem(Contexts& contexts);

protected:
    void Trigger() override;

private:
    Contexts& contexts_;
};

// Only the areas that come next tell their level.
class AdjustLockedAreaLevelDisplaysSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit AdjustLockedAreaLevelDisplaysSystem(Contexts& contexts);

protected:
    void Trigger() override;

private:
    TapToBuildContext& game_;
};

class UnlockVineSystem final : public ReactiveSystem<TapToBuildEntity> {
public:
    explicit UnlockVineSystem(Contexts& contexts);

protected:
    bool Filter(TapToBuildEntity& object) override { return object.isEvolved() && object.hasBoardPosition(); }
    void Execute(Entities evolved) override;

private:
    void Hit(TapToBuildEntity& vine);

    Contexts& contexts_;
};

// Gives objects their views as soon as no cloud hides them.
class ObscuredAssetFeature final : public Feature {
public:
    explicit ObscuredAssetFeature(Contexts& contexts);
};

class ElevationFeature final : public Feature {
public:
    explicit ElevationFeature(Contexts& contexts);
};

}  // namespace TapToBuild
