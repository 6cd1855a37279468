// Following something that moves, as a critically damped spring does: at once, and without swinging past it.
#pragma once

#include <cmath>

#include "engine/base/math.h"

// Where the follower is `delta` seconds later. It trails by about `smoothTime`; the caller keeps the
// velocity.
inline Vector3 smoothDamp(Vector3 place, Vector3 target, Vector3& velocity, float smoothTime, float delta) {
    const float stiffness = 2 / smoothTime, decay = std::exp(-stiffness * delta);
    const Vector3 offset = place - target, push = (velocity + offset * stiffness) * delta;
    velocity = (velocity - push * stiffness) * decay;
    return target + (offset + push) * decay;
}
