// A finger that pulls a map along. Let go, the map glides on a little, unless the finger has rested before.
#pragma once

#include "engine/base/math.h"

class MapPull {
public:
    void begin(Vector2 pixel);
    float follow(Vector2 pixel);  // how far it has gone since, on the ground below the camera
    void end() { isHeld_ = false; }
    void step();  // once a frame

    bool isHeld() const { return isHeld_; }
    float momentum() const { return momentum_; }  // what is left of its last movement

private:
    Vector2 pixel_;
    float momentum_ = 0;
    bool isHeld_ = false, hasMoved_ = false;
};
