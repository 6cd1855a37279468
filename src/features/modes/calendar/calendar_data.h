// What the player has done in this month of the calendar.
//
// Today and the month are those of universal time. A day index is the day of the month less one. A month that
// has ended gives way to the next as soon as its chests are collected. It stays known: the clock may have
// been wrong, and then the month comes back as it was, with the chests that it has paid.
#pragma once

#include "app/data_manager.h"
#include "engine/base/clock.h"

struct MonthlyCalendarMonthParams;

// One that the clock has left.
struct CalendarMonth : Record {
    std::int32_t Month = -1, Year = -1, ChestsPaid = 0;
    std::vector<bool> State, FreeTryUsed, PaidDays;
    FIELDS(Record, Month, Year, ChestsPaid, State, FreeTryUsed, PaidDays)

    void mend();
};

class MonthlyCalendarData final : public PersistentDataBase {
public:
    using Days = std::vector<bool>;
    static constexpr std::int32_t MostDays = 31, None = -1;
    static constexpr std::size_t MostLeftMonths = 12;

    static MonthlyCalendarData& instance() { return *PersistentDataService::GetData<MonthlyCalendarData>(); }

    Event<std::int32_t, std::int32_t> OnLastFinishedDayChanged, OnCurrentMonthChanged, OnLastPlayedDayChanged;
    Event<Days, Days> OnStateChanged, OnFreeTryUsedChanged;

    // The index of a won day that the screen has yet to celebrate.
    std::int32_t LastFinishedDay() const { return LastFinishedDay_; }
    void LastFinishedDay(std::int32_t index) { set(LastFinishedDay_, index, OnLastFinishedDayChanged); }
    const Days& State() const { return State_; }  // won
    void State(const Days& days) { set(State_, days, OnStateChanged); }
    const Days& FreeTryUsed() const { return FreeTryUsed_; }  // begun
    void FreeTryUsed(const Days& days) { set(FreeTryUsed_, days, OnFreeTryUsedChanged); }
    std::int32_t CurrentMonth() const { return CurrentMonth_; }
    void CurrentMonth(std::int32_t month) { set(CurrentMonth_, month, OnCurrentMonthChanged); }
    std::int32_t LastPlayedDay() const { return LastPlayedDay_; }
    void LastPlayedDay(std::int32_t day) { set(LastPlayedDay_, day, OnLastPlayedDayChanged); }
    std::int32_t ChestsPaid() const { return ChestsPaid_; }  // the first so many of the month
    void ChestsPaid(std::int32_t count) { set(ChestsPaid_, count); }

    std::int32_t TotalWins() const { return std::int32_t(std::ranges::count(State_, true)); }
    bool isWon(std::int32_t day) const { return State_.at(std::size_t(day - 1)); }
    bool isFree(std::int32_t day) const;  // today is once, and so is each that was paid for
    bool covers(DateTime date) const { return date.year() == CurrentYear_ && date.month() == CurrentMonth_; }
    DateTime lastDay() const { return {CurrentYear_, CurrentMonth_, daysInMonth()}; }
    std::int32_t daysInMonth() const { return DateTime::daysInMonth(CurrentYear_, CurrentMonth_); }
    const MonthlyCalendarMonthParams& month() const;
    std::int32_t chestsReached() const;
    bool owesChest() const { return ChestsPaid_ < chestsReached(); }

    void dayPaid(std::int32_t day);  // with a video, and so his until he has played it
    void dayOpened() { awaitsFirstMove_ = true; }
    bool awaitsFirstMove() const { return awaitsFirstMove_; }
    void dayStarted(std::int32_t index);  // with the first move
    void DayFinished(std::int32_t index);
    void ResetLastFinishedDay() { LastFinishedDay(None); }
    void ResetMonths(std::int32_t month, std::int32_t year);
    bool rollOver();  // into the clock's month; false when it stays where it is

    // After loading: what an earlier version left out, or what makes no sense, is put right.
    void mend();
    void store();  // in this very frame, together with whatever is paid in it

    std::string DataId() const override { return "MonthlyCalendarData"; }
    void addDerivedValues(Json& stored) const override { stored.set("TotalWins", TotalWins()); }
    FIELDS(PersistentDataBase, LastFinishedDay_, State_, FreeTryUsed_, CurrentMonth_, LastPlayedDay_,
           CurrentYear_, ChestsPaid_, PaidDays_, LeftMonths_)

private:
    CalendarMonth takeLeftOrNew(std::int32_t month, std::int32_t year);
    void exchangeWith(CalendarMonth& month);

    std::int32_t LastFinishedDay_ = None;
    Days State_ = Days(MostDays), FreeTryUsed_ = Days(MostDays), PaidDays_ = Days(MostDays);
    std::int32_t CurrentMonth_ = None, LastPlayedDay_ = None, CurrentYear_ = None, ChestsPaid_ = None;
    std::vector<CalendarMonth> LeftMonths_;  // the latest last
    bool awaitsFirstMove_ = false;
};
