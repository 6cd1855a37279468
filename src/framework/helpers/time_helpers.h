// What the game does with dates beside reading the Clock.
#pragma once

#include <array>

#include "engine/base/clock.h"
#include "engine/base/format.h"

// A time in the units of the player's language: formatTime("{0}d {1:00}h", 2, 5) is "2d 05h", and "2 T 05 h"
// where that language is German.
std::string formatTime(std::string_view pattern, const FormatArgument& a, const FormatArgument& b = {},
                       const FormatArgument& c = {}, const FormatArgument& d = {});
// What stands for "d", "h", "m" and "s" then; they are themselves until the game's language says otherwise.
void timeUnits(const std::array<std::string, 4>& units);

// The two largest units of a span: "2d 5h", "1h 30m", "5m 7s"; "0s" when it is over.
std::string GetReadableTimeSpan(TimeSpan span);
// The same in two digits: "1d 02h", "01h 30m", "00m 45s".
std::string ToStringWithMostRelevantPairDHMS(TimeSpan span);
// All units from the largest that counts: "1d 02h 05m 09s", "45s".
std::string ToStringRelevantDHMS(TimeSpan span);
std::string ToStringHMS(TimeSpan span);  // "02:05:09", without the days
std::string ToStringDMY(DateTime date);  // "31-01-2026"

// With both ends; an end before the start is an error.
bool IsBetween(DateTime time, DateTime start, DateTime end);
inline TimeSpan TimeSpanSinceEpoch(DateTime date) { return date - DateTime::ofUnixSeconds(0); }
// To so many decimals; a negative number of them leaves it as it is.
double SecondsSince(DateTime universal, int precision = 2);

// Whole seconds since 1970; a date of no particular kind is a local one.
inline std::int64_t ToEpochUnixTimestamp(DateTime date) {
    return std::int64_t(date.toUniversal().unixSeconds());
}

// The device's time, moved so that it begins at another date. Local and universal time are one then.
//
//     Clock::source(std::make_shared<ShiftedClock>(DateTime(2026, 1, 31, 23, 59, 30)));
class ShiftedClock final : public ClockSource {
public:
    explicit ShiftedClock(DateTime begin) : shift_(begin - ClockSource::utcNow()) {}
    DateTime utcNow() const override { return ClockSource::utcNow() + shift_; }
    TimeSpan zoneOffset(DateTime) const override { return {}; }

private:
    const TimeSpan shift_;
};
