// One month as a grid of weeks below the names of the weekdays, with at most one day selected. Weeks begin on
// Monday.
#pragma once

#include "engine/base/clock.h"
#include "engine/canvas/pointer.h"
#include "engine/core/event.h"
#include "engine/scene/template.h"

// How a day or a weekday's name looks is up to the cell.
class DatePickerCell : public Behaviour, public PointerClickHandler {
public:
    DateTime DayValue;
    bool IsTitle = false;
    FIELDS(Behaviour)

    virtual void SetText(const std::string& text) = 0;
    virtual void SetInitialSettings(bool isEnabled, bool isSelected) = 0;
    virtual void CellSelected(bool isSelected) = 0;

    void OnPointerClick(const PointerEvent& event) final;
};

class DatePicker final : public Behaviour {
public:
    TemplateOf<DatePickerCell> Cell;
    Ref<SceneObject> Titles, Days;  // the cells are spread over these
    FIELDS(Behaviour, Cell, Titles, Days)

    std::function<bool(DateTime)> CanSelectDate;  // none: any
    Event<> OnSelectionChanged;

    void showMonthOf(DateTime date);        // with nothing selected
    DatePickerCell* cellOf(int day) const;  // none for a day that the month lacks
    std::optional<int> selectedDay() const { return selected_; }
    void select(int day);  // unless the filter refuses it

private:
    DatePickerCell& addCell(SceneObject& parent, int place, int rows);

    std::vector<Ref<DatePickerCell>> days_;
    std::optional<int> selected_;
};
