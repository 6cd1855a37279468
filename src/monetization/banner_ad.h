// The banner at the foot of the screen. Asked for early or without luck, it comes as soon as one has loaded.
#pragma once

#include "monetization/full_screen_ad.h"

class BannerAd {
public:
    BannerAd(std::string unit, RetryPeriods retries);
    ~BannerAd();
    BannerAd(const BannerAd&) = delete;

    Event<bool> VisibleChanged;

    bool IsVisible() const { return isVisible_; }
    bool IsWanted() const { return isWanted_; }
    void Show();
    void Destroy();
    void BackgroundColor(Color color);  // only while there is no banner

private:
    void visible(bool value);
    void whenLoaded(const AdFacts&) { retries_.restart(), visible(true); }
    void whenLoadFailed(const std::string& unit, const AdFailure& failure);

    const std::string unit_;
    RetryPeriods retries_;
    bool isWanted_ = false, isVisible_ = false;
    Tween retry_;
};
