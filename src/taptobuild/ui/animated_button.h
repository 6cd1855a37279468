// A button whose motions and sounds are an asset, which many buttons share.
#pragma once

#include "engine/scene/data_asset.h"
#include "engine/sound/sound.h"
#include "ui/controls/ui_button.h"

namespace TapToBuild {

class UiButtonAnimation;

// What an animation remembers of one button.
struct UiButtonAnimationData {
    // The values at rest, taken once at creation. Targets are reckoned from them and not from
    // where a tween has got to.
    Vector2 position;
    Vector3 scale;
    Color color;
    std::shared_ptr<Sprite> sprite;
    // One tween at a time: the next motion completes it before it takes its place.
    Tween motion;
};

class UiAnimatedButton final : public UiButtonBase {
public:
    std::shared_ptr<UiButtonAnimation> Animation;  // none: that of the effects settings
    UiButtonAnimationData AnimationData;
    FIELDS(UiButtonBase, Animation)

    void UpdateState() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

protected:
    void whenCreated() override;
    void whenDisabled() override;
    // Does nothing, as the animation's OnInteractable changes the image instead.
    void dress(Look) override {}
    // Silent, because the sounds come from the animation.
    const UiPressSound& sound() const override;
    void InvokeButtonClick() override;

private:
    void release();

    // True from an accepted press until release() has answered it.
    bool isDown_ = false;
};

// By itself it only sounds.
class UiButtonAnimation : public DataAsset {
public:
    // Either may be null, and then that moment makes no sound.
    std::shared_ptr<SoundAsset> ButtonPressSound, ButtonClickSound;
    float ButtonClickPitch = 1;
    FIELDS(DataAsset, ButtonPressSound, ButtonClickSound, ButtonClickPitch)

    virtual void OnInteractable(UiAnimatedButton&, bool) const {}
    // Plays the press sound. An override that moves the button has to call it, or the press falls
    // silent.
    virtual void OnDown(UiAnimatedButton& button) const;
    virtual void OnUp(UiAnimatedButton&) const {}
    void OnClick() const;
};

// Stands in where neither the button nor the settings name an animation, so that Animation isn't
// null.
class UiBoringButtonAnimation final : public UiButtonAnimation {
public:
    FIELDS(UiButtonAnimation)
};

class UiMoveDownButtonAnimation final : public UiButtonAnimation {
public:
    // None: the button keeps its own sprite while disabled.
    std::shared_ptr<Sprite> DisabledSprite;
    float RelativeDistance = 0.129f;  // of the button's height
    float DurationThere = 0.15f, DurationBack = 0.05f;
    FIELDS(UiButtonAnimation, DisabledSprite, RelativeDistance, DurationThere, DurationBack)

    void OnInteractable(UiAnimatedButton& button, bool isInteractable) const override;
    void OnDown(UiAnimatedButton& button) const override;
    void OnUp(UiAnimatedButton& button) const override;
};

class UiScaleButtonAnimation final : public UiButtonAnimation {
public:
    Color ButtonDisabledColor{0.5f, 0.5f, 0.5f, 1};
    // Scale is a factor on the scale at rest: 0.8 shrinks a button of scale 2 to 1.6. The
    // durations are in seconds.
    float Scale = 0.8f, DurationThere = 0.15f, DurationBack = 0.05f;
    FIELDS(UiButtonAnimation, ButtonDisabledColor, Scale, DurationThere, DurationBack)

    void OnInteractable(UiAnimatedButton& button, bool isInteractable) const override;
    void OnDown(UiAnimatedButton& button) const override;
    void OnUp(UiAnimatedButton& button) const override;
};

}  // namespace TapToBuild
