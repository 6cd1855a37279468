/*
 * Works out how large children want to be and places them in rows, columns or grids. arrange()
 * collects the children that take part, asks for their preferred sizes, shares out the room and
 * hands each place to the parent, counted from the top left. preferredSize() adds up the same
 * sizes without placing anything, so layouts can stand inside each other and FitContent can ask
 * any of them.
 */
#include "engine/canvas/layouts.h"

#include "engine/canvas/text_box.h"

// --- sizes ---

Vector2 preferredSizeOf(const UiRect& rect, float widest) {
    Vector2 size{-1, -1};
    const SceneObject& object = rect.object();
    if (const auto* item = object.get<LayoutItem>(); item && item->enabled()) size = item->preferred();
    // Both directions are settled, so the content needn't be measured. Otherwise each negative
    // direction is filled in by itself below: an item that gives only a width still gets its
    // height from the content.
    if (size.x >= 0 && size.y >= 0) return size;
    Vector2 rest{-1, -1};
    if (const auto* content = object.get<SizedContent>()) rest = content->preferredSize(widest);
    if (rest.x < 0 || rest.y < 0) {
        const Vector2 present = rect.size();
        if (rest.x < 0) rest.x = present.x;
        if (rest.y < 0) rest.y = present.y;
    }
    return {size.x >= 0 ? size.x : rest.x, size.y >= 0 ? size.y : rest.y};
}

Vector2 FitContent::size(const UiRect& rect, Vector2 present) const {
    const auto* content = rect.object().get<SizedContent>();
    if (!content) return present;
    // If the width is fitted too, the content may be practically as wide as it likes. Otherwise it
    // has to manage with the present width, and only the height follows.
    const Vector2 needed = content->preferredSize(width ? 1e9f : present.x);
    return {width && needed.x >= 0 ? needed.x : present.x, height && needed.y >= 0 ? needed.y : present.y};
}

// --- layouts ---

std::vector<UiRect*> ChildrenLayout::childrenOf(const UiRect& parent) {
    std::vector<UiRect*> result;
    for (const SceneObject* child : parent.object().children()) {
        if (!child->active() || !child->rect()) continue;
        const auto* item = child->get<LayoutItem>();
        // A disabled item counts as none, so its ignored() doesn't keep the child out.
        if (!item || !item->enabled() || !item->ignored()) result.push_back(child->rect());
    }
    return result;
}

// A line is computed as if it were a row; a column swaps the two directions.
static Vector2 turned(Vector2 v, bool isRow) { return isRow ? v : Vector2{v.y, v.x}; }

// Where a row is too short for its children, texts become smaller, though never to less than half. Answers by
// how much that makes the children narrower.
static float squeezeTexts(const std::vector<UiRect*>& row, std::vector<Vector2>& sizes, float missing) {
    const auto canShrink = [&](std::size_t i) {
        const auto* text = row[i]->object().get<TextBox>();
        return text && text->shrinks();
    };
    float texts = 0;
    for (std::size_t i = 0; i < row.size(); ++i) texts += canShrink(i) ? sizes[i].x : 0;
    // More than half would have to go, so nothing is shrunk at all. This also catches a row
    // without shrinkable texts, where the division below would be by zero.
    if (missing > texts / 2) return 0;
    for (std::size_t i = 0; i < row.size(); ++i) {
        // Texts of 80 and 120 with 50 missing are each multiplied by 0.75, giving 60 and 90.
        if (canShrink(i)) sizes[i].x *= 1 - missing / texts;
    }
    return missing;
}

