// The rectangle of an object of the user interface, relative to the one above it.
//
// Anchors are fractions of the parent's rectangle; the edges stand at the anchors plus offsets. The pivot is
// the point that turns, scales and is placed. Whatever is asked for is up to date: a rectangle settles first
// when anything moved since, and lets a layout above it arrange its children. Units are the canvas's; the
// position in the world is in pixels.
#pragma once

#include "engine/scene/behaviour.h"

class UiRect final : public Behaviour {
public:
    Vector2 anchorMin() const { return anchorMin_; }
    void anchorMin(Vector2 anchor) { set(anchorMin_, anchor); }
    Vector2 anchorMax() const { return anchorMax_; }
    void anchorMax(Vector2 anchor) { set(anchorMax_, anchor); }
    Vector2 pivot() const { return pivot_; }
    void pivot(Vector2 pivot) { set(pivot_, pivot); }
    // From the anchors to the pivot, and by how much the size exceeds the space between the anchors: as
    // stored.
    Vector2 anchoredPosition() const { return anchoredPosition_; }
    void anchoredPosition(Vector2 position) { set(anchoredPosition_, position); }
    Vector2 sizeDelta() const { return sizeDelta_; }
    void sizeDelta(Vector2 delta) { set(sizeDelta_, delta); }
    // The same as distances of the lower left and upper right corner from their anchors.
    Vector2 offsetMin() const { return anchoredPosition_ - sizeDelta_ * pivot_; }
    void offsetMin(Vector2 offset);
    Vector2 offsetMax() const { return anchoredPosition_ + sizeDelta_ * (Vector2{1, 1} - pivot_); }
    void offsetMax(Vector2 offset);
    void stretch();  // over the whole parent

    Vector2 size() const;
    void size(Vector2 size);        // at the present anchors
    Rect rect() const;              // around the pivot, in own units
    TurnedRect screenArea() const;  // the pixels it covers
    Rect screenRect() const { return screenArea().bounds(); }
    bool contains(Vector2 pixel) const;

    // A layout that places the children; it is asked once whenever something changed.
    struct Layout {
        virtual ~Layout() = default;
        virtual void arrange(UiRect& parent) = 0;
    };
    void layout(Layout* layout);
    // Runs that layout now, for whoever wants to read stored positions.
    void arrange() const;
    // For layouts: puts a child's rectangle at a place in this one, counted from the top left corner
    // downwards, without making anything else settle again.
    void arrangeChild(UiRect& child, Rect place) const;
    // Something that decides the size instead of the size delta, knowing the present one.
    struct Fit {
        virtual ~Fit() = default;
        virtual Vector2 size(const UiRect& rect, Vector2 present) const = 0;
    };
    void fit(Fit* fit);
    // For canvases: a rectangle that no parent gives its size.
    void root(Vector2 size, float pixelsPerUnit);
    // Something that layouts depend on has changed: an order, an activity, a text.
    static void touch() { ++version_; }
    static std::uint32_t version() { return version_; }
    // Tells behaviours whose rectangle has another size than before. Once a frame, before drawing.
    static void tellResized();

    FIELDS(Behaviour, anchorMin_, anchorMax_, pivot_, anchoredPosition_, sizeDelta_)

protected:
    void whenEnabled() override;
    void whenDisabled() override;

private:
    friend class SceneObject;
    void set(Vector2& value, Vector2 to);
    void settle() const;
    void placedAt(Vector3 localPosition);
    UiRect* above() const;
    void settleAgain() const;
    // Where the pivot stands without an anchored position, seen from the parent's pivot.
    Vector2 anchorPoint(const UiRect& parent) const;

    Vector2 anchorMin_{0.5f, 0.5f}, anchorMax_{0.5f, 0.5f}, pivot_{0.5f, 0.5f};
    Vector2 anchoredPosition_, sizeDelta_{100, 100};
    Layout* layout_ = nullptr;
    Fit* fit_ = nullptr;
    bool isRoot_ = false;
    mutable Vector2 size_, toldSize_{-1, -1};
    mutable std::uint32_t settled_ = 0, arranged_ = 0;  // the version at which that was done
    std::size_t index_ = 0;                             // among those that run
    static std::uint32_t version_;
};
