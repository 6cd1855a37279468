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
    void Show();
    void Destroy();
    void BackgroundColor(Color color);  // only while there is no banner

private:
    void visible(bool value);
    void create();
    void whenLoaded(const AdFacts& ad);
    void whenPaid(const AdFacts& ad) { reports_.tellRevenue(ad); }
    void whenClicked(const AdFacts& ad) { reports_.tell(AdStep::Clicked, ad); }
    void whenLoadFailed(const std::string& unit, const AdFailure& failure);

    const std::string unit_;
    RetryPeriods retries_;
    AdReports reports_{AdKind::Banner};
    bool isWanted_ = false, isVisible_ = false;
    Tween retry_;
};
