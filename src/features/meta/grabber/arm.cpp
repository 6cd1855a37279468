/*
 * Keeps two lines for one arm: sparse bend points and the dense curve drawn along them. Each new
 * hand position changes the bend points and rebuilds the whole curve, while pulling back eats only
 * the curve from its end. An arm that has begun to pull back must therefore be replaced before it
 * grows again, or the full curve would return.
 */
#include "features/meta/grabber/arm.h"

#include "ui/tweens/bezier.h"

namespace Grabber {

Arm::Arm(Shape shape, Vector3 shoulder, Vector3 hand) : shape_(shape), points_{shoulder, hand} {
    shape_.segments = std::max(shape_.segments, 2);
    UpdateLine();
}

void Arm::AddPoint(Vector3 hand) {
    // The piece is measured before the new position counts. With a bendLength of 1 and a piece of
    // 0.9, a hand now 1.4 away still moves the last point; the next call then starts a new piece.
    if (distance(points_.back(), points_.end()[-2]) < shape_.bendLength)
        points_.back() = hand;
    else
        points_.push_back(hand);
    UpdateLine();
}

// Each bend gives the first half of a curve that starts where the last one ended.
void Arm::UpdateLine() {
    std::vector<Vector3>& curve = visiblePoints_;
    // The start is taken by value because callers pass curve.back(), which push_back may move in
    // memory.
    const auto addBend = [&](Vector3 start, Vector3 bend, Vector3 towards) {
        for (int i = 0; i < shape_.segments; ++i)
            curve.push_back(Bezier::GetPoint(start, bend, towards, 0.5f * float(i) / float(shape_.segments)));
    };
    if (points_.size() <= 2) {
        curve = points_;
        return;
    }
    const Vector3 hand = points_.back();
    curve = {points_.front()};
    for (std::size_t i = 1; i + 1 < points_.size(); ++i) addBend(curve.back(), points_[i], points_[i + 1]);
    // No point follows the hand, so the last piece is extended straight on to give this bend a
    // direction.
    addBend(curve.back(), hand, hand + (hand - points_.end()[-2]));
    curve.push_back(hand);

    for (int pass = 0; pass < shape_.smoothing; ++pass) {
        for (std::size_t i = 1; i + 1 < curve.size(); ++i)
            curve[i] = Bezier::GetPoint(curve[i - 1], curve[i], curve[i + 1], 0.5f);
    }
}

void Arm::pullBack(float length) {
    while (length > 0 && !isHome()) {
        Vector3& end = visiblePoints_.back();
        const Vector3 piece = end - visiblePoints_.end()[-2];
        if (length <= ::length(piece)) {
            end -= normalized(piece) * length;
            return;
        }
        // A piece shorter than the rest of the way goes whole: with 0.5 to go and a last piece of
        // 0.3, the next one loses 0.2. Repeated points have no length and cost nothing.
        length -= ::length(piece);
        visiblePoints_.pop_back();
    }
}

}  // namespace Grabber
