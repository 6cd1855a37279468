// Moves an object along a path at a steady speed: it stops at an open end and runs on where the path is
// closed.
#pragma once

#include "engine/splines/spline_positioner.h"

class SplineFollower final : public SplinePositioner {
public:
    float speed() const { return speed_; }  // units a second; backwards below 0
    void speed(float speed) { speed_ = speed; }

    FIELDS(SplinePositioner, speed_)

private:
    void eachStep() override;

    float speed_ = 0;
};
