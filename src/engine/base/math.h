// Small value types for positions, turns, colours and boxes.
//
// The space is left-handed: +x right, +y up, +z forward. Angles are degrees; a positive turn about y takes
// forward to the right. Screen positions count pixels from the bottom left.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstdint>
#include <functional>

constexpr float Pi = 3.14159265358979f;
constexpr float DegreesToRadians = Pi / 180;
constexpr float RadiansToDegrees = 180 / Pi;

// NaN fails both comparisons and comes back as NaN.
constexpr float clamp01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }
using std::lerp;  // as C's own header does, so that both can be included

struct Vector2 {
    float x = 0, y = 0;

    constexpr bool operator==(const Vector2&) const = default;
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2& operator+=(Vector2 b) {
        x += b.x;
        y += b.y;
        return *this;
    }
    constexpr Vector2& operator-=(Vector2 b) {
        x -= b.x;
        y -= b.y;
        return *this;
    }
    constexpr Vector2& operator*=(float s) {
        x *= s;
        y *= s;
        return *this;
    }
};
constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
constexpr Vector2 operator/(Vector2 a, Vector2 b) { return {a.x / b.x, a.y / b.y}; }
constexpr Vector2 operator*(Vector2 a, float s) { return {a.x * s, a.y * s}; }
constexpr Vector2 operator*(float s, Vector2 a) { return a * s; }
constexpr Vector2 operator/(Vector2 a, float s) { return {a.x / s, a.y / s}; }
constexpr float dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
// The signed area between the two: positive when b lies counter-clockwise of a, as (0, 1) does of
// (1, 0), and zero when they are parallel.
constexpr float cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }
inline float length(Vector2 a) { return std::sqrt(dot(a, a)); }
// A vector too short to have a sure direction gives zero, so nothing is divided by a length near
// 0.
inline Vector2 normalized(Vector2 a) { return length(a) > 1e-5f ? a / length(a) : Vector2{}; }
constexpr Vector2 lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }

struct Vector2Int {
    std::int32_t x = 0, y = 0;

