// Every change raises one common version; a rectangle that was settled at the present version has nothing to
// do. So an idle screen costs a comparison a rectangle, and a moving one computes each rectangle once a
// frame.

#include "engine/ui_rect.h"

#include "engine/log.h"

// Begins at 1 because arrangeChild() writes 0 to mean unsettled.
std::uint32_t UiRect::version_ = 1;

static std::vector<UiRect*>& everyRect() {
    // Never destroyed, so that rectangles which go at the program's end can still take themselves
    // out.
    static auto& all = *new std::vector<UiRect*>;
    return all;
}

UiRect::UiRect() : index_(everyRect().size()) { everyRect().push_back(this); }

UiRect::~UiRect() {
    std::vector<UiRect*>& all = everyRect();
    // The last rectangle takes over the free place, which avoids a search but changes the order.
    // Its index has to follow, or its own removal would hit another.
    all.back()->index_ = index_;
    all[index_] = all.back();
    all.pop_back();
}

void UiRect::set(Vector2& value, Vector2 to) {
    if (value == to) return;
    value = to;
    touch();
}

void UiRect::offsetMin(Vector2 offset) {
    const Vector2 moved = offset - offsetMin();
    // The opposite corner stays where it is. With the pivot at 0.5, moving the left edge by 10
    // takes 10 from the width and shifts the position by 5.
    sizeDelta(sizeDelta_ - moved);
    anchoredPosition(anchoredPosition_ + moved * (Vector2{1, 1} - pivot_));
}

void UiRect::offsetMax(Vector2 offset) {
    const Vector2 moved = offset - offsetMax();
    sizeDelta(sizeDelta_ + moved);
    anchoredPosition(anchoredPosition_ + moved * pivot_);
}

void UiRect::stretch() {
    anchorMin({0, 0});
    anchorMax({1, 1});
    anchoredPosition({});
    sizeDelta({});
}

UiRect* UiRect::above() const { return object().parent() ? object().parent()->rect() : nullptr; }

Vector2 UiRect::anchorPoint(const UiRect& parent) const {
    // Measured from the parent's pivot, and the parent must be settled: with both anchors at 1 and
    // its pivot at 0.5, a width of 200 gives 100.
    return (anchorMin_ + (anchorMax_ - anchorMin_) * pivot_ - parent.pivot_) * parent.size_;
}

void UiRect::arrange() const {
    if (!layout_ || arranged_ == version_) return;
    arranged_ = version_;
    layout_->arrange(const_cast<UiRect&>(*this));
}

void UiRect::settle() const {
    if (settled_ == version_) return;
    settled_ = version_;  // first, because layouts ask back
    if (isRoot_) return;
    const UiRect* parent = above();
    if (!parent) {
        size_ = sizeDelta_;
        return;
    }
    // The order matters: the parent's layout needs the parent's size, and may set this rectangle's
    // position and sizeDelta, which are read next.
    parent->settle();
    parent->arrange();
    size_ = (anchorMax_ - anchorMin_) * parent->size_ + sizeDelta_;
    const Vector2 place = anchorPoint(*parent) + anchoredPosition_;
    SceneObject& own = object();
    if (own.localPosition_.xy() == place) return;
    own.localPosition_ = {place.x, place.y, own.localPosition_.z};
    own.moved();
}

void UiRect::placedAt(Vector3 localPosition) {
    settle();
    // The reverse of settle(): what the anchors contribute is taken off, so the next settling
    // arrives at the same place.
    const UiRect* parent = above();
    if (parent && !isRoot_) anchoredPosition(localPosition.xy() - anchorPoint(*parent));
}

Vector2 UiRect::size() const {
    settle();
    return size_;
}

void UiRect::size(Vector2 size) {
    settle();
    // Keeps the anchors' share: stretched over 200, a wanted size of 150 makes sizeDelta -50.
    sizeDelta(sizeDelta_ + size - size_);
}

Rect UiRect::rect() const {
    const Vector2 size = this->size(), corner = -(size * pivot_);
    return {corner.x, corner.y, size.x, size.y};
}

Rect UiRect::screenRect() const {
    const Rect own = rect();
    const Vector2 a = object().toWorld(own.min()).xy(), b = object().toWorld(own.max()).xy();
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)};
}

bool UiRect::contains(Vector2 pixel) const { return rect().contains(object().toLocal(pixel).xy()); }

void UiRect::layout(Layout* layout) {
    layout_ = layout;
    touch();
}

void UiRect::arrangeChild(UiRect& child, Vector2 anchoredPosition, Vector2 sizeDelta) const {
    // Written without touch(), since a new version would make the layout arrange again. Just this
    // child is marked for computing anew.
    child.anchoredPosition_ = anchoredPosition;
    child.sizeDelta_ = sizeDelta;
    child.settled_ = 0;
}

void UiRect::root(Vector2 size, float pixelsPerUnit) {
    isRoot_ = true;
    sizeDelta_ = size_ = size;
    SceneObject& own = object();
    own.localScale_ = {pixelsPerUnit, pixelsPerUnit, pixelsPerUnit};
    // Puts the lower left corner at pixel 0: 1080 wide, pivot 0.5 and scale 0.5 give 270.
    own.localPosition_ = size * pivot_ * pixelsPerUnit;
    own.moved();
    touch();
}

void UiRect::tellResized() {
    static std::uint32_t toldVersion = 0;
    if (toldVersion == version_) return;
    // Noted before anyone is told, so that a change made in whenResized() is picked up by the next
    // call.
    toldVersion = version_;
    // A copy, because a behaviour that creates a rectangle would make the list grow during the
    // loop.
    const std::vector<UiRect*> all = everyRect();
    for (UiRect* rect : all) {
        if (!rect->isRunning() || rect->toldSize_ == rect->size()) continue;
        rect->toldSize_ = rect->size_;
        for (Behaviour* behaviour : rect->object().behaviours()) {
            guarded(behaviour->type().name, [&] { behaviour->whenResized(); });
        }
    }
}
