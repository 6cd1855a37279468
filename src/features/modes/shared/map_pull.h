// Fingers that pull a map along. Let go, the map glides on a little, unless they have rested before.
#pragma once

#include "engine/canvas/pointer.h"

class MapPull {
public:
    void begin();
    float follow(const PointerEvent& event);  // how far the finger has gone on the ground below the camera
    void end() { fingers_ = std::max(fingers_ - 1, 0); }
    void step();  // once a frame

    bool isHeld() const { return fingers_ > 0; }
    float momentum() const { return momentum_; }  // how far they went in the last 60th of a second

private:
    int fingers_ = 0;
    float moved_ = 0, momentum_ = 0;  // in this frame; over the latest ones
};
