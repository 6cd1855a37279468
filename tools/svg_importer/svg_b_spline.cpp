/*
 * Positions and tangents come straight from the Bezier formula, with progress clamped to 0 to 1.
 * Distances go through a table of summed chord lengths between even samples, built on first need;
 * both conversions look up a piece in it and interpolate linearly within.
 */
#include "svg_b_spline.h"

#include <algorithm>

#include "ui/tweens/bezier.h"

Vector3 SvgBSpline::EvaluatePosition(float t) const {
    return Bezier::GetPoint(p1_, c1_, c2_, p2_, std::clamp(t, 0.0f, 1.0f));
}

Vector3 SvgBSpline::EvaluateTangent(float t) const {
    return Bezier::GetFirstDerivative(p1_, c1_, c2_, p2_, std::clamp(t, 0.0f, 1.0f));
}

void SvgBSpline::EvaluatePositions(std::span<Vector3> positions) const {
    // At least 1, so a single position becomes the start instead of dividing by zero.
    const float steps = std::max(float(positions.size()) - 1, 1.0f);
    for (std::size_t i = 0; i < positions.size(); ++i) positions[i] = EvaluatePosition(float(i) / steps);
}

std::vector<Vector3> SvgBSpline::samples() const {
    std::vector<Vector3> points(std::size_t(std::max(Iterations, 2)));
    EvaluatePositions(points);
    return points;
}

Box SvgBSpline::GetBounds() const {
    Vector3 low = p1_, high = p1_;
    for (const Vector3& point : samples()) {
        low = {std::min(low.x, point.x), std::min(low.y, point.y), std::min(low.z, point.z)};
        high = {std::max(high.x, point.x), std::max(high.y, point.y), std::max(high.z, point.z)};
    }
    return Box::between(low, high);
}

const std::vector<float>& SvgBSpline::distances() const {
    // The size shows whether the table still fits: a changed Iterations has it measured anew.
    if (distances_.size() == std::size_t(std::max(Iterations, 2))) return distances_;
    const std::vector<Vector3> points = samples();
    distances_ = {0};
    for (std::size_t i = 1; i < points.size(); ++i)
        distances_.push_back(distances_.back() + distance(points[i - 1], points[i]));
    return distances_;
}

// Where the curve stands still, the earliest progress at that distance counts.
float SvgBSpline::DistanceToProgress(float distance) const {
    // With a table of 0, 2, 5, 9, distance 3.5 lies halfway from 2 to 5, so progress is (1 + 0.5)
    // / 3 = 0.5.
    const std::vector<float>& all = distances();
    const auto after = std::ranges::lower_bound(all, distance);
    if (after == all.begin()) return 0;
    if (after == all.end()) return 1;
    const float within = (distance - after[-1]) / (*after - after[-1]);
    return (float(after - all.begin() - 1) + within) / float(all.size() - 1);
}

float SvgBSpline::ProgressToDistance(float progress) const {
    const std::vector<float>& all = distances();
    const float place = std::clamp(progress, 0.0f, 1.0f) * float(all.size() - 1);
    // Progress 1 would land on the last entry, which has no successor; it takes the last piece in
    // full instead.
    const std::size_t before = std::min(std::size_t(place), all.size() - 2);
    return std::lerp(all[before], all[before + 1], place - float(before));
}
