/*
 * Shows part of a larger Content by shifting its anchored position; dragging, wheel, fractions and
 * gliding all end in move(). A drag tracks in grabbed_ where the content would be if unhindered,
 * then excess() tells how much to take back. After release, eachLateStep() springs it back and
 * lets velocity_ fade. That step also compares position() with told_, so bars and listeners hear
 * of a change once a step, whoever made it.
 */
#include "engine/canvas/scroll_area.h"

#include "engine/base/clock.h"
#include "engine/canvas/awareness.h"
#include "engine/canvas/ui_canvas.h"

static constexpr float KeptEachSecond = 0.1f;  // of the speed of a released list
static constexpr float SpringBack = 14;        // how fast it returns from beyond its ends
static constexpr float WheelStep = 120;

void ScrollArea::whenCreated() {
    if (!object().get<ClipArea>()) object().add<ClipArea>();
}

void ScrollArea::whenDisabled() {
    velocity_ = {};
    isDragging_ = false;
}

Rect ScrollArea::contentPlace() const {
    const Rect own = Content->rect();
    const Vector2 at = Content->object().localPosition().xy();
    return {own.x + at.x, own.y + at.y, own.width, own.height};
}

Vector2 ScrollArea::hidden() const {
    if (!Content) return {};
    const Vector2 more = Content->size() - rect().size();
    return {std::max(more.x, 0.0f), std::max(more.y, 0.0f)};
}

Vector2 ScrollArea::position() const {
    const Vector2 more = hidden();
    if (!Content) return {0, 1};
    const Vector2 before = rect().rect().min() - contentPlace().min();
    // With 600 units hidden and the content's lower edge 150 below the window's, this is 0.25. An
    // axis with nothing hidden counts as resting at the left or top.
    return {more.x > 0 ? before.x / more.x : 0, more.y > 0 ? before.y / more.y : 1};
}

void ScrollArea::position(Vector2 position) {
    const Vector2 by = (this->position() - position) * hidden();
    velocity_ = {};
    move(by);
}

void ScrollArea::show(const UiRect& inside, float at) {
    if (!Content) return;
    // The origin of `inside`, measured from the content's lower left corner, is what comes to rest
    // at `at`; the clamping below keeps the ends from being passed.
    const Vector2 place = Content->object().toLocal(inside.object().position()).xy() - Content->rect().min();
    const Vector2 start = place - rect().size() * at, more = hidden();
    position({more.x > 0 ? clamp01(start.x / more.x) : 0, more.y > 0 ? clamp01(start.y / more.y) : 1});
}

void ScrollArea::move(Vector2 by) {
    if (Content && by != Vector2{}) Content->anchoredPosition(Content->anchoredPosition() + by);
}

// Content that is smaller than the window belongs to its upper left corner.
Vector2 ScrollArea::excess() const {
    const Rect window = rect().rect(), content = contentPlace();
    // Positive when the low end has come into the window, negative for the high end: content from
    // 30 to 1030 in a window from 0 to 400 gives 30.
    const auto beyond = [](float low, float high, float contentLow, float contentHigh) {
        return std::max(contentLow - low, 0.0f) + std::min(contentHigh - high, 0.0f);
    };
    Vector2 result;
    const Vector2 more = hidden();
    result.x =
        more.x > 0 ? beyond(window.x, window.max().x, content.x, content.max().x) : content.x - window.x;
    result.y = more.y > 0 ? beyond(window.y, window.max().y, content.y, content.max().y)
                          : content.max().y - window.max().y;
    return result * Vector2{float(horizontal), float(vertical)};
}

// --- touches ---

// While it creeps, a finger can still aim at what lies in it.
bool ScrollArea::catches() {
    constexpr float Creeping = 300;
    // A slow glide is stopped too, but doesn't count as caught, so the press goes on to what was
    // touched.
    return length(std::exchange(velocity_, {})) > Creeping;
}

void ScrollArea::OnBeginDrag(const PointerEvent&) {
    if (!Content) return;
    isDragging_ = true;
    velocity_ = {};
    grabbed_ = Content->anchoredPosition();
}

void ScrollArea::OnDrag(const PointerEvent& event) {
    if (!isDragging_ || !Content) return;
    const Vector2 free{float(horizontal), float(vertical)};
    const Vector2 by =
        (object().toLocal(event.position) - object().toLocal(event.position - event.movement)).xy();
    grabbed_ += by * free;  // where it would be if nothing held it back
    // excess() measures the present place, so the content first goes all the way, then comes back
    // to the damped distance: 100 beyond in a window of 400 becomes 100 / 1.5, about 67, and half
    // a window is the limit.
    move(grabbed_ - Content->anchoredPosition());
    const Vector2 beyond = excess();
    const Vector2 size = rect().size();
    const auto give = [&](float beyond, float size) {  // ever less the further it is pulled
        return isElastic && size > 0 ? beyond / (1 + std::abs(beyond) / size * 2) : 0;
    };
    move(Vector2{give(beyond.x, size.x), give(beyond.y, size.y)} - beyond);
    const float delta = std::max(Clock::unscaledDelta(), 0.001f);
    velocity_ = lerp(velocity_, by * free / delta, 0.6f);
}

void ScrollArea::OnEndDrag(const PointerEvent& event) {
    isDragging_ = false;
    // Press hands over the last movement, which is zero when the pointer rested before its
    // release.
    if (!hasInertia || event.movement == Vector2{}) velocity_ = {};
}

void ScrollArea::OnWheel(Vector2 steps) {
    move(Vector2{-steps.x, -steps.y} * Vector2{float(horizontal), float(vertical)} * WheelStep);
    move(-excess());
}

// --- what it does by itself ---

void ScrollArea::eachLateStep() {
    if (!Content) return;
    if (!isDragging_) {
        const float delta = std::min(Clock::unscaledDelta(), 0.1f);
        const Vector2 beyond = excess();
        if (beyond != Vector2{}) {
            const bool isThere = length(beyond) < 0.5f || !isElastic;
            // At 60 steps a second the factor is exp(-14 / 60) - 1, so about 21% of the excess
            // goes each step, whatever the distance.
            move(beyond * (isThere ? -1 : std::exp(-SpringBack * delta) - 1));
            velocity_ *= std::exp(-SpringBack * delta);
        }
        if (velocity_ != Vector2{}) {
            Awareness::moves(object());
            move(velocity_ * delta);
            velocity_ *= std::pow(KeptEachSecond, delta);
            if (length(velocity_) < 10) velocity_ = {};
        }
    }
    if (const Vector2 now = position(); now != told_) {
        told_ = now;
        showBars();
        moved(*this);
    }
}

void ScrollArea::showBars() {
    const Vector2 seen =
        rect().size() / Vector2{std::max(Content->size().x, 1.0f), std::max(Content->size().y, 1.0f)};
    const auto place = [](UiRect& bar, float seen, float position, Vector2 axis) {
        seen = clamp01(seen);
        // Seeing 0.4 of the content at position 0.5 puts the bar from 0.3 to 0.7 of its parent.
        const float start = clamp01(position) * (1 - seen);
        const Vector2 other = Vector2{1, 1} - axis;
        bar.anchorMin(bar.anchorMin() * other + axis * start);
        bar.anchorMax(bar.anchorMax() * other + axis * (start + seen));
    };
    if (VerticalBar) place(*VerticalBar, seen.y, told_.y, {0, 1});
    if (HorizontalBar) place(*HorizontalBar, seen.x, told_.x, {1, 0});
}
