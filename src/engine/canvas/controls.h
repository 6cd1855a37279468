// Buttons, tick boxes, sliders and scroll areas.
//
// All of them answer touches only while they are interactable and no UiGroup above says otherwise.
#pragma once

#include "engine/canvas/picture.h"
#include "engine/canvas/pointer.h"
#include "engine/core/event.h"

class Control : public Behaviour {
public:
    bool interactable() const { return interactable_; }
    virtual void interactable(bool interactable) { interactable_ = interactable; }
    bool answers() const;  // interactable, with all groups above

    FIELDS(Behaviour, interactable_)

private:
    bool interactable_ = true;
};

// Sinks in the frame in which it is pressed. Its face is the picture on the same object, or the first below.
class PressButton : public Control,
                    public PointerDownHandler,
                    public PointerUpHandler,
                    public PointerClickHandler {
public:
    Stake stakes = Stake::Nothing;
    Event<PressButton&> clicked;
    // As if the player had tapped it.
    void click();

    FIELDS(Control, stakes)

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    bool hears() const override { return answers(); }
    Stake stake() const override { return stakes; }

protected:
    void whenDisabled() override { press(false); }

private:
    void press(bool pressed);
};

class TickGroup;

// On or off. Setting it in code raises its event like a tap does. It belongs to the nearest TickGroup above.
class TickBox : public Control, public PointerClickHandler {
public:
    Event<TickBox&> changed;
    bool isOn() const { return isOn_; }
    void isOn(bool on);

    RefOrNone<Graphic> Mark;  // seen while it is on
    RefOrNone<UiRect> Knob;   // stands on the right while it is on, else on the left
    FIELDS(Control, isOn_, Mark, Knob)

    void OnPointerClick(const PointerEvent& event) override;
    bool hears() const override { return answers(); }

protected:
    void whenEnabled() override;
    void whenDisabled() override;

private:
    void show();

    Ref<TickGroup> group_;
    bool isOn_ = false;
};

// At most one of its tick boxes is on, and always one unless it allows none.
class TickGroup final : public Behaviour {
public:
    bool allowsNone = false;
    FIELDS(Behaviour, allowsNone)

    const std::vector<Ref<TickBox>>& boxes() const { return boxes_; }
    TickBox* chosen() const;

private:
    friend class TickBox;
    void choose(TickBox& box);
    bool needs(const TickBox& box) const;

    std::vector<Ref<TickBox>> boxes_;
};

// A value between two ends, dragged along its rectangle.
class SlideBar : public Control, public PointerDownHandler, public DragHandler {
public:
    Event<SlideBar&> changed;
    float value() const { return value_; }
    void value(float value);
    bool wholeNumbers = false;

    RefOrNone<Picture> Bar;  // filled up to the value
    RefOrNone<UiRect> Knob;  // stands at it
    FIELDS(Control, value_, lowest_, highest_, wholeNumbers, Bar, Knob)

    void OnPointerDown(const PointerEvent& event) override { follow(event.position); }
    void OnDrag(const PointerEvent& event) override { follow(event.position); }

protected:
    void whenEnabled() override { show(); }

private:
    void follow(Vector2 pixel);
    void show();

    float value_ = 0, lowest_ = 0, highest_ = 1;
};
