// Small motions that a template asks for and no code has to know.
#pragma once

#include "engine/canvas/ui_group.h"
#include "engine/core/event.h"
#include "engine/scene/tween.h"

// Groups that rise and fade in one after another, and go out the same way.
class UiSequentialShowAnimationView final : public Behaviour {
public:
    std::vector<Ref<UiGroup>> AnimationGroups;
    bool ShowOnEnable = false;
    bool KeepGroupsActive = false;  // while they are hidden
    // Seconds: of one group, before the first, between two, and before the last one on top of that.
    float FadeDuration = 0.5f, InitialDelay = 0.3f, SequentialDelay = 0.1f, FinalDelay = 1.5f;

    Event<> OnShowComplete, OnHideComplete;
    void PlayShow();
    void PlayHide();

    FIELDS(Behaviour, AnimationGroups, ShowOnEnable, KeepGroupsActive, FadeDuration, InitialDelay,
           SequentialDelay, FinalDelay)

protected:
    void whenEnabled() override;
    void whenDisabled() override { motion_.kill(); }

private:
    // Where a group belongs, kept from the first time it was seen; none as long as it wasn't.
    const Vector2* placeOf(const Ref<UiGroup>& group);

    std::unordered_map<Ref<UiGroup>, Vector2> places_;
    Tween motion_;
};

// Turns steadily: a flare behind a prize, a gear.
class AutoRotateView final : public Behaviour {
public:
    Vector3 DegreesPerSecond{0, 0, -30};  // about the own axis that points this way
    RefOrNone<SceneObject> Target;        // none: itself
    FIELDS(Behaviour, DegreesPerSecond, Target)

protected:
    void eachStep() override;
};
