// Advertisements, as everyone sees them who shows one or makes room for them.
//
// The one service stands in OskelnService; there is none before the start has made it. It may answer inside
// the call, so set your own state before you ask.
#pragma once

#include <functional>
#include <string>

#include "engine/base/clock.h"
#include "engine/core/event.h"
#include "engine/core/task.h"

// Where in the game an advertisement was asked for.
struct AdCallParameters {
    std::string Feature, AdLocation, Details;
};

struct AdInterstitialResult {
    bool Success = false;  // one was shown
};

class AdService {
public:
    virtual ~AdService() = default;

    Event<bool> AdsDisabledChanged, BannerVisibleChanged;
    Event<std::int32_t> TotalInterstitialsChanged;

    // The player has paid for that. Rewarded videos go on.
    virtual bool AdsDisabled() const = 0;
    virtual void AdsDisabled(bool value) = 0;
    // There are some to get rid of: the player hasn't paid for that yet, and the publisher wants them.
    virtual bool hasAds() const = 0;
    // Rewards come without their videos.
    virtual bool RewardedVideosDisabled() const = 0;
    virtual void RewardedVideosDisabled(bool value) = 0;
    virtual std::int32_t TotalInterstitials() const = 0;
    // Or of the last watched video or payment, or the start: here begins the pause before the next one.
    virtual DateTime LastInterstitialTime() const = 0;
    virtual void beginPause() = 0;  // for a player who has just paid
    virtual bool IsBannerVisible() const = 0;
    virtual bool hasBanner() const = 0;  // or will have, as soon as one has loaded
    // Behind the banner; counts for those that are made from now on.
    virtual void SetBannerBackgroundColor(Color color) = 0;
    // No interstitial comes while anybody blocks them.
    virtual void Block(const void* blocker) = 0;
    virtual void Unblock(const void* blocker) = 0;

    // May show none, to spare the player. The call comes in any case, once.
    virtual void ShowInterstitial(const AdCallParameters& parameters,
                                  std::function<void(AdInterstitialResult)> onComplete) = 0;
    // One of the calls comes: whether the reward was earned, or that there was nothing to watch.
    virtual void ShowRewardedVideo(const AdCallParameters& parameters,
                                   std::function<void(bool)> onRewardedVideo,
                                   std::function<void()> onRewardedVideoFailed) = 0;
};

// What the service asks the interface to show around an advertisement. By itself it shows nothing.
class IAdsUIService {
public:
    virtual ~IAdsUIService() = default;
    virtual void SetLoadingAd() {}
    virtual void SetLoadingAdComplete() {}
    virtual Task<> Transition() { return {}; }  // until the game is covered
    virtual void ShowNoAdsAvailablePopup() {}
};
