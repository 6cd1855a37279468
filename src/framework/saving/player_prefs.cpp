/*
 * Turns wide integers and doubles into text and back over GetString and SetString, while dates
 * take the way through doubles; text that doesn't parse gives the caller's fallback.
 */
#include "framework/saving/player_prefs.h"

#include <algorithm>

#include "engine/base/format.h"

std::int64_t PlayerPrefs::GetLong(std::string_view key, std::int64_t fallback) {
    return parseInteger(GetString(key)).value_or(fallback);
}
void PlayerPrefs::SetLong(std::string_view key, std::int64_t value) { SetString(key, toText(value)); }

double PlayerPrefs::GetDouble(std::string_view key, double fallback) {
    std::string text = GetString(key);
    std::replace(text.begin(), text.end(), ',', '.');
    return parseNumber(text).value_or(fallback);
}
void PlayerPrefs::SetDouble(std::string_view key, double value) { SetString(key, toText(value)); }

DateTime PlayerPrefs::GetDateTime(std::string_view key, DateTime fallback) {
    static const double end = DateTime(9999, 12, 31).unixSeconds();
    // The -1 makes an absent or unreadable value fail the range check below. A date before 1970
    // fails it too, so it can be stored but reads back as the fallback.
    const double seconds = GetDouble(key, -1);
    return seconds >= 0 && seconds < end ? DateTime::ofUnixSeconds(seconds) : fallback;
}
void PlayerPrefs::SetDateTime(std::string_view key, DateTime value) { SetDouble(key, value.unixSeconds()); }
