// How a motion spreads over its time: from 0 at its start to 1 at its end, and sometimes beyond in between.
//
// An Ease is one of the usual shapes, a curve that somebody drew, or any function of the time from 0 to 1.
// Content names a shape ("OutBack") or gives the keys of a curve.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

class Curve;
class Json;

class Ease {
public:
    enum Shape : std::uint8_t {
        Linear,
        InSine,
        OutSine,
        InOutSine,
        InQuad,
        OutQuad,
        InOutQuad,
        InCubic,
        OutCubic,
        InOutCubic,
        InQuart,
        OutQuart,
        InOutQuart,
        InQuint,
        OutQuint,
        InOutQuint,
        InExpo,
        OutExpo,
        InOutExpo,
        InCirc,
        OutCirc,
        InOutCirc,
        InBack,
        OutBack,
        InOutBack,
        InElastic,
        OutElastic,
        InOutElastic,
        InBounce,
        OutBounce,
        InOutBounce,
        Own
    };

    Ease(Shape shape = usual()) : shape_(shape) {}
    // How far back shapes swing out: 1.70158 is a tenth of the way.
    Ease(Shape shape, float overshoot) : shape_(shape), overshoot_(overshoot) {}
    Ease(const Curve& curve);
    Ease(std::function<float(float)> function);

    float operator()(float time) const;

    // What everything takes that doesn't say otherwise.
    static Shape usual();
    static void usual(Shape shape);

    static Ease fromJson(const Json& json);
    Json toJson() const;

private:
    Shape shape_;
    float overshoot_ = 1.70158f;
    std::shared_ptr<const std::function<float(float)>> own_;
    std::shared_ptr<const Curve> curve_;
};
const char* enumNames(Ease::Shape);
