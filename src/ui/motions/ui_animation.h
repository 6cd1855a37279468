// Small motions that a control shows while it wants attention: a button plays its own while it is enabled.
//
// What the owner asked for and what happens are two things: asked for while the object is inactive, an
// animation starts with the object. One that ran when its object went inactive stays off until it is asked
// for again.
#pragma once

#include "engine/scene/tween.h"

class UiAnimation : public Behaviour {
public:
    void Play() { Toggle(true); }
    void Stop() { Toggle(false); }
    void Toggle(bool active);
    bool Active() const { return isActive_; }
    // Keeps it from starting, from the next call on that changes something.
    void SetForceDisabled(bool isForceDisabled) { isForceDisabled_ = isForceDisabled; }

    FIELDS(Behaviour)

protected:
    void whenEnabled() override { Toggle(isActive_); }
    void whenDisabled() override { Toggle(false); }

    virtual void Initialize() {}  // once, before all else
    virtual void StartAnimation() = 0;
    virtual void StopAnimation() = 0;

    Tween motion_;

private:
    bool isInitialized_ = false, isActive_ = false, isPlaying_ = false, isForceDisabled_ = false;
};

using UiAnimations = std::vector<Ref<UiAnimation>>;
void Toggle(const UiAnimations& animations, bool active);

// A stripe of light that sweeps across.
class UiGlint final : public UiAnimation {
public:
    FIELDS(UiAnimation, glintStripe_, startAnchor_, endAnchor_)

protected:
    void StartAnimation() override;
    void StopAnimation() override;

private:
    Ref<UiRect> glintStripe_;
    Vector2 startAnchor_{0, 1}, endAnchor_{1, 0};
};

// A bubble that hops and wiggles.
class UiNotification final : public UiAnimation {
public:
    FIELDS(UiAnimation, notificationBubble_)

protected:
    void Initialize() override;
    void StartAnimation() override;
    void StopAnimation() override;

private:
    Ref<UiRect> notificationBubble_;
    Vector2 startPosition_;
};

// Those that change the object's size and give it back.
class UiScaleAnimation : public UiAnimation {
public:
    FIELDS(UiAnimation)

protected:
    void Initialize() override;
    void StartAnimation() final;
    void StopAnimation() final;
    virtual Tween motion(Vector3 restingScale) = 0;
    virtual float secondsToRest() const = 0;

private:
    Vector3 restingScale_;
};

class UiPulse final : public UiScaleAnimation {
public:
    FIELDS(UiScaleAnimation)

protected:
    Tween motion(Vector3 restingScale) override;
    float secondsToRest() const override { return 0.6f; }
};

class UiScaleBounce final : public UiScaleAnimation {
public:
    float ScaleMultiplier = 1.1f;
    float AnimationDuration = 0.6f;  // seconds, one way
    FIELDS(UiScaleAnimation, ScaleMultiplier, AnimationDuration)

protected:
    Tween motion(Vector3 restingScale) override;
    float secondsToRest() const override { return AnimationDuration; }
};
