/*
 * Computes points, derivatives and lengths of quadratic and cubic Bezier curves, and moves objects
 * along them. Lengths are sums of straight pieces between computed points, and the tweens feed
 * their running value to GetPoint as the curve parameter. That parameter is not a distance, so
 * equal steps of it may cover unequal ways.
 */
#include "ui/tweens/bezier.h"

Vector3 Bezier::GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, float t) {
    t = clamp01(t);
    const float u = 1 - t;
    // The weights add up to 1: at t = 0.5 they are 0.25, 0.5 and 0.25.
    return p0 * (u * u) + p1 * (2 * u * t) + p2 * (t * t);
}

Vector3 Bezier::GetFirstDerivative(Vector3 p0, Vector3 p1, Vector3 p2, float t) {
    return (p1 - p0) * (2 * (1 - t)) + (p2 - p1) * (2 * t);
}

Vector3 Bezier::GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) {
    t = clamp01(t);
    const float u = 1 - t;
    return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
}

Vector3 Bezier::GetFirstDerivative(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) {
    t = clamp01(t);
    const float u = 1 - t;
    // Not normalized: its length is the speed along the curve, which the spline sums up into
    // lengths. At t = 0 it is three times the way from p0 to p1.
    return (p1 - p0) * (3 * u * u) + (p2 - p1) * (6 * u * t) + (p3 - p2) * (3 * t * t);
}

float Bezier::GetBezierLength(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, int subDivisions) {
    float length = 0;
    Vector3 last = p0;
    for (int i = 1; i <= subDivisions; ++i) {
        // Both are made float before dividing, since an integer division would give 0 for all but
        // the last piece.
        const Vector3 next = GetPoint(p0, p1, p2, p3, float(i) / float(subDivisions));
        length += distance(last, next);
        last = next;
    }
    return length;
}

float Bezier::GetBezierLength(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float precision) {
    // Ends the doubling even where the precision asked for can't be reached.
    constexpr int MostPieces = 1 << 14;  // beyond that a float knows no better
    float before = 0, length = distance(p0, p3);
    // The precision is the change between two doublings, not the distance from the true length. An
    // int as last argument would select the other overload, where it counts pieces.
    for (int pieces = 2; std::abs(length - before) > precision && pieces <= MostPieces; pieces *= 2) {
        before = length;
        length = GetBezierLength(p0, p1, p2, p3, pieces);
    }
    return length;
}

static Tween along(SceneObject& object, void (SceneObject::*place)(Vector3), std::vector<Vector3> points,
                   float seconds) {
    if (points.size() != 3 && points.size() != 4) throw std::invalid_argument("A curve has 3 or 4 points");
    // The points move into the lambda, but the object is held by reference. GetPoint clamps t, so
    // the object never leaves the ends of the curve.
    return Tween::value<float>(&object, 0, 1, seconds, [&object, place, p = std::move(points)](float t) {
        (object.*place)(p.size() == 3 ? Bezier::GetPoint(p[0], p[1], p[2], t)
                                      : Bezier::GetPoint(p[0], p[1], p[2], p[3], t));
    });
}

Tween DOLocalBezierMove(TweenTarget target, std::vector<Vector3> points, float seconds) {
    return along(target.object(), &SceneObject::localPosition, std::move(points), seconds);
}

Tween DOBezierMove(TweenTarget target, std::vector<Vector3> points, float seconds) {
    return along(target.object(), &SceneObject::position, std::move(points), seconds);
}
