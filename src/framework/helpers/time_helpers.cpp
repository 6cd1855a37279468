#include "framework/helpers/time_helpers.h"

#include "engine/base/format.h"
#include "framework/helpers/numbers.h"

std::string GetReadableTimeSpan(TimeSpan span) {
    if (span.ticks >= TimeSpan::Day) return format("{0}d {1}h", span.days(), span.hours());
    if (span.ticks >= TimeSpan::Hour) return format("{0}h {1}m", span.hours(), span.minutes());
    if (span.ticks >= TimeSpan::Minute) return format("{0}m {1}s", span.minutes(), span.seconds());
    return format("{0}s", std::max(0, span.seconds()));
}

std::string ToStringWithMostRelevantPairDHMS(TimeSpan span) {
    if (span.days() >= 1) return format("{0}d {1:00}h", span.days(), span.hours());
    if (span.hours() >= 1) return format("{0:00}h {1:00}m", span.hours(), span.minutes());
    return format("{0:00}m {1:00}s", std::abs(span.minutes()), std::abs(span.seconds()));
}

std::string ToStringRelevantDHMS(TimeSpan span) {
    if (span.ticks < TimeSpan::Second) return "0s";
    std::string text;
    if (span.ticks >= TimeSpan::Day) text += format("{0}d ", span.days());
    if (span.ticks >= TimeSpan::Hour) text += format("{0:00}h ", span.hours());
    if (span.ticks >= TimeSpan::Minute) text += format("{0:00}m ", span.minutes());
    return text + format("{0:00}s", span.seconds());
}

std::string ToStringHMS(TimeSpan span) { return toText(span, "hh\\:mm\\:ss"); }
std::string ToStringDMY(DateTime date) { return toText(date, "dd-MM-yyyy"); }

bool IsBetween(DateTime time, DateTime start, DateTime end) {
    if (start > end)
        throw std::invalid_argument(format("Start date '{0}' cannot be after end date '{1}", start, end));
    return start <= time && time <= end;
}

double SecondsSince(DateTime universal, int precision) {
    const double seconds = (Clock::utcNow() - universal).totalSeconds();
    return precision < 0 ? seconds : RoundToDecimals(seconds, precision);
}
