// Times and dates as features count and show them.
#pragma once

#include "engine/clock.h"

struct TimeFormatter {
    // The largest units from the first one that counts: "1d 1h", "1h 0m", "59s"; nothing when it is over.
    static std::string FormatTimeDynamic2Elements(std::int64_t seconds) { return largest(seconds, 2); }
    static std::string FormatTimeDynamic3Elements(std::int64_t seconds) { return largest(seconds, 3); }

private:
    static std::string largest(std::int64_t seconds, int units);
};

struct TimeUtils {
    static std::int64_t DaysToSeconds(float days);
};

// The game's "now" for every stored time.
std::int64_t GetNowTimestamp();
DateTime EndOfMonth(DateTime date);  // its last millisecond
