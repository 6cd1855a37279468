/*
 * Keeps a chain of cubic curves and finds places on it by distance. Neighbouring curves share an
 * anchor, and each anchor has a mode that ties the handles on its two sides together. Lookups turn
 * a fraction of the total length into a curve and a parameter on it, using the stored lengths, so
 * these have to be measured before a lookup. Editing moves points, lets EnforceMode set the
 * opposite handle, and closeLoop joins the ends where the chain is a ring.
 */
#include "ui/tweens/bezier_spline.h"

#include "ui/tweens/bezier.h"

void BezierSpline::whenCreated() {
    // A chain needs three points for each curve and one more, and a mode for each anchor: two
    // curves have 7 points and 3 modes. The points are brought to size first, because the modes
    // are counted from the curves.
    points_.resize(std::size_t(std::max(CurveCount(), 1)) * 3 + 1);
    modes_.resize(std::size_t(CurveCount()) + 1);
    RecalculateCurveLengths();
}

// --- along the chain ---

void BezierSpline::measure(std::variant<float, int> precisionOrPieces) {
    lengths_.clear();
    totalLength_ = 0;
    // Steps by three because the end of one curve is the start of the next: with 7 points, i is 0
    // and 3. The sum on the left avoids an unsigned subtraction that would wrap on a short list.
    for (std::size_t i = 0; i + 3 < points_.size(); i += 3) {
        const Vector3* p = &points_[i];
        const auto lengthBy = [p](auto how) { return Bezier::GetBezierLength(p[0], p[1], p[2], p[3], how); };
        // The type held in the variant selects the overload: a float is a precision, an int a
        // number of pieces.
        lengths_.push_back(std::visit(lengthBy, precisionOrPieces));
        totalLength_ += lengths_.back();
    }
}

// The speed along the curve, summed up by a quadrature of three points.
float BezierSpline::ArcLength(float t, int curve) const {
    constexpr float Nodes[][2] = {{-0.7745966f, 0.5555556f}, {0, 0.8888889f}, {0.7745966f, 0.5555556f}};
    const Vector3* p = &points_[std::size_t(curve) * 3];
    float sum = 0;
    for (const auto& [node, weight] : Nodes) {
        // Maps the nodes from -1..1 to 0..t. For t = 1 the speed is taken at about 0.113, 0.5 and
        // 0.887.
        sum += weight * length(Bezier::GetFirstDerivative(p[0], p[1], p[2], p[3], t * (node + 1) / 2));
    }
    // The weights add up to 2, so half of t scales the sum: a constant speed of 10 gives 10 for
    // the whole curve.
    return sum * t / 2;
}

// Which curve the place lies on, and the parameter at which that curve has the length that is left: Newton's
// steps, kept between the bounds that are known so far.
BezierSpline::Place BezierSpline::at(float t) const {
    // Beyond the end it starts again, so 2.25 becomes 0.25, while 1 itself, with a little room for
    // rounding, stays the end.
    if (t > 1 + 1e-6f) t -= std::trunc(t);
    float rest = std::max(t, 0.0f) * totalLength_;
    int curve = 0;
    // With lengths 10 and 30 and t = 0.5, rest is 20; the first curve takes 10, and 10 are left on
    // the second. The last curve is never passed, so rounding can't lead beyond the chain.
    for (; curve + 1 < CurveCount() && rest > lengths_[std::size_t(curve)]; ++curve) {
        rest -= lengths_[std::size_t(curve)];
    }
    const Vector3* p = &points_[std::size_t(curve) * 3];
    const float whole = ArcLength(1, curve);
    // A curve without length has nothing to search and would divide by zero below.
    if (whole <= 0) return {p, 0};
    // The first guess treats the speed as even: 10 left of 30 starts at about 0.33.
    float lower = 0, upper = 1, place = std::min(rest / whole, 1.0f);
    for (int i = 0; i < 100; ++i) {
        const float difference = ArcLength(place, curve) - rest;
        if (std::abs(difference) < 0.001f) break;
        (difference > 0 ? upper : lower) = place;
        const float speed = length(Bezier::GetFirstDerivative(p[0], p[1], p[2], p[3], place));
        // Where the curve stands still there is no slope to divide by; -1 lies outside the bounds
        // and forces the halving in the next line.
        const float next = speed > 0 ? place - difference / speed : -1;
        place = next > lower && next < upper ? next : (lower + upper) / 2;
    }
    // The pointer leads into points_, so it holds only until the points are next changed.
    return {p, place};
}

Vector3 BezierSpline::GetWorldPoint(float t) const {
    const auto [p, place] = at(t);
    // Distances are measured in the spline's own space; only the finished point is taken to the
    // world.
    return object().toWorld(Bezier::GetPoint(p[0], p[1], p[2], p[3], place));
}

Vector3 BezierSpline::GetWorldDirection(float t) const {
    const auto [p, place] = at(t);
    return normalized(object().directionToWorld(Bezier::GetFirstDerivative(p[0], p[1], p[2], p[3], place)));
}

