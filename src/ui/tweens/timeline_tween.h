// What stands on the timeline of a TweenAnimation: things that happen inside their own window of time.
//
// A window begins `delay` seconds after the start of the timeline, or after the end of the tween that it is
// linked to. Inside it the curve turns the progress from 0 to 1 into the factor that the tween shows.
#pragma once

#include "engine/core/curve.h"
#include "engine/core/event.h"
#include "engine/core/fields.h"

class TweenBase : public Record {
public:
    Curve curve = Curve::linear();
    std::int32_t curveRepeats = 1;  // within the window
    bool isSelected = false;        // plays on while the others are muted
    std::string LinkedTweenGuid;
    float LinkedTweenDelay = 0;  // from the start of the timeline; follows from the links
    bool IsDirty = false;        // the links must be followed anew

    float Delay() const { return delay_; }
    void Delay(float seconds) {
        delay_ = seconds;
        IsDirty = true;
    }
    virtual float Duration() const { return duration_; }
    virtual void Duration(float seconds) {
        duration_ = seconds;
        IsDirty = true;
    }
    float TotalDelay() const { return delay_ + LinkedTweenDelay; }
    float End() const { return TotalDelay() + Duration(); }

    // Its identity, made when it is first asked for.
    const std::string& tweenGuid();
    void ResetGuid();

    virtual void SetFactor(float) {}
    // The timeline has come to `time` from `deltaTime` before. A window that was jumped over ends in its last
    // state, or backwards in its first.
    virtual void UpdateTween(float time, float deltaTime);

    FIELDS(Record, delay_, duration_, curve, curveRepeats, isSelected, tweenGuid_, LinkedTweenGuid)

private:
    float curveAt(float progress) const;

    float delay_ = 0, duration_ = 0;
    std::string tweenGuid_;
};

// Calls when the timeline passes its start.
class TweenCallback final : public TweenBase {
public:
    Event<> Forward, Backward;

    void UpdateTween(float time, float deltaTime) override;

    FIELDS(TweenBase)
};
