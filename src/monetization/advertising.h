// The advertisement service: decides whether the player is spared, covers the game meanwhile, and counts.
#pragma once

#include "monetization/ad_service.h"
#include "monetization/auto_interstitials.h"
#include "monetization/banner_ad.h"
#include "monetization/full_screen_ad.h"

// The pauses between interstitials from some level on, in place of the application's.
struct ScriptableDynamicInterstitialConfig : Config {
    std::int32_t StartLevel = 0;  // counts from 1; 0: never
    std::int32_t AdFreeSkips = 5, AdFreeSeconds = 45;
    FIELDS(Config, StartLevel, AdFreeSkips, AdFreeSeconds)
    const char* remote() const override { return "StartLevel, AdFreeSkips, AdFreeSeconds"; }
};

class Advertising final : public AdService {
public:
    explicit Advertising(std::shared_ptr<IAdsUIService> ui);
    ~Advertising() override;

    bool AdsDisabled() const override { return areAdsDisabled_; }
    void AdsDisabled(bool value) override;
    void RewardedVideosDisabled(bool value) override;
    void Block(const void* blocker) override { blockers_.insert(blocker); }
    void Unblock(const void* blocker) override { blockers_.erase(blocker); }

    void ShowInterstitial(const AdCallParameters& parameters,
                          std::function<void(AdInterstitialResult)> onComplete) override;
    // Blockers and pauses between advertisements don't matter.
    void ForceShowInterstitial(const AdCallParameters& parameters,
                               std::function<void(AdInterstitialResult)> onComplete);
    void ShowRewardedVideo(const AdCallParameters& parameters, std::function<void(bool)> onRewardedVideo,
                           std::function<void()> onRewardedVideoFailed) override;

    bool IsBannerVisible() const override { return banner_.IsVisible(); }
    void SetBannerBackgroundColor(Color color) override { banner_.BackgroundColor(color); }

    // The start's last two steps: an advertisement while the game still loads, and the banner after it.
    Task<> ShowAppOpenAds();
    void Start();

private:
    using Hear = std::function<void(const ShowAdResult&)>;
    bool isInterstitialDue();
    bool isAppOpenAdDue() const;
    Task<ShowAdResult> showInterstitial(AdCallParameters parameters, bool isForced);
    Task<ShowAdResult> showRewardedVideo(AdCallParameters parameters);
    Task<ShowAdResult> showAppOpenAd(AdCallParameters parameters);
    Task<ShowAdResult> display(FullScreenAd& ad, AdCallParameters parameters);
    void countInterstitial();

    void OnPauseChanged(bool isPaused);
    void OnGameReadyChanged(bool isReady);
    void OnBannerVisibleChanged(bool isVisible) { BannerVisibleChanged(isVisible); }
    void showBanner();

    const std::shared_ptr<IAdsUIService> ui_;
    FullScreenAd interstitial_, rewardedVideo_, appOpenAd_;
    BannerAd banner_;
    const bool areInterstitialsEnabled_, areRewardedVideosEnabled_, isBannerEnabled_;
    bool areAdsDisabled_;
    bool isShowing_ = false, isPacedByLevel_ = false;
    std::set<const void*> blockers_;
    DateTime lastInterstitial_;
    DateTime pauseStart_;
    bool isPausedByAd_ = false;
    double startTime_ = 0;
    Tween bannerSoon_;
    AutoInterstitials auto_{*this};
};
