/*
 * Counts towards a fixed end time instead of adding up frames, so slow or missed frames don't make
 * it late. Each step works out the whole seconds left and rewrites the label only when they
 * change.
 */
#include "taptobuild/ui/countdown.h"

#include "framework/helpers/time_helpers.h"

namespace TapToBuild {

void CountdownTimerView::StartCountdown(std::int64_t seconds) {
    shown_ = std::max<std::int64_t>(seconds, 0);
    endsAt_ = Clock::utcNow().unixSeconds() + double(shown_);
    CountdownText->Text(textOf(shown_));
}

void CountdownTimerView::eachStep() {
    if (!endsAt_) return;
    // Rounded up, so 0 shows only when the time is over: 0.2 seconds left still read as 1.
    const auto left = std::int64_t(std::max(std::ceil(*endsAt_ - Clock::utcNow().unixSeconds()), 0.0));
    if (std::exchange(shown_, left) != left) CountdownText->Text(textOf(left));
}

std::string CountdownTimerView::textOf(std::int64_t seconds) const {
    struct Unit {
        std::int64_t seconds;
        DigitDisplayType display;
        const std::string& pattern;
    };
    const Unit units[] = {{86400, ShowDay, DaysFormat},
                          {3600, ShowHours, HoursFormat},
                          {60, ShowMinutes, MinutesFormat},
                          {1, ShowSeconds, SecondsFormat}};
    std::string text;
    std::int64_t rest = seconds;
    for (const Unit& unit : units) {
        const std::int64_t value = rest / unit.seconds;
        // Skipped before rest is reduced, so the next unit takes it over: 90061 seconds give 1d 1h
        // 01m 01s, or 25h 01m 01s without days.
        if (unit.display == DigitDisplayType::HideAlways) continue;
        if (unit.display == DigitDisplayType::ShowIfAboveZero && value == 0) continue;
        const std::string piece = formatTime(unit.pattern, value);
        // Compares the whole time, so only leading zeros turn pale: the minutes do at 59 seconds,
        // but not at 3600.
        const bool isPale = ColorZeroDigits && seconds < unit.seconds;
        text += isPale ? "<color=" + toHex(ZeroDigitsColor) + ">" + piece + "</color>" : piece;
        rest %= unit.seconds;
    }
    return text;
}

}  // namespace TapToBuild
