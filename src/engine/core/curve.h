// A curve through keys, as one draws it: each key has a slope on either side and, where it wants one, a
// weight that says how far that slope reaches. Before the first key and after the last the curve is level.
#pragma once

#include <vector>

#include "engine/core/fields.h"

struct CurveKey : Record {
    float Time = 0, Value = 0;
    float InSlope = 0, OutSlope = 0;
    float InWeight = 0, OutWeight = 0;  // as parts of the way to the neighbour; 0: a third, the usual

    CurveKey() = default;
    CurveKey(float time, float value, float inSlope = 0, float outSlope = 0)
        : Time(time), Value(value), InSlope(inSlope), OutSlope(outSlope) {}
    FIELDS(Record, Time, Value, InSlope, OutSlope, InWeight, OutWeight)
};

class Curve {
public:
    Curve() = default;  // 0 everywhere
    Curve(std::vector<CurveKey> keys);
    static Curve linear(float fromTime = 0, float fromValue = 0, float toTime = 1, float toValue = 1);
    static Curve easeInOut(float fromTime = 0, float fromValue = 0, float toTime = 1, float toValue = 1);
    static Curve constant(float value);
    // Slopes that lead smoothly from point to point without swinging out.
    static Curve through(const std::vector<Vector2>& points);

    float operator()(float time) const;
    const std::vector<CurveKey>& keys() const { return keys_; }
    float duration() const { return keys_.empty() ? 0 : keys_.back().Time; }

    // A list of keys; "[0, 1], [0.5, 2]" are points that the curve passes smoothly.
    static Curve fromJson(const Json& json);
    Json toJson() const;

private:
    std::vector<CurveKey> keys_;
};
