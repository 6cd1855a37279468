/*
 * Turns steps of the timeline into factors for tweens and calls for callbacks, by comparing the
 * times before and after each step with the tween's window.
 */
#include "ui/tweens/timeline_tween.h"

#include "engine/base/codec.h"

const std::string& TweenBase::tweenGuid() {
    if (tweenGuid_.empty()) ResetGuid();
    return tweenGuid_;
}

void TweenBase::ResetGuid() { tweenGuid_ = newGuid(); }

void TweenBase::UpdateTween(float time, float deltaTime) {
    const float start = TotalDelay(), end = End(), before = time - deltaTime;
    if (time <= start && before >= start) SetFactor(curveAt(0));
    if (time >= end && before <= end)
        SetFactor(curveAt(1));
    else if (start < time && time < end)
        SetFactor(curveAt((time - start) / (end - start)));
}

float TweenBase::curveAt(float progress) const {
    const float repeats = float(std::max(curveRepeats, 1));
    float position = progress * repeats;
    // Takes off whole rounds but leaves 1 at the end of each, so the last round finishes at 1, not
    // 0. With three repeats, progress 0.5 gives 1.5, then 0.5.
    if (position > 1) position -= std::ceil(position) - 1;
    return curve(position);
}

void TweenCallback::UpdateTween(float time, float deltaTime) {
    const float start = TotalDelay(), before = time - deltaTime;
    if (deltaTime > 0 && before <= start && start <= time) Forward();
    if (deltaTime < 0 && before >= start && start >= time) Backward();
}
