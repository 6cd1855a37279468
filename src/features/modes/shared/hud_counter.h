// A limit above the board. It counts up as its level begins, and follows the game from then on.
#pragma once

#include "engine/scene/tween.h"
#include "ui/controls/ui_button.h"

class HudCounter {
public:
    struct Unit {
        std::string (*text)(float value);
        bool isMoves;  // they knock at each change
    };
    static const Unit Moves, Seconds;

    // In seconds: it waits, grows to its size, and then counts.
    struct Entrance {
        float delay, growing;
    };
    static constexpr Entrance Quick{0.2f, 0}, Slow{0.5f, 0.5f};

    explicit HudCounter(Unit unit) : unit_(unit) {}

    void reveal(UiLabel& label, float value, Entrance entrance);
    void change(float value);  // ends the counting, once that has begun

private:
    void show(float value);
    void rest();

    const Unit unit_;
    Ref<UiLabel> label_;
    float value_ = 0;
    bool hasBegun_ = false;
    Tween counting_, knock_;
};

// A short shrinking, with which a figure draws the eye.
Tween knock(TweenTarget target, float seconds);
