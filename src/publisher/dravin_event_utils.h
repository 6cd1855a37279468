// Milestones that the attribution service hears of: fixed ones, and conditions that the publisher's server
// sends at each start.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/core/task.h"
#include "framework/config/config.h"
#include "framework/helpers/singleton.h"

// What each milestone is called there. An empty one reports nothing.
struct AdjustTokens : Config {
    std::string FullScreenWatched_10, FullScreenWatched_25, FullScreenWatched_50;
    std::string Level_20, Level_50, Level_100, Level_200, Level_300, Level_500, Level_1000;
    std::string RewardedWatched_10, RewardedWatched_25, RewardedWatched_50;
    std::string Timespend_30, Timespend_60, Timespend_120, Timespend_210;
    std::string Revenue_1, Revenue_2, Revenue_5, Revenue_10;
    std::string Ds_payment;
    FIELDS(Config, FullScreenWatched_10, FullScreenWatched_25, FullScreenWatched_50, Level_20, Level_50,
           Level_100, Level_200, Level_300, Level_500, Level_1000, RewardedWatched_10, RewardedWatched_25,
           RewardedWatched_50, Timespend_30, Timespend_60, Timespend_120, Timespend_210, Revenue_1, Revenue_2,
           Revenue_5, Revenue_10, Ds_payment)
};

struct DynamicEvent : Record {
    std::string token, condition;
    bool unique = false;  // once per installation
    FIELDS(Record, token, condition, unique)
};
struct EventLogicResponse : Record {
    std::vector<DynamicEvent> events;
    FIELDS(Record, events)
};

class DravinEventUtils : public Singleton<DravinEventUtils> {
public:
    void SendLevelEvents(int level);
    void SendInterstitialEvents();
    void SendRewardedEvents();
    void SendTimeSpendEvents(std::int64_t minutes);  // of all play
    void SendRevenueEvents(float revenue);           // of one payment

    Task<> FetchTokenLogicsFromEndpoint();
    void CheckDynamicEvents();

private:
    friend class Singleton<DravinEventUtils>;
    DravinEventUtils();

    std::vector<DynamicEvent> dynamicEvents_;
    std::set<std::string> sentTokens_;
    bool hasToldDisabled_ = false;
    bool isNewSession_ = true;  // until the first check that had something to look at
};
