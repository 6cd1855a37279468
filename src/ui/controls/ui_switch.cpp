/*
 * Holds an on or off state, brings the knob and the colours in line with it and tells the
 * listeners. A tap and a call from code both end in SetIsToggled, which stores the state before it
 * shows it, as show() reads it from there.
 */
#include "ui/controls/ui_switch.h"

#include "framework/audio/audio.h"
#include "ui/controls/theme.h"

void UiSwitch::SetIsToggled(bool isToggled, bool animated) {
    isToggled_ = isToggled;
    show(animated);
    const auto& sound = Configs::Theme->Button.Sound;
    // The switch borrows the sound of the theme's plain button. Without animation it stays silent,
    // so a state can be set unheard.
    if (animated && sound) CreateAppAudio(Contexts::sharedInstance().audio, sound);
    // Comes last, so listeners find the new state already in place. They are told on each call,
    // even if the state was the same before.
    onToggle_(*this);
}

void UiSwitch::OnPointerDown(const PointerEvent&) {
    if (IsEnabledInHierarchy()) isPointerDown_ = true;
}

void UiSwitch::OnPointerClick(const PointerEvent&) {
    if (!IsEnabledInHierarchy()) return;
    isPointerDown_ = false;
    SetIsToggled(!isToggled_, true);
}

void UiSwitch::OnPointerExit(const PointerEvent& event) {
    // A finger that slides off after pressing counts as a tap. The click clears the flag, so
    // leaving after a finished tap doesn't toggle a second time.
    if (isPointerDown_) OnPointerClick(event);
}

void UiSwitch::show(bool animated) {
    const Vector2 place = isToggled_ ? ToggleOnPosition : ToggleOffPosition;
    // A motion still under way would otherwise go on pulling the knob to its former place.
    knobMotion_.kill();
    if (animated)
        knobMotion_ = Tween::moveAnchored(Knob, place, ToggleDuration);
    else
        Knob->rect().anchoredPosition(place);
    // An unthemed switch still moves its knob; only sprites and colours are left to the template.
    if (!IsThemeable) return;

    const PrefabThemeConfig& theme = *Configs::Theme;
    Outer->sprite(theme.SwitchOuterSprite);
    Inner->sprite(theme.SwitchInnerSprite);
    Knob->sprite(theme.SwitchKnobSprite);
    const bool isEnabled = IsEnabledInHierarchy();
    Outer->color(isEnabled ? theme.SwitchOuterColor : theme.SwitchOuterDisabledColor);
    Knob->color(isEnabled ? theme.SwitchKnobColor : theme.SwitchKnobDisabledColor);
    const Color on = isEnabled ? theme.SwitchInnerOnColor : theme.SwitchInnerDisabledOnColor;
    const Color off = isEnabled ? theme.SwitchInnerOffColor : theme.SwitchInnerDisabledOffColor;
    // A switch that is on but disabled, for example, gets SwitchInnerDisabledOnColor.
    const Color fill = isToggled_ ? on : off;
    colorMotion_.kill();
    if (animated)
        colorMotion_ = Tween::color(Inner, fill, ToggleDuration);
    else
        Inner->color(fill);
}
