// What the publisher may learn of a request beyond where it was made. Whoever says no more is "Other".
#pragma once

#include "monetization/ad_service.h"
#include "publisher/vimbel.h"

enum class InterstitialAdSource { InLevel, LevelComplete, LevelFail, Restart, InMeta, InSideLoop, Other };
inline const char* enumNames(InterstitialAdSource) {
    return "InLevel, LevelComplete, LevelFail, Restart, InMeta, InSideLoop, Other";
}

enum class RewardedAdCategory { Upgrade, Cosmetic, Booster, Income, Gatcha, Level, Other };
inline const char* enumNames(RewardedAdCategory) {
    return "Upgrade, Cosmetic, Booster, Income, Gatcha, Level, Other";
}

enum class RewardedAdSource { NormalLevel, Shop, SpecialLevel, Meta, IapStore, LiveEvent, Other };
inline const char* enumNames(RewardedAdSource) {
    return "NormalLevel, Shop, SpecialLevel, Meta, IapStore, LiveEvent, Other";
}

struct InterAdCallParameters {
    InterstitialAdSource AdSource = InterstitialAdSource::Other;
    AdCallParameters Call;
};

struct RvAdCallParameters {
    RewardedAdCategory AdCategory = RewardedAdCategory::Other;
    RewardedAdSource AdSource = RewardedAdSource::Other;
    std::string Item;
    int Level = -1;
    Params BaseParams;  // reported with the earned reward
    AdCallParameters Call;
};
