// Fades its object with everything below it, and says whether touches work there.
#pragma once

#include "engine/scene/behaviour.h"

class UiGroup final : public Behaviour {
public:
    float alpha() const { return alpha_; }
    void alpha(float alpha) { alpha_ = alpha; }
    // Controls below answer touches.
    bool interactable() const { return interactable_; }
    void interactable(bool interactable) { interactable_ = interactable; }
    // Graphics below stop touches; otherwise these fall through.
    bool catchesTouches() const { return catchesTouches_; }
    void catchesTouches(bool catches) { catchesTouches_ = catches; }

    // Whether no group above switches controls off.
    static bool allowsControls(const SceneObject& object);

    FIELDS(Behaviour, alpha_, interactable_, catchesTouches_)

private:
    float alpha_ = 1;
    bool interactable_ = true, catchesTouches_ = true;
};
