// Every change raises one common version; a rectangle that was settled at the present version has nothing to
// do. So an idle screen costs a comparison a rectangle, and a moving one computes each rectangle once a
// frame.

#include "engine/scene/ui_rect.h"

#include "engine/base/log.h"
#include "engine/scene/ui_projection.h"

// Turns stored anchors, pivot, anchored position and size delta into an actual size and a local
// position, and only when somebody asks. Setters just store and raise the version; a question ends
// in settle(), which first lets the parent settle and run its layout through arrange(), so results
// flow from the root downwards. A fit may measure in the opposite direction, which is why
// settleAgain() can mark a branch stale without a new version.
std::uint32_t UiRect::version_ = 1;

// Never destroyed, so rectangles switched off while the program exits still find it.
static std::vector<UiRect*>& runningRects() {
    static auto& all = *new std::vector<UiRect*>;
    return all;
}

void UiRect::whenEnabled() {
    index_ = runningRects().size();
    runningRects().push_back(this);
}

void UiRect::whenDisabled() {
    std::vector<UiRect*>& all = runningRects();
    // The last entry takes over the vacated slot, so its index must be corrected before the pop.
    all.back()->index_ = index_;
    all[index_] = all.back();
    all.pop_back();
}

void UiRect::set(Vector2& value, Vector2 to) {
    // An equal value must not raise the version, or every rectangle would settle again for
    // nothing.
    if (value == to) return;
    value = to;
    touch();
}

void UiRect::offsetMin(Vector2 offset) {
    const Vector2 moved = offset - offsetMin();
    sizeDelta(sizeDelta_ - moved);
    // Keeps the upper right corner in place: with pivot 0.5 and moved 10, the size shrinks by 10
    // and the pivot shifts by 5.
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
    // Reads the parent's size_ directly, so the parent must have settled before.
    return (anchorMin_ + (anchorMax_ - anchorMin_) * pivot_ - parent.pivot_) * parent.size_;
}

void UiRect::arrange() const {
    settle();
    if (!layout_ || arranged_ == version_) return;
    // Marked before the call: a child asked for its size during the layout comes back here and
    // must not start it again.
    arranged_ = version_;
    layout_->arrange(const_cast<UiRect&>(*this));
}

void UiRect::settle() const {
    if (settled_ == version_) return;
    const UiRect* parent = isRoot_ ? nullptr : above();
    // May rewrite this rectangle's anchors and size delta through arrangeChild(), so it has to
    // come before they are read.
    if (parent) parent->arrange();
    settled_ = version_;
    if (isRoot_) return;
    size_ = parent ? (anchorMax_ - anchorMin_) * parent->size_ + sizeDelta_ : sizeDelta_;
    // size_ and settled_ are already set, so a fit that asks for this rectangle's size gets the
    // present one instead of recursing.
    if (fit_) {
        // Measuring may have arranged what lies below for the size before.
        const Vector2 fitted = fit_->size(*this, size_);
        if (fitted != size_) settleAgain();
        size_ = fitted;
        // settleAgain() cleared this too; arranged_ stays 0, so the layout runs again with the
        // fitted size.
        settled_ = version_;
    }
    if (!parent) return;
    const Vector2 place = anchorPoint(*parent) + anchoredPosition_;
    SceneObject& own = object();
    if (own.localPosition_.xy() == place) return;
    own.localPosition_ = {place.x, place.y, own.localPosition_.z};
    own.moved();
}

void UiRect::placedAt(Vector3 localPosition) {
    settle();
    const UiRect* parent = above();
    // The reverse of the placing in settle(), so the next settling arrives at the same position.
    if (parent && !isRoot_) anchoredPosition(localPosition.xy() - anchorPoint(*parent));
}

Vector2 UiRect::size() const {
    settle();
    return size_;
}

void UiRect::size(Vector2 size) {
    settle();
    // Stretched over 300 with a delta of -20, the size is 280; asking for 200 gives a delta of
    // -100.
    sizeDelta(sizeDelta_ + size - size_);
}

Rect UiRect::rect() const {
    const Vector2 size = this->size(), corner = -(size * pivot_);
    return {corner.x, corner.y, size.x, size.y};
}

// None on a canvas over the screen, whose world is measured in pixels.
static const UiProjection* projectionOf(const SceneObject* object) {
    while (object->parent() && object->parent()->rect()) object = object->parent();
    return object->get<UiProjection>();
}

TurnedRect UiRect::screenArea() const {
    const UiProjection* projection = projectionOf(&object());
    const auto pixelOf = [&](Vector2 corner) {
        const Vector3 inWorld = object().toWorld(corner);
        return projection ? projection->toPixel(inWorld) : inWorld.xy();
    };
    const Rect own = rect();
    const Vector2 corner = pixelOf(own.min());
    return {corner, pixelOf({own.max().x, own.y}) - corner, pixelOf({own.x, own.max().y}) - corner};
}

bool UiRect::contains(Vector2 pixel) const {
    const UiProjection* projection = projectionOf(&object());
    return rect().contains(object().toLocal(projection ? projection->toWorld(pixel) : Vector3(pixel)).xy());
}

void UiRect::layout(Layout* layout) {
    layout_ = layout;
    touch();
}

void UiRect::fit(Fit* fit) {
    fit_ = fit;
    touch();
}

void UiRect::arrangeChild(UiRect& child, Rect place) const {
    const Vector2 size = place.size();
    // With the pivot in the middle, a place at 10, 20 measuring 100 by 40 gives 60, -40, as y
    // points upwards here.
    const Vector2 position =
        Vector2{place.x, -place.y} + Vector2{size.x * child.pivot_.x, size.y * (child.pivot_.y - 1)};
    constexpr Vector2 TopLeft{0, 1};
    const bool isThere = child.anchorMin_ == TopLeft && child.anchorMax_ == TopLeft &&
                         child.anchoredPosition_ == position && child.sizeDelta_ == size;
    if (isThere) return;
    // Written past the setters, since raising the version would make the whole interface settle
    // again.
    child.anchorMin_ = child.anchorMax_ = TopLeft;
    child.anchoredPosition_ = position;
    child.sizeDelta_ = size;
    child.settleAgain();
}

// Somebody may have asked below already, while the layout was measuring.
void UiRect::settleAgain() const {
    // Versions count from 1, so 0 reads as never done.
    settled_ = arranged_ = 0;
    for (const SceneObject* child : object().children()) {
        if (child->rect()) child->rect()->settleAgain();
    }
}

void UiRect::root(Vector2 size, float pixelsPerUnit) {
    isRoot_ = true;
    sizeDelta_ = size_ = size;
    SceneObject& own = object();
    own.localScale_ = {pixelsPerUnit, pixelsPerUnit, pixelsPerUnit};
    // Puts the lower left corner at the local origin: 800 wide, pivot 0.5 and 2 pixels per unit
    // give x = 800, half of 1600.
    own.localPosition_ = size * pivot_ * pixelsPerUnit;
    own.moved();
    touch();
}

void UiRect::tellResized() {
    static std::uint32_t toldVersion = 0;
    if (toldVersion == version_) return;
    // Noted before the hooks run, so a change made by one is looked at in the next call.
    toldVersion = version_;
    const std::vector<UiRect*> all = runningRects();  // hooks may add and remove
    for (UiRect* rect : all) {
        if (!rect->isRunning() || rect->toldSize_ == rect->size()) continue;
        rect->toldSize_ = rect->size_;
        for (Behaviour* behaviour : rect->object().behaviours()) {
            guarded(behaviour->type().name, [&] { behaviour->whenResized(); });
        }
    }
}
