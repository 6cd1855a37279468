// Layouts put the children of their object in a row, a column or a grid.
//
// A child is as large as its LayoutItem says, else as its content needs (a text, another layout), else as it
// is. Layouts run when a rectangle below them is asked for, and before drawing; a disabled one leaves its
// children where they are.
#pragma once

#include "engine/core/placement.h"
#include "engine/scene/ui_rect.h"

// Content that knows how much room it needs when it may be this wide at most.
struct SizedContent {
    virtual Vector2 preferredSize(float widest) const = 0;

protected:
    ~SizedContent() = default;
};

// What its object wants of the layout above it. A negative size says nothing.
class LayoutItem final : public Behaviour {
public:
    Vector2 preferred() const { return preferred_; }
    void preferred(Vector2 size) { set(preferred_, size); }
    void preferredWidth(float width) { preferred({width, preferred_.y}); }
    void preferredHeight(float height) { preferred({preferred_.x, height}); }
    float grow() const { return grow_; }  // its share of the room that is left
    void grow(float share) { set(grow_, share); }
    bool ignored() const { return ignored_; }
    void ignored(bool ignored) { set(ignored_, ignored); }

    FIELDS(Behaviour, preferred_, grow_, ignored_)

private:
    template <class T>
    void set(T& value, T to) {
        if (value == to) return;
        value = to;
        UiRect::touch();
    }

    Vector2 preferred_{-1, -1};
    float grow_ = 0;
    bool ignored_ = false;
};

// What an object needs: its LayoutItem's word, else its content's, else its present size.
Vector2 preferredSizeOf(const UiRect& rect, float widest);

// Makes its object as large as its content needs: a list in a scroll area, a panel around its rows.
class FitContent final : public Behaviour, public UiRect::Fit {
public:
    bool width = false, height = true;
    FIELDS(Behaviour, width, height)

    Vector2 size(const UiRect& rect, Vector2 present) const override;

protected:
    void whenEnabled() override { rect().fit(this); }
    void whenDisabled() override { rect().fit(nullptr); }
};

class ChildrenLayout : public Behaviour, public UiRect::Layout, public SizedContent {
public:
    const Margins& margins() const { return margins_; }
    void margins(Margins margins) { set(margins_, margins); }
    Align align() const { return align_; }
    void align(Align align) { set(align_, align); }
    FIELDS(Behaviour, margins_, align_)

protected:
    void whenEnabled() override { rect().layout(this); }
    void whenDisabled() override { rect().layout(nullptr); }
    static std::vector<UiRect*> childrenOf(const UiRect& parent);
    template <class T>
    void set(T& value, T to) {
        if (value == to) return;
        value = to;
        UiRect::touch();
    }

private:
    Margins margins_;
    Align align_ = Align::Center;
};

class LineLayout : public ChildrenLayout {
public:
    float spacing() const { return spacing_; }
    void spacing(float spacing) { set(spacing_, spacing); }
    // Children take the full width of a column or the full height of a row.
    bool stretches() const { return stretches_; }
    void stretches(bool stretches) { set(stretches_, stretches); }
    FIELDS(ChildrenLayout, spacing_, stretches_)

    void arrange(UiRect& parent) override;
    Vector2 preferredSize(float widest) const override;

protected:
    explicit LineLayout(bool isRow) : isRow_(isRow) {}

private:
    const bool isRow_;
    float spacing_ = 0;
    bool stretches_ = false;
};

class RowLayout final : public LineLayout {
public:
    RowLayout() : LineLayout(true) {}
    FIELDS(LineLayout)
};

class ColumnLayout final : public LineLayout {
public:
    ColumnLayout() : LineLayout(false) {}
    FIELDS(LineLayout)
};

// Cells of one size, row by row from the top left.
class GridLayout final : public ChildrenLayout {
public:
    Vector2 cellSize() const { return cellSize_; }
    Vector2 spacing() const { return spacing_; }
    void spacing(Vector2 spacing) { set(spacing_, spacing); }
    int columns() const { return columns_; }  // 0: as many as there is room for
    void columns(int columns) { set(columns_, columns); }
    FIELDS(ChildrenLayout, cellSize_, spacing_, columns_)

    void arrange(UiRect& parent) override;
    Vector2 preferredSize(float widest) const override;

private:
    int columnsFor(float width, int children) const;

    Vector2 cellSize_{100, 100}, spacing_;
    int columns_ = 0;
};
