/*
 * Moves a screen by its horizontal anchors: at 1 it waits on the right, at 0 it is seen, at -1 it
 * has gone left. A motion reads its start from the anchors, so it goes on from where a finger left
 * the screen.
 */
#include "ui/modal/modal_ui_screen.h"

#include "components/game.h"

void ModalUiScreen::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiView::Link(contexts, entity);
    place(1);
}

void ModalUiScreen::place(float widths) {
    rect().anchorMin({widths, 0});
    rect().anchorMax({widths + 1, 1});
}

TweenSequence ModalUiScreen::motionTo(ModalState state) {
    const float to = state == ModalState::Hide ? 1 : state == ModalState::Suspend ? -1 : 0;
    TweenSequence motion(this);
    motion.append(Tween::property<float>(
                      this, [this] { return place(); }, to, Configs::Theme->ScreenAnimationDuration,
                      [this](float widths) { place(widths); })
                      .ease(Configs::Theme->ScreenAnimationEase));
    return motion;
}

void ModalUiScreen::Drag(float part) {
    if (isClosing()) return;
    // Stops a running motion, which would pull against the finger.
    beginToLeave();
    // At 0.3 the swiped screen stands at 0.3 and the one beneath at -0.7, edge to edge.
    place(isBeneath() ? clamp01(part) - 1 : clamp01(part));
}

void ModalUiScreen::snapBack() {
    if (isClosing()) return;
    if (isBeneath())
        Suspend();
    else
        Resume();
}

bool ModalUiScreen::isBeneath() const { return LinkedEntity()->modalState().Value == ModalState::Suspend; }
