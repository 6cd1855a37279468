// One cubic curve, which can be walked by its progress, from 0 to 1, or by the distance along it.
//
// Distances are those of a row of straight pieces, measured when they are first asked for.
#pragma once

#include <span>
#include <vector>

#include "engine/base/math.h"

struct SplineResult {
    Vector3 Position, Tangent;
};

class SvgBSpline {
public:
    SvgBSpline(Vector3 p1, Vector3 c1, Vector3 c2, Vector3 p2) : p1_(p1), c1_(c1), c2_(c2), p2_(p2) {}

    int Iterations = 100;  // the samples that measure it; at least two

    Vector3 EvaluatePosition(float t) const;
    Vector3 EvaluateTangent(float t) const;  // not normalised
    SplineResult Evaluate(float t) const { return {EvaluatePosition(t), EvaluateTangent(t)}; }
    void EvaluatePositions(std::span<Vector3> positions) const;  // at even steps of progress, with both ends
    Box GetBounds() const;

    float Length() const { return distances().back(); }
    float DistanceToProgress(float distance) const;
    float ProgressToDistance(float progress) const;
    Vector3 EvaluatePositionFromDistance(float distance) const {
        return EvaluatePosition(DistanceToProgress(distance));
    }
    SplineResult EvaluateFromDistance(float distance) const { return Evaluate(DistanceToProgress(distance)); }

private:
    std::vector<Vector3> samples() const;
    const std::vector<float>& distances() const;  // of each sample from the start

    Vector3 p1_, c1_, c2_, p2_;
    mutable std::vector<float> distances_;
};
