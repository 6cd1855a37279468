// The four ways of a grid and the four between them, counted against the clock from the right.
#pragma once

#include <array>
#include <stdexcept>
#include <vector>

#include "engine/base/math.h"
#include "framework/helpers/sequences.h"

enum class CardinalDirection : std::int32_t { Right, Up, Left, Down };
inline const char* enumNames(CardinalDirection) { return "Right, Up, Left, Down"; }
enum class CardinalAlignment : std::int32_t { Horizontal, Vertical };
enum class OrdinalDirection : std::int32_t { TopRight, TopLeft, BottomLeft, BottomRight };
inline const char* enumNames(OrdinalDirection) { return "TopRight, TopLeft, BottomLeft, BottomRight"; }
enum class OrdinalAlignment : std::int32_t { Ascending, Descending };

struct CardinalDirections {
    using enum CardinalDirection;
    static constexpr std::array AllCcw{Right, Up, Left, Down}, AllCw{Right, Down, Left, Up};
};

// From the right. A number that is no direction is an error here, and in all that is built on this.
constexpr int quarterTurns(auto direction) {
    if (int(direction) < 0 || int(direction) > 3) throw std::out_of_range("direction");
    return int(direction);
}

constexpr CardinalDirection RotateCcw(CardinalDirection direction, int turns = 1) {
    return CardinalDirection(Mod(int(direction) + turns, 4));
}
constexpr CardinalDirection RotateCw(CardinalDirection direction, int turns = 1) {
    return RotateCcw(direction, -turns);
}
constexpr CardinalDirection AddDirection(CardinalDirection a, CardinalDirection b) {
    return RotateCcw(a, int(b));
}
constexpr CardinalDirection SubtractDirection(CardinalDirection a, CardinalDirection b) {
    return RotateCw(a, int(b));
}

// As far as that direction is turned from the right.
template <class Vector>
constexpr Vector RotateByDirection(Vector v, CardinalDirection direction) {
    for (int turn = 0; turn < int(direction); ++turn) v = {-v.y, v.x};
    return v;
}
constexpr Vector2Int ToVector2Int(CardinalDirection direction) {
    return RotateByDirection(Vector2Int{1, 0}, CardinalDirection(quarterTurns(direction)));
}

// Along the longer side; upright when both are alike.
constexpr CardinalDirection RoundToDirection(auto v) {
    using enum CardinalDirection;
    if (std::max(v.x, -v.x) > std::max(v.y, -v.y)) return v.x > 0 ? Right : Left;
    return v.y > 0 ? Up : Down;
}
// Sideways whenever the step goes sideways at all.
constexpr CardinalDirection ToCardinalDirection(Vector2Int step) {
    return RoundToDirection(step.x == 0 ? step : Vector2Int{step.x, 0});
}

constexpr CardinalAlignment GetAlignment(CardinalDirection direction) {
    return CardinalAlignment(quarterTurns(direction) % 2);
}
constexpr float GetAngle(CardinalDirection direction) { return 90 * float(quarterTurns(direction)); }
constexpr float GetAngle(OrdinalDirection direction) { return 45 + 90 * float(quarterTurns(direction)); }
constexpr float GetAngle(OrdinalAlignment alignment) {
    return alignment == OrdinalAlignment::Ascending ? 45 : 315;
}
Quaternion ToRotationZ(auto direction) { return Quaternion::euler({0, 0, GetAngle(direction)}); }
Quaternion ToRotationY(auto direction) { return Quaternion::euler({0, GetAngle(direction), 0}); }

// The one that lies farthest that way first; those that lie alike stay in their order.
inline std::vector<Vector2Int> OrderByDirection(std::vector<Vector2Int> cells, CardinalDirection direction) {
    const Vector2Int way = ToVector2Int(direction);
    const auto along = [way](Vector2Int cell) { return cell.x * way.x + cell.y * way.y; };
    std::stable_sort(cells.begin(), cells.end(),
                     [&](Vector2Int a, Vector2Int b) { return along(a) > along(b); });
    return cells;
}
