/*
 * Turns spans and dates into text and compares dates. The span texts with unit letters go through
 * formatTime(), which puts in the units last given to timeUnits(). These are shared by all
 * callers, so a change shows in the next text made, not in those already built.
 */
#include "framework/helpers/time_helpers.h"

#include "framework/helpers/numbers.h"

static std::array<std::string, 4> unitsShown = {"d", "h", "m", "s"};

void timeUnits(const std::array<std::string, 4>& units) { unitsShown = units; }

std::string formatTime(std::string_view pattern, const FormatArgument& a, const FormatArgument& b,
                       const FormatArgument& c, const FormatArgument& d) {
    std::string translated;
    for (const char letter : pattern) {
        // A letter counts as a unit only right after a closing brace; 4 means none. Values are
        // filled in afterwards, so letters within them are never translated.
        const std::size_t unit = translated.ends_with('}') ? std::string_view("dhms").find(letter) : 4;
        if (unit < 4)
            translated += unitsShown[unit];
        else
            translated += letter;
    }
    return format(translated, a, b, c, d);
}

std::string GetReadableTimeSpan(TimeSpan span) {
    if (span.ticks >= TimeSpan::Day) return formatTime("{0}d {1}h", span.days(), span.hours());
    if (span.ticks >= TimeSpan::Hour) return formatTime("{0}h {1}m", span.hours(), span.minutes());
    if (span.ticks >= TimeSpan::Minute) return formatTime("{0}m {1}s", span.minutes(), span.seconds());
    // A span below zero fails all the comparisons above and ends up here, where it is shown as
    // "0s".
    return formatTime("{0}s", std::max(0, span.seconds()));
}

std::string ToStringWithMostRelevantPairDHMS(TimeSpan span) {
    if (span.days() >= 1) return formatTime("{0}d {1:00}h", span.days(), span.hours());
    if (span.hours() >= 1) return formatTime("{0:00}h {1:00}m", span.hours(), span.minutes());
    // Less than an hour, or below zero; the sign is dropped, so 45 seconds below zero is "00m
    // 45s".
    return formatTime("{0:00}m {1:00}s", std::abs(span.minutes()), std::abs(span.seconds()));
}

// Once a unit is reached, the smaller ones follow even when they are zero: a day and five seconds
// is "1d 00h 00m 05s".
std::string ToStringRelevantDHMS(TimeSpan span) {
    if (span.ticks < TimeSpan::Second) return formatTime("{0}s", 0);
    std::string text;
    if (span.ticks >= TimeSpan::Day) text += formatTime("{0}d ", span.days());
    if (span.ticks >= TimeSpan::Hour) text += formatTime("{0:00}h ", span.hours());
    if (span.ticks >= TimeSpan::Minute) text += formatTime("{0:00}m ", span.minutes());
    return text + formatTime("{0:00}s", span.seconds());
}

std::string ToStringHMS(TimeSpan span) { return toText(span, "hh\\:mm\\:ss"); }
std::string ToStringDMY(DateTime date) { return toText(date, "dd-MM-yyyy"); }

bool IsBetween(DateTime time, DateTime start, DateTime end) {
    if (start > end)
        throw std::invalid_argument(format("Start date '{0}' cannot be after end date '{1}", start, end));
    return start <= time && time <= end;
}

// Negative for a time still to come. A precision above 15 throws in RoundToDecimals().
double SecondsSince(DateTime universal, int precision) {
    const double seconds = (Clock::utcNow() - universal).totalSeconds();
    return precision < 0 ? seconds : RoundToDecimals(seconds, precision);
}
