// The calendar's screen, and its button on the menu.
//
// A day that was won since the last visit is celebrated first: it lifts off the sheet, and a star flies from
// it to the bar. Then every chest that is reached and unpaid is offered.
#pragma once

#include "engine/base/clock.h"
#include "engine/scene/routine.h"
#include "engine/scene/template.h"
#include "features/modes/calendar/calendar_progress.h"
#include "features/modes/saga_map/map_entry.h"
#include "ui/controls/date_picker.h"
#include "ui/modal/modal_ui_screen.h"

class StandardDatePickerCell;

// A text about the day that is played: "Play Mar 4", "Jouer le 1er mars".
std::string aboutActiveDay(std::string_view key, bool isShort = false);

class MonthlyCalendarScreen final : public ModalUiScreen, public IModalDelegate {
public:
    Ref<DatePicker> DatePickerContent;
    Ref<UiButton> PlayButton;
    Ref<SceneObject> RvIcon;
    Ref<MonthlyCalendarProgressView> ProgressView;
    Ref<UiLabel> MonthTitle, DateTitle;
    Ref<UiImage> KeyArt, Background;
    TemplateOf<SceneObject> ProgressParticles;
    FIELDS(ModalUiScreen, DatePickerContent, PlayButton, RvIcon, ProgressView, MonthTitle, DateTitle, KeyArt,
           Background, ProgressParticles)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;
    void RemoveListeners() override { PlayButton->RemoveAllClickListeners(); }

    void Debug_SetCurrentDayCompleted();
    void Debug_CheckProgressionAnimation();

protected:
    void whenEnabled() override { shownDate_ = {}; }
    void eachStep() override;

private:
    bool isLeaving() const;
    StandardDatePickerCell* cellOf(std::int32_t day) const;
    void showToday();
    void SelectionChanged();
    void PlayLevel();
    Routine CheckProgressAnimation();
    Routine celebrate(std::int32_t day);

    DateTime shownDate_;
    bool isBusy_ = false;  // with a celebration or a chest
};

// Its badge says that today's free try is waiting, its clock how long the month still lasts.
class MonthlyCalendarButton final : public MapEntry {
public:
    FIELDS(MapEntry)

protected:
    bool isShown() const override;
    void update() override;
    void open() override;
};
