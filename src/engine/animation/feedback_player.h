// A little motion that answers something that happened: a bump, a gulp, a greeting.
#pragma once

#include "engine/animation/motion.h"

class FeedbackPlayer : public Behaviour {
public:
    // From the start, also when it is still playing. Does nothing while it is off.
    void play();
    void stop() { Motion::settle(playing_); }
    bool isPlaying() const { return playing_.isActive(); }

    Motion Feedback;
    bool PlaysWhenEnabled = false;
    FIELDS(Behaviour, Feedback, PlaysWhenEnabled)

protected:
    void whenEnabled() override {
        if (PlaysWhenEnabled) play();
    }
    void whenDisabled() override { stop(); }

private:
    Tween playing_;
};
