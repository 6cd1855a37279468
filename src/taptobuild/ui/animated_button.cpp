/*
 * Passes a button's state changes, presses and clicks to an animation asset that many buttons
 * share, which answers with motion, looks and sound. The asset's methods are const, so what
 * differs between buttons lies in each button's AnimationData: its values at rest and its running
 * tween. whenCreated fills these in before a press can use them. The moving and scaling kinds
 * complete the tween before and aim from the values at rest, so quick taps can't add up to a
 * drift.
 */
#include "taptobuild/ui/animated_button.h"

#include "framework/audio/audio.h"
#include "taptobuild/ui/effects_config.h"

namespace TapToBuild {

void UiAnimatedButton::whenCreated() {
    UiButtonBase::whenCreated();
    // The button's own asset comes first, then that of the settings, then a plain one without
    // sounds. From here on presses call Animation without a check.
    if (!Animation) Animation = Configs::TapToBuildEffects->DefaultButtonAnimation;
    if (!Animation) Animation = std::make_shared<UiBoringButtonAnimation>();
    AnimationData = {rect().anchoredPosition(), object().localScale(), Image->color(), Image->sprite()};
}

// A button that is hidden under the finger hears of no release.
void UiAnimatedButton::whenDisabled() {
    UiButtonBase::whenDisabled();
    release();
    // Jumps to the end of the way back, so the button is at rest when it shows again.
    AnimationData.motion.complete();
}

void UiAnimatedButton::UpdateState() {
    UiButtonBase::UpdateState();
    if (Animation) Animation->OnInteractable(*this, IsEnabledInHierarchy());
}

const UiPressSound& UiAnimatedButton::sound() const {
    static const UiPressSound silence;
    return silence;
}

void UiAnimatedButton::OnPointerDown(const PointerEvent&) {
    if (!RespondsToInteraction()) return;
    isDown_ = true;
    Animation->OnDown(*this);
}

void UiAnimatedButton::OnPointerUp(const PointerEvent&) { release(); }

void UiAnimatedButton::release() {
    // A release counts once, and only after a press that was accepted: pointer up and disabling
    // may both come here.
    if (std::exchange(isDown_, false)) Animation->OnUp(*this);
}

void UiAnimatedButton::InvokeButtonClick() {
    UiButtonBase::InvokeButtonClick();
    Animation->OnClick();
}

void UiButtonAnimation::OnDown(UiAnimatedButton&) const {
    if (ButtonPressSound) CreateAppAudio(audio(), ButtonPressSound);
}

void UiButtonAnimation::OnClick() const {
    if (!ButtonClickSound) return;
    CreateAppAudio(audio(), ButtonClickSound).AddPitch(ButtonClickPitch);
}

static void moveTo(UiAnimatedButton& button, float depth, float seconds) {
    UiButtonAnimationData& data = button.AnimationData;
    // A positive depth goes down. A button 100 high with a RelativeDistance of 0.129 goes 12.9
    // below its resting place, and a depth of 0 brings it back.
    data.motion.complete();
    data.motion = Tween::moveAnchored(button, data.position - Vector2{0, depth}, seconds).onlyY();
}

void UiMoveDownButtonAnimation::OnInteractable(UiAnimatedButton& button, bool isInteractable) const {
    button.Image->sprite(isInteractable || !DisabledSprite ? button.AnimationData.sprite : DisabledSprite);
}

void UiMoveDownButtonAnimation::OnDown(UiAnimatedButton& button) const {
    moveTo(button, RelativeDistance * button.rect().size().y, DurationThere);
    UiButtonAnimation::OnDown(button);
}

void UiMoveDownButtonAnimation::OnUp(UiAnimatedButton& button) const { moveTo(button, 0, DurationBack); }

static void scaleTo(UiAnimatedButton& button, float factor, float seconds) {
    UiButtonAnimationData& data = button.AnimationData;
    data.motion.complete();
    data.motion = Tween::scale(button, data.scale * factor, seconds);
}

void UiScaleButtonAnimation::OnInteractable(UiAnimatedButton& button, bool isInteractable) const {
    button.Image->color(isInteractable ? button.AnimationData.color : ButtonDisabledColor);
}

void UiScaleButtonAnimation::OnDown(UiAnimatedButton& button) const {
    scaleTo(button, Scale, DurationThere);
    UiButtonAnimation::OnDown(button);
}

void UiScaleButtonAnimation::OnUp(UiAnimatedButton& button) const { scaleTo(button, 1, DurationBack); }

}  // namespace TapToBuild
