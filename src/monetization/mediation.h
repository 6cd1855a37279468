// What the mediation service must know: which units to sell, who the player is, and what he agreed to.
#pragma once

#include "framework/config.h"
#include "monetization/full_screen_ad.h"

struct AdUnitsConfig : Config {
    std::string Interstitial = "interstitial", RewardedVideo = "rewarded", Banner = "banner";
    // The same by what they pay, the best first, for players whose advertisements are auctioned that way.
    std::vector<std::string> InterstitialFloors{"interstitial_high", "interstitial_mid",
                                                "interstitial_normal"};
    std::vector<std::string> RewardedVideoFloors{"rewarded_high", "rewarded_mid", "rewarded_normal"};
    FIELDS(Config, Interstitial, RewardedVideo, Banner, InterstitialFloors, RewardedVideoFloors)

    const char* remote() const override {
        return "Interstitial = kovr_custom_interstitial_ad_unit_id_android,"
               "RewardedVideo = kovr_custom_rewarded_ad_unit_id_android,"
               "Banner = kovr_custom_banner_ad_unit_id_android";
    }
};

std::vector<std::string> interstitialUnits();
std::vector<std::string> rewardedVideoUnits();
std::string bannerUnit();
RetryPeriods retryPeriods();

void startMediation();  // unless the publisher wants no advertisements
