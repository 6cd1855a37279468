/*
 * Works out bounds, rectangles and grid cells by comparing lowest and highest corners. Flat points
 * and boxes go through the bounds of 3D points, and scaling goes through padding. The functions
 * keep no state and return new values.
 */
#include "framework/helpers/geometry.h"

// Multiplies by the direction of the angle as complex numbers are multiplied: at 90 degrees that
// is {0, 1}, which takes {1, 0} to {0, 1}.
Vector2 Rotate(Vector2 v, float degrees) {
    const Vector2 turn = GetDirectionFromAngle(degrees);
    return {v.x * turn.x - v.y * turn.y, v.x * turn.y + v.y * turn.x};
}

Quaternion ToRotation(Vector2 degrees) {
    return Quaternion::about(Right, degrees.y) * Quaternion::about(-Up, degrees.x);
}

Box GetBounds(std::span<const Vector3> points) {
    if (points.empty()) return {};
    // Starts from a real point, not from zero, which would otherwise be drawn into the bounds.
    Vector3 min = points.front(), max = min;
    for (const Vector3 point : points) {
        min = lowest(min, point);
        max = highest(max, point);
    }
    return Box::between(min, max);
}

Rect GetBounds(std::span<const Vector2> points) {
    return ToRect(GetBounds(std::vector<Vector3>(points.begin(), points.end())));
}

// Two opposite corners of a box are enough, since only the extremes along each axis count.
Box GetBounds(std::span<const Box> boxes) {
    std::vector<Vector3> corners;
    for (const Box& box : boxes) corners.insert(corners.end(), {box.min(), box.max()});
    return GetBounds(corners);
}

Vector2 ClampPointToBounds(Rect rect, Vector2 point) {
    return highest(rect.min(), lowest(rect.max(), point)).xy();
}

float DistanceTo(Rect rect, Vector2 point) { return length(point - ClampPointToBounds(rect, point)); }

Rect AddPadding(Rect rect, Vector2 padding) {
    return {rect.x - padding.x / 2, rect.y - padding.y / 2, rect.width + padding.x, rect.height + padding.y};
}

// The growth is passed on as padding: width 10 at x 0 with factor 2 adds 10, giving x -5 and width
// 20.
Rect Scale(Rect rect, Vector2 factors) { return AddPadding(rect, rect.size() * factors - rect.size()); }

std::optional<Rect> intersection(Rect a, Rect b) {
    // Spans 0 to 4 and 3 to 8 give min 3 and size 1; spans that lie apart give a negative size.
    const Vector3 min = highest(a.min(), b.min()), size = lowest(a.max(), b.max()) - min;
    if (size.x <= 0 || size.y <= 0) return std::nullopt;
    return Rect{min.x, min.y, size.x, size.y};
}

Rect ToRect(const Box& box) { return {box.min().x, box.min().y, box.size().x, box.size().y}; }
Rect ToRectXZ(const Box& box) { return {box.min().x, box.min().z, box.size().x, box.size().z}; }

std::array<Vector2Int, 4> GetCardinalSurrounding(Vector2Int cell) {
    std::array<Vector2Int, 4> around;
    // The direction's own number is the index, so the result's order doesn't hang on the order of
    // this loop.
    for (const CardinalDirection way : CardinalDirections::AllCcw)
        around[std::size_t(way)] = cell + ToVector2Int(way);
    return around;
}

bool IsNeighbourOf(Vector2Int a, Vector2Int b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y) == 1; }

// A size may be negative.
static std::pair<Vector2Int, Vector2Int> cornersOf(RectInt cells) {
    // With x 5 and width -2 the corners are 3 and 5.
    const Vector2Int far{cells.x + cells.width, cells.y + cells.height};
    return {{std::min(cells.x, far.x), std::min(cells.y, far.y)},
            {std::max(cells.x, far.x), std::max(cells.y, far.y)}};
}

std::vector<Vector2Int> GetPositionsWithin(RectInt cells) {
    const auto [min, end] = cornersOf(cells);
    std::vector<Vector2Int> all;
    // The end is left out, so a width or height of 0 gives no cells.
    for (int y = min.y; y < end.y; ++y) {
        for (int x = min.x; x < end.x; ++x) all.push_back({x, y});
    }
    return all;
}

Vector2 GetPositionInDirection(RectInt cells, CardinalDirection direction, float extend) {
    const auto [min, max] = cornersOf(cells);
    const Vector2 half = ToVector2(max - min) / 2;
    // For 4 by 2 cells at the origin, going right with extend 1, the middle {2, 1} moves by {3, 0}
    // to {5, 1}.
    return ToVector2(min) + half + ToVector2(ToVector2Int(direction)) * (half + Vector2{extend, extend});
}

// The point counts as a corner, not as a cell: width 3 from x 0 grows to 5 for a point at 5.
RectInt Encapsulate(RectInt cells, Vector2Int point) {
    const auto [min, max] = cornersOf(cells);
    const Vector2Int low{std::min(min.x, point.x), std::min(min.y, point.y)};
    return {low.x, low.y, std::max(max.x, point.x) - low.x, std::max(max.y, point.y) - low.y};
}

Color Saturation(Color color, float saturation) {
    const float grey = 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
    // The grey carries the colour's own alpha, so blending leaves transparency alone.
    return lerp(Color{grey, grey, grey, color.a}, color, saturation);
}
