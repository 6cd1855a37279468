// The buttons of every screen.
//
//     OkButton->AddClickListener({this, &NoAdsPopupView::OnBuy});
//
// A button answers while it is interactable, someone listens and it is enabled; otherwise a press neither
// shows nor sounds. While the game asks for one certain button, the others still sink, but nothing comes of
// it.
//
// The theme gives a button its sprite, unless the template names one, tints it, and says how it sounds.
#pragma once

#include "engine/canvas/pointer.h"
#include "engine/canvas/ui_group.h"
#include "engine/core/event.h"
#include "ui/controls/theme.h"
#include "ui/controls/ui_element.h"
#include "ui/controls/ui_image.h"
#include "ui/controls/ui_label.h"
#include "ui/motions/ui_animation.h"

class UiButtonBase : public UiElement,
                     public PointerDownHandler,
                     public PointerUpHandler,
                     public PointerClickHandler {
public:
    using ClickListener = Event<UiButtonBase&>::Handler;

    bool IsInteractable = true;
    Stake Stakes = Stake::Nothing;  // what a press may cost
    UiAnimations Animations;        // play while it is enabled
    Ref<UiImage> Image;             // its face
    RefOrNone<UiImage> HitArea;     // where it can be touched beyond that; never seen

    void AddClickListener(ClickListener listener) { onClick_ += std::move(listener); }
    void RemoveClickListener(const ClickListener& listener) { onClick_ -= listener; }
    void RemoveAllClickListeners() { onClick_.clear(); }
    bool RespondsToInteraction() const;

    void UpdateState() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    bool hears() const override { return RespondsToInteraction(); }
    Stake stake() const override { return Stakes; }

    FIELDS(UiElement, IsInteractable, Stakes, Animations, Image, HitArea)

protected:
    void whenCreated() override;

    enum class Look { Up, Down, Disabled };
    virtual void dress(Look look) = 0;  // as the theme says
    virtual const UiPressSound& sound() const = 0;
    virtual bool isWanted() const;  // or else the game asks for another button
    virtual void InvokeButtonClick();
    void tint(Look look, const UiImageButtonStyleContent& style);

private:
    void show(Look look);
    Look restingLook() const { return IsEnabledInHierarchy() ? Look::Up : Look::Disabled; }

    Event<UiButtonBase&> onClick_;
    Color ownColor_;
};

// A button with a caption.
class UiButton : public UiButtonBase {
public:
    Ref<UiLabel> Label;
    UiButtonStyle Style = UiButtonStyle::Button;

    const std::string& Text() const { return Label->Text(); }
    void Text(std::string text) { Label->Text(std::move(text)); }
    const std::string& LocalizeTextKey() const { return Label->LocalizeTextKey(); }
    void LocalizeTextKey(std::string key) { Label->LocalizeTextKey(std::move(key)); }

    FIELDS(UiButtonBase, Label, Style)

protected:
    void whenCreated() override;
    void dress(Look look) override;
    const UiPressSound& sound() const override { return style(); }

private:
    const UiButtonStyleContent& style() const;

    bool hasOwnSprite_ = false;
};

// A picture to press.
class UiImageButton : public UiButtonBase {
public:
    bool InteractionAnimation = false;  // it gives a little when it is pressed and released

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

    FIELDS(UiButtonBase, InteractionAnimation)

protected:
    void dress(Look look) override;
    const UiPressSound& sound() const override;

private:
    void punch(float strength);
};

// One that works whatever button the game asks for.
class UiRawImageButton final : public UiImageButton {
public:
    FIELDS(UiImageButton)

protected:
    bool isWanted() const override { return true; }
};

// A large button of the bar below the board.
class UiBottomUiButton final : public UiButtonBase {
public:
    Ref<UiImage> Icon;
    Ref<UiLabel> Label;
    Ref<UiGroup> CanvasGroup;
    UiBottomUiButtonStyle Style = UiBottomUiButtonStyle::BottomUiButton;

    FIELDS(UiButtonBase, Icon, Label, CanvasGroup, Style)

protected:
    void dress(Look look) override;
    const UiPressSound& sound() const override { return style(); }
    bool isWanted() const override { return true; }

private:
    const UiBottomUiButtonStyleContent& style() const;
};
