// A screen slides in from the right, leaves to the right, and makes way to the left for the next one.
//
// A BackAreaView in it lets the player swipe it away: the screen follows the finger, and the one beneath
// comes along.
#pragma once

#include "ui/modal/modal_ui_view.h"

class ModalUiScreen : public ModalUiView {
public:
    void Link(Contexts& contexts, GameEntity& entity) override;
    // Follows a finger, which has come this part of the way, from 0 to 1; and returns to where its stack
    // wants it when the finger gives up. A screen that has closed meanwhile minds neither.
    void Drag(float part);
    void snapBack();

    FIELDS(ModalUiView)

protected:
    TweenSequence motionTo(ModalState state) override;

private:
    // In screen widths from where it is seen; to the right is positive.
    float place() const { return rect().anchorMin().x; }
    void place(float widths);
    bool isBeneath() const;
};
