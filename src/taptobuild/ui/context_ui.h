// The panels that sit on a board object: a price tag, a timer, a bubble that opens when the object is tapped.
//
// An object has one at a time. Each kind has a pool under its template's name; the object's view puts the
// panel on the object's middle. Their templates extend ContextPanel or ExpandingPanel.
#pragma once

#include "engine/render/world_canvas.h"
#include "engine/scene/delayed_call.h"
#include "taptobuild/ui/mode_views.h"

namespace TapToBuild {

class IContextUiView : public IView {};

void InitializeContextUiPool(const std::string& asset);
void CreateContextUi(const std::string& asset, TapToBuildEntity& entity);
bool showsContextUi(const TapToBuildEntity& entity, std::string_view asset);

class BaseContextUiView : public Behaviour, public IContextUiView {
public:
    Ref<WorldCanvas> Canvas;
    FIELDS(Behaviour, Canvas)

    SceneObject& object() const final { return Behaviour::object(); }
    TapToBuildEntity* LinkedEntity() const { return entity_; }  // none in the pool
    using IView::Link;
    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void Unlink() override;
    // The panel is done and goes back to its pool.
    void OnRemoved();

protected:
    // Signs off from LinkedEntity(). A panel whose entity has gone isn't asked to: it is destroyed.
    virtual void RemoveListeners() {}
    void standInFront(bool isInFront);  // of the panels of other objects
    void whenCreated() override { initialOrder_ = Canvas->order(); }
    void whenDestroyed() override { Unlink(); }

private:
    void OnEntityGone(Entity&);

    TapToBuildEntity* entity_ = nullptr;
    int initialOrder_ = 0;
};

// Open or shut. Its Panel pops up and shrinks away; its animator plays "Expand" and "Collapse".
//
// The panel's Bubble stands over the object with its Tail pointing down, or hangs below it where the counters
// at the top of the screen leave no room.
class ExpandableView final : public Behaviour {
public:
    RefOrNone<SceneObject> Panel, Bubble, Tail;
    FIELDS(Behaviour, Panel, Bubble, Tail)

    Event<> OnExpand, OnCollapse;

    bool IsExpanded() const { return isExpanded_; }
    // False when it is so already; nothing changes then.
    bool Expand() { return turn(true); }
    bool Collapse() { return turn(false); }
    bool ExpandAndCollapse(float delay);

protected:
    void whenCreated() override;
    void eachLateStep() override;

private:
    bool turn(bool expands);
    void movePanel();
    bool hasRoomAbove() const;

    bool isExpanded_ = false;
    float panelRise_ = 0, bubbleRise_ = 0, tailRise_ = 0;  // as the template places them, above the object
    TimerHandle collapse_, motion_;
};

class TapOutsidePanelView final : public IndependentView {
public:
    FIELDS(IndependentView)
    bool IsActivated() const;  // the pointer came down in this frame, beside its rectangle
};

// Keeps a panel that hangs over an object at the board's edge from reaching beyond the board.
class ClampToScreenView final : public Behaviour {
public:
    FIELDS(Behaviour)

    void Refresh();
    void SetOffset(float worldX);
    void ResetOffset();
};

// A bubble that opens over its object, stays over the board and in front of the others, and shuts when the
// player taps elsewhere.
class ExpandablePanelView : public BaseContextUiView {
public:
    Ref<ExpandableView> Expandable;
    Ref<TapOutsidePanelView> TapOutside;
    RefOrNone<ClampToScreenView> Clamp;
    FIELDS(BaseContextUiView, Expandable, TapOutside, Clamp)

    void Unlink() override;

protected:
    void whenCreated() override;
    void eachStep() override;

private:
    void OnExpanded();
    void OnCollapsed() { standInFront(false); }

    std::int64_t expandedInFrame_ = 0;
};

}  // namespace TapToBuild
