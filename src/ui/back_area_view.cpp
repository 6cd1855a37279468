/*
 * Lets a drag pull the modal screen above this area away and shows the one beneath meanwhile.
 * OnBeginDrag decides whether the drag counts and sets screen_ and beneath_, OnDrag moves both by
 * the same share, and OnEndDrag clears them and closes or resumes. While screen_ is empty, the
 * rest of a drag is ignored.
 */
#include "ui/back_area_view.h"

#include "components/app.h"
#include "components/game.h"
#include "engine/ui_canvas.h"

void BackAreaView::OnBeginDrag(const PointerEvent& event) {
    const Vector2 way = event.position - event.pressPosition;
    // The drag must run mainly along the area's own axis; a tie counts as vertical.
    if ((std::abs(way.x) > std::abs(way.y)) != (isHorizontal())) return;
    screen_ = object().getAbove<ModalUiScreen>();
    if (screen_ && !screen_->CanGoBack()) screen_ = nullptr;
    if (!screen_) return;
    start_ = event.position;
    beneath_ = screenBeneath();
    if (beneath_) beneath_->object().active(true);
}

ModalUiScreen* BackAreaView::screenBeneath() const {
    const AppEntity* holder = GetEntityWithModalStack(Contexts::sharedInstance().app, ModalCategory);
    const std::vector<GameEntity*>& stack = *holder->modalStack().Value;
    // The top of the stack is its last entry, so the one beneath is the last but one. A lone
    // screen has none.
    const GameEntity* entity = stack.size() > 1 ? stack[stack.size() - 2] : nullptr;
    return entity && entity->hasView() ? dynamic_cast<ModalUiScreen*>(entity->view().Value.get()) : nullptr;
}

// How much of the screen the finger has crossed.
float BackAreaView::part(Vector2 pointer) const {
    const Rect screen = object().getAbove<UiCanvas>()->rect().screenRect();
    // Rightwards or downwards counts, the other way gives 0. From y 1500 to 500 on a screen 2000
    // high is 0.5.
    return std::max(
        0.f, isHorizontal() ? (pointer.x - start_.x) / screen.width : (start_.y - pointer.y) / screen.height);
}

void BackAreaView::OnDrag(const PointerEvent& event) {
    if (!screen_) return;
    screen_->Drag(part(event.position));
    if (beneath_) beneath_->Drag(part(event.position));
}

void BackAreaView::OnEndDrag(const PointerEvent& event) {
    // Emptied before Close or Resume is called, so that the drag is over whatever these set off.
    const Ref<ModalUiScreen> screen = std::exchange(screen_, nullptr),
                             beneath = std::exchange(beneath_, nullptr);
    if (!screen) return;
    const float flick = isHorizontal() ? event.movement.x : -event.movement.y;
    // The last movement outweighs the distance: a flick back resumes even beyond the half. Only a
    // finger at rest is judged by how far it came.
    if (flick > 0 || (flick == 0 && part(event.position) >= 0.5f)) return screen->Close();
    screen->Resume();
    if (beneath) beneath->Suspend();
}
