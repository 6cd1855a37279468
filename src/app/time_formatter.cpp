/*
 * Splits seconds into days, hours, minutes and seconds for display, and does small sums with
 * dates.
 */
#include "app/time_formatter.h"

std::string TimeFormatter::largest(std::int64_t seconds, int units) {
    const std::pair<std::int64_t, char> elements[] = {
        {seconds / 86400, 'd'}, {seconds / 3600 % 24, 'h'}, {seconds / 60 % 60, 'm'}, {seconds % 60, 's'}};
    std::string text;
    for (const auto& [value, unit] : elements) {
        // Leading zeros are skipped, later ones count as units. 93784 seconds are 1d 2h 3m 4s, so
        // two units give "1d 2h" and three "1d 2h 3m".
        if (units == 0 || (text.empty() && value < 1)) continue;
        text += (text.empty() ? "" : " ") + std::to_string(value) + unit;
        --units;
    }
    return text;
}

// Step by step and in single precision, as the stored times of older versions were counted.
std::int64_t TimeUtils::DaysToSeconds(float days) {
    const float hours = days * 24, minutes = hours * 60, seconds = minutes * 60;
    return std::int64_t(std::floor(seconds));
}

std::int64_t GetNowTimestamp() { return std::int64_t(Clock::utcNow().unixSeconds()); }

DateTime EndOfMonth(DateTime date) {
    // One millisecond before the next month: any day of February 2026 gives the 28th,
    // 23:59:59.999.
    return DateTime(date.year(), date.month(), 1).addMonths(1) - TimeSpan::ofSeconds(0.001);
}
