// Rounding, comparing and dividing without surprises. A half rounds to the even neighbour: 2.5 to 2, 3.5
// to 4.
#pragma once

#include <limits>
#include <stdexcept>

#include "engine/base/math.h"

inline std::int32_t RoundToInt(double value) { return std::int32_t(std::nearbyint(value)); }
inline std::int32_t CeilToInt(double value) { return std::int32_t(std::ceil(value)); }
inline std::int32_t FloorToInt(double value) { return std::int32_t(std::floor(value)); }

inline double RoundToDecimals(double value, int decimals) {
    if (decimals < 0 || decimals > 15) throw std::out_of_range("A number has 0 to 15 decimals");
    const double factor = std::pow(10.0, decimals);
    return std::nearbyint(value * factor) / factor;
}
inline float RoundToStep(double value, float step) { return float(std::nearbyint(value / step)) * step; }

// 123456 with two digits is 120000.
inline double RoundToSignificantDigits(double value, int significantDigits) {
    if (value == 0) return 0;
    if (significantDigits < 1) throw std::invalid_argument("Significant digits must be greater than 0.");
    const double scale = std::pow(10.0, std::floor(std::log10(std::abs(value))));
    const double factor = std::pow(10.0, significantDigits - 1);
    return scale * std::nearbyint(value / scale * factor) / factor;
}

constexpr int Sign(double value) { return (value > 0) - (value < 0); }

// Within a millionth of the larger one; so nothing but the very least is approximately zero.
inline bool IsApproximately(double a, double b) {
    constexpr double least = 8.0 * std::numeric_limits<float>::denorm_min();
    return std::abs(b - a) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), least);
}

constexpr float Divide(float a, float b) { return b == 0 ? 0 : a / b; }

// How far on the way from the one end to the other, 0 to 1; 0 when there is no way.
constexpr float GetNormalizedFactor(float current, float min, float max) {
    return Divide(std::min(max, std::max(min, current)) - min, max - min);
}
// Of things that are counted: none of none is all of them.
constexpr float GetNormalizedFactor(std::int32_t current, std::int32_t max) {
    return current == max ? 1 : GetNormalizedFactor(float(current), 0, float(max));
}

// A sum that 32 bits can't hold is cut to the largest or the least number that they can.
constexpr std::int32_t saturated(std::int64_t sum) {
    using Limits = std::numeric_limits<std::int32_t>;
    return std::int32_t(std::clamp<std::int64_t>(sum, Limits::min(), Limits::max()));
}

constexpr std::int32_t Summation1ToN(std::int32_t n) { return std::int32_t(std::int64_t(n) * (n + 1ll) / 2); }

// Degrees count against the clock from the right.
inline Vector2 GetDirectionFromAngle(float degrees) {
    return {std::cos(degrees * DegreesToRadians), std::sin(degrees * DegreesToRadians)};
}
inline float GetAngleFromDirection(Vector2 direction) {
    return std::atan2(direction.y, direction.x) * RadiansToDegrees;
}
