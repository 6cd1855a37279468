#include "monetization/banner_ad.h"

#include "engine/delayed_call.h"

BannerAd::BannerAd(std::string unit, RetryPeriods retries)
    : unit_(std::move(unit)), retries_(std::move(retries)) {
    AdEvents& events = AdMediation::events(AdKind::Banner);
    events.loaded += {this, &BannerAd::whenLoaded};
    events.loadFailed += {this, &BannerAd::whenLoadFailed};
}

BannerAd::~BannerAd() {
    AdEvents& events = AdMediation::events(AdKind::Banner);
    events.loaded -= {this, &BannerAd::whenLoaded};
    events.loadFailed -= {this, &BannerAd::whenLoadFailed};
    retry_.kill();
}

void BannerAd::Show() {
    if (std::exchange(isWanted_, true)) return;
    AdMediation::createBanner(unit_);
    AdMediation::showBanner(true);
}

void BannerAd::Destroy() {
    isWanted_ = false;
    retry_.kill();
    AdMediation::destroyBanner();
    visible(false);
}

void BannerAd::BackgroundColor(Color color) {
    if (!isWanted_) AdMediation::bannerColor(color);
}

void BannerAd::visible(bool value) {
    if (std::exchange(isVisible_, value) != value) VisibleChanged(value);
}

void BannerAd::whenLoadFailed(const std::string&, const AdFailure&) {
    retry_ = callLater(nullptr, retries_.next(), [this] { AdMediation::createBanner(unit_); });
    retry_.realTime();
}
