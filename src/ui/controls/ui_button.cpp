/*
 * Carries a press from the pointer to the listeners and keeps the button's face in step with it.
 * Down shows the sunk look and sounds, up brings back the resting look, and a click reaches the
 * listeners through InvokeButtonClick. The base class decides when the look changes, and dress()
 * in each subclass what it is made of, from the present theme. Down and click each ask
 * RespondsToInteraction anew, as the answer may change between them.
 */
#include "ui/controls/ui_button.h"

#include "components/game.h"
#include "framework/audio/audio.h"

void UiButtonBase::whenCreated() {
    // Noted before the first tint. Each tint starts from this colour; starting from the one on the
    // picture, a tint of 0.5 would come to 0.25 the second time.
    ownColor_ = Image->color();
    if (HitArea) HitArea->color({0, 0, 0, 0});
}

bool UiButtonBase::RespondsToInteraction() const {
    // IsInteractable and a lack of listeners count here but not in restingLook(), so such a button
    // ignores touches and still looks enabled.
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
    // Set for unthemed buttons too; IsThemeable holds back only what dress() does.
    Image->isPressed(look == Look::Down);
    if (IsThemeable) dress(look);
}

void UiButtonBase::tint(Look look, const UiImageButtonStyleContent& style) {
    Image->color(ownColor_ * (look == Look::Up     ? style.UpColor
                              : look == Look::Down ? style.DownColor
                                                   : style.DisabledColor));
}

// --- the way of a tap ---

void UiButtonBase::OnPointerDown(const PointerEvent&) {
    if (!RespondsToInteraction()) return;
    show(Look::Down);
    if (sound().Sound) CreateAppAudio(Contexts::sharedInstance().audio, sound().Sound);
}

// Asks no questions, so a button that was switched off while held down still leaves the sunk look,
// and goes to the disabled one.
void UiButtonBase::OnPointerUp(const PointerEvent&) { show(restingLook()); }

void UiButtonBase::OnPointerClick(const PointerEvent&) {
    if (RespondsToInteraction()) InvokeButtonClick();
}

void UiButtonBase::InvokeButtonClick() {
    // Comes before the sound, so an unwanted button is silent on release, though it did sink and
    // sound when pressed.
    if (!isWanted()) return;
    const UiPressSound& press = sound();
    if (press.Sound && press.Pitch != 0) {
        CreateAppAudio(Contexts::sharedInstance().audio, press.Sound).AddPitch(press.Pitch);
    }
    onClick_(*this);
}

// --- with a caption ---

void UiButton::whenCreated() {
    UiButtonBase::whenCreated();
    // Has to be asked before dress() runs, which may put the theme's sprite there; after that
    // every button would seem to have its own.
    hasOwnSprite_ = Image->sprite() != nullptr;
}

const UiButtonStyleContent& UiButton::style() const { return Configs::Theme->of(Style); }

void UiButton::dress(Look look) {
    const UiButtonStyleContent& style = this->style();
    tint(look, style);
    const bool isOff = look == Look::Disabled;
    if (!hasOwnSprite_) Image->sprite(isOff && style.DisabledSprite ? style.DisabledSprite : style.Sprite);
    const UiLabelStyle caption =
        isOff ? style.DisabledLabelStyle.value_or(style.LabelStyle) : style.LabelStyle;
    const UiLabelStyle before = Label->Style;
    if (before == caption) return;
    for (UiLabel* label : object().allBelow<UiLabel>(true)) {  // a price beside the caption looks like it
        // Only labels that wore the caption's former style follow it. When ButtonText gives way to
        // DisabledButtonText, a label beside it in Title stays as it is.
        if (label->Style != before) continue;
        label->Style = caption;
        // A label that isn't running needs no call: it reads its Style when it is enabled.
        if (label->isRunning()) label->UpdateState();
    }
}

// --- pictures ---

const UiPressSound& UiImageButton::sound() const { return Configs::Theme->UiImageButton; }
void UiImageButton::dress(Look look) { tint(look, Configs::Theme->UiImageButton); }

void UiImageButton::OnPointerDown(const PointerEvent& event) {
    if (RespondsToInteraction()) punch(0.1f);
    UiButtonBase::OnPointerDown(event);
}

void UiImageButton::OnPointerUp(const PointerEvent& event) {
    if (RespondsToInteraction()) punch(-0.1f);
    UiButtonBase::OnPointerUp(event);
}

void UiImageButton::punch(float strength) {
    // Brings a punch still under way to its end, so that a quick release doesn't start from a
    // picture scaled halfway.
    Tween::completeAll(Image->object());
    if (InteractionAnimation) Tween::punchScale(Image, One * strength, 0.25f);
}

// --- the bar below the board ---

const UiBottomUiButtonStyleContent& UiBottomUiButton::style() const {
    const bool isColored = Style == UiBottomUiButtonStyle::BottomUiButtonColored;
    return isColored ? Configs::Theme->BottomUiButtonColored : Configs::Theme->BottomUiButton;
}

void UiBottomUiButton::dress(Look look) {
    const UiBottomUiButtonStyleContent& style = this->style();
    // The colours are set outright, so the picture's own colour plays no part; the state shows in
    // the alpha below.
    Image->color(style.BorderColor);
    Icon->color(style.IconColor);
    Label->color(style.LabelColor);
    CanvasGroup->alpha(look == Look::Up ? 1 : look == Look::Down ? style.AlphaOnPress : style.AlphaOnDisable);
}
