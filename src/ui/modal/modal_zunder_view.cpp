/*
 * Turns what the stack says about an entity into the view's transitions: reaching the top shows or
 * resumes it, losing the top suspends or hides it. Link has to run first, as it subscribes the
 * view to both events. Destruction hides the view and cleans up when that completes.
 */
#include "ui/modal/modal_zunder_view.h"

#include "components/game.h"

void ModalZunderView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    entity.AddTopModalListener(*this);
    entity.AddTopModalRemovedListener(*this);
}

// A view that is on its way out goes all the way, whatever the stack says meanwhile.
void ModalZunderView::OnTopModal(GameEntity& entity) {
    if (isClosing()) return;
    if (entity.modalState().Value == ModalState::Resume)
        Resume();
    else
        Show();
}

void ModalZunderView::OnTopModalRemoved(GameEntity& entity) {
    if (isClosing()) return;
    if (entity.modalState().Value == ModalState::Suspend)
        Suspend();
    else if (!entity.isDestroyed())
        Hide();
}

void ModalZunderView::OnDestroyed(GameEntity& entity) {
    isClosing(true);
    // isPooled is read now, since the cleanup may run only after a motion has ended.
    Hide([this, isPooled = entity.isPooled()] { Cleanup(isPooled); });
}

void ModalZunderView::Show(Completed whenDone) {
    object().active(true);
    if (whenDone) whenDone();
}
void ModalZunderView::Hide(Completed whenDone) {
    object().active(false);
    if (whenDone) whenDone();
}
// The qualified call keeps to this class's plain switching, even where Hide is overridden.
void ModalZunderView::Suspend(Completed whenDone) { ModalZunderView::Hide(std::move(whenDone)); }
void ModalZunderView::Resume(Completed whenDone) { ModalZunderView::Show(std::move(whenDone)); }
