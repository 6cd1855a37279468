// The banner at the foot of the screen. Asked for early or without luck, it comes as soon as one has loaded.
#pragma once

#include "engine/core/wait.h"
#include "monetization/ad_loading.h"
#include "monetization/ad_reports.h"
#include "monetization/subscriptions.h"

class BannerAd {
public:
    BannerAd(std::string unit, const RetryPeriods& retries, std::string prebidSlot);
    BannerAd(const BannerAd&) = delete;

    Event<bool> VisibleChanged;
    bool IsAdaptive = false;  // the next one may be as wide as the screen

    bool IsVisible() const { return isVisible_; }
    int Height() const { return AdMediation::isStarted() ? AdMediation::bannerHeight() : -1; }  // pixels
    void allow();  // none loads before this
    void Show();
    void Destroy();
    void BackgroundColor(Color color);  // only while there is no banner

private:
    void visible(bool value);
    void request();
    void whenLoaded(const AdFacts& ad);
    void whenLoadFailed(const std::string& unit, const AdFailure& failure);
    void whenPaid(const AdFacts& ad) { reports_.tellRevenue(ad); }
    void whenClicked(const AdFacts& ad) { reports_.tell(AdStep::Clicked, ad); }
    void whenExpanded(const AdFacts& ad) { reports_.tell(AdStep::Expanded, ad); }
    void whenCollapsed(const AdFacts& ad) { reports_.tell(AdStep::Collapsed, ad); }

    const std::string unit_, prebidSlot_;
    RetryPeriods retries_;
    AdReports reports_{AdKind::Banner};
    bool isAllowed_ = false, isWanted_ = false, isVisible_ = false;
    Cancellation request_;
    Subscriptions<BannerAd> handlers_{*this};
};
