// What deals with touches and shows nothing itself.
#pragma once

#include "engine/canvas/graphic.h"
#include "engine/canvas/pointer.h"
#include "engine/core/event.h"

// Keeps touches from all that lies behind it, while it is active.
class TouchBlockerUiComponent final : public Graphic {
public:
    TouchBlockerUiComponent() : Graphic(true) {}
    FIELDS(Graphic)

protected:
    void paint(Painting&) override {}
};

// Tells of taps on its object, without the look and the sound of a button.
class OnPointerClickHandler final : public Behaviour, public PointerClickHandler {
public:
    Event<> OnPointerClicked;
    void OnPointerClick(const PointerEvent&) override { OnPointerClicked(); }
    FIELDS(Behaviour)
};
