/*
 * Writes numbers as short texts. Both forms of ToAA turn their value into decimal digits and hand
 * them to one helper, which cuts them into groups of three and adds a suffix. The timers split
 * whole seconds by division and remainder and differ in which units they show.
 */
#include "taptobuild/objects/number_texts.h"

#include "framework/helpers/time_helpers.h"
#include "framework/text/localization.h"

namespace TapToBuild {

static std::string suffixOf(std::size_t thousands) {
    constexpr const char* Named[] = {"", "K", "M", "B", "T"};
    if (thousands < std::size(Named)) return Named[thousands];
    const std::size_t beyond = thousands - std::size(Named);
    // The pairs start where the named suffixes end: 5 thousands give "aa", 30 give "az" and 31
    // give "ba".
    return {char('a' + beyond / 26), char('a' + beyond % 26)};
}

// Works on the decimal digits, so that no rounding makes 1K of 999 or 999 of 1K.
static std::string abbreviated(const std::string& whole, const std::string& fraction, int digits) {
    // A negative amount stays whole, because its sign would be counted as a digit: "-100" would be
    // split right behind the minus.
    const std::size_t thousands = whole.starts_with('-') ? 0 : (whole.size() - 1) / 3;
    const std::size_t point = whole.size() - 3 * thousands;
    // For "1999" and one digit, the point falls after the 1 and the rest is "9", which gives
    // "1.9K". For "1000" the rest is "0", which the next step strips, so the text is "1K" without
    // a point.
    std::string rest = (whole.substr(point) + fraction).substr(0, std::size_t(std::max(digits, 0)));
    rest.erase(rest.find_last_not_of('0') + 1);
    return whole.substr(0, point) + (rest.empty() ? "" : Localization::NumberPoint() + rest) +
           suffixOf(thousands);
}

std::string ToAA(const BigInteger& value, int digits) { return abbreviated(value.text(), "", digits); }

std::string ToAA(double value, int digits) {
    // Infinity and NaN have no digits to cut and are shown as 0.
    const std::string text = std::to_string(std::isfinite(value) ? value : 0);
    // The decimal sign of to_string follows the C locale, so both are looked for.
    const std::size_t point = text.find_first_of(".,");
    return abbreviated(text.substr(0, point), text.substr(point + 1), digits);
}

std::string toDecimal(double value) {
    std::string text = toText(value, "0.##");
    if (const std::size_t point = text.find('.'); point < text.size())
        text.replace(point, 1, Localization::NumberPoint());
    return text;
}

constexpr std::int64_t Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

std::string ToShortTimer(std::int64_t seconds) {
    return format("{0:D2}:{1:D2}", seconds % Hour / Minute, seconds % Minute);
}

std::string ToSecondsTimer(std::int64_t seconds) { return formatTime("{0}s", seconds); }

// Each test looks at the whole time, so a zero between two units is kept: 3605 gives "01h 00m
// 05s".
std::string ToLongTimer(std::int64_t seconds) {
    std::string text;
    if (seconds >= Day) text += formatTime("{0:D2}d ", seconds / Day);
    if (seconds >= Hour) text += formatTime("{0:D2}h ", seconds % Day / Hour);
    if (seconds >= Minute) text += formatTime("{0:D2}m ", seconds % Hour / Minute);
    if (seconds < Day) text += formatTime("{0:D2}s", seconds % Minute);
    return text;
}

std::string ToPrettyLongTimer(std::int64_t seconds) {
    // Handled first so that 0 gives "0s"; the units below skip zeros and would leave an empty
    // text.
    if (seconds < Minute) return ToSecondsTimer(seconds);
    std::string text;
    // Puts a space only between units that are present: 3605 gives "1h 5s", and 90061 gives "1d 1h
    // 1m", as seconds are dropped from a day on.
    const auto add = [&](std::int64_t amount, const char* pattern) {
        if (amount > 0) text += (text.empty() ? "" : " ") + formatTime(pattern, amount);
    };
    add(seconds / Day, "{0}d");
    add(seconds % Day / Hour, "{0}h");
    add(seconds % Hour / Minute, "{0}m");
    if (seconds < Day) add(seconds % Minute, "{0}s");
    return text;
}

std::string ToRoman(std::int64_t value) {
    // Must run from high to low, with the subtractive pairs in their places, since each is used as
    // often as it fits: 1994 becomes M, CM, XC, IV.
    constexpr std::pair<int, const char*> Numerals[] = {
        {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
        {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"}};
    std::string text;
    for (const auto& [worth, letters] : Numerals) {
        for (; value >= worth; value -= worth) text += letters;
    }
    return text;
}

}  // namespace TapToBuild
