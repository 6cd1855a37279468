// Where something stands in a rectangle.
#pragma once

#include <cstdint>

#include "engine/base/math.h"

class Json;

enum class Align : std::uint8_t {
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight
};
const char* enumNames(Align);
Vector2 fractionOf(Align align);  // (0, 0) at the bottom left

// Written as one number for all sides or as [left, right, top, bottom].
struct Margins {
    float left = 0, right = 0, top = 0, bottom = 0;

    bool operator==(const Margins&) const = default;
    Vector2 size() const { return {left + right, top + bottom}; }
    Rect inside(Rect rect) const {
        return {rect.x + left, rect.y + bottom, rect.width - left - right, rect.height - top - bottom};
    }
    static Margins fromJson(const Json& json);
    Json toJson() const;
};
