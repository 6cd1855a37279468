// A day on the calendar's sheet: won, missed, still to come, or selected. Its colour slides from one to the
// other.
#pragma once

#include "engine/canvas/picture.h"
#include "engine/canvas/text_box.h"
#include "engine/scene/routine.h"
#include "ui/controls/date_picker.h"
#include "ui/tweens/tween_animation.h"

class StandardDatePickerCell final : public DatePickerCell {
public:
    Ref<TextBox> TextItem;
    Ref<Picture> Background;
    Ref<SceneObject> CompletedMark, Mark;  // the second one names today
    Ref<TweenAnimation> CompleteAnimationStart, CompleteAnimationFinish;
    Color EnabledTextColor, SelectedTextColor, DisabledTextColor, CompletedColor, FailedColor, DayTitleColor;
    Color EnabledBackgroundColor, SelectedBackgroundColor, DisabledBackgroundColor, CompletedBackgroundColor,
        FailedBackgroundColor;
    float TitleScale = 1;
    float SlideSpeed = 0.9f;  // distance between colours a second; below 0 they change at once
    FIELDS(DatePickerCell, TextItem, Background, CompletedMark, Mark, CompleteAnimationStart,
           CompleteAnimationFinish, EnabledTextColor, SelectedTextColor, DisabledTextColor, CompletedColor,
           FailedColor, DayTitleColor, EnabledBackgroundColor, SelectedBackgroundColor,
           DisabledBackgroundColor, CompletedBackgroundColor, FailedBackgroundColor, TitleScale, SlideSpeed)

    void SetText(const std::string& text) override { TextItem->text(text); }
    void SetInitialSettings(bool isEnabled, bool isSelected) override;
    void CellSelected(bool isSelected) override { change(isSelected_, isSelected); }
    void CellEnabled(bool isEnabled) { change(isEnabled_, isEnabled); }
    void Completed(bool isCompleted) { change(isCompleted_, isCompleted); }

    // Lifts the day to the middle of the sheet, and puts it back.
    Routine SetCompletedAnimated();

protected:
    void whenDisabled() override { sliding_.complete(); }

private:
    struct Look {
        Color text, background;
    };

    Look look() const;
    void change(bool& state, bool to);
    void dress(bool slides);

    bool isSelected_ = false, isEnabled_ = true, isCompleted_ = false;
    Tween sliding_;
};
