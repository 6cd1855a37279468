// What comes once a day: the day on which it last came.
//
//     static constexpr StoredDay RefilledOn("RewardedVideo.HardCurrency.RefilledOn");
//
//     if (!RefilledOn.isToday()) refill();
//     RefilledOn.setToday();
//
// The phone's clock may be wrong, now or then. A last day that lies ahead counts as today, so nobody waits
// for that date. And no date has two turns, however the clock goes to and fro or the player travels.
#pragma once

#include <vector>

#include "engine/base/clock.h"

class StoredDay {
public:
    // By universal time, or by the player's own calendar.
    constexpr explicit StoredDay(const char* key, DateKind kind = DateKind::Universal)
        : key_(key), kind_(kind) {}

    bool isToday() const;
    void setToday() const;
    void forget() const;
    TimeSpan untilTomorrow() const;  // what a countdown to the next turn shows

private:
    DateTime midnight() const;  // with which today began
    // A day is known by the second in which it began.
    std::int64_t today() const;
    std::int64_t last() const;
    std::vector<std::int64_t> earlier() const;
    std::string earlierKey() const { return std::string(key_) + ".Earlier"; }

    const char* key_;
    DateKind kind_;
};
