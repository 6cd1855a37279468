// What the store gives so many times a day: the day on which that was last counted, and the time until the
// next.
#pragma once

namespace TapToBuild {

// A universal date in the preferences.
class StoredDay {
public:
    constexpr explicit StoredDay(const char* key) : key_(key) {}

    // A day in the future, by a clock that has been set back since, becomes today.
    bool isToday() const;
    void setToday() const;

private:
    const char* key_;
};

// Runs until the first local midnight after it was first read; then it stays at zero.
class MidnightCountdown {
public:
    TimeSpan left();
    std::string text();  // "03:25:45"

private:
    std::optional<DateTime> midnight_;
};

}  // namespace TapToBuild
