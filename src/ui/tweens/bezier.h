// Points, directions and lengths of single Bezier curves.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/tween.h"

struct Bezier {
    // Of three points.
    static Vector3 GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, float t);
    static Vector3 GetFirstDerivative(Vector3 p0, Vector3 p1, Vector3 p2, float t);
    // Of four.
    static Vector3 GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t);
    static Vector3 GetFirstDerivative(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t);
    // As a row of straight pieces: of so many, or of as many as it takes until more change little.
    static float GetBezierLength(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, int subDivisions);
    static float GetBezierLength(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float precision);
};

// Moves an object along a curve of three or four points: in its parent's space, or in the world.
Tween DOLocalBezierMove(TweenTarget target, std::vector<Vector3> points, float seconds);
Tween DOBezierMove(TweenTarget target, std::vector<Vector3> points, float seconds);
