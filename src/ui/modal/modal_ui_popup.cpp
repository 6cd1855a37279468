/*
 * Lets popups grow from four fifths to full size while they fade in, and shrink again while they
 * fade out.
 */
#include "ui/modal/modal_ui_popup.h"

constexpr Vector3 Small{0.8f, 0.8f, 1};

void ModalUiPopup::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiView::Link(contexts, entity);
    object().localScale(Small);
    group().catchesTouches(false);  // until it is shown, which another one may delay
    if (Animate) group().alpha(0);
}

TweenSequence ModalUiPopup::motionTo(ModalState state) {
    const bool comes = state == ModalState::Show || state == ModalState::Resume;
    const bool changesPlaces = state == ModalState::Suspend || state == ModalState::Resume;
    // Without Animate showing and hiding take 0 seconds, but suspending and resuming keep their
    // time.
    const float seconds = Animate || changesPlaces ? Configs::Theme->PopupAnimationDuration : 0;
    TweenSequence motion(this);
    motion.append(Tween::fade(group(), comes ? 1 : 0, seconds))
        .join(Tween::scale(*this, comes ? One : Small, seconds)
                  .ease(comes ? Configs::Theme->PopupAnimationEase : Ease()));
    return motion;
}
