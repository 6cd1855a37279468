/*
 * Writes a time span as its two largest neighbouring units, for example "2d 5h". The first
 * function shortens spans under a minute to seconds alone, the second keeps the minutes and pads
 * with zeros.
 */
#include "framework/time_helpers.h"

#include "engine/format.h"

std::string GetReadableTimeSpan(TimeSpan span) {
    if (span.ticks >= TimeSpan::Day) return format("{0}d {1}h", span.days(), span.hours());
    if (span.ticks >= TimeSpan::Hour) return format("{0}h {1}m", span.hours(), span.minutes());
    if (span.ticks >= TimeSpan::Minute) return format("{0}m {1}s", span.minutes(), span.seconds());
    // Negative spans fall through to here and read "0s".
    return format("{0}s", std::max(0, span.seconds()));
}

std::string ToStringWithMostRelevantPairDHMS(TimeSpan span) {
    if (span.days() >= 1) return format("{0}d {1:00}h", span.days(), span.hours());
    if (span.hours() >= 1) return format("{0:00}h {1:00}m", span.hours(), span.minutes());
    // Negative spans end here too, but abs drops their signs instead of making them zero.
    return format("{0:00}m {1:00}s", std::abs(span.minutes()), std::abs(span.seconds()));
}
