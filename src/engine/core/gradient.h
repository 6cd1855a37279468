// Colours along a way from 0 to 1; level before the first and after the last.
#pragma once

#include <vector>

#include "engine/core/fields.h"

struct GradientKey : Record {
    float Time = 0;
    Color Value;

    GradientKey() = default;
    GradientKey(float time, Color value) : Time(time), Value(value) {}
    FIELDS(Record, Time, Value)
};

class Gradient {
public:
    Gradient() = default;  // white
    Gradient(std::vector<GradientKey> keys);
    Gradient(Color from, Color to) : Gradient({{0, from}, {1, to}}) {}

    Color operator()(float time) const;
    const std::vector<GradientKey>& keys() const { return keys_; }

    // A list of keys, or just of colours at equal distances.
    static Gradient fromJson(const Json& json);
    Json toJson() const;

private:
    std::vector<GradientKey> keys_;
};
