// The parts of which the skin screen makes its pages.
#pragma once

#include "engine/canvas/layouts.h"
#include "engine/canvas/scroll_area.h"
#include "ui/controls/ui_button.h"

class SkinScreenHeadingView final : public Behaviour {
public:
    Ref<UiLabel> Label;
    std::vector<Ref<SceneObject>> Ornaments;  // without words a heading is a plain line
    FIELDS(Behaviour, Label, Ornaments)

    void SetText(std::string_view text);
};

class SkinTabButtonView final : public Behaviour {
public:
    Ref<UiButton> Button;
    Ref<Picture> Icon;
    Ref<SceneObject> NewMark;
    FIELDS(Behaviour, Button, Icon, NewMark)
};

class SkinScreenPageView final : public Behaviour {
public:
    Ref<SceneObject> Viewport;  // holds the headings and rows
    Ref<ColumnLayout> VerticalLayoutGroup;
    FIELDS(Behaviour, Viewport, VerticalLayoutGroup)

    Event<bool> OnScroll;  // forwards, or back
};

// Stands beside a page's scroll area. A drag either scrolls the page or turns it, as its first movement says.
class PageScrollView final : public Behaviour,
                             public BeginDragHandler,
                             public DragHandler,
                             public EndDragHandler {
public:
    Ref<SkinScreenPageView> Page;
    Ref<ScrollArea> Scroll;
    FIELDS(Behaviour, Page, Scroll)

    void OnBeginDrag(const PointerEvent&) override { drag_ = Drag::Begun; }
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent&) override { endDrag(); }

protected:
    void whenDisabled() override { endDrag(); }  // a turned page may be gone before the finger lifts

private:
    void endDrag();

    enum class Drag { None, Begun, Sideways } drag_ = Drag::None;
};
