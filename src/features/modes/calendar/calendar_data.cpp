/*
 * Keeps the marks of one current month and moves them aside when the clock enters another.
 * rollOver asks whether the month may change, ResetMonths does the exchange, and takeLeftOrNew
 * brings back a month that was left before. After loading, mend has to run before month() is used,
 * since CurrentMonth_ starts as None and serves as an index. Code that writes the lists directly
 * sets IsDirty itself.
 */
#include "features/modes/calendar/calendar_data.h"

#include "components/app.h"
#include "engine/base/log.h"
#include "features/modes/calendar/calendar_config.h"

void CalendarMonth::mend() {
    // Resizing fills missing days with false, so a new month's empty lists become 31 days neither
    // won, begun nor paid for.
    for (std::vector<bool>* days : {&State, &FreeTryUsed, &PaidDays})
        days->resize(MonthlyCalendarData::MostDays);
    ChestsPaid = std::max(ChestsPaid, 0);
}

bool MonthlyCalendarData::isFree(std::int32_t day) const {
    const DateTime now = Clock::utcNow();
    // The stored marks belong to another month here and say nothing about today.
    if (!covers(now)) return day == now.day();
    const auto index = std::size_t(day - 1);
    // On the 12th, day 5 is free only if it was paid for; day 12 is also free until it is begun.
    return PaidDays_.at(index) || (day == now.day() && !FreeTryUsed_.at(index));
}

const MonthlyCalendarMonthParams& MonthlyCalendarData::month() const {
    return Configs::CoilvaneMonthlyCalendar->Months.at(std::size_t(CurrentMonth_ - 1));
}

std::int32_t MonthlyCalendarData::chestsReached() const {
    return month().milestonesReached(TotalWins(), daysInMonth());
}

void MonthlyCalendarData::dayPaid(std::int32_t day) {
    PaidDays_.at(std::size_t(day - 1)) = true;
    IsDirty = true;
}

void MonthlyCalendarData::dayStarted(std::int32_t index) {
    awaitsFirstMove_ = false;
    LastPlayedDay(Clock::utcNow().day());
    // The first move uses up a paid try too, so the next one has to be paid for again.
    PaidDays_.at(std::size_t(index)) = false;
    FreeTryUsed_.at(std::size_t(index)) = true;
    IsDirty = true;
}

void MonthlyCalendarData::DayFinished(std::int32_t index) {
    // Winning a day again leaves LastFinishedDay alone, so there is nothing new to celebrate.
    if (isWon(index + 1)) return;
    LastFinishedDay(index);
    State_[std::size_t(index)] = true;
    IsDirty = true;
}

CalendarMonth MonthlyCalendarData::takeLeftOrNew(std::int32_t month, std::int32_t year) {
    CalendarMonth taken;
    taken.Month = month;
    taken.Year = year;
    const auto isMeant = [&](const CalendarMonth& left) { return left.Month == month && left.Year == year; };
    const auto left = std::ranges::find_if(LeftMonths_, isMeant);
    if (left != LeftMonths_.end()) {
        taken = *left;
        // Taken out of the list, so that a month is never both current and left.
        LeftMonths_.erase(left);
    }
    taken.mend();
    return taken;
}

void MonthlyCalendarData::ResetMonths(std::int32_t month, std::int32_t year) {
    CalendarMonth other = takeLeftOrNew(month, year);
    exchangeWith(other);
    // After the exchange this holds the month that was current, or None if there was none yet.
    // Beyond twelve, the one left longest ago is dropped.
    if (other.Month != None) LeftMonths_.push_back(other);
    if (LeftMonths_.size() > MostLeftMonths) LeftMonths_.erase(LeftMonths_.begin());
    LastFinishedDay_ = None;
    IsDirty = true;
}

void MonthlyCalendarData::exchangeWith(CalendarMonth& month) {
    std::swap(CurrentMonth_, month.Month);
    std::swap(CurrentYear_, month.Year);
    std::swap(ChestsPaid_, month.ChestsPaid);
    std::swap(State_, month.State);
    std::swap(FreeTryUsed_, month.FreeTryUsed);
    std::swap(PaidDays_, month.PaidDays);
}

bool MonthlyCalendarData::rollOver() {
    const DateTime now = Clock::utcNow();
    // A month that still owes a chest stays current, even after its end, until that is collected.
    if (covers(now) || owesChest()) return false;
    ResetMonths(now.month(), now.year());
    return true;
}

void MonthlyCalendarData::mend() {
    const bool hasDay = LastFinishedDay_ >= None && LastFinishedDay_ < MostDays;
    if (!hasDay || std::ssize(State_) != MostDays || std::ssize(FreeTryUsed_) != MostDays)
        logWarning("Calendar", "The stored month has days that no month has");
    State_.resize(MostDays);
    FreeTryUsed_.resize(MostDays);
    PaidDays_.resize(MostDays);
    if (!hasDay) ResetLastFinishedDay();
    const DateTime now = Clock::utcNow();
    // Filled in before the range check, so that a month stored without a year counts as this
    // year's and isn't thrown out.
    if (CurrentYear_ == None) set(CurrentYear_, std::int32_t(now.year()));
    if (CurrentMonth_ < 1 || CurrentMonth_ > 12 || CurrentYear_ < 1 || CurrentYear_ > now.year())
        return ResetMonths(now.month(), now.year());
    // None, too, is out of range: the chests reached so far then count as paid. This needs a valid
    // month, and must come before rollOver, which asks what is owed.
    if (ChestsPaid_ < 0 || ChestsPaid_ > std::ssize(month().MilestoneWins)) ChestsPaid(chestsReached());
    rollOver();
}

void MonthlyCalendarData::store() { app().dataManager().Value->Tick(); }
