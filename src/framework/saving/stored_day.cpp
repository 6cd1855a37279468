/*
 * Tells whether a date has had its turn by comparing day numbers from dateOf, not seconds, so the
 * midnights of two time zones can match. The latest day lies under the key itself and up to 30
 * before it in a list under earlierKey(); isToday looks in both, and setToday moves the one into
 * the other.
 */
#include "framework/saving/stored_day.h"

#include "framework/saving/player_prefs.h"
#include "framework/saving/user_data.h"

static constexpr std::size_t MostRemembered = 30;

// A midnight tells its date wherever it was, from Hawaii to New Zealand.
static std::int64_t dateOf(std::int64_t midnight) {
    // Midnight in Hawaii is 10:00 universal time, and 10 + 13 = 23 hours stays within that date.
    // In New Zealand's summer it is 11:00 of the day before, and 11 + 13 = 24 just reaches the
    // right one.
    constexpr std::int64_t Hour = 3600, Easternmost = 13 * Hour;
    return (midnight + Easternmost) / (24 * Hour);
}

DateTime StoredDay::midnight() const {
    return kind_ == DateKind::Local ? Clock::now().date() : Clock::utcNow().date();
}

std::int64_t StoredDay::today() const { return std::int64_t(midnight().toUniversal().unixSeconds()); }

// An earlier version kept the number of days since year 1.
std::int64_t StoredDay::last() const {
    constexpr std::int64_t DaysUntil1970 = 719'162;
    if (const std::int64_t second = PlayerPrefs::GetLong(key_)) return second;
    // With nothing stored, the fallback cancels out to 0, the first day of 1970; a stored 719'163
    // gives 86'400, the second.
    return (PlayerPrefs::GetInt(key_, DaysUntil1970) - DaysUntil1970) * 86'400;
}

std::vector<std::int64_t> StoredDay::earlier() const {
    std::vector<std::int64_t> days;
    // HasKey comes first because GetObject on an absent key would store an empty text there.
    if (PlayerPrefs::HasKey(earlierKey())) UserData::Instance().GetObject(earlierKey(), days);
    return days;
}

bool StoredDay::isToday() const {
    const std::int64_t date = dateOf(today());
    // This question can write: setToday puts the day that lies ahead into the list, so that date
    // counts as used when it really comes.
    if (dateOf(last()) > date) setToday();
    return dateOf(last()) == date || std::ranges::count(earlier(), date, dateOf) > 0;
}

void StoredDay::setToday() const {
    if (dateOf(last()) == dateOf(today())) return;
    std::vector<std::int64_t> days = earlier();
    // last() has to be read before SetLong below replaces it. New days go to the front, so the
    // resize drops those entered longest ago.
    days.insert(days.begin(), last());
    days.resize(std::min(days.size(), MostRemembered));
    UserData::Instance().SetObject(earlierKey(), days);
    PlayerPrefs::SetLong(key_, today());
}

TimeSpan StoredDay::untilTomorrow() const { return midnight().addDays(1).toUniversal() - Clock::utcNow(); }

void StoredDay::forget() const {
    PlayerPrefs::DeleteKey(key_);
    PlayerPrefs::DeleteKey(earlierKey());
}
