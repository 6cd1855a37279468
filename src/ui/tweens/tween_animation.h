// A timeline of tweens that a template carries, played forwards and backwards.
//
//     "TweenAnimation": {"playOnAwake": true, "tweens": [
//         {"type": "PropertyTween", "what": "TweenLocalScale", "target": "Star", "endValue": 1,
//          "duration": 0.4},
//         {"type": "PropertyTween", "what": "TweenCanvasGroupFade", "target": "Text", "endValue": 1,
//          "delay": 0.2, "duration": 0.3}
//     ]}
//
// It runs exactly while it is enabled: playing enables it, and it disables itself at its end. A template that
// isn't to run by itself says "enabled": false.
#pragma once

#include "engine/scene/behaviour.h"
#include "ui/tweens/timeline_tween.h"

enum class LoopType : std::int32_t { None, Loop, PingPong };
inline const char* enumNames(LoopType) { return "None, Loop, PingPong"; }

class TweenAnimation : public Behaviour {
public:
    using Tweens = std::vector<std::shared_ptr<TweenBase>>;
    using Callback = std::function<void()>;

    Tweens tweens;
    float duration = 0;                         // seconds
    bool allowCustomAnimationDuration = false;  // may be longer than its tweens
    float timeSpeedMultiplier = 1;
    bool ignoreTimeScale = false;
    bool playOnAwake = false;
    LoopType lootType = LoopType::None;
    float currentTime = 0;
    std::int32_t directionMultiplier = 1;  // -1: backwards
    bool muteNonSelectedTweens = false;

    Event<> OnPlayForwardFinished, OnPlayBackwardFinished;

    // From the start, or at once at the end.
    void Play(bool animated = true, bool muteNonSelected = false) { play(1, animated, muteNonSelected); }
    void Play(Callback onFinished);  // once, when this or a later run has finished
    void PlayBackward(bool animated = true, bool muteNonSelected = false) {
        play(-1, animated, muteNonSelected);
    }
    void PlayBackward(Callback onFinished);
    void SetOnFinishedCallback(Callback onFinished) { onFinished_ = std::move(onFinished); }
    void Pause() { enabled(false); }
    void Resume();
    // Waits before it moves; the last call counts.
    TweenAnimation& AddDelay(float seconds);

    void SetTime(float time, float deltaTime);
    void EnsureDuration();
    void RecalculateDelays();
    bool HasDirtyTweens() const;
    TweenBase* GetTweenById(std::string_view guid) const;
    // The second one begins when the first has ended. False when that would close a circle.
    bool SetTweenLink(TweenBase& main, TweenBase& dependant);

    bool IsInStartState() const { return currentTime < 0.001f && !enabled(); }
    bool IsInEndState() const { return currentTime > 0.999f * duration && !enabled(); }

    FIELDS(Behaviour, tweens, duration, allowCustomAnimationDuration, timeSpeedMultiplier, ignoreTimeScale,
           playOnAwake, lootType, currentTime, directionMultiplier, muteNonSelectedTweens)

protected:
    void whenCreated() override;
    void eachStep() override;

private:
    enum class Order { EarlyEndsFirst, LateEndsFirst };
    Tweens sorted(Order order) const;
    void setTime(const Tweens& tweens, float time, float deltaTime) const;
    void play(int direction, bool animated, bool muteNonSelected);
    void finish(float delta);
    void startNextCycle();
    void followLinks(TweenBase& tween) const;

    float animationDelay_ = 0;
    Callback onFinished_;
    std::uint32_t plays_ = 0;
};

// Another animation, played as a part of this one.
class ChildAnimationTween final : public TweenBase {
public:
    Ref<TweenAnimation> ChildAnimation;

    float Duration() const override;
    void Duration(float seconds) override;
    void SetFactor(float factor) override;

    FIELDS(TweenBase, ChildAnimation)
};
