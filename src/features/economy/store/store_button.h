// The way into the store: a button of its own, or the purse with a plus on it.
#pragma once

#include "ui/controls/ui_button.h"

class StoreButton final : public Behaviour {
public:
    RefOrNone<SceneObject> PlusIcon;
    Ref<UiButtonBase> Button;
    bool CoinCounter = false;  // stays when there is no store
    FIELDS(Behaviour, PlusIcon, Button, CoinCounter)

protected:
    void whenCreated() override;
    void whenEnabled() override;
    void whenDisabled() override { Button->RemoveAllClickListeners(); }
};

// A glint at a steady pace, and a hop when nobody expects it.
class StoreButtonAnimation final : public Behaviour {
public:
    RefOrNone<SceneObject> BounceTarget;
    RefOrNone<Picture> ShineTarget;
    Vector3 BounceScale{1.1f, 1.1f, 1.1f};
    Ease BounceCurve{[](float time) { return std::sin(time * Pi); }};  // there and back
    // Seconds
    float StartRandomDelay = 2, BounceDuration = 0.5f, BounceRandomTimeMin = 1, BounceRandomTimeMax = 5;
    float ShineDuration = 3, ShineRepeatTime = 5;
    FIELDS(Behaviour, BounceTarget, ShineTarget, BounceScale, BounceCurve, StartRandomDelay, BounceDuration,
           BounceRandomTimeMin, BounceRandomTimeMax, ShineDuration, ShineRepeatTime)

protected:
    void whenCreated() override;

private:
    void afterRandomDelay(std::function<void()> start);
    void bounce();
};
