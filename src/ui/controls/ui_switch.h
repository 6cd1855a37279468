// On or off. It turns when it is tapped, and also when a pressing finger slides off it.
#pragma once

#include "engine/canvas/pointer.h"
#include "engine/core/event.h"
#include "engine/scene/tween.h"
#include "ui/controls/ui_element.h"
#include "ui/controls/ui_image.h"

class UiSwitch final : public UiElement,
                       public PointerDownHandler,
                       public PointerClickHandler,
                       public PointerExitHandler {
public:
    using ToggleListener = Event<UiSwitch&>::Handler;

    Ref<UiImage> Outer, Inner, Knob;
    Vector2 ToggleOnPosition, ToggleOffPosition;  // of the knob
    float ToggleDuration = 0.2f;                  // seconds

    bool IsToggled() const { return isToggled_; }
    // Tells the listeners in any case, but is heard only when it is animated.
    void SetIsToggled(bool isToggled, bool animated);

    void AddToggleListener(ToggleListener listener) { onToggle_ += std::move(listener); }
    void RemoveToggleListener(const ToggleListener& listener) { onToggle_ -= listener; }
    void RemoveAllToggleListeners() { onToggle_.clear(); }

    void UpdateState() override { show(false); }
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;

    FIELDS(UiElement, Outer, Inner, Knob, ToggleOnPosition, ToggleOffPosition, ToggleDuration, isToggled_)

private:
    void show(bool animated);

    Event<UiSwitch&> onToggle_;
    bool isToggled_ = true, isPointerDown_ = false;
    Tween knobMotion_, colorMotion_;
};
