/*
 * Evaluates a curve through keys and builds such curves from numbers, points or content. The
 * constructor sorts the keys by time, and evaluation relies on that order to find the two keys
 * around a time and blend between them. Written keys carry their slopes and weights, so reading
 * them back needs no slopes worked out anew, as bare points do.
 */
#include "engine/core/curve.h"

#include <algorithm>

#include "engine/base/json.h"

Curve::Curve(std::vector<CurveKey> keys) : keys_(std::move(keys)) {
    // The sort is stable, so two keys at one time keep the order in which they were given and make
    // a step: with times 0, 1, 1, 2 the curve arrives at the first key at 1 and goes on from the
    // second.
    std::stable_sort(keys_.begin(), keys_.end(),
                     [](const CurveKey& a, const CurveKey& b) { return a.Time < b.Time; });
}

Curve Curve::linear(float fromTime, float fromValue, float toTime, float toValue) {
    // Ends at one time would divide by zero; they get level slopes instead.
    const float slope = toTime > fromTime ? (toValue - fromValue) / (toTime - fromTime) : 0;
    return Curve({{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}});
}
Curve Curve::easeInOut(float fromTime, float fromValue, float toTime, float toValue) {
    // The keys' slopes are 0, so the motion starts and stops gently: with the default ends, time
    // 0.25 gives 0.15625.
    return Curve({{fromTime, fromValue}, {toTime, toValue}});
}
Curve Curve::constant(float value) { return Curve({{0, value}}); }

// The slope at a point is the harmonic mean of those to its neighbours, and none at a peak.
Curve Curve::through(const std::vector<Vector2>& points) {
    Curve curve;
    for (Vector2 point : points) curve.keys_.emplace_back(point.x, point.y);
    // The constructor sorts the points; the slopes below are taken between neighbours in time and
    // need that first.
    curve = Curve(std::move(curve.keys_));
    const auto slopeAfter = [&](std::size_t i) {
        const CurveKey &a = curve.keys_[i], &b = curve.keys_[i + 1];
        return b.Time > a.Time ? (b.Value - a.Value) / (b.Time - a.Time) : 0;
    };
    const std::size_t count = curve.keys_.size();
    for (std::size_t i = 0; count > 1 && i < count; ++i) {
        // An end has one neighbour, whose slope counts for both sides. Slopes 1 and 3 give 2 * 3 /
        // 4 = 1.5; a flat side or a change of sign gives 0.
        const float before = slopeAfter(i ? i - 1 : 0), after = slopeAfter(std::min(i, count - 2));
        const float slope = before * after > 0 ? 2 * before * after / (before + after) : 0;
        curve.keys_[i].InSlope = curve.keys_[i].OutSlope = slope;
    }
    return curve;
}

// Between two keys lies a Bézier arc. Without weights its handles reach a third of the way, and then the time
// runs evenly along it; otherwise the place that has this time is searched.
static float between(const CurveKey& a, const CurveKey& b, float time) {
    const float length = b.Time - a.Time;
    if (length <= 0) return a.Value;
    const float outWeight = a.OutWeight > 0 ? std::min(a.OutWeight, 1.f) : 1 / 3.f;
    const float inWeight = b.InWeight > 0 ? std::min(b.InWeight, 1.f) : 1 / 3.f;
    const auto bezier = [](float p1, float p2, float p3, float t) {  // from 0
        const float s = 1 - t;
        return 3 * s * s * t * p1 + 3 * s * t * t * p2 + t * t * t * p3;
    };
    const float wanted = (time - a.Time) / length;
    float t = wanted;
    if (a.OutWeight > 0 || b.InWeight > 0) {
        float low = 0, high = 1;
        // Weights are cut to 1, so time never runs backwards along the arc and halving finds the
        // place. Twenty rounds narrow it to about a millionth.
        for (int i = 0; i < 20; ++i) {
            t = (low + high) / 2;
            (bezier(outWeight, 1 - inWeight, 1, t) < wanted ? low : high) = t;
        }
    }
    const float rise = b.Value - a.Value;
    return a.Value + bezier(a.OutSlope * outWeight * length, rise - b.InSlope * inWeight * length, rise, t);
}

float Curve::operator()(float time) const {
    if (keys_.empty()) return 0;
    const auto after = std::upper_bound(keys_.begin(), keys_.end(), time,
                                        [](float t, const CurveKey& key) { return t < key.Time; });
    if (after == keys_.begin()) return keys_.front().Value;
    if (after == keys_.end()) return keys_.back().Value;
    return between(after[-1], *after, time);
}

Curve Curve::fromJson(const Json& json) {
    if (json.isNumber()) return constant(float(json.asNumber()));
    if (!json.isList() && !json.isNull()) throw JsonError("\"" + json.text() + "\" is no curve");
    std::vector<CurveKey> keys;
    std::vector<Vector2> points;
    for (const Json& item : json.items()) {
        if (item.isList()) {
            points.push_back({float(item[0].asNumber()), float(item[1].asNumber())});
        } else {
            // Members that the content leaves out keep the defaults of a new key.
            read(keys.emplace_back(), item);
        }
    }
    return points.empty() ? Curve(std::move(keys)) : through(points);
}

Json Curve::toJson() const {
    Json::List list;
    for (const CurveKey& key : keys_) list.push_back(write(key));
    return list;
}
