// The sheet behind all other interface that turns the first finger, or the mouse, into taps, holds, drags and
// scrolling. It only raises flags; the systems of the next pass act on them.
#pragma once

#include "engine/canvas/pointer.h"
#include "engine/scene/delayed_call.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/ui/mode_views.h"

namespace TapToBuild {

class InputPanelView final : public IndependentView,
                             public PointerDownHandler,
                             public PointerUpHandler,
                             public BeginDragHandler,
                             public DragHandler,
                             public EndDragHandler {
public:
    FIELDS(IndependentView)

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;

protected:
    void eachStep() override;
    void whenDisabled() override;

private:
    static bool accepts(const PointerEvent& event);
    TapToBuildEntity* pressAt(Vector2 pixel);
    static float scrollLimit();
    static void scrollBy(float points);
    static void drop();
    bool isHasty(const TapToBuildEntity& pressed) const;
    void letGo();
    void hold(TapToBuildEntity& selected);
    void scrollAtEdges(const TapToBuildEntity& dragged);

    double releasedAt_ = 0;
    Vector2Int tappedCell_;
    EntityHandle tapped_;       // there, by the first of several taps
    EntityHandle pressedTile_;  // a bare one
    float holdDelay_ = 0;
    bool hasActivated_ = false;  // the present press
    TimerHandle autoScroll_;
};

}  // namespace TapToBuild
