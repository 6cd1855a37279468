/*
 * Turns touches into state and events for buttons, tick boxes and sliders. Tick boxes and sliders
 * change through one setter, whether by touch or by code: it stores the new state, brings the
 * pictures up to date with show() and raises changed last, so a listener finds everything in
 * place. Enabled tick boxes share the list of their group, which keeps them exclusive.
 */
#include "engine/canvas/controls.h"

#include "engine/canvas/ui_group.h"
#include "engine/scene/ui_rect.h"

bool Control::answers() const { return isRunning() && interactable_ && UiGroup::allowsControls(object()); }

// --- buttons ---

void PressButton::press(bool pressed) {
    if (auto* face = object().getBelow<Picture>(true)) face->isPressed(pressed);
}

void PressButton::click() {
    if (answers()) clicked(*this);
}

void PressButton::OnPointerDown(const PointerEvent&) {
    if (answers()) press(true);
}
void PressButton::OnPointerUp(const PointerEvent&) { press(false); }
void PressButton::OnPointerClick(const PointerEvent&) { click(); }

// --- tick boxes ---

void TickBox::isOn(bool on) {
    if (isOn_ == on) return;
    if (!on && group_ && group_->needs(*this)) return;
    isOn_ = on;
    show();
    // isOn_ is already true here, so needs() finds this box on and lets the others go off. Their
    // changed is raised before this box's own.
    if (on && group_) group_->choose(*this);
    changed(*this);
}

void TickBox::show() {
    if (Mark) Mark->object().active(isOn_);
    const float side = isOn_ ? 1 : 0;
    // The offset is mirrored below, so a knob that already stands on its side must be left alone,
    // or each show() would flip it.
    if (!Knob || Knob->anchorMin().x == side) return;
    Knob->anchorMin({side, Knob->anchorMin().y});
    Knob->anchorMax({side, Knob->anchorMax().y});
    Knob->anchoredPosition({-Knob->anchoredPosition().x, Knob->anchoredPosition().y});
}

void TickBox::whenEnabled() {
    show();
    group_ = object().getAbove<TickGroup>();
    if (group_) group_->boxes_.push_back(this);
}

void TickBox::whenDisabled() {
    if (group_) std::erase(group_->boxes_, Ref<TickBox>(this));
}

void TickBox::OnPointerClick(const PointerEvent&) {
    if (answers()) isOn(!isOn_);
}

TickBox* TickGroup::chosen() const {
    for (const Ref<TickBox>& box : boxes_) {
        if (box && box->isOn()) return box.get();
    }
    return nullptr;
}

// Whether switching it off would leave none.
bool TickGroup::needs(const TickBox& box) const {
    return !allowsNone && std::none_of(boxes_.begin(), boxes_.end(), [&](const Ref<TickBox>& each) {
        return each && each != &box && each->isOn();
    });
}

void TickGroup::choose(TickBox& chosen) {
    // A copy, since a listener to changed may enable or disable boxes and so alter boxes_ during
    // the loop.
    const auto all = boxes_;
    for (const Ref<TickBox>& box : all) {
        if (box && box != &chosen) box->isOn(false);
    }
}

// --- sliders ---

void SlideBar::value(float value) {
    value = std::clamp(wholeNumbers ? std::round(value) : value, lowest_, std::max(lowest_, highest_));
    if (value == value_) return;
    value_ = value;
    show();
    changed(*this);
}

void SlideBar::follow(Vector2 pixel) {
    if (!answers()) return;
    const Rect own = rect().rect();
    // A bar that begins at -50 and is 200 wide, touched at 0, gives 0.25; between the ends 2 and
    // 10 that is the value 4.
    const float part = own.width > 0 ? (object().toLocal(pixel).x - own.x) / own.width : 0;
    value(lerp(lowest_, highest_, clamp01(part)));
}

void SlideBar::show() {
    const float part = highest_ > lowest_ ? (value_ - lowest_) / (highest_ - lowest_) : 0;
    if (Bar) Bar->fill(part);
    if (!Knob) return;
    Knob->anchorMin({part, Knob->anchorMin().y});
    Knob->anchorMax({part, Knob->anchorMax().y});
    Knob->anchoredPosition({0, Knob->anchoredPosition().y});
}
