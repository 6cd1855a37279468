// Points told by their distance and their direction from the origin. Angles are in radians.
#pragma once

#include <cmath>

#include "engine/base/math.h"

constexpr float PolarTolerance = 0.0000001f;  // values this near to each other are equal

struct PolarVector2 {
    float r = 0;
    float n = 0;  // from the x axis

    static PolarVector2 FromCartesian(float x, float y) { return {std::hypot(x, y), std::atan2(y, x)}; }
    Vector2 ToCartesian() const { return {r * std::cos(n), r * std::sin(n)}; }

    bool operator==(const PolarVector2& other) const {
        return std::abs(r - other.r) < PolarTolerance && std::abs(n - other.n) < PolarTolerance;
    }
};

struct PolarVector3 {
    float r = 0;
    float n = 0;    // from the z axis
    float n_2 = 0;  // around it, from the x axis

    static PolarVector3 FromCartesian(float x, float y, float z) {
        return {std::hypot(x, y, z), std::atan2(std::hypot(x, y), z), std::atan2(y, x)};
    }
    Vector3 ToCartesian() const {
        return {r * std::sin(n) * std::cos(n_2), r * std::sin(n) * std::sin(n_2), r * std::cos(n)};
    }

    bool operator==(const PolarVector3& other) const {
        return PolarVector2{r, n} == PolarVector2{other.r, other.n} &&
               std::abs(n_2 - other.n_2) < PolarTolerance;
    }
};
