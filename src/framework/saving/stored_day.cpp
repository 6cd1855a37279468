#include "framework/saving/stored_day.h"

#include "framework/saving/player_prefs.h"
#include "framework/saving/user_data.h"

// The day on which clocks go forward is an hour short.
static constexpr std::int64_t ShortestDay = 23 * 3600;
static constexpr std::size_t MostRemembered = 30;

std::int64_t StoredDay::today() const {
    const DateTime midnight =
        kind_ == DateKind::Local ? Clock::now().date().toUniversal() : Clock::utcNow().date();
    return std::int64_t(midnight.unixSeconds());
}

// An earlier version kept the number of days since year 1.
std::int64_t StoredDay::last() const {
    constexpr std::int64_t DaysUntil1970 = 719'162;
    if (const std::int64_t second = PlayerPrefs::GetLong(key_)) return second;
    return (PlayerPrefs::GetInt(key_, DaysUntil1970) - DaysUntil1970) * 86'400;
}

std::vector<std::int64_t> StoredDay::earlier() const {
    std::vector<std::int64_t> days;
    if (PlayerPrefs::HasKey(earlierKey())) UserData::Instance().GetObject(earlierKey(), days);
    return days;
}

bool StoredDay::isToday() const {
    if (last() > today()) setToday();
    return last() > today() - ShortestDay || std::ranges::count(earlier(), today()) > 0;
}

void StoredDay::setToday() const {
    if (last() == today()) return;
    std::vector<std::int64_t> days = earlier();
    days.insert(days.begin(), last());
    days.resize(std::min(days.size(), MostRemembered));
    UserData::Instance().SetObject(earlierKey(), days);
    PlayerPrefs::SetLong(key_, today());
}

void StoredDay::forget() const {
    PlayerPrefs::DeleteKey(key_);
    PlayerPrefs::DeleteKey(earlierKey());
}
