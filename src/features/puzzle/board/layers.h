// What a ray over the board can look for, and what it can pass by.
#pragma once

#include "engine/scene/scene_object.h"

enum class Layer : std::uint8_t {
    Default,
    Effects,
    Ignored,
    Board,
    Water,
    Ui,
    MovingSnake,
    Snake,
    Border,
    Hint,
    Tube,
    Untappable
};
