// A smooth line along points, measured by its own length: the arithmetic behind Spline.
//
// Whatever the kind, the line becomes a row of cubic pieces. Marks along it remember the distance from the
// start and the direction that is up there, so a place at a distance is found by a search and refined by a
// step or two of Newton's method. Distances are kept in double precision: a body slides by tiny steps along a
// path of a thousand units.
#pragma once

#include <span>
#include <vector>

#include "engine/base/json.h"
#include "engine/base/math.h"

enum class SplineKind : std::uint8_t {
    CatmullRom,  // through all points
    BSpline,     // the smoothest: through the first and the last point and near the others
    Bezier,      // points 0, 3, 6, … lie on the path, those between them are handles
    Linear
};
const char* enumNames(SplineKind);

struct SplinePoint {
    Vector3 position;
    float size = 1;

    bool operator==(const SplinePoint&) const = default;
    // [x, y, z] or [x, y, z, size]
    static SplinePoint fromJson(const Json& json);
    Json toJson() const;
};

// A place on a path, with the way that the path goes there.
struct SplineSample {
    Vector3 position, forward = Forward, up = Up;
    float size = 1;

    Vector3 right() const { return cross(up, forward); }
    Quaternion rotation() const { return Quaternion::look(forward, up); }
    Vector3 offset(Vector2 by) const { return position + right() * by.x + up * by.y; }
};

class MeasuredPath {
public:
    struct Mark {
        double distance;
        SplineSample at;
        bool isTurn;  // straight lines from turn to turn look like the path
    };

    void build(std::span<const SplinePoint> points, SplineKind kind, bool isClosed);

    double length() const { return marks_.back().distance; }
    SplineSample at(double distance) const;
    double nearest(Vector3 point) const;  // the distance at which the path comes nearest
    std::span<const Mark> marks() const { return marks_; }

private:
    struct Vector4 {
        double x, y, z, size;
    };
    // a + b t + c t² + d t³
    struct Cubic {
        Vector4 a, b, c, d;

        Vector4 at(double t) const { return a + (b + (c + d * t) * t) * t; }
        Vector4 slope(double t) const { return b + (c * 2 + d * (3 * t)) * t; }
        double speed(double t) const;
        double length(double from, double to) const;
    };
    friend constexpr Vector4 operator+(Vector4 a, Vector4 b) {
        return {a.x + b.x, a.y + b.y, a.z + b.z, a.size + b.size};
    }
    friend constexpr Vector4 operator-(Vector4 a, Vector4 b) {
        return {a.x - b.x, a.y - b.y, a.z - b.z, a.size - b.size};
    }
    friend constexpr Vector4 operator*(Vector4 a, double s) {
        return {a.x * s, a.y * s, a.z * s, a.size * s};
    }

    void cut(std::span<const SplinePoint> points, SplineKind kind, bool isClosed);
    void measure(bool isClosed);

    std::vector<Cubic> pieces_;
    std::vector<Mark> marks_{{0, {}, true}};
};
