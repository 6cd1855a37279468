// The calendar: a level for each day of the month.
//
// Today's level may be begun once for free; another try, or a day that was missed, costs a video. A won day
// pays coins and counts towards the month's chests. Its clock is that of the boss levels.
#pragma once

#include "ecs/systems.h"

class MonthlyCalendarFeature final : public Feature {
public:
    MonthlyCalendarFeature();
};

// A day of this month, from 0. False when its level can't be played.
bool CreateMonthlyCalendarLevel(std::int32_t levelIndex);

struct MonthlyCalendar {
    static void open();
    static void leaveLevel();  // home, and the calendar above it
};
