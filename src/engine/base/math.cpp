/*
 * Works out turns as quaternions and placements as 4 × 4 matrices. look() builds three axes and
 * leaves them to fromAxes(), while euler() chains turns made by about(). Matrix4::placed() makes
 * the columns that point(), direction() and project() then apply. A zero forward in look(), a
 * quaternion too small to normalise and a matrix without an inverse give the identity rather than
 * NaN.
 */
#include "engine/base/math.h"

Quaternion Quaternion::about(Vector3 axis, float degrees) {
    // A quaternion holds the sine and cosine of half the angle: 90 degrees about Up gives (0,
    // 0.707, 0, 0.707).
    const float half = degrees * DegreesToRadians / 2;
    const Vector3 v = normalized(axis) * std::sin(half);
    return {v.x, v.y, v.z, std::cos(half)};
}

Quaternion Quaternion::euler(Vector3 degrees) {
    return about(Up, degrees.y) * about(Right, degrees.x) * about(Forward, degrees.z);
}

// The quaternion whose turned axes are the given ones.
static Quaternion fromAxes(Vector3 x, Vector3 y, Vector3 z) {
    // The trace is 4w² - 1. When it isn't positive, w may be near zero and unfit to divide by, so
    // the largest of x, y and z is found first; s is four times that part. A half turn about x has
    // trace -1, s = 4 and x = 1.
    const float trace = x.x + y.y + z.z;
    if (trace > 0) {
        const float s = std::sqrt(trace + 1) * 2;
        return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    }
    if (x.x > y.y && x.x > z.z) {
        const float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
        return {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    }
    if (y.y > z.z) {
        const float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
        return {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
    }
    const float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
    return {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
}

Quaternion Quaternion::look(Vector3 forward, Vector3 up) {
    const Vector3 z = normalized(forward);
    if (z == Vector3{}) return {};
    Vector3 x = normalized(cross(up, z));
    // up runs along forward or is zero, so another helper is crossed: Up, or Forward when z itself
    // is nearly upright.
    if (x == Vector3{}) x = normalized(cross(std::abs(z.y) < 0.99f ? Up : Forward, z));
    return fromAxes(x, cross(z, x), z);
}

Quaternion Quaternion::fromTo(Vector3 from, Vector3 to) {
    const Vector3 a = normalized(from), b = normalized(to);
    const float cosine = dot(a, b);
    // Opposite directions have no cross product to turn about, so a half turn about an axis square
    // to a is taken; the test avoids a helper close to a.
    if (cosine < -0.99999f) return about(std::abs(a.x) < 0.9f ? cross(a, Right) : cross(a, Up), 180);
    const Vector3 axis = cross(a, b);
    // Needs no arc cosine: the axis is as long as the sine, and (sine, 1 + cosine) points along
    // the half angle. Right to Up gives (0, 0, 1, 1), normalised a quarter turn about z.
    return normalized(Quaternion{axis.x, axis.y, axis.z, 1 + cosine});
}

Vector3 Quaternion::euler() const {
    const auto positive = [](float radians) {
        const float degrees = radians * RadiansToDegrees;
        return degrees < 0 ? degrees + 360 : degrees;
    };
    const float sine = 2 * (w * x - y * z);
    if (std::abs(sine) > 0.99999f) {  // looking straight up or down: the turn about z joins the one about y
        return {positive(std::copysign(Pi / 2, sine)), positive(2 * std::atan2(y, w)), 0};
    }
    return {positive(std::asin(sine)), positive(std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y))),
            positive(std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)))};
}

Quaternion normalized(Quaternion q) {
    const float size = std::sqrt(dot(q, q));
    return size > 1e-6f ? Quaternion{q.x / size, q.y / size, q.z / size, q.w / size} : Quaternion{};
}

Quaternion slerp(Quaternion from, Quaternion to, float t) {
    float cosine = dot(from, to);
    if (cosine < 0) {
        // q and -q are the same turn; flipping one makes the path the shorter of the two.
        to = {-to.x, -to.y, -to.z, -to.w};
        cosine = -cosine;
    }
    float a = 1 - t, b = t;
    // Nearly equal turns would divide by a sine close to zero, so they keep the plain weights. For
    // turns 90 degrees apart the angle here is 45, and t = 0.5 gives both the weight 0.541.
    if (cosine < 0.9995f) {
        const float angle = std::acos(cosine);
        a = std::sin(a * angle) / std::sin(angle);
        b = std::sin(b * angle) / std::sin(angle);
    }
    return normalized(Quaternion{from.x * a + to.x * b, from.y * a + to.y * b, from.z * a + to.z * b,
                                 from.w * a + to.w * b});
}

