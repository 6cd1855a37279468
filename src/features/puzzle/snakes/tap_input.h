// Touches on the board. One that comes down on a snake, or near enough to it, taps that snake. Levels in
// space turn under the finger; there a press taps on its release, unless it has become a drag.
#pragma once

#include "ecs/systems.h"

class InputFeature final : public Feature {
public:
    InputFeature();
};
