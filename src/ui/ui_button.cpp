/*
 * Turns pointer events into a button's look and its listeners' calls. A press shows only while the
 * button responds, a release always goes back to the resting look, and a click tests again before
 * the listeners run. Each change of look goes through show, which sets the pressed state and, for
 * a themeable button, has the virtual dress apply what the theme says.
 */
#include "ui/ui_button.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/ui_group.h"

bool UiButtonBase::RespondsToInteraction() const {
    return IsInteractable && !onClick_.empty() && IsEnabledInHierarchy() && UiGroup::allowsControls(object());
}

bool UiButtonBase::isWanted() const {
    GameContext& game = Contexts::sharedInstance().game;
    return !game.hasUiTargetButton() || game.uiTargetButton().Value == &object();
}

// --- the look ---

void UiButtonBase::UpdateState() {
    show(restingLook());
    Toggle(Animations, IsEnabledInHierarchy());
}

void UiButtonBase::show(Look look) {
    Image->isPressed(look == Look::Down);
    if (IsThemeable) dress(look);
}

void UiButtonBase::dress(Look look) {
    const UiImageButtonStyleContent& style = this->style();
    const Color tint = look == Look::Up     ? style.UpColor
                       : look == Look::Down ? style.DownColor
                                            : style.DisabledColor;
    // Multiplies the colour kept at creation, not the present one, so tints don't pile up: an own
    // red of 0.5 under a tint of 0.8 gives 0.4 at every press.
    Image->color(ownColor_ * tint);
}

const UiImageButtonStyleContent& UiButtonBase::style() const { return Configs::Theme->UiImageButton; }

// --- the way of a tap ---

void UiButtonBase::OnPointerDown(const PointerEvent&) {
    if (!RespondsToInteraction()) return;
    show(Look::Down);
}

void UiButtonBase::OnPointerUp(const PointerEvent&) { show(restingLook()); }

void UiButtonBase::OnPointerClick(const PointerEvent&) {
    if (RespondsToInteraction()) InvokeButtonClick();
}

void UiButtonBase::InvokeButtonClick() {
    if (!isWanted()) return;
    onClick_(*this);
}

// --- with a caption ---

void UiButton::whenCreated() {
    UiButtonBase::whenCreated();
    // Must be read before dress first puts a theme sprite on the image, or that one would count as
    // the button's own and never change again.
    hasOwnSprite_ = Image->sprite() != nullptr;
}

const UiButtonStyleContent& UiButton::style() const { return Configs::Theme->of(Style); }

void UiButton::dress(Look look) {
    UiButtonBase::dress(look);
    const UiButtonStyleContent& style = this->style();
    const bool isOff = look == Look::Disabled;
    // Without a sprite for the disabled look, the theme's normal one serves there too.
    if (!hasOwnSprite_) Image->sprite(isOff && style.DisabledSprite ? style.DisabledSprite : style.Sprite);
    const UiLabelStyle ofLabel =
        isOff ? style.DisabledLabelStyle.value_or(style.LabelStyle) : style.LabelStyle;
    // Up and Down share a label style, so a press ends here and doesn't restyle the caption.
    if (Label->Style == ofLabel) return;
    Label->Style = ofLabel;
    if (Label->isRunning()) Label->UpdateState();
}

// --- pictures ---

void UiImageButton::whenCreated() {
    UiButtonBase::whenCreated();
    if (HitArea) HitArea->color({0, 0, 0, 0});
}

void UiImageButton::OnPointerDown(const PointerEvent& event) {
    if (RespondsToInteraction()) punch(0.1f);
    UiButtonBase::OnPointerDown(event);
}

void UiImageButton::OnPointerUp(const PointerEvent& event) {
    if (RespondsToInteraction()) punch(-0.1f);
    UiButtonBase::OnPointerUp(event);
}

void UiImageButton::punch(float strength) {
    // Ends a punch still under way, so that a quick release doesn't start from a half-changed
    // scale.
    Tween::completeAll(Image->object());
    if (InteractionAnimation) Tween::punchScale(Image, One * strength, 0.25f);
}
