// The publisher's side of advertisements: tells the mediation service which units to sell and who the player
// is, starts it, and loads the first of each format when it is up.
#pragma once

#include "framework/config/config.h"
#include "monetization/banner_ad.h"
#include "monetization/full_screen_ad.h"

struct AdUnitsConfig : Config {
    using Units = std::vector<std::string>;

    std::string AppKey;
    std::string Interstitial = "interstitial", RewardedVideo = "rewarded", Banner = "banner";
    // The same by what they pay (high, mid, normal), for players whose advertisements are auctioned that way.
    Units InterstitialFloors{"interstitial_high", "interstitial_mid", "interstitial_normal"};
    Units RewardedVideoFloors{"rewarded_high", "rewarded_mid", "rewarded_normal"};
    Units TestInterstitialFloors, TestRewardedVideoFloors;  // in their place while the publisher tries others
    // With the buyer that bids before the auction; without them it isn't asked.
    std::string PrebidAppId, PrebidInterstitial, PrebidRewardedVideo, PrebidBanner;
    FIELDS(Config, AppKey, Interstitial, RewardedVideo, Banner, InterstitialFloors, RewardedVideoFloors,
           TestInterstitialFloors, TestRewardedVideoFloors, PrebidAppId, PrebidInterstitial,
           PrebidRewardedVideo, PrebidBanner)

    const char* remote() const override {
        return "Interstitial = kovr_custom_interstitial_ad_unit_id_android,"
               "RewardedVideo = kovr_custom_rewarded_ad_unit_id_android,"
               "Banner = kovr_custom_banner_ad_unit_id_android";
    }
};

class KovrAdvertisementManager {
    const AdUnitsConfig units_;  // as they hold for this player; the formats below are made from them

public:
    KovrAdvertisementManager();
    ~KovrAdvertisementManager() { ended_.cancel(); }

    FullScreenAd interstitial, rewardedVideo;
    BannerAd banner;

    bool init();  // false when the publisher wants no advertisements

private:
    void announceFloors() const;
    Task<> loadFirstAds(Cancellation ended);

    const Cancellation ended_;
};
