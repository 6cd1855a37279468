/*
 * Builds a month from copies of one cell and keeps the selected day. showMonthOf replaces the
 * cells, titles included, and a click on a day goes up to the picker and ends in select. days_ is
 * in the order of the month, so day n lies at n - 1, and selected_ is a day of the month shown.
 */
#include "ui/controls/date_picker.h"

#include "engine/base/format.h"
#include "engine/canvas/ui_group.h"
#include "engine/scene/ui_rect.h"
#include "framework/helpers/text_list.h"
#include "framework/text/localization.h"

static constexpr int Week = 7;

void DatePickerCell::OnPointerClick(const PointerEvent&) {
    if (!IsTitle && UiGroup::allowsControls(object()))
        object().getAbove<DatePicker>()->select(DayValue.day());
}

void DatePicker::showMonthOf(DateTime date) {
    for (DatePickerCell* cell : object().allBelow<DatePickerCell>(true)) cell->object().destroy();
    days_.clear();
    // The old day must go along with its cell, or select would unmark the same number in the new
    // month. OnSelectionChanged is not raised for this.
    selected_.reset();

    const std::string weekdays = Localization::find("Date.ShortWeekdays");
    int place = 0;
    for (const std::string_view name : splitList(weekdays)) {
        DatePickerCell& title = addCell(*Titles, place++, 1);
        title.IsTitle = true;
        title.SetText(std::string(name));
        title.SetInitialSettings(true, false);
    }

    const DateTime first(date.year(), date.month(), 1);
    const int length = DateTime::daysInMonth(date.year(), date.month());
    // Turns a week that starts with Sunday as 0 into one that starts with Monday. A first on a
    // Wednesday (3) leaves 2 places empty, and 31 days then need (2 + 31 + 6) / 7 = 5 rows,
    // rounded up by the 6.
    const int before = (first.dayOfWeek() + Week - 1) % Week, rows = (before + length + Week - 1) / Week;
    for (int day = 0; day < length; ++day) {
        DatePickerCell& cell = addCell(*Days, before + day, rows);
        cell.DayValue = first.addDays(day);
        cell.SetText(toText(day + 1));
        cell.SetInitialSettings(true, false);
        days_.push_back(&cell);
    }
}

// What hangs over a day's lower edge lies on the week below.
DatePickerCell& DatePicker::addCell(SceneObject& parent, int place, int rows) {
    DatePickerCell& cell = Cell.instantiate(&parent);
    cell.object().makeFirstSibling();
    // Shares of the parent, with the height counted from below. Place 8 of 5 rows is column 1, row
    // 1: x is 1.5 / 7 and y is 1 - 1.5 / 5 = 0.7.
    const Vector2 middle{(float(place % Week) + 0.5f) / Week, 1 - (float(place / Week) + 0.5f) / float(rows)};
    cell.rect().anchorMin(middle);
    cell.rect().anchorMax(middle);
    return cell;
}

DatePickerCell* DatePicker::cellOf(int day) const {
    return day >= 1 && day <= std::ssize(days_) ? days_[std::size_t(day - 1)].get() : nullptr;
}

void DatePicker::select(int day) {
    DatePickerCell* cell = cellOf(day);
    // Selecting the same day again does nothing, so it raises no event either.
    if (!cell || selected_ == day || (CanSelectDate && !CanSelectDate(cell->DayValue))) return;
    if (selected_) cellOf(*selected_)->CellSelected(false);
    selected_ = day;
    cell->CellSelected(true);
    // Comes last, so that a listener that asks for selectedDay gets the new one.
    OnSelectionChanged();
}
