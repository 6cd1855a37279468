/*
 * Plays groups in and out as single sequences, and turns an object a little at each step. Showing
 * and hiding share motion_, so starting one kills the other. Both ask placeOf where a group
 * belongs and pass over those without a known place.
 */
#include "ui/motions/presentation.h"

#include "engine/base/clock.h"

static constexpr Vector2 Rise{0, 50};

void UiSequentialShowAnimationView::whenEnabled() {
    if (ShowOnEnable) PlayShow();
}

const Vector2* UiSequentialShowAnimationView::placeOf(const Ref<UiGroup>& group) {
    if (!group) return nullptr;
    // Only an active group is measured, and only once, since later its position may be that of a
    // motion under way.
    if (!places_.contains(group) && group->object().active()) {
        places_[group] = group->rect().anchoredPosition();
    }
    const auto known = places_.find(group);
    return known == places_.end() ? nullptr : &known->second;
}

void UiSequentialShowAnimationView::PlayShow() {
    motion_.kill();
    TweenSequence show(this);
    for (std::size_t i = 0; i < AnimationGroups.size(); ++i) {
        const Ref<UiGroup>& group = AnimationGroups[i];
        const Vector2* place = placeOf(group);
        if (!place) continue;
        if (!KeepGroupsActive) group->object().active(false);
        group->alpha(0);
        group->interactable(false);
        group->rect().anchoredPosition(*place - Rise);

        const bool isLast = i + 1 == AnimationGroups.size();
        // By default three groups start at 0.3, 0.4 and 2.0 seconds, the last being 0.3 + 0.2 +
        // 1.5. A group passed over still uses up its delay.
        const float at = InitialDelay + SequentialDelay * float(i) + (isLast ? FinalDelay : 0);
        show.callAt(at, [group] { group->object().active(true); });
        show.insert(at, Tween::fade(group, 1, FadeDuration));
        show.insert(at, Tween::moveAnchored(group, *place, FadeDuration));
        show.callAt(at + FadeDuration, [group] { group->interactable(true); });
    }
    motion_ = show.whenCompleted([this] { OnShowComplete(); });
}

void UiSequentialShowAnimationView::PlayHide() {
    motion_.kill();
    TweenSequence hide(this);
    float at = 0;
    for (const Ref<UiGroup>& group : AnimationGroups) {
        const Vector2* place = placeOf(group);
        if (!place) continue;
        group->interactable(false);
        hide.insert(at, Tween::fade(group, 0, FadeDuration));
        hide.insert(at, Tween::moveAnchored(group, *place + Rise, FadeDuration).ease(Ease::InSine));
        if (!KeepGroupsActive) hide.callAt(at + FadeDuration, [group] { group->object().active(false); });
        // Unlike in PlayShow, a group passed over takes no time here.
        at += SequentialDelay;
    }
    motion_ = hide.whenCompleted([this] { OnHideComplete(); });
}

void AutoRotateView::eachStep() {
    SceneObject& turned = Target ? *Target : object();
    // The vector's length is the speed and its direction the axis: {0, 0, -30} turns 30 degrees a
    // second about {0, 0, -1}. A zero vector has no direction and turns nothing.
    const float speed = length(DegreesPerSecond);
    if (speed > 0) turned.turn(DegreesPerSecond / speed, speed * Clock::delta());
}
