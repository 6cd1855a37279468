// Small sums on the points of a drawing, and on the cells of a grid into which it is turned.
#pragma once

#include <algorithm>
#include <cstdlib>
#include <span>

#include "engine/base/math.h"

struct Vector3Int {
    std::int32_t x = 0, y = 0, z = 0;
    constexpr bool operator==(const Vector3Int&) const = default;
};

struct BoxInt {
    Vector3Int position, size;  // from its lowest corner
    constexpr bool operator==(const BoxInt&) const = default;
};

inline Vector2Int Abs(Vector2Int v) { return {std::abs(v.x), std::abs(v.y)}; }
inline Vector3Int Abs(Vector3Int v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }
constexpr Vector2Int RotateCCW(Vector2Int v) { return {-v.y, v.x}; }
constexpr Vector2Int RotateCW(Vector2Int v) { return {v.y, -v.x}; }
constexpr Vector2Int XZ(Vector3Int v) { return {v.x, v.z}; }
inline float Max(Vector3 v) { return std::max({std::abs(v.x), std::abs(v.y), std::abs(v.z)}); }

// Of one cell at least; the bounds of a single one have no size.
inline RectInt GetBounds(std::span<const Vector2Int> cells) {
    const auto [left, right] = std::ranges::minmax(cells, {}, &Vector2Int::x);
    const auto [bottom, top] = std::ranges::minmax(cells, {}, &Vector2Int::y);
    return {left.x, bottom.y, right.x - left.x, top.y - bottom.y};
}
inline BoxInt GetBounds(std::span<const Vector3Int> cells) {
    const auto [left, right] = std::ranges::minmax(cells, {}, &Vector3Int::x);
    const auto [bottom, top] = std::ranges::minmax(cells, {}, &Vector3Int::y);
    const auto [near, far] = std::ranges::minmax(cells, {}, &Vector3Int::z);
    return {{left.x, bottom.y, near.z}, {right.x - left.x, top.y - bottom.y, far.z - near.z}};
}

// The origin when there are none.
inline Vector2 GetCenter(std::span<const Vector2Int> cells) {
    Vector2 sum;
    for (const Vector2Int cell : cells) sum += Vector2(float(cell.x), float(cell.y));
    return cells.empty() ? sum : sum / float(cells.size());
}
inline Vector3 GetCenter(std::span<const Vector3Int> cells) {
    Vector3 sum;
    for (const Vector3Int cell : cells) sum += Vector3(float(cell.x), float(cell.y), float(cell.z));
    return cells.empty() ? sum : sum / float(cells.size());
}

// They count from the anchor afterwards, with y the other way.
inline void MirrorVertical(std::span<Vector2> points, Vector2 anchor) {
    for (Vector2& point : points) point = {point.x - anchor.x, anchor.y - point.y};
}
inline void Scale(std::span<Vector2> points, float scale) {
    for (Vector2& point : points) point = point * scale;
}

inline float GetTotalLength(std::span<const Vector3> points) {
    float length = 0;
    for (std::size_t i = 1; i < points.size(); ++i) length += distance(points[i - 1], points[i]);
    return length;
}
