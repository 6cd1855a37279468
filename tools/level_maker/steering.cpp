#include "steering.h"

#include "plane.h"

namespace {

constexpr float SharpestBend = Stride / 1.8f;
constexpr int Corner = 6;  // strides of a quarter turn

}  // namespace

Steering::Steering(Bends bends, Random& random)
    : bends_(bends), random_(random), goal_(random.chance(0.5f) ? 1.0f : -1.0f) {}

Steering::Choices Steering::next(float laid) {
    switch (bends_) {
        case Bends::Soft: return swing();
        case Bends::Square: return turnCorners();
        case Bends::Curled: return rollUp(laid);
    }
    return {};
}

void Steering::take(float bend) {
    bend_ = bend;
    if (bends_ != Bends::Square || bend == 0) return;
    if (cornerLeft_ == 0) cornerLeft_ = Corner;
    if (--cornerLeft_ == 0) untilTurn_ = random_.integer(4, 16);
}

// The bend drifts towards a goal that changes sides now and then. Where that leads nowhere, the snake goes
// straight on or turns away.
Steering::Choices Steering::swing() {
    if (--untilTurn_ < 0) {
        goal_ = -std::copysign(random_.real(0.35f, 1), goal_) * SharpestBend;
        untilTurn_ = random_.chance(0.2f) ? random_.integer(16, 30) : random_.integer(6, 15);
    }
    const float away = std::copysign(SharpestBend, bend_);
    return {lerp(bend_, goal_, 0.4f), bend_ * 0.4f, away, -away * 0.7f};
}

// All to one side: two that turn both ways and cross each other would make a hooked cross.
Steering::Choices Steering::turnCorners() {
    const float turn = std::copysign(std::tan(FullTurn / 4 / Corner), goal_);
    const bool isTurning = cornerLeft_ > 0 || --untilTurn_ < 0;
    return {isTurning ? turn : 0, turn, turn, turn};
}

Steering::Choices Steering::rollUp(float laid) const {
    const float roll = std::copysign(SharpestBend * std::min(0.15f + laid * laid, 1.0f), goal_);
    return {roll, roll * 0.6f, 0, 0};
}