Matrix4 Matrix4::placed(Vector3 position, Quaternion rotation, Vector3 scale) {
    // Scale comes first, then the turn, then the position; the turned axes are the columns.
    const Vector3 x = rotation * Vector3{scale.x, 0, 0};
    const Vector3 y = rotation * Vector3{0, scale.y, 0};
    const Vector3 z = rotation * Vector3{0, 0, scale.z};
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

Matrix4 Matrix4::perspective(float fieldOfView, float aspect, float near, float far) {
    const float height = 1 / std::tan(fieldOfView * DegreesToRadians / 2);
    // Near comes out at -1 and far at 1 after the division by w, which is z itself. With near 1
    // and far 3, depth is 2 and the offset -3: z = 1 gives (2 - 3) / 1 and z = 3 gives (6 - 3) /
    // 3.
    const float depth = (far + near) / (far - near);
    return {{height / aspect, 0, 0, 0, 0, height, 0, 0, 0, 0, depth, 1, 0, 0, -near * (depth + 1), 0}};
}

Matrix4 Matrix4::orthographic(float left, float right, float bottom, float top, float near, float far) {
    const float width = right - left, height = top - bottom, depth = far - near;
    return {{2 / width, 0, 0, 0, 0, 2 / height, 0, 0, 0, 0, 2 / depth, 0, -(right + left) / width,
             -(top + bottom) / height, -(far + near) / depth, 1}};
}

Vector3 Matrix4::direction(Vector3 d) const {
    const float* m = data;
    return {m[0] * d.x + m[4] * d.y + m[8] * d.z, m[1] * d.x + m[5] * d.y + m[9] * d.z,
            m[2] * d.x + m[6] * d.y + m[10] * d.z};
}

Vector3 Matrix4::point(Vector3 p) const { return direction(p) + Vector3{data[12], data[13], data[14]}; }

Vector3 Matrix4::project(Vector3 p) const {
    return point(p) / (data[3] * p.x + data[7] * p.y + data[11] * p.z + data[15]);
}

Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
    Matrix4 result;
    for (int column = 0; column < 4; ++column) {
        for (int row = 0; row < 4; ++row) {
            float sum = 0;
            // A row of a times a column of b, so the product applied to a point does b first.
            for (int k = 0; k < 4; ++k) sum += a.data[k * 4 + row] * b.data[column * 4 + k];
            result.data[column * 4 + row] = sum;
        }
    }
    return result;
}

// By the 2 × 2 determinants of the upper and lower half.
Matrix4 inverse(const Matrix4& matrix) {
    const float* m = matrix.data;
    const float s0 = m[0] * m[5] - m[4] * m[1], s1 = m[0] * m[9] - m[8] * m[1];
    const float s2 = m[0] * m[13] - m[12] * m[1], s3 = m[4] * m[9] - m[8] * m[5];
    const float s4 = m[4] * m[13] - m[12] * m[5], s5 = m[8] * m[13] - m[12] * m[9];
    const float c5 = m[10] * m[15] - m[14] * m[11], c4 = m[6] * m[15] - m[14] * m[7];
    const float c3 = m[6] * m[11] - m[10] * m[7], c2 = m[2] * m[15] - m[14] * m[3];
    const float c1 = m[2] * m[11] - m[10] * m[3], c0 = m[2] * m[7] - m[6] * m[3];
    const float determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    // No inverse exists, as after a scale of 0 along one axis; the identity is given instead.
    if (determinant == 0) return {};
    const float d = 1 / determinant;
    return {{(m[5] * c5 - m[9] * c4 + m[13] * c3) * d, (-m[1] * c5 + m[9] * c2 - m[13] * c1) * d,
             (m[1] * c4 - m[5] * c2 + m[13] * c0) * d, (-m[1] * c3 + m[5] * c1 - m[9] * c0) * d,
             (-m[4] * c5 + m[8] * c4 - m[12] * c3) * d, (m[0] * c5 - m[8] * c2 + m[12] * c1) * d,
             (-m[0] * c4 + m[4] * c2 - m[12] * c0) * d, (m[0] * c3 - m[4] * c1 + m[8] * c0) * d,
             (m[7] * s5 - m[11] * s4 + m[15] * s3) * d, (-m[3] * s5 + m[11] * s2 - m[15] * s1) * d,
             (m[3] * s4 - m[7] * s2 + m[15] * s0) * d, (-m[3] * s3 + m[7] * s1 - m[11] * s0) * d,
             (-m[6] * s5 + m[10] * s4 - m[14] * s3) * d, (m[2] * s5 - m[10] * s2 + m[14] * s1) * d,
             (-m[2] * s4 + m[6] * s2 - m[14] * s0) * d, (m[2] * s3 - m[6] * s1 + m[10] * s0) * d}};
}

Box operator*(const Matrix4& matrix, const Box& box) {
    // The absolute parts of the matrix add up how far the corners can reach: a cube of half size 1
    // turned 45 degrees about y gets 1.414 along x and z.
    const float* m = matrix.data;
    const Vector3 e = box.extents;
    return {matrix.point(box.center),
            {std::abs(m[0]) * e.x + std::abs(m[4]) * e.y + std::abs(m[8]) * e.z,
             std::abs(m[1]) * e.x + std::abs(m[5]) * e.y + std::abs(m[9]) * e.z,
             std::abs(m[2]) * e.x + std::abs(m[6]) * e.y + std::abs(m[10]) * e.z}};
}
