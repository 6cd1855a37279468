#include "ui/ui_button.h"

#include "components/audio.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/ui_group.h"

bool UiButtonBase::RespondsToInteraction() const {
    return IsInteractable && !onClick_.empty() && IsEnabledInHierarchy() && UiGroup::allowsControls(object());
}

void UiButtonBase::UpdateState() {
    const bool isEnabled = IsEnabledInHierarchy();
    if (IsThemeable) show(isEnabled ? Look::Up : Look::Disabled);
    Toggle(Animations, isEnabled);
}

void UiButtonBase::show(Look look) {
    const UiImageButtonStyleContent& style = this->style();
    Image->color(look == Look::Up     ? style.UpColor
                 : look == Look::Down ? style.DownColor
                                      : style.DisabledColor);
}

const UiImageButtonStyleContent& UiButtonBase::style() const { return Configs::Theme->UiImageButton; }

bool UiButtonBase::isWanted() const {
    GameContext& game = Contexts::sharedInstance().game;
    return !game.hasUiTargetButton() || game.uiTargetButton().Value == &object();
}

void UiButtonBase::OnPointerDown(const PointerEvent&) {
    if (!RespondsToInteraction()) return;
    Image->isPressed(true);
    if (IsThemeable) show(Look::Down);
}

void UiButtonBase::OnPointerUp(const PointerEvent&) {
    Image->isPressed(false);
    if (IsThemeable && RespondsToInteraction()) show(Look::Up);
}

void UiButtonBase::OnPointerClick(const PointerEvent&) {
    if (RespondsToInteraction()) InvokeButtonClick();
}

void UiButtonBase::InvokeButtonClick() {
    if (!isWanted()) return;
    onClick_(*this);
}

// --- with a caption ---

const UiButtonStyleContent& UiButton::style() const { return Configs::Theme->of(Style); }

void UiButton::show(Look look) {
    const UiButtonStyleContent& style = this->style();
    Image->sprite(look == Look::Disabled && style.DisabledSprite ? style.DisabledSprite : style.Sprite);
    UiButtonBase::show(look);
    if (Label->Style == style.LabelStyle) return;
    Label->Style = style.LabelStyle;
    if (Label->isRunning()) Label->UpdateState();
}

// --- pictures ---

void UiImageButton::whenCreated() {
    if (HitArea) HitArea->color({0, 0, 0, 0});
}

void UiImageButton::OnPointerDown(const PointerEvent& event) {
    const bool responds = RespondsToInteraction();
    UiButtonBase::OnPointerDown(event);
    if (responds) punch(0.1f);
}

void UiImageButton::OnPointerUp(const PointerEvent& event) {
    const bool responds = RespondsToInteraction();
    UiButtonBase::OnPointerUp(event);
    if (responds) punch(-0.1f);
}

void UiImageButton::punch(float strength) {
    Tween::completeAll(Image->object());
    if (InteractionAnimation) Tween::punchScale(Image, One * strength, 0.25f);
}
