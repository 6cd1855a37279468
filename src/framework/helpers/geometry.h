// Points, rows of points, rectangles and cells: what is asked of them more seldom than engine/base/math.h's
// sums.
#pragma once

#include <optional>
#include <span>

#include "framework/helpers/directions.h"
#include "framework/helpers/numbers.h"

// --- between kinds of points ---

constexpr Vector2 ToVector2(Vector2Int cell) { return {float(cell.x), float(cell.y)}; }
inline Vector2Int FloorToInt(Vector2 v) { return {FloorToInt(v.x), FloorToInt(v.y)}; }
inline Vector2Int CeilToInt(Vector2 v) { return {CeilToInt(v.x), CeilToInt(v.y)}; }
inline Vector2Int RoundToInt(Vector2 v) { return {RoundToInt(v.x), RoundToInt(v.y)}; }
constexpr Vector2Int Sign(Vector2Int v) { return {Sign(v.x), Sign(v.y)}; }
// Laid on the ground and picked up again; stood on the side wall.
constexpr Vector3 ToVector3XZ(Vector2 v, float y = 0) { return {v.x, y, v.y}; }
constexpr Vector2 ToVector2XZ(Vector3 v) { return {v.x, v.z}; }
constexpr Vector3 toVector3ZY(Vector2 v, float x = 0) { return {x, v.y, v.x}; }

template <class Vector>
constexpr Vector SetX(Vector v, float x) {
    v.x = x;
    return v;
}
template <class Vector>
constexpr Vector SetY(Vector v, float y) {
    v.y = y;
    return v;
}
constexpr Vector3 SetZ(Vector3 v, float z) { return {v.x, v.y, z}; }
constexpr Vector3 Abs(Vector3 v) { return highest(v, -v); }
constexpr Vector2 Abs(Vector2 v) { return Abs(Vector3(v)).xy(); }
constexpr float largestExtent(Vector3 v) { return std::max({Abs(v).x, Abs(v).y, Abs(v).z}); }

// --- points ---

Vector2 Rotate(Vector2 v, float degrees);  // against the clock
// The turn that a drag by so many degrees across and up gives to what is dragged.
Quaternion ToRotation(Vector2 degrees);

// Never beyond the target; a negative distance leads away from it.
template <class Vector>
Vector MoveTowards(Vector from, Vector target, float maxDistance) {
    const float left = length(target - from);
    return left == 0 || left <= maxDistance ? target : from + (target - from) / left * maxDistance;
}

// How far along the line the point lies, negative behind its origin, and where that is.
template <class Vector>
std::pair<Vector, float> FindClosestPointOnLine(Vector point, Vector origin, Vector direction) {
    const float along = dot(point - origin, normalized(direction));
    return {origin + normalized(direction) * along, along};
}

// --- rows of points; of an empty one everything is zero ---

template <class Vector>
float GetTotalDistance(const std::vector<Vector>& points) {
    float total = 0;
    for (std::size_t i = 1; i < points.size(); ++i) total += length(points[i] - points[i - 1]);
    return total;
}

template <class Vector>
Vector GetCenter(const std::vector<Vector>& points) {
    Vector sum;
    for (const Vector point : points) sum += point;
    return points.empty() ? sum : sum / float(points.size());
}

// Of two that are as near, the earlier one.
template <class Vector>
Vector GetClosestElementToPosition(const std::vector<Vector>& points, Vector3 position) {
    const auto away = [position](Vector point) {
        if constexpr (std::is_same_v<Vector, Vector2Int>)
            return distance(ToVector2(point), position);
        else
            return distance(point, position);
    };
    const auto nearest =
        std::min_element(points.begin(), points.end(), [&](Vector a, Vector b) { return away(a) < away(b); });
    return nearest == points.end() ? Vector() : *nearest;
}

Rect GetBounds(std::span<const Vector2> points);
Box GetBounds(std::span<const Vector3> points);
Box GetBounds(std::span<const Box> boxes);

// --- rectangles ---

Vector2 ClampPointToBounds(Rect rect, Vector2 point);
float DistanceTo(Rect rect, Vector2 point);        // 0 inside
Rect AddPadding(Rect rect, Vector2 padding);       // half on either side
Rect Scale(Rect rect, Vector2 factors);            // about its middle
std::optional<Rect> intersection(Rect a, Rect b);  // none when they only touch
Rect ToRect(const Box& box);                       // from the front
Rect ToRectXZ(const Box& box);                     // from above

// --- cells ---

std::array<Vector2Int, 4> GetCardinalSurrounding(Vector2Int cell);  // right, up, left, down
bool IsNeighbourOf(Vector2Int a, Vector2Int b);                     // not across a corner
std::vector<Vector2Int> GetPositionsWithin(RectInt cells);          // row by row from the bottom
// The middle of that edge, or so far beyond it.
Vector2 GetPositionInDirection(RectInt cells, CardinalDirection direction, float extend = 0);
// Grown until the point lies inside or on its edge.
RectInt Encapsulate(RectInt cells, Vector2Int point);

// 0 is grey, 1 leaves the colour as it is, more makes it stronger.
Color Saturation(Color color, float saturation);
