/*
 * Shrinks the target on a press and restores it on release, each in half of Data's duration;
 * without Data both do nothing.
 */
#include "ui/motions/on_pressed_anim.h"

#include "engine/animation/animator.h"

void OnPressedAnim::OnPointerDown(const PointerEvent&) {
    if (!Data) return;
    restAnimator(true);
    // Read only at rest: a press during a motion would otherwise take the half-shrunk scale for
    // the original.
    if (!IsAnimating()) initialScale_ = target().localScale();
    down_.kill();
    up_.kill();
    down_ = scaleTo(initialScale_ * Data->ScaleMultiplier);
}

void OnPressedAnim::OnPointerUp(const PointerEvent&) {
    if (!Data) return;
    if (down_)
        down_.whenCompleted([this] { comeBack(); });
    else
        comeBack();
}

void OnPressedAnim::comeBack() {
    up_ = scaleTo(initialScale_).whenCompleted([this] { restAnimator(false); });
}

Tween OnPressedAnim::scaleTo(Vector3 scale) {
    Tween tween = Tween::scale(target(), scale, Data->Duration / 2);
    return OverrideAnimator ? tween.realTime() : tween;
}

void OnPressedAnim::restAnimator(bool rests) {
    auto* animator = OverrideAnimator ? get<StateAnimator>() : nullptr;
    // An animator that was already off isn't marked as resting, so the release doesn't switch it
    // on.
    if (!animator || animatorRests_ == rests || (rests && !animator->enabled())) return;
    animatorRests_ = rests;
    animator->enabled(!rests);
}

void OnPressedAnim::whenDestroyed() {
    // down_ goes first, as its completion may start up_.
    down_.complete();
    up_.complete();
}
