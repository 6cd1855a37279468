// Points, directions and lengths of single Bezier curves.
#pragma once

#include "engine/math.h"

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
