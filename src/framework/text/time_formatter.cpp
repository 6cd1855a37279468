/*
 * Splits a number of seconds into days, hours, minutes and seconds and writes them, either as the
 * few largest elements or through a caller's pattern. GetHMSTime and GetDHMSTime do the splitting,
 * while largest and filled turn the elements into text; the public formatters only combine these.
 * The date functions at the end stand on their own.
 */
#include "framework/text/time_formatter.h"

#include "framework/helpers/time_helpers.h"

namespace {

struct Element {
    std::int64_t number;
    const char* pattern;

    bool counts() const { return number >= 1; }
    std::string text() const { return formatTime(pattern, number); }
};
using Elements = std::vector<Element>;

// Hours aren't reduced to a day: 3725 gives 1h, 2m, 5s, and 90000 gives 25h, 0m, 0s.
Elements GetHMSTime(std::int64_t seconds) {
    return {{seconds / 3600, "{0}h"}, {seconds / 60 % 60, "{0}m"}, {seconds % 60, "{0}s"}};
}

// Only what is left after whole days is split further, so 90061 gives 1d, 1h, 1m, 1s.
Elements GetDHMSTime(std::int64_t seconds) {
    Elements elements = GetHMSTime(seconds % 86400);
    elements.insert(elements.begin(), {seconds / 86400, "{0}d"});
    return elements;
}

std::string largest(std::int64_t seconds, int count) {
    std::string text;
    for (const Element& element : GetDHMSTime(seconds)) {
        // Zeros are skipped only ahead of the first element that counts. With a count of 2, 3600
        // gives "1h 0m" and 59 gives just "59s", since the elements run out.
        if (text.empty() && !element.counts()) continue;
        text += (text.empty() ? "" : " ") + element.text();
        if (--count == 0) break;
    }
    return text;
}

std::string filled(std::string_view pattern, const Elements& elements, bool isDynamic) {
    // There are four places for at most four elements. Without days the last stays empty, so "{3}"
    // in a pattern shows nothing.
    std::string texts[4];
    for (std::size_t i = 0; i < elements.size(); ++i) {
        if (!isDynamic || elements[i].counts()) texts[i] = elements[i].text();
    }
    return format(pattern, texts[0], texts[1], texts[2], texts[3]);
}

}  // namespace

std::string TimeFormatter::FormatTimeDynamic2Elements(std::int64_t seconds) { return largest(seconds, 2); }
std::string TimeFormatter::FormatTimeDynamic3Elements(std::int64_t seconds) { return largest(seconds, 3); }

std::string TimeFormatter::FormatTimeHMS(std::int64_t seconds, std::string_view pattern) {
    return filled(pattern, GetHMSTime(seconds), false);
}
std::string TimeFormatter::FormatTimeHMSDynamic(std::int64_t seconds, std::string_view pattern) {
    return filled(pattern, GetHMSTime(seconds), true);
}
std::string TimeFormatter::FormatTimeDHMS(std::int64_t seconds, std::string_view pattern) {
    return filled(pattern, GetDHMSTime(seconds), false);
}
std::string TimeFormatter::FormatTimeDHMSDynamic(std::int64_t seconds, std::string_view pattern) {
    return filled(pattern, GetDHMSTime(seconds), true);
}

// Step by step and in single precision, as the stored times of older versions were counted.
std::int64_t TimeUtils::DaysToSeconds(float days) {
    const float hours = days * 24, minutes = hours * 60, seconds = minutes * 60;
    return std::int64_t(std::floor(seconds));
}

std::int64_t GetNowTimestamp() { return std::int64_t(Clock::utcNow().unixSeconds()); }

DateTime EndOfMonth(DateTime date) {
    // Starting from day 1 keeps addMonths clear of months that lack the given day. Any date in
    // February 2024 gives the 29th, 23:59:59.999.
    return DateTime(date.year(), date.month(), 1).addMonths(1) - TimeSpan::ofSeconds(0.001);
}