    constexpr bool operator==(const Vector2Int&) const = default;
};
constexpr Vector2Int operator+(Vector2Int a, Vector2Int b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vector2Int operator-(Vector2Int a, Vector2Int b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vector2Int operator*(Vector2Int a, std::int32_t s) { return {a.x * s, a.y * s}; }

template <>
struct std::hash<Vector2Int> {
    std::size_t operator()(Vector2Int v) const noexcept {
        // Both halves fit side by side in 64 bits. Going through uint32 first keeps a negative y
        // from spreading its sign over x: -1 becomes 0xFFFFFFFF in the lower half and no more.
        return std::hash<std::uint64_t>{}(std::uint64_t(std::uint32_t(v.x)) << 32 | std::uint32_t(v.y));
    }
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vector3(Vector2 v) : x(v.x), y(v.y) {}
    constexpr Vector2 xy() const { return {x, y}; }

    constexpr bool operator==(const Vector3&) const = default;
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3& operator+=(Vector3 b) {
        x += b.x;
        y += b.y;
        z += b.z;
        return *this;
    }
    constexpr Vector3& operator-=(Vector3 b) {
        x -= b.x;
        y -= b.y;
        z -= b.z;
        return *this;
    }
    constexpr Vector3& operator*=(float s) {
        x *= s;
        y *= s;
        z *= s;
        return *this;
    }
};
constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr Vector3 operator*(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
constexpr Vector3 operator*(Vector3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
constexpr Vector3 operator*(float s, Vector3 a) { return a * s; }
constexpr Vector3 operator/(Vector3 a, float s) { return {a.x / s, a.y / s, a.z / s}; }
constexpr float dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
// Right × Up gives Forward, and the order matters: the other way round the result is reversed.
// Parallel vectors give zero, which Quaternion::look() tests for.
constexpr Vector3 cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float length(Vector3 a) { return std::sqrt(dot(a, a)); }
inline float distance(Vector3 a, Vector3 b) { return length(a - b); }
inline Vector3 normalized(Vector3 a) { return length(a) > 1e-5f ? a / length(a) : Vector3{}; }
constexpr Vector3 lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }
// Chosen part by part, so the result may be neither input: (1, 5, 0) and (3, 2, 0) give (1, 2, 0).
constexpr Vector3 lowest(Vector3 a, Vector3 b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}
constexpr Vector3 highest(Vector3 a, Vector3 b) {
    return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}

constexpr Vector3 Right{1, 0, 0}, Up{0, 1, 0}, Forward{0, 0, 1}, One{1, 1, 1};

// A turn as a unit quaternion; the default, w = 1, is no turn. Turning a vector and inverse()
// count on unit length and don't check it, so parts set by hand go through normalized() first.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    constexpr bool operator==(const Quaternion&) const = default;
    static Quaternion about(Vector3 axis, float degrees);
    // Turns applied about z, then x, then y.
    static Quaternion euler(Vector3 degrees);
    // up need not be square to forward; it only settles the turn about it.
    static Quaternion look(Vector3 forward, Vector3 up = Up);
    static Quaternion fromTo(Vector3 from, Vector3 to);
    // The angles of euler(), each in 0 to 360.
    Vector3 euler() const;
};
// a * b turns by b first and then by a, which is why euler() multiplies y, x and z to apply z, x
// and y.
constexpr Quaternion operator*(Quaternion a, Quaternion b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}
// The same as q * v * inverse(q) with fewer products, for unit length only. With 90 degrees about
// Up and v = Forward, t is (1.414, 0, 0); the sum is (0, 0, 1) + (1, 0, 0) + (0, 0, -1), which is
// Right.
constexpr Vector3 operator*(Quaternion q, Vector3 v) {
    const Vector3 axis{q.x, q.y, q.z};
    const Vector3 t = 2 * cross(axis, v);
    return v + q.w * t + cross(axis, t);
}
// Flipping the axis undoes the turn; at another length than 1 the result would also need dividing
// by the squared length.
constexpr Quaternion inverse(Quaternion q) { return {-q.x, -q.y, -q.z, q.w}; }
constexpr float dot(Quaternion a, Quaternion b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
Quaternion normalized(Quaternion q);
Quaternion slerp(Quaternion from, Quaternion to, float t);

// Column-major, so that `data` can be given to a shader as it is; vectors multiply from the right.
struct Matrix4 {
    // The identity. Column c, row r stands at c * 4 + r, so the translation is at 12 to 14.
    float data[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix4 placed(Vector3 position, Quaternion rotation, Vector3 scale);
    static Matrix4 perspective(float fieldOfView, float aspect, float near, float far);
    static Matrix4 orthographic(float left, float right, float bottom, float top, float near, float far);
    Vector3 point(Vector3 p) const;      // with translation
    Vector3 direction(Vector3 d) const;  // without
    Vector3 project(Vector3 p) const;    // with translation and the division by w
};
Matrix4 operator*(const Matrix4& a, const Matrix4& b);
Matrix4 inverse(const Matrix4& m);

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr bool operator==(const Color&) const = default;
    // Reads 0xRRGGBB and ignores the top eight bits: 0xFF8000 gives 1, 0.502 and 0.
    static constexpr Color hex(std::uint32_t rgb, float alpha = 1) {
        return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
    }
    constexpr Color withAlpha(float alpha) const { return {r, g, b, alpha}; }
};
constexpr Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
constexpr Color lerp(Color a, Color b, float t) {
    return {lerp(a.r, b.r, t), lerp(a.g, b.g, t), lerp(a.b, b.b, t), lerp(a.a, b.a, t)};
}

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    constexpr bool operator==(const Rect&) const = default;
    constexpr Vector2 min() const { return {x, y}; }
    constexpr Vector2 max() const { return {x + width, y + height}; }
    constexpr Vector2 size() const { return {width, height}; }
    constexpr Vector2 center() const { return {x + width / 2, y + height / 2}; }
    // The left and lower edges belong to it, the right and upper ones don't, so a point on the
    // line between two neighbours is in one of them only.
    constexpr bool contains(Vector2 p) const {
        return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height;
    }
};

// A rectangle that may be turned: a corner, and the two sides that leave it.
struct TurnedRect {
    Vector2 corner, across, up;

    constexpr bool contains(Vector2 p) const {
        // With p as corner + u * across + v * up, x is u * area and y is v * area, so comparing
        // with area saves a division. Sides (4, 0) and (0, 2) with p at (1, 1) from the corner
        // give area 8, x 2 and y 4: a quarter across, half-way up. Mirrored sides make area
        // negative and turn the comparisons round; an area of 0 contains nothing.
        const float area = cross(across, up), x = cross(p - corner, up), y = cross(across, p - corner);
        return area > 0 ? x >= 0 && y >= 0 && x < area && y < area : x <= 0 && y <= 0 && x > area && y > area;
    }
    Rect bounds() const {
        // A side that points left or down moves the low corner by its negative part. Sides (3, -1)
        // and (1, 3) put it at (0, -1) from corner, with a size of 4 by 4.
        const Vector2 low{std::min(across.x, 0.0f) + std::min(up.x, 0.0f),
                          std::min(across.y, 0.0f) + std::min(up.y, 0.0f)};
        return {corner.x + low.x, corner.y + low.y, std::abs(across.x) + std::abs(up.x),
                std::abs(across.y) + std::abs(up.y)};
    }
};

// Cells of a grid.
struct RectInt {
    std::int32_t x = 0, y = 0, width = 0, height = 0;

    constexpr bool operator==(const RectInt&) const = default;
    constexpr bool contains(Vector2Int p) const {
        return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height;
    }
};

// A box along the axes, by its centre and half its size.
struct Box {
    Vector3 center, extents;

    constexpr bool operator==(const Box&) const = default;
    constexpr Vector3 min() const { return center - extents; }
    constexpr Vector3 max() const { return center + extents; }
    constexpr Vector3 size() const { return extents * 2; }
    // Expects min not above max in any part, or extents turn negative. (0, 0, 0) to (4, 2, 2)
    // gives centre (2, 1, 1) and extents (2, 1, 1).
    static constexpr Box between(Vector3 min, Vector3 max) { return {(min + max) / 2, (max - min) / 2}; }
};

// The box around a box that was placed by the matrix.
Box operator*(const Matrix4& m, const Box& box);

struct Ray {
    Vector3 origin, direction = Forward;

    // Counts in lengths of direction, so this is a true distance only while direction has length
    // 1.
    constexpr Vector3 at(float distance) const { return origin + direction * distance; }
};
