// A window onto something larger, moved by dragging.
//
// Positions are fractions: vertically 1 is the top and 0 the bottom, horizontally 0 is the left. Reading and
// setting them settles the layout first, so a list can be filled and scrolled in one call. What lies outside
// is cut off.
#pragma once

#include "engine/canvas/pointer.h"
#include "engine/core/event.h"
#include "engine/scene/ui_rect.h"

class ScrollArea : public Behaviour,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public WheelHandler {
public:
    bool vertical = true, horizontal = false;  // may be switched during a drag
    bool hasInertia = true;
    bool isElastic = true;  // gives way a little beyond its ends, and returns
    Ref<UiRect> Content;
    RefOrNone<UiRect> VerticalBar, HorizontalBar;  // stretched along their own parents as far as is seen
    FIELDS(Behaviour, vertical, horizontal, hasInertia, isElastic, Content, VerticalBar, HorizontalBar)

    Event<ScrollArea&> moved;

    float verticalPosition() const { return position().y; }
    void verticalPosition(float position) { this->position({this->position().x, position}); }
    float horizontalPosition() const { return position().x; }
    void horizontalPosition(float position) { this->position({position, this->position().y}); }
    Vector2 position() const;
    void position(Vector2 position);
    // Brings something inside to a place in the window: 0 is its lower or left end, 1 the other.
    void show(const UiRect& inside, float at = 0.5f);

    Vector2 velocity() const { return velocity_; }  // units a second
    void velocity(Vector2 velocity) { velocity_ = velocity; }
    Vector2 hidden() const;  // by how much the content is larger than the window, at least 0

    bool catches() override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnWheel(Vector2 steps) override;

protected:
    void whenCreated() override;
    void whenDisabled() override;
    void eachLateStep() override;

private:
    Rect contentPlace() const;  // in own units
    Vector2 excess() const;     // how far the content was pulled beyond its ends
    void move(Vector2 by);
    void showBars();

    Vector2 velocity_;
    Vector2 grabbed_;  // where the content stood when the drag began
    bool isDragging_ = false;
    Vector2 told_{-1, -1};
};
