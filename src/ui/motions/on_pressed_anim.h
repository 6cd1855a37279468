// Gives way under the finger and comes back; any control may carry it.
#pragma once

#include "engine/canvas/pointer.h"
#include "engine/scene/data_asset.h"
#include "engine/scene/tween.h"

// Shared by all that give way alike.
struct ScaleDownOnPressedAnimData : DataAsset {
    float Duration = 0.3f;  // seconds, down and up together
    float ScaleMultiplier = 0.88f;
    FIELDS(DataAsset, Duration, ScaleMultiplier)
};

class OnPressedAnim final : public Behaviour, public PointerDownHandler, public PointerUpHandler {
public:
    std::shared_ptr<ScaleDownOnPressedAnimData> Data;
    // The object's own animator rests meanwhile, and the game's time doesn't matter.
    bool OverrideAnimator = true;
    RefOrNone<UiRect> OverrideTarget;  // what moves; none: the object itself

    bool IsAnimating() const { return down_.isActive() || up_.isActive(); }
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

    FIELDS(Behaviour, Data, OverrideAnimator, OverrideTarget)

protected:
    void whenDestroyed() override;

private:
    SceneObject& target() const { return OverrideTarget ? OverrideTarget->object() : object(); }
    Tween scaleTo(Vector3 scale);
    void comeBack();
    void restAnimator(bool rests);

    Tween down_, up_;
    Vector3 initialScale_ = One;
    bool animatorRests_ = false;
};
