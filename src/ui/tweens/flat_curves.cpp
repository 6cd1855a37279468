/*
 * Keeps a chain of cubic curves joined at its knots and turns a parameter or a distance into a
 * place on it. Edits move points and then let EnforceMode bring the opposite handle into line.
 * Evaluation picks one curve from t, while distances are looked up in tables that
 * CalculateVertexPath fills; an edit leaves those tables as they were until it is called again.
 */
#include "ui/tweens/flat_curves.h"

#include "framework/helpers/numbers.h"
#include "ui/tweens/bezier.h"

namespace flat {

void BezierSpline::SetControlPoint(int index, Vector3 point) {
    const Vector3 shift = point - GetControlPoint(index);
    const int reach = index % 3 == 0 ? 1 : 0;
    for (int i = std::max(0, index - reach); i <= std::min(index + reach, ControlPointCount() - 1); ++i)
        points_[std::size_t(i)] += shift;
    EnforceMode(index);
}

void BezierSpline::SetControlPointMode(int index, BezierControlPointMode mode) {
    modes_.at(std::size_t(index + 1) / 3) = mode;
    EnforceMode(index);
}

// The handle on the other side of the knot follows. The two ends have only one.
void BezierSpline::EnforceMode(int index) {
    const BezierControlPointMode mode = GetControlPointMode(index);
    // Points 2, 3 and 4 all belong to knot 3. For the knot itself side is 1, so the handle before
    // it stays and the one after it is adjusted.
    const int knot = (index + 1) / 3 * 3, side = index <= knot ? 1 : -1;
    if (mode == BezierControlPointMode::Free || knot == 0 || knot == ControlPointCount() - 1) return;
    const Vector3 middle = GetControlPoint(knot), away = middle - GetControlPoint(knot - side);
    Vector3& other = points_[std::size_t(knot + side)];
    other = middle +
            (mode == BezierControlPointMode::Mirrored ? away : normalized(away) * distance(middle, other));
}

void BezierSpline::AddCurve() {
    const Vector3 last = points_.back();
    points_.insert(points_.end(), {last + Vector3{1, 1}, last + Vector3{2, 1}, last + Vector3{3, 0}});
    modes_.push_back(modes_.back());
    // The former end is now an inner knot, so its new handle, first put at a fixed offset, has to
    // obey the mode.
    EnforceMode(ControlPointCount() - 4);
}

void BezierSpline::RemoveCurve() {
    if (CurveCount() < 2) return;
    points_.resize(points_.size() - 3);
    modes_.pop_back();
}

std::pair<const Vector3*, float> BezierSpline::curveAt(float t) const {
    if (CurveCount() < 1) throw std::logic_error("A curve has four points");
    const float place = clamp01(t) * float(CurveCount());
    // At t = 1 the place equals the number of curves and is held to the last one, at its end. With
    // two curves, 0.75 gives 1.5: curve 1, halfway.
    const int curve = std::min(int(place), CurveCount() - 1);
    return {&points_[3 * std::size_t(curve)], place - float(curve)};
}

Vector3 BezierSpline::GetLocalPoint(float t) const {
    const auto [p, within] = curveAt(t);
    return Bezier::GetPoint(p[0], p[1], p[2], p[3], within);
}

Vector3 BezierSpline::GetTangent(float t) const {
    const auto [p, within] = curveAt(t);
    return object().matrix().direction(Bezier::GetFirstDerivative(p[0], p[1], p[2], p[3], within));
}

// How far it is from the start to each of so many steps, by straight lines between them.
std::vector<float> BezierSpline::measure(int steps, const std::function<float(int)>& tOfStep) const {
    std::vector<float> distances{0};
    Vector2 last = GetLocalPoint(0).xy();
    for (int step = 1; step <= steps; ++step) {
        const Vector2 next = GetLocalPoint(tOfStep(step)).xy();
        distances.push_back(distances.back() + length(next - std::exchange(last, next)));
    }
    return distances;
}

void BezierSpline::CalculateVertexPath() {
    const int steps = CurveCount() * StepsPerCurve;
    distances_ = measure(steps, [steps](int step) { return float(step) / float(steps); });
    // Reads the distances_ set just above, through SplineLength and GetTForDistance, so the order
    // matters.
    quantized_ = measure(int(Divide(SplineLength(), VertexPathMinDistance)),
                         [this](int step) { return GetTForDistance(VertexPathMinDistance * float(step)); });
}

float BezierSpline::GetTForDistance(float distance) const {
    if (distances_.size() < 2 || distance > SplineLength()) return 1;
    // Searching from the second entry on ensures that there is one before the result. With
    // distances 0, 1, 3 and a distance of 2, steps is 1.5 and t is 0.75.
    const auto end = std::lower_bound(distances_.begin() + 1, distances_.end(), distance), begin = end - 1;
    const float steps = float(begin - distances_.begin()) + Divide(distance - *begin, *end - *begin);
    return steps / float(distances_.size() - 1);
}

}  // namespace flat
