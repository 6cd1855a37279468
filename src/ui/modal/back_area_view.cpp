/*
 * Turns a drag along the area's axis into the closing of the screen it stands in. The beginning
 * picks the screen and the one beneath, each move places them by the part of the canvas crossed,
 * and the end closes the screen or sends both back. The record of the swipe ties these steps
 * together.
 */
#include "ui/modal/back_area_view.h"

#include "components/app.h"
#include "components/game.h"
#include "engine/canvas/ui_canvas.h"

// A screen that is on its way, or in the hands of another finger, hasn't arrived.
void BackAreaView::OnBeginDrag(const PointerEvent& event) {
    const Vector2 way = event.position - event.pressPosition;
    // A way of 30 across and 10 up is horizontal; one of equal lengths counts as vertical.
    if ((std::abs(way.x) > std::abs(way.y)) != isHorizontal()) return;
    ModalUiScreen* screen = object().getAbove<ModalUiScreen>();
    if (!screen || !screen->hasArrived() || !screen->CanGoBack()) return;
    swipe_ = {event.pointer, event.position, screen, screenBeneath()};
    if (swipe_.beneath) swipe_.beneath->object().active(true);
}

ModalUiScreen* BackAreaView::screenBeneath() const {
    const AppEntity* holder = GetEntityWithModalStack(Contexts::sharedInstance().app, ModalCategory);
    const std::vector<GameEntity*>& stack = *holder->modalStack().Value;
    const GameEntity* entity = stack.size() > 1 ? stack[stack.size() - 2] : nullptr;
    return entity && entity->hasView() ? dynamic_cast<ModalUiScreen*>(entity->view().Value.get()) : nullptr;
}

// How much of the screen the finger has crossed.
float BackAreaView::part(Vector2 pointer) const {
    const Rect screen = object().getAbove<UiCanvas>()->rect().screenRect();
    const Vector2 way = pointer - swipe_.start;
    // A vertical swipe counts towards smaller y. Going the wrong way gives 0.
    return std::max(0.f, isHorizontal() ? way.x / screen.width : -way.y / screen.height);
}

void BackAreaView::OnDrag(const PointerEvent& event) {
    if (!isSwiping(event)) return;
    swipe_.screen->Drag(part(event.position));
    if (swipe_.beneath && swipe_.screen->CanGoBack()) swipe_.beneath->Drag(part(event.position));
}

void BackAreaView::OnEndDrag(const PointerEvent& event) {
    if (!isSwiping(event)) return;
    const float flick = isHorizontal() ? event.movement.x : -event.movement.y;
    // Without a flick 0.5 closes; a flick backwards keeps the screen even at 0.9.
    const bool closes = flick > 0 || (flick == 0 && part(event.position) >= 0.5f);
    // Emptied before the screens are told, so that nothing they set off finds a swipe under way.
    const Swipe swipe = std::exchange(swipe_, {});
    if (closes) return swipe.screen->Close();
    swipe.screen->snapBack();
    if (swipe.beneath) swipe.beneath->snapBack();
}