void LineLayout::arrange(UiRect& parent) {
    const std::vector<UiRect*> children = childrenOf(parent);
    if (children.empty()) return;
    std::vector<Vector2> sizes;
    const Vector2 inside = parent.size() - margins().size(), room = turned(inside, isRow_);
    float used = spacing_ * float(children.size() - 1), growing = 0;
    for (const UiRect* child : children) {
        // The limit is the real width inside the margins, not turned, because content asks for a
        // width in a column as well.
        Vector2& size = sizes.emplace_back(turned(preferredSizeOf(*child, inside.x), isRow_));
        if (stretches_) size.y = room.y;
        used += size.x;
        if (const auto* item = child->object().get<LayoutItem>()) growing += item->grow();
    }
    float rest = room.x - used;
    // If the texts can't make up for it, rest stays negative, and the alignment decides on which
    // side the children stick out.
    if (isRow_ && rest < 0) rest += squeezeTexts(children, sizes, -rest);
    if (growing > 0 && rest > 0) {
        for (std::size_t i = 0; i < children.size(); ++i) {
            const auto* item = children[i]->object().get<LayoutItem>();
            // In a room of 300 with spacing 10, children of 100 and 50 leave 140. With shares of 1
            // and 3 they get 35 and 105 more, and the line is exactly full.
            if (item) sizes[i].x += rest * item->grow() / growing;
        }
        rest = 0;
    }
    // Counted from the left and from the top.
    const Vector2 fraction = fractionOf(align());
    // fractionOf() counts upwards and places count downwards, hence 1 - y. Turned, x is the share
    // of the free room before the line and y the share beside it.
    const Vector2 lead = turned({fraction.x, 1 - fraction.y}, isRow_);
    const Vector2 start = turned({margins().left, margins().top}, isRow_);
    float along = start.x + rest * lead.x;
    for (std::size_t i = 0; i < children.size(); ++i) {
        const Vector2 place = turned({along, start.y + (room.y - sizes[i].y) * lead.y}, isRow_);
        const Vector2 size = turned(sizes[i], isRow_);
        parent.arrangeChild(*children[i], {place.x, place.y, size.x, size.y});
        along += sizes[i].x + spacing_;
    }
}

Vector2 LineLayout::preferredSize(float widest) const {
    widest -= margins().size().x;
    const std::vector<UiRect*> children = childrenOf(rect());
    // Without children there are no gaps, and one less than none would give a negative length.
    Vector2 size{children.empty() ? 0 : spacing_ * float(children.size() - 1), 0};
    for (const UiRect* child : children) {
        const Vector2 each = turned(preferredSizeOf(*child, widest), isRow_);
        size = {size.x + each.x, std::max(size.y, each.y)};
    }
    return turned(size, isRow_) + margins().size();
}

int GridLayout::columnsFor(float width, int children) const {
    if (columns_ > 0) return columns_;
    const float step = cellSize_.x + spacing_.x;
    // Three cells have only two gaps, so one spacing is added to the width: cells of 100 with
    // spacing 10 in 320 give 330 / 110 = 3. The small extra keeps a column that fits exactly from
    // being lost to rounding.
    const int fitting = step > 0 ? int((width + spacing_.x + 0.01f) / step) : 1;
    // No more columns than children, so that a short single row is aligned by what it really
    // holds. At least one, since callers divide by the result.
    return std::clamp(fitting, 1, std::max(children, 1));
}

void GridLayout::arrange(UiRect& parent) {
    const std::vector<UiRect*> children = childrenOf(parent);
    const Vector2 room = parent.size() - margins().size();
    const int columns = columnsFor(room.x, int(children.size()));
    // Rounded up: 7 children in 3 columns need 3 rows.
    const int rows = (int(children.size()) + columns - 1) / columns;
    const Vector2 step = cellSize_ + spacing_;
    const Vector2 used = step * Vector2{float(columns), float(rows)} - spacing_;
    const Vector2 fraction = fractionOf(align());
    const Vector2 start =
        Vector2{margins().left, margins().top} + (room - used) * Vector2{fraction.x, 1 - fraction.y};
    for (int i = 0; i < int(children.size()); ++i) {
        const Vector2 place = start + step * Vector2{float(i % columns), float(i / columns)};
        parent.arrangeChild(*children[std::size_t(i)], {place.x, place.y, cellSize_.x, cellSize_.y});
    }
}

Vector2 GridLayout::preferredSize(float widest) const {
    const int count = int(childrenOf(rect()).size());
    const int columns = columnsFor(widest - margins().size().x, count);
    const int rows = (count + columns - 1) / columns;
    const Vector2 step = cellSize_ + spacing_;
    // The last cell has no gap after it. Without rows there is none to take off, and the height
    // would turn negative.
    const Vector2 used = step * Vector2{float(columns), float(rows)} - (rows ? spacing_ : Vector2{});
    return used + margins().size();
}
