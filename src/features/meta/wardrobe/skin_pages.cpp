/*
 * Fills page headings and tells sideways swipes from vertical scrolling. The first movement of a
 * drag fixes its direction, and endDrag frees the scrolling again.
 */
#include "features/meta/wardrobe/skin_pages.h"

#include "engine/canvas/ui_canvas.h"
#include "framework/helpers/scene_helpers.h"
#include "framework/helpers/text_helpers.h"

void SkinScreenHeadingView::SetText(std::string_view text) {
    Label->SetStaticText(upperCase(text));
    SetAllActive(Ornaments, !text.empty());
}

void PageScrollView::OnDrag(const PointerEvent& event) {
    constexpr float Swipe = 20;  // units of the canvas in one frame
    const Vector2 movement = event.movement / object().getAbove<UiCanvas>()->pixelsPerUnit();
    if (drag_ == Drag::Begun && movement != Vector2{}) {
        // An exact diagonal counts as sideways.
        drag_ = std::abs(movement.x) < std::abs(movement.y) ? Drag::None : Drag::Sideways;
        Scroll->vertical = drag_ != Drag::Sideways;
    }
    if (drag_ != Drag::Sideways || std::abs(movement.x) <= Swipe) return;
    // One drag turns one page at most; vertical scrolling stays locked until endDrag.
    drag_ = Drag::None;
    Page->OnScroll(movement.x < 0);
}

void PageScrollView::endDrag() {
    drag_ = Drag::None;
    if (Scroll) Scroll->vertical = true;
}
