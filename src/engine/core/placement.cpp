/*
 * Turns alignments into fractions, and margins to and from JSON.
 */
#include "engine/core/placement.h"

#include "engine/base/json.h"

const char* enumNames(Align) {
    return "TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight";
}

Vector2 fractionOf(Align align) {
    const int place = int(align);
    // Rows run from the top, y = 1, downwards: 8, BottomRight, gives {1, 0}.
    return {float(place % 3) / 2, 1 - float(place / 3) / 2};
}

Margins Margins::fromJson(const Json& json) {
    // A single number serves all four sides.
    const auto side = [&](std::size_t i) { return float((json.isList() ? json[i] : json).asNumber()); };
    return {side(0), side(1), side(2), side(3)};
}

Json Margins::toJson() const { return Json::list({left, right, top, bottom}); }
