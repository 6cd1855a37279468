/*
 * Turns a time into the progress of a motion. Named shapes other than Linear come from a few
 * families that speed up, mirrored for slowing down and joined at half size for both; a drawn
 * curve or a function is called directly. Shapes are split by arithmetic and names are found by
 * counting, so the order of Shape, Family and the list of names must agree.
 */
#include "engine/core/ease.h"

#include <cmath>

#include "engine/base/math.h"
#include "engine/core/curve.h"

namespace {

Ease::Shape usualShape = Ease::OutQuad;

// The shapes as they speed up; slowing down is the same seen from the end.
enum Family { Sine, Quad, Cubic, Quart, Quint, Expo, Circ, Back, Elastic, Bounce };

float speedUp(Family family, float t, float overshoot) {
    switch (family) {
        case Sine: return 1 - std::cos(t * Pi / 2);
        case Quad: return t * t;
        case Cubic: return t * t * t;
        case Quart: return t * t * t * t;
        case Quint: return t * t * t * t * t;
        // The formula gives 2^-10 at 0, not quite nothing, so the start is set apart.
        case Expo: return t <= 0 ? 0 : std::exp2(10 * (t - 1));
        case Circ: return 1 - std::sqrt(std::max(0.f, 1 - t * t));
        case Back: return t * t * ((overshoot + 1) * t - overshoot);
        case Elastic:
            if (t <= 0 || t >= 1) return t;
            return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * Pi / 0.3f);
        case Bounce: {
            // Counts back from the end and picks one of four arcs by its middle and its low point.
            // For t = 0.5, left is 1.375, middle 1.5 and low 0.75, which gives 1 - (0.015625 +
            // 0.75) = 0.234375.
            const float left = (1 - t) * 2.75f;
            const float middle = left < 1 ? 0 : left < 2 ? 1.5f : left < 2.5f ? 2.25f : 2.625f;
            const float low = left < 1 ? 0 : left < 2 ? 0.75f : left < 2.5f ? 0.9375f : 0.984375f;
            return 1 - (7.5625f * (left - middle) * (left - middle) / (2.75f * 2.75f) + low);
        }
    }
    return t;
}

}  // namespace

const char* enumNames(Ease::Shape) {
    // Own is left out, so content can't ask for it by name.
    return "Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, "
           "InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, "
           "InCirc, OutCirc, InOutCirc, InBack, OutBack, InOutBack, InElastic, OutElastic, InOutElastic, "
           "InBounce, OutBounce, InOutBounce";
}

Ease::Ease(const Curve& curve) : shape_(Own), curve_(std::make_shared<Curve>(curve)) {}
Ease::Ease(std::function<float(float)> function)
    : shape_(Own), own_(std::make_shared<std::function<float(float)>>(std::move(function))) {}

float Ease::operator()(float time) const {
    if (shape_ == Linear) return time;
    if (shape_ == Own) return curve_ ? (*curve_)(time) : (*own_)(time);
    // OutBack is 23: 22 / 3 = 7 is Back, and 22 % 3 = 1 means slowing down. Own belongs to no
    // family and must be dealt with before this.
    const auto family = Family((shape_ - InSine) / 3);
    const auto up = [&](float t) { return speedUp(family, t, overshoot_); };
    switch ((shape_ - InSine) % 3) {
        case 0: return up(time);
        case 1: return 1 - up(1 - time);
        // Each half runs at double speed and half height: InOutQuad at 0.75 is 1 - 0.5 * 0.5 / 2 =
        // 0.875.
        default: return time < 0.5f ? up(2 * time) / 2 : 1 - up(2 - 2 * time) / 2;
    }
}

Ease::Shape Ease::usual() { return usualShape; }
void Ease::usual(Shape shape) { usualShape = shape; }

Ease Ease::fromJson(const Json& json) {
    // Takes the usual shape as it is now; a later change of it doesn't reach an Ease already made.
    if (json.isNull()) return {};
    if (json.isList()) return Curve::fromJson(json);
    if (const auto shape = enumValue(enumNames(Shape()), json.asText())) return Shape(*shape);
    throw JsonError("\"" + json.text() + "\" is no easing");
}

// A function of one's own has no text; the curve it makes comes close.
Json Ease::toJson() const {
    if (shape_ != Own) return std::string(enumName(enumNames(shape_), shape_));
    if (curve_) return curve_->toJson();
    std::vector<Vector2> points;
    for (int i = 0; i <= 16; ++i) points.push_back({float(i) / 16, (*own_)(float(i) / 16)});
    return Curve::through(points).toJson();
}
