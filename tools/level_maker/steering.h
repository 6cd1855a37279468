// How a snake bends while it is being laid: in soft swings, in quarter turns, or ever more closely.
#pragma once

#include <array>

#include "engine/base/random.h"
#include "recipe.h"

class Steering {
public:
    // Angles to the left. What it would like best comes first; the others are for where that leads nowhere.
    using Choices = std::array<float, 4>;

    Steering(Bends bends, Random& random);

    // For the next stride, when so much of the snake is laid, from 0 to 1.
    Choices next(float laid);
    void take(float bend);

private:
    Choices swing();
    Choices turnCorners();
    Choices rollUp(float laid) const;

    const Bends bends_;
    Random& random_;
    float bend_ = 0, goal_;
    int untilTurn_ = 0;   // strides, until it wants to bend otherwise
    int cornerLeft_ = 0;  // strides of the present quarter turn
};
