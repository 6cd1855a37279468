/*
 * Keeps a day as a whole number in the preferences and compares it with the current UTC day; the
 * countdown goes by local time instead.
 */
#include "taptobuild/store/daily.h"

#include "framework/helpers/time_helpers.h"
#include "framework/saving/player_prefs.h"

namespace TapToBuild {

// The division drops the time of day, so any two moments of one UTC day give the same number.
static int daysSinceYearOne() { return int(Clock::utcNow().ticks() / TimeSpan::Day); }

bool StoredDay::isToday() const {
    if (PlayerPrefs::GetInt(key_) > daysSinceYearOne()) setToday();
    return PlayerPrefs::GetInt(key_) == daysSinceYearOne();
}

void StoredDay::setToday() const { PlayerPrefs::SetInt(key_, daysSinceYearOne()); }

TimeSpan MidnightCountdown::left() {
    if (!midnight_) midnight_ = Clock::now().date().addDays(1);
    return std::max(*midnight_ - Clock::now(), TimeSpan());
}

std::string MidnightCountdown::text() { return ToStringHMS(left()); }

}  // namespace TapToBuild
