#include "features/modes/calendar/calendar_data.h"

#include "components/app.h"
#include "engine/base/log.h"
#include "features/modes/calendar/calendar_config.h"

bool MonthlyCalendarData::isFree(std::int32_t day) const {
    const DateTime now = Clock::utcNow();
    if (!covers(now)) return day == now.day();
    const auto index = std::size_t(day - 1);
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
    PaidDays_.at(std::size_t(index)) = false;
    FreeTryUsed_.at(std::size_t(index)) = true;
    IsDirty = true;
}

void MonthlyCalendarData::DayFinished(std::int32_t index) {
    if (isWon(index + 1)) return;
    LastFinishedDay(index);
    State_[std::size_t(index)] = true;
    IsDirty = true;
}

void MonthlyCalendarData::ResetMonths(std::int32_t month, std::int32_t year) {
    LastFinishedDay_ = None;
    State_ = FreeTryUsed_ = PaidDays_ = Days(MostDays);
    CurrentMonth_ = month;
    CurrentYear_ = year;
    ChestsPaid_ = 0;
    IsDirty = true;
}

bool MonthlyCalendarData::rollOver() {
    const DateTime now = Clock::utcNow();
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
    if (CurrentYear_ == None) set(CurrentYear_, std::int32_t(now.year()));
    if (CurrentMonth_ < 1 || CurrentMonth_ > 12 || CurrentYear_ < 1 || CurrentYear_ > now.year())
        return ResetMonths(now.month(), now.year());
    if (ChestsPaid_ < 0 || ChestsPaid_ > std::ssize(month().MilestoneWins)) ChestsPaid(chestsReached());
    rollOver();
}

void MonthlyCalendarData::store() { app().dataManager().Value->Tick(); }
