/*
 * Decides when an attention motion runs and gives each kind its own way to start and stop.
 * Requests from outside and from the object being enabled or disabled go through Toggle, which
 * calls Initialize once and then StartAnimation or StopAnimation. The kinds keep their loop in
 * motion_ and kill it before starting anew, so loops don't pile up.
 */
#include "ui/motions/ui_animation.h"

void UiAnimation::Toggle(bool active) {
    isActive_ = active;
    // The first call goes on even if nothing changes, so that a stop at the outset hides a stripe
    // or bubble left visible.
    if (std::exchange(isInitialized_, true)) {
        if (active == isPlaying_) return;
    } else {
        Initialize();
    }
    // An inactive object doesn't count as playing, so the later Toggle from whenEnabled isn't
    // turned away as a repeat.
    isPlaying_ = active && object().activeInHierarchy();
    if (isPlaying_ && !isForceDisabled_)
        StartAnimation();
    else
        StopAnimation();
}

void Toggle(const UiAnimations& animations, bool active) {
    for (const Ref<UiAnimation>& animation : animations) animation->Toggle(active);
}

// --- the glint ---

void UiGlint::StartAnimation() {
    UiRect& stripe = *glintStripe_;
    stripe.object().active(true);
    motion_.kill();
    const float width = stripe.sizeDelta().x;
    // While the anchor runs from start to end, the offset runs from -width to width: for a width
    // of 100 it is -100, 0 and 100 at the start, middle and end.
    const auto place = [&stripe, width, from = startAnchor_, to = endAnchor_](float way) {
        const Vector2 anchor = lerp(from, to, way);
        stripe.anchorMin(anchor);
        stripe.anchorMax(anchor);
        stripe.anchoredPosition({lerp(-width, width, way), 0});
    };
    // Placed before the wait of 0.9 seconds, or the stripe would show where an earlier sweep
    // stopped.
    place(0);
    motion_ = TweenSequence(this)
                  .interval(0.9f)
                  .append(Tween::value<float>(&stripe, 0, 1, 0.5f, place).ease(Ease::Linear))
                  .loops();
}

void UiGlint::StopAnimation() {
    motion_.kill();
    glintStripe_->object().active(false);
}

// --- the bubble ---

void UiNotification::Initialize() { startPosition_ = notificationBubble_->anchoredPosition(); }

void UiNotification::StartAnimation() {
    UiRect& bubble = *notificationBubble_;
    bubble.object().active(true);
    bubble.anchoredPosition(startPosition_);
    bubble.object().localRotation({});
    motion_.kill();
    // The steps add up to 1.2 seconds and end upright at the starting place, so the loop joins
    // without a jump.
    TweenSequence hop(this);
    hop.append(Tween::moveAnchored(bubble, startPosition_ + Vector2(0, 30), 0.3f).onlyY());
    hop.append(Tween::rotate(bubble, {0, 0, 10}, 0.1f));
    hop.append(Tween::rotate(bubble, {0, 0, -10}, 0.2f));
    hop.append(Tween::rotate(bubble, {0, 0, 10}, 0.2f));
    hop.append(Tween::rotate(bubble, {}, 0.1f));
    hop.append(Tween::moveAnchored(bubble, startPosition_, 0.3f).onlyY());
    motion_ = hop.loops();
}

void UiNotification::StopAnimation() {
    motion_.kill();
    notificationBubble_->object().active(false);
}

// --- sizes ---

void UiScaleAnimation::Initialize() { restingScale_ = object().localScale(); }

void UiScaleAnimation::StartAnimation() {
    object().localScale(restingScale_);
    motion_.kill();
    motion_ = motion(restingScale_);
}

void UiScaleAnimation::StopAnimation() {
    motion_.kill();
    // Already at rest, as on a first Toggle(false), it needs no motion. Otherwise an active object
    // eases back, while an inactive one gets its scale at once.
    if (object().localScale() == restingScale_) return;
    if (object().activeInHierarchy())
        motion_ = Tween::scale(*this, restingScale_, secondsToRest()).ease(Ease::InOutSine);
    else
        object().localScale(restingScale_);
}

Tween UiPulse::motion(Vector3 restingScale) {
    // One round takes 1.07 seconds and ends at the resting scale, where the next begins.
    return TweenSequence(this)
        .interval(0.07f)
        .append(Tween::scale(*this, restingScale * 0.95f, 0.3f).ease(Ease::InOutSine))
        .interval(0.1f)
        .append(Tween::scale(*this, restingScale, 0.6f).ease(Ease::InOutSine))
        .loops();
}

Tween UiScaleBounce::motion(Vector3 restingScale) {
    return Tween::scale(*this, restingScale * ScaleMultiplier, AnimationDuration)
        .ease(Ease::InOutSine)
        .yoyo();
}
