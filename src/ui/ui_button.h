// The buttons of every screen.
//
//     OkButton->AddClickListener({this, &NoAdsPopupView::OnBuy});
//
// A button answers while it is interactable, someone listens and it is enabled; otherwise a press neither
// shows nor sounds. Look and sound come from the theme. While the game asks for one certain button, the
// others still sink, but nothing comes of it.
#pragma once

#include "engine/event.h"
#include "engine/pointer.h"
#include "ui/theme.h"
#include "ui/ui_animation.h"
#include "ui/ui_element.h"
#include "ui/ui_image.h"
#include "ui/ui_label.h"

class UiButtonBase : public UiElement,
                     public PointerDownHandler,
                     public PointerUpHandler,
                     public PointerClickHandler {
public:
    using ClickListener = Event<UiButtonBase&>::Handler;

    bool IsInteractable = true;
    UiAnimations Animations;  // play while it is enabled
    Ref<UiImage> Image;       // its face

    void AddClickListener(ClickListener listener) { onClick_ += std::move(listener); }
    void RemoveClickListener(const ClickListener& listener) { onClick_ -= listener; }
    void RemoveAllClickListeners() { onClick_.clear(); }
    bool RespondsToInteraction() const;

    void UpdateState() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;

    FIELDS(UiElement, IsInteractable, Animations, Image)

protected:
    void whenCreated() override { ownColor_ = Image->color(); }
    enum class Look { Up, Down, Disabled };
    virtual void dress(Look look);
    virtual const UiImageButtonStyleContent& style() const;
    virtual bool isWanted() const;  // or else the game asks for another button
    virtual void InvokeButtonClick();

private:
    void show(Look look);
    Look restingLook() const { return IsEnabledInHierarchy() ? Look::Up : Look::Disabled; }

    Event<UiButtonBase&> onClick_;
    Color ownColor_;  // the theme tints it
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
    const UiButtonStyleContent& style() const override;

private:
    bool hasOwnSprite_ = false;
};

// A picture to press.
class UiImageButton : public UiButtonBase {
public:
    RefOrNone<UiImage> HitArea;         // where it can be touched beyond its picture; never seen
    bool InteractionAnimation = false;  // it gives a little when it is pressed and released

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

    FIELDS(UiButtonBase, HitArea, InteractionAnimation)

protected:
    void whenCreated() override;

private:
    void punch(float strength);
};

// The same without a face of the theme's: it works whatever button the game asks for.
class UiRawImageButton final : public UiImageButton {
public:
    FIELDS(UiImageButton)

protected:
    bool isWanted() const override { return true; }
};
