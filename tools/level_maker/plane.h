// The plane in which boards are made. Lengths are in body widths, and the board's middle is the origin.
#pragma once

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <vector>

#include "engine/base/math.h"

constexpr float Stride = 0.5f;  // between two nodes of a path
constexpr float FullTurn = 2 * std::numbers::pi_v<float>;
constexpr float Far = std::numeric_limits<float>::max();

using Path = std::vector<Vector2>;

constexpr int strides(float length) { return int(length / Stride + 0.5f); }
constexpr Vector2 leftOf(Vector2 direction) { return {-direction.y, direction.x}; }

// In double precision, which rounds to the same floats with every mathematical library.
inline Vector2 heading(float angle) {
    return {float(std::cos(double(angle))), float(std::sin(double(angle)))};
}

// Turned to the left by a small angle.
inline Vector2 bent(Vector2 direction, float angle) {
    return normalized(direction + leftOf(direction) * angle);
}

struct Stretch {
    Vector2 from, direction;
    float length;

    Vector2 at(float along) const { return from + direction * along; }
    float distanceTo(Vector2 point) const {
        return ::length(point - at(std::clamp(dot(point - from, direction), 0.0f, length)));
    }
};

inline float distanceTo(const Path& path, Vector2 point) {
    float least = Far;
    for (const Vector2 node : path) least = std::min(least, length(node - point));
    return least;
}

inline Vector2 directionAt(const Path& path, int node) {
    return normalized(path[std::min(std::size_t(node) + 1, path.size() - 1)] -
                      path[std::size_t(std::max(node - 1, 0))]);
}

template <class T>
bool contains(const std::vector<T>& list, const T& item) {
    return std::ranges::find(list, item) != list.end();
}
