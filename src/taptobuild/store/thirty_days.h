// The thirty-day pack: bought once, it pays hard currency for each day on which the player comes by. A video
// brings back a day that was missed.
//
// Days are whole 24 hours from the purchase.
#pragma once

#include "ecs/systems.h"
#include "taptobuild/store/product_grants.h"

namespace TapToBuild {

enum class HardCurrencyPackOfferStatus : std::int32_t { Locked, Unlocked, Active, Completed };
// Active is today; Restored was lost, and can be claimed again.
enum class HardCurrencyPackRewardStatus : std::int32_t { Locked, Active, Claimed, Restored, Lost };

struct ThirtyDaysHardCurrencyPackDateData : Record {
    std::int64_t StartDate = 0;  // universal ticks
    std::int32_t TodaysIndex = 0;
    std::int64_t SeenAhead = 0;  // since when the start lies in the future
    FIELDS(Record, StartDate, TodaysIndex, SeenAhead)

    bool followClock();  // false when it is still the same day
    TimeSpan untilTomorrow() const;
};

// As it is stored.
struct ThirtyDaysPack : Record {
    HardCurrencyPackOfferStatus Value = HardCurrencyPackOfferStatus::Locked;
    ThirtyDaysHardCurrencyPackDateData DateData;
    std::vector<HardCurrencyPackRewardStatus> Days;
    FIELDS(Record, Value, DateData, Days)

    // Up to now. What was claimed or restored stays so, wherever the clock is set.
    void countDays();
};

inline constexpr const char* ThirtyDaysSalesPopup = "HardCurrencyPackOfferPopup";
inline constexpr const char* ThirtyDaysCalendarPopup = "HardCurrencyPackOfferClaimedPopup";

class ThirtyDaysHardCurrencyPackIapProduct final : public ModeProduct {
public:
    FIELDS(ModeProduct)
    void give() const override;
};

class ThirtyDaysPackFeature final : public Feature {
public:
    ThirtyDaysPackFeature();
};

}  // namespace TapToBuild
