/*
 * Each step adds the distance covered as a fraction of the clipped length; 1.03 becomes 0.03 on a
 * closed path, 1 on an open one.
 */
#include "engine/splines/spline_follower.h"

#include "engine/base/clock.h"

void SplineFollower::eachStep() {
    const Spline* path = spline();
    const double length = path ? path->length() * (clipTo() - clipFrom()) : 0;
    if (speed_ == 0 || !(length > 0)) return;
    const double next = fraction() + speed_ * Clock::delta() / length;
    fraction(path->isClosed() ? next - std::floor(next) : std::clamp(next, 0.0, 1.0));
}