void SplineMover::SetFactor(float factor) {
    // The factor runs over a part of the spline: from 0.2 to 0.6, a factor of 0.5 gives 0.4.
    const float place = lerp(startValue, endValue, factor);
    target->position(Spline->GetWorldPoint(place));
    if (!AlignWithPath) return;
    const Vector3 axis = AlignVector == ::AlignVector::Forward ? Forward
                         : AlignVector == ::AlignVector::Up    ? Up
                                                               : Right;
    target->rotation(Quaternion::fromTo(axis, Spline->GetWorldDirection(place)));
}

// --- changing it ---

void BezierSpline::Reset() {
    // Divided by the scale so that the curve is 10 units long in the world: at a scale of 2 its
    // local points lie at 0, 2, 3 and 5.
    const Vector3 unit = Right / object().scale().x;
    points_ = {{}, unit * 4, unit * 6, unit * 10};
    modes_.assign(2, BezierControlPointMode::Free);
    RecalculateCurveLengths();
}

void BezierSpline::SetControlPoint(int index, Vector3 point) {
    std::vector<Vector3>& points = points_;
    if (index % 3 == 0) {
        const Vector3 way = point - points[std::size_t(index)];
        const bool isFirst = index == 0, isLast = index == ControlPointCount() - 1;
        // An anchor takes its handles along, so the shape around it is kept. At the open ends one
        // of the two handles doesn't exist; in a loop both do.
        if (loop_ || !isFirst) points[std::size_t(handleBefore(index))] += way;
        if (loop_ || !isLast) points[std::size_t(handleAfter(index))] += way;
        // In a loop the first and last points are the same place and must move together.
        if (loop_ && (isFirst || isLast)) points.front() = points.back() = point;
    }
    points[std::size_t(index)] = point;
    EnforceMode(index);
}

void BezierSpline::SetControlPointMode(int index, BezierControlPointMode mode) {
    modes_[modeOf(index)] = mode;
    // The shared anchor of a loop has a mode at each end of the list, and the two must agree.
    if (loop_ && modeOf(index) == 0) modes_.back() = mode;
    if (loop_ && modeOf(index) == modes_.size() - 1) modes_.front() = mode;
    EnforceMode(index);
}

// Puts the handle across the anchor where the mode wants it.
void BezierSpline::EnforceMode(int index) {
    const int anchor = int(modeOf(index)) * 3;
    const BezierControlPointMode mode = modes_[modeOf(index)];
    if (mode == BezierControlPointMode::Free || isOpenEnd(anchor)) return;
    int leading = handleBefore(anchor), following = handleAfter(anchor);
    // The handle on the side of the changed point leads and the other follows; for the anchor
    // itself, the one before it leads.
    if (index > anchor) std::swap(leading, following);
    const Vector3 middle = points_[std::size_t(anchor)];
    Vector3 across = middle - points_[std::size_t(leading)];
    Vector3& handle = points_[std::size_t(following)];
    // Aligned keeps the follower's own distance. With the anchor at 0, the leader at -2 and the
    // follower 5 away, it goes to 5; otherwise it mirrors the leader and goes to 2.
    if (mode == BezierControlPointMode::Aligned) across = normalized(across) * distance(middle, handle);
    handle = middle + across;
    RecalculateCurveLengths();
}

void BezierSpline::AddCurve(Vector3 firstHandle, Vector3 secondHandle, Vector3 anchor) {
    points_.insert(points_.end(), {firstHandle, secondHandle, anchor});
    modes_.push_back(modes_.back());
    closeLoop();
}

void BezierSpline::RemoveCurve(int curve) {
    // The last remaining curve can't be removed.
    if (CurveCount() < 2) return;
    // Takes out the curve's two handles and its end anchor. The minimum lets Loop pass
    // CurveCount() to mean the last curve.
    const auto first = points_.begin() + std::min(curve, CurveCount() - 1) * 3 + 1;
    points_.erase(first, first + 3);
    modes_.pop_back();
    EnforceMode(ControlPointCount() - 4);
    closeLoop();
}

void BezierSpline::RemoveCurvePoint(int index) {
    if (CurveCount() < 2) return;
    const int last = ControlPointCount() - 3;
    // An inner anchor goes with the handles on both sides: of 7 points, index 3 removes 2 to 4.
    // The first anchor takes 0 to 2 and the last 4 to 6.
    const auto first = points_.begin() + (index < last ? std::max(index - 1, 0) : last);
    points_.erase(first, first + 3);
    modes_.erase(modes_.begin() + std::ptrdiff_t(modeOf(index)));
    RecalculateCurveLengths();
}

void BezierSpline::Loop(bool loop) {
    if (loop_ == loop) return;
    loop_ = loop;
    // The curve that closed the ring is the last one. loop_ is already false here, so closeLoop
    // doesn't join the ends again.
    if (!loop) return RemoveCurve(CurveCount());
    const Vector3 first = points_.front(), last = points_.back();
    // The closing curve begins as a straight line: from 10 back to 0 its handles stand at 6 and 4.
    AddCurve(lerp(last, first, 0.4f), lerp(last, first, 0.6f), first);
}

void BezierSpline::closeLoop() {
    if (loop_) {
        points_.back() = points_.front();
        modes_.back() = modes_.front();
        EnforceMode(0);
    }
    // Needed even after EnforceMode, which returns without measuring when the mode is Free.
    RecalculateCurveLengths();
}
