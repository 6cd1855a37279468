/*
 * Keeps a banner requested as long as it is wanted. allow() and Show() each set a flag, and
 * whichever comes second starts request(); the mediation's events then report the outcome, make
 * the banner visible or lead to another try.
 */
#include "monetization/banner_ad.h"

BannerAd::BannerAd(std::string unit, const RetryPeriods& retries, std::string prebidSlot)
    : unit_(std::move(unit)), prebidSlot_(std::move(prebidSlot)), retries_(retries) {
    AdEvents& events = AdMediation::events(AdKind::Banner);
    handlers_.add(events.loaded, &BannerAd::whenLoaded);
    handlers_.add(events.loadFailed, &BannerAd::whenLoadFailed);
    handlers_.add(events.paid, &BannerAd::whenPaid);
    handlers_.add(events.clicked, &BannerAd::whenClicked);
    handlers_.add(events.expanded, &BannerAd::whenExpanded);
    handlers_.add(events.collapsed, &BannerAd::whenCollapsed);
}

void BannerAd::allow() {
    if (!std::exchange(isAllowed_, true) && isWanted_) request();
}

void BannerAd::Show() {
    if (!std::exchange(isWanted_, true) && isAllowed_) request();
}

void BannerAd::request() {
    reports_.beginCycle();
    reports_.tell(AdStep::Requested, {.unit = unit_});
    // A cancelled request stays cancelled, so each one gets a fresh token. The callback holds a
    // copy, and a Destroy() in the meantime keeps it from creating the banner.
    request_ = {};
    afterPrebid(prebidSlot_, unit_, [unit = unit_, isAdaptive = IsAdaptive, request = request_] {
        if (request.isCancelled()) return;
        AdMediation::createBanner(unit, "MY_BANNER_PLACEMENT");
        AdMediation::option("adaptive_banner", toText(isAdaptive), unit);
        AdMediation::showBanner(true);
    });
}

void BannerAd::Destroy() {
    isWanted_ = false;
    request_.cancel();
    // A retry calls request() without looking at isWanted_, so one left pending would bring the
    // banner back.
    retries_.cancel();
    AdMediation::destroyBanner();
    visible(false);
}

void BannerAd::BackgroundColor(Color color) {
    if (!isWanted_) AdMediation::bannerColor(color);
}

void BannerAd::visible(bool value) {
    // Listeners hear only of changes: a banner that loads again while visible raises no event.
    if (std::exchange(isVisible_, value) != value) VisibleChanged(value);
}

void BannerAd::whenLoaded(const AdFacts& ad) {
    retries_.restart();
    reports_.tell(AdStep::Loaded, ad);
    visible(true);
}

void BannerAd::whenLoadFailed(const std::string& unit, const AdFailure& failure) {
    reports_.tell(AdStep::LoadFailed, {.unit = unit}, failure);
    retries_.retry([this] { request(); });
}
