// Parts of a picture.
#pragma once

#include <vector>

#include "engine/base/math.h"

inline bool isEmpty(Rect area) { return area.width <= 0 || area.height <= 0; }

inline bool overlap(Rect a, Rect b) {
    return a.x < b.max().x && b.x < a.max().x && a.y < b.max().y && b.y < a.max().y;
}

// What two have in common; may be empty.
inline Rect shared(Rect a, Rect b) {
    const Vector2 min{std::max(a.x, b.x), std::max(a.y, b.y)};
    const Vector2 max{std::min(a.max().x, b.max().x), std::min(a.max().y, b.max().y)};
    return {min.x, min.y, std::max(max.x - min.x, 0.0f), std::max(max.y - min.y, 0.0f)};
}

// The smallest that holds both.
inline Rect joined(Rect a, Rect b) {
    if (isEmpty(a) || isEmpty(b)) return isEmpty(a) ? b : a;
    const Vector2 min{std::min(a.x, b.x), std::min(a.y, b.y)};
    const Vector2 max{std::max(a.max().x, b.max().x), std::max(a.max().y, b.max().y)};
    return {min.x, min.y, max.x - min.x, max.y - min.y};
}

// With all pixels that it touches.
inline Rect widened(Rect area) {
    const Vector2 min{std::floor(area.x), std::floor(area.y)};
    return {min.x, min.y, std::ceil(area.max().x) - min.x, std::ceil(area.max().y) - min.y};
}

// A few areas of whole pixels that hold all of these and don't overlap. Neighbours become one where that adds
// little.
std::vector<Rect> gathered(const std::vector<Rect>& areas);
