#include "monetization/banner_ad.h"

#include "engine/delayed_call.h"

BannerAd::BannerAd(std::string unit, RetryPeriods retries)
    : unit_(std::move(unit)), retries_(std::move(retries)) {
    AdEvents& events = AdMediation::events(AdKind::Banner);
    events.loaded += {this, &BannerAd::whenLoaded};
    events.paid += {this, &BannerAd::whenPaid};
    events.clicked += {this, &BannerAd::whenClicked};
    events.loadFailed += {this, &BannerAd::whenLoadFailed};
}

BannerAd::~BannerAd() {
    AdEvents& events = AdMediation::events(AdKind::Banner);
    events.loaded -= {this, &BannerAd::whenLoaded};
    events.paid -= {this, &BannerAd::whenPaid};
    events.clicked -= {this, &BannerAd::whenClicked};
    events.loadFailed -= {this, &BannerAd::whenLoadFailed};
    retry_.kill();
}

void BannerAd::Show() {
    if (std::exchange(isWanted_, true)) return;
    create();
    AdMediation::showBanner(true);
}

void BannerAd::create() {
    reports_.beginCycle();
    reports_.tell(AdStep::Requested, {.unit = unit_});
    AdMediation::createBanner(unit_);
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

void BannerAd::whenLoaded(const AdFacts& ad) {
    retries_.restart();
    reports_.tell(AdStep::Loaded, ad);
    visible(true);
}

void BannerAd::whenLoadFailed(const std::string& unit, const AdFailure& failure) {
    reports_.tell(AdStep::LoadFailed, {.unit = unit}, failure);
    retry_ = callLater(nullptr, retries_.next(), [this] { create(); });
    retry_.realTime();
}
