/*
 * Shows one day of a date picker: the cell's flags and DayValue pick its colours in look, and
 * dress applies them, sliding the background only for changes after the setup.
 * SetCompletedAnimated moves the background out of the cell and back.
 */
#include "features/modes/calendar/calendar_cell.h"

#include "engine/canvas/ui_canvas.h"

void StandardDatePickerCell::SetInitialSettings(bool isEnabled, bool isSelected) {
    isEnabled_ = isEnabled;
    isSelected_ = isSelected;
    if (IsTitle) TextItem->object().localScale(One * TitleScale);
    dress(false);
}

void StandardDatePickerCell::change(bool& state, bool to) {
    if (std::exchange(state, to) != to) dress(true);
}

// The first match wins, so a selected day looks selected even when it is disabled or completed.
StandardDatePickerCell::Look StandardDatePickerCell::look() const {
    if (IsTitle) return {DayTitleColor, {0, 0, 0, 0}};
    if (isSelected_) return {SelectedTextColor, SelectedBackgroundColor};
    if (!isEnabled_) return {DisabledTextColor, DisabledBackgroundColor};
    if (isCompleted_) return {CompletedColor, CompletedBackgroundColor};
    if (DayValue > Clock::utcNow()) return {EnabledTextColor, EnabledBackgroundColor};
    return {FailedColor, FailedBackgroundColor};
}

void StandardDatePickerCell::dress(bool slides) {
    const Color from = Background->color(), to = look().background;
    // Distance in colour, alpha included: 0.3 in red and 0.4 in green make 0.5, which at a speed
    // of 2 slides for 0.25 seconds.
    const float way = std::hypot(std::hypot(to.r - from.r, to.g - from.g), to.b - from.b, to.a - from.a);
    CompletedMark->active(isCompleted_ && isEnabled_ && !isSelected_);
    Mark->active(!IsTitle && !isCompleted_ && DayValue == Clock::utcNow().date());
    Background->enabled(!IsTitle);
    TextItem->color(look().text);
    // A slide still running would go on writing its old target over the new colour.
    sliding_.kill();
    if (slides && isRunning() && SlideSpeed > 0 && way >= 0.01f)
        sliding_ = Tween::color(Background, to, way / SlideSpeed).ease(Ease::Linear);
    else
        Background->color(to);
}

Routine StandardDatePickerCell::SetCompletedAnimated() {
    const Ref<UiCanvas> above = &Background->object().add<UiCanvas>();
    above->order(100);
    Background->object().parent(object().parent());
    co_await Wait::frame();
    Tween::moveAnchored(Background, {}, 0.3f).ease(Ease::OutCubic);
    CompleteAnimationStart->Play();
    co_await Wait::until([this] { return !CompleteAnimationStart->enabled(); });
    // Back under the cell, the same {} target now means the cell's place and no longer the
    // parent's.
    Background->object().parent(&object());
    co_await Wait::seconds(0.4f);
    Tween::moveAnchored(Background, {}, 0.3f).ease(Ease::OutCubic);
    CompleteAnimationFinish->Play();
    co_await Wait::until([this] { return !CompleteAnimationFinish->enabled(); });
    above->destroy();
}
