// Plays named motions of an object and what is below it; what they look like is content.
//
//     "StateAnimator": {"Start": "Idle", "States": {
//         "Idle": {"Loops": -1, "Yoyo": true, "Parts": [{"What": "Scale", "To": 1.05, "Seconds": 0.8}]},
//         "Capture": {"Parts": [{"What": "PunchScale", "To": 0.3, "Seconds": 0.4}]}
//     }}
//
// One motion plays at a time; a new one finds everything at rest. When a motion has ended, the last one that
// goes on for ever, or else the start state, takes over again.
#pragma once

#include <map>
#include <string>

#include "engine/animation/motion.h"

class StateAnimator : public Behaviour {
public:
    // Plays the state of that name; nothing happens when there is none or the animator is off.
    void play(std::string_view state);
    void trigger(std::string_view state) { play(state); }
    // A state that holds while something is true; "!isOn" is what plays when isOn ceases.
    void set(std::string_view state, bool isTrue);
    // "Offset" is the number that it knows: how many seconds into their first round endless motions begin, so
    // that many alike don't move in step.
    void setNumber(std::string_view name, float value);
    const std::string& state() const { return state_; }

    std::map<std::string, Motion, std::less<>> States;
    std::string Start;
    FIELDS(Behaviour, States, Start)

protected:
    void whenEnabled() override;
    void whenDisabled() override;

private:
    std::string state_, resting_;
    float offset_ = 0;
    Tween motion_;
};
