// Pages whose toggles are too many for one row: they stand on a strip that the player flings, the pages
// follow it, and it comes to rest with a toggle in the middle.
#pragma once

#include "engine/canvas/scroll_area.h"
#include "ui/controls/swipeable_screens.h"

namespace TapToBuild {

class TabSwipe final : public SwipeableScreenManager {
public:
    Ref<ScrollArea> ToggleScrollList;  // its content is the Pagination, a row
    FIELDS(SwipeableScreenManager, ToggleScrollList)

    // Once all pages are added.
    void Refresh(int initialScreen);
    void GoToScreen(int screenIndex) override;

private:
    std::vector<TickBox*> toggles() const { return Pagination->object().allBelow<TickBox>(); }
    float positionThatCenters(int index) const;
    int nearestToggle() const;
    void OnStripDragged(bool isHeld);
    void followStrip();
    void eachLateStep() override;

    Tween stripMotion_;
    int shown_ = 0;
    bool isHeld_ = false, isFlung_ = false;
};

// Tells when a drag of its object begins and ends.
class DragWatcher final : public Behaviour, public BeginDragHandler, public EndDragHandler {
public:
    FIELDS(Behaviour)

    Event<bool> heldChanged;
    void OnBeginDrag(const PointerEvent&) override { heldChanged(true); }
    void OnEndDrag(const PointerEvent&) override { heldChanged(false); }
};

}  // namespace TapToBuild
