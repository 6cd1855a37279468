// Stands beside the topmost rectangle of an interface that isn't measured in pixels, and leads from its world
// to the screen and back.
#pragma once

#include "engine/base/math.h"

class UiProjection {
public:
    virtual Vector2 toPixel(Vector3 inWorld) const = 0;
    virtual Vector3 toWorld(Vector2 pixel) const = 0;

protected:
    ~UiProjection() = default;
};
