// The advertisement service: decides whether the player is spared, covers the game meanwhile, and counts.
#pragma once

#include "engine/scene/delayed_call.h"
#include "framework/config/config_catalog.h"
#include "framework/helpers/guarded_event.h"
#include "monetization/ad_call_parameters.h"
#include "monetization/auto_interstitials.h"
#include "monetization/mediation.h"

// The pauses between interstitials from some level on, in place of the application's.
struct ScriptableDynamicInterstitialConfig : Config {
    std::int32_t StartLevel = 0;  // counts from 1; 0: never
    std::int32_t AdFreeSkips = 5, AdFreeSeconds = 45;
    FIELDS(Config, StartLevel, AdFreeSkips, AdFreeSeconds)
    const char* remote() const override { return "StartLevel, AdFreeSkips, AdFreeSeconds"; }
};

namespace Configs {
inline constexpr ConfigOf<ScriptableDynamicInterstitialConfig> DynamicInterstitial{};
}

class Advertising final : public AdService {
public:
    explicit Advertising(std::shared_ptr<IAdsUIService> ui);
    ~Advertising() override;

    GuardedEvent<DateTime> LastInterstitialTimeChanged{"AdService"},
        LastRewardedVideoTimeChanged{"AdService"};
    GuardedEvent<std::int32_t> TotalRewardedVideosChanged{"AdService"};

    // The steps of the start: the mediation, an advertisement while the game still loads, and the banner.
    void Init();
    Task<> ShowAppOpenAds();
    void Start();

    bool AdsDisabled() const override { return areAdsDisabled_; }
    void AdsDisabled(bool value) override;
    bool hasAds() const override { return areAdsWanted_ && !areAdsDisabled_; }
    bool RewardedVideosDisabled() const override;
    void RewardedVideosDisabled(bool value) override;
    void Block(const void* blocker) override { blockers_.insert(blocker); }
    void Unblock(const void* blocker) override { blockers_.erase(blocker); }
    bool AreAdsBlocked() const { return !blockers_.empty(); }
    bool AreRewardedVideosEnabled() const { return areRewardedVideosEnabled_; }  // by the publisher

    std::int32_t TotalInterstitials() const override;
    DateTime LastInterstitialTime() const override { return lastInterstitial_; }
    void beginPause() override;
    std::int32_t TotalRewardedVideos() const;
    DateTime LastRewardedVideoTime() const { return lastRewardedVideo_; }
    // Which allowance has run out: "seconds", "skips", "seconds + skips", or none while the player is spared.
    std::string GetAdTrigger() const;

    void ShowInterstitial(const AdCallParameters& parameters,
                          std::function<void(AdInterstitialResult)> onComplete) override;
    void ShowRewardedVideo(const AdCallParameters& parameters, std::function<void(bool)> onRewardedVideo,
                           std::function<void()> onRewardedVideoFailed) override;
    // The same with more to tell the publisher. Blockers and pauses don't hold up a forced one.
    Task<ShowAdResult> ShowInterstitial(InterAdCallParameters parameters);
    Task<ShowAdResult> ForceShowInterstitial(InterAdCallParameters parameters);
    Task<ShowAdResult> ShowRewardedVideo(RvAdCallParameters parameters);

    bool IsBannerVisible() const override { return mediation_.banner.IsVisible(); }
    bool hasBanner() const override { return isBannerEnabled_ && hasAds(); }
    void SetBannerBackgroundColor(Color color) override { mediation_.banner.BackgroundColor(color); }

private:
    void beginPauseAt(DateTime moment);
    void countInterstitial();
    void countRewardedVideo();

    bool mayInterrupt() const;
    Task<ShowAdResult> display(FullScreenAd& ad, AdPurpose purpose);
    Task<ShowAdResult> showInterstitial(InterAdCallParameters parameters, bool isForced);
    bool isInterstitialDue();

    double secondsUntilAppOpenAds() const;
    Task<bool> TryShowAppOpenAd(double maxWaitSeconds, Cancellation ended);
    Task<> ShowAppOpenAd(std::string location);
    void OnPauseChanged(bool isPaused);

    void OnGameReadyChanged(bool isReady);
    void TryShowBanner();

    const std::shared_ptr<IAdsUIService> ui_;
    KovrAdvertisementManager mediation_;
    FullScreenAd appOpenAd_;
    AutoInterstitials automatic_;
    const bool areInterstitialsEnabled_, areRewardedVideosEnabled_, isBannerEnabled_;
    bool areAdsDisabled_, areAdsWanted_ = true;
    bool isShowing_ = false, isPacedByLevel_ = false;
    std::set<const void*> blockers_;
    DateTime lastInterstitial_, lastRewardedVideo_;
    DateTime pauseStart_;
    bool wasSentAway_ = false;
    double startTime_ = 0;
    TimerHandle bannerSoon_;
    const Cancellation ended_;
    Subscriptions<Advertising> handlers_{*this};
};
