// Times and dates as features count and show them.
#pragma once

#include "engine/base/clock.h"

// A time is written in elements, each a number and its letter: "1d", "5h", "0m", "59s".
struct TimeFormatter {
    // The largest elements from the first one that counts: "1d 1h", "1h 0m", "59s"; nothing when it is over.
    static std::string FormatTimeDynamic2Elements(std::int64_t seconds);
    static std::string FormatTimeDynamic3Elements(std::int64_t seconds);

    // The elements take the places of a pattern such as "{0} {1} {2}". Without days, hours run on past 24. In
    // the dynamic forms an element that doesn't count leaves its place empty.
    static std::string FormatTimeHMS(std::int64_t seconds, std::string_view pattern);
    static std::string FormatTimeHMSDynamic(std::int64_t seconds, std::string_view pattern);
    static std::string FormatTimeDHMS(std::int64_t seconds, std::string_view pattern);
    static std::string FormatTimeDHMSDynamic(std::int64_t seconds, std::string_view pattern);
};

struct TimeUtils {
    static std::int64_t DaysToSeconds(float days);
};

// The game's "now" for every stored time.
std::int64_t GetNowTimestamp();
DateTime EndOfMonth(DateTime date);  // its last millisecond
