// A short glitter over an object that is new. Whoever wants one sets the object's flag: showSparkle(true).
#pragma once

#include "ecs/systems.h"
#include "taptobuild/ui/mode_views.h"

namespace TapToBuild {

class SparkleFeature final : public Feature {
public:
    SparkleFeature();
};

// Stands on an object's view until its time is over, the object is tapped, or it sets off.
class SparkleEffect final : public ZunderView, public IActivatedBoardObjectListener, public IFlyingListener {
public:
    float Duration = 3;  // seconds
    FIELDS(ZunderView, Duration)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void Unlink() override;
    void OnActivatedBoardObject(TapToBuildEntity&) override { Close(); }
    void OnFlying(TapToBuildEntity&) override { Close(); }

private:
    Ref<ZunderView> objectView_;
};

}  // namespace TapToBuild
