// Where a screen can be swiped away.
//
// The screen follows the finger and draws the one beneath it along. A flick decides by its direction; without
// one, half the way is enough to close.
#pragma once

#include "engine/canvas/pointer.h"
#include "ui/modal/modal_ui_screen.h"

enum class DragAxis : std::int32_t { Horizontal, Vertical };
inline const char* enumNames(DragAxis) { return "Horizontal, Vertical"; }

class BackAreaView final : public Behaviour,
                           public BeginDragHandler,
                           public DragHandler,
                           public EndDragHandler {
public:
    ::ModalCategory ModalCategory = ::ModalCategory::Screen;
    ::DragAxis DragAxis = ::DragAxis::Horizontal;
    FIELDS(Behaviour, ModalCategory, DragAxis)

    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;

protected:
    void whenDisabled() override { swipe_ = {}; }

private:
    struct Swipe {
        int pointer = 0;
        Vector2 start;
        Ref<ModalUiScreen> screen, beneath;
    };

    bool isSwiping(const PointerEvent& event) const {
        return swipe_.screen && swipe_.pointer == event.pointer;
    }
    ModalUiScreen* screenBeneath() const;
    float part(Vector2 pointer) const;
    bool isHorizontal() const { return DragAxis == ::DragAxis::Horizontal; }

    Swipe swipe_;
};
