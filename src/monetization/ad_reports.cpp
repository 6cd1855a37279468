#include "monetization/ad_reports.h"

#include "engine/codec.h"
#include "monetization/ltv_service.h"
#include "monetization/revenue_forwarding.h"
#include "publisher/dravin_event_utils.h"
#include "publisher/ltv_manager.h"
#include "publisher/monitoring_utils.h"
#include "publisher/service_adapters.h"
#include "publisher/vimbel.h"

namespace {

// Nobody in the game says more closely what an advertisement is for.
constexpr const char* AnySource = "Other";
constexpr const char* RevenueSource = "applovin_max_sdk";

struct Words {
    const char* event = nullptr;           // each step, for those who watch the mediation
    const char* placementEvent = nullptr;  // the ones that matter to the game's design
    int result = 0;
};

// By format and step.
constexpr Words Interstitial[] = {
    {"OnInterstitialRequested"},
    {"OnInterstitialLoadedEvent"},
    {"OnInterstitialFailedEvent"},
    {nullptr, "ad_placement_interstitial_ad_show_called", -1},
    {"OnInterstitialShownEvent"},
    {"OnInterstitialClickedEvent"},
    {},
    {"OnInterstitialDismissedEvent", "ad_placement_interstitial_ad_closed", 0},
    {"OnInterstitialFailedToShowEvent", "ad_placement_interstitial_ad_show_failed", 2},
};
constexpr Words Rewarded[] = {
    {"OnRewardedRequested"},
    {"OnRewardedVideoLoadedEvent"},
    {"OnRewardedVideoFailedEvent", "ad_placement_rewarded_ad_show_failed", 2},
    {nullptr, "ad_placement_rewarded_ad_tapped", -1},
    {"OnRewardedVideoShownEvent"},
    {"OnRewardedVideoClickedEvent"},
    {"OnRewardedVideoReceivedRewardEvent"},
    {"OnRewardedVideoClosedEvent", "ad_placement_rewarded_ad_skipped", 0},  // if it was
    {"OnRewardedVideoFailedToPlayEvent"},
};
constexpr Words AppOpen[std::size(Rewarded)] = {};
constexpr Words Banner[] = {
    {"OnBannerRequested"}, {"OnAdLoadedEvent"}, {"OnAdFailedEvent"}, {}, {}, {"OnAdClickedEvent"}, {}, {}, {},
};

struct Format {
    const char* name;
    const Words* steps;
};
constexpr Format Formats[] = {
    {"Fullscreen", Interstitial}, {"Rewarded Video", Rewarded}, {"FullScreen", AppOpen}, {"Banner", Banner}};

Json textOrNull(const std::string& text) { return text.empty() ? Json() : Json(text); }

}  // namespace

void AdReports::tell(AdStep step, const AdFacts& ad, const AdFailure& failure) {
    const Format& format = Formats[int(kind_)];
    const Words& words = format.steps[int(step)];
    if (words.event) {
        const Json record = Json::object({{"revenue", ad.network.empty() ? Json() : Json(ad.revenue)},
                                          {"networkName", textOrNull(ad.network)},
                                          {"adUnitId", ad.unit},
                                          {"placement", textOrNull(ad.placement)},
                                          {"networkPlacement", textOrNull(ad.networkPlacement)},
                                          {"creativeId", textOrNull(ad.creative)},
                                          {"adFormat", format.name},
                                          {"cycleId", cycle_},
                                          {"isReadyToShow", false},
                                          {"errorMessage", textOrNull(failure.message)},
                                          {"adLoadFailInfo", textOrNull(failure.loadDetails)}});
        Vimbel::AdEventV2(words.event, record.text());
    }

    Placement& placement = placements_[ad.unit];
    if (step == AdStep::Requested) placement = {.id = newUlid()};
    if (step == AdStep::Loaded || step == AdStep::Displayed)
        placement.mediationInfo = ad.creative + "|" + ad.network + "|" + ad.placement;
    if (step == AdStep::Rewarded) placement.isRewarded = true;
    if (words.placementEvent && !placement.isRewarded)
        tellPlacement(words.placementEvent, words.result, placement);

    if (step == AdStep::Hidden && kind_ == AdKind::Interstitial)
        DravinEventUtils::Instance().SendInterstitialEvents();
    if (step == AdStep::Rewarded) DravinEventUtils::Instance().SendRewardedEvents();
    if (step == AdStep::Hidden) Vimbel::ResetSoundWithDelay();
}

void AdReports::tellPlacement(const char* event, int result, const Placement& placement) {
    const int level = MonitoringUtils::Instance().GetCurrentLevel().level;
    if (kind_ == AdKind::Rewarded) {
        Vimbel::RewardedEvent(event, level, AnySource, AnySource, "", placement.id, result,
                              placement.mediationInfo);
    } else {
        Vimbel::Event(event, level,
                      Params::New()
                          .Set("ad_placement_source", AnySource)
                          .Set("mediation_info", placement.mediationInfo + "|" + placement.id)
                          .Set("result", result));
    }
}

// Advertisements on opening the game count for our own sum, all others for the publisher's.
void AdReports::tellRevenue(const AdFacts& ad) {
    const char* format = Formats[int(kind_)].name;
    if (kind_ == AdKind::AppOpen) {
        LtvService::Instance().IncreaseAdLtv(float(ad.revenue));
        return VimbelAdjustManager::TrackAdRevenue(RevenueSource, ad.revenue, "USD", ad.network, ad.unit,
                                                   ad.placement, format, "");
    }
    VimbelAdjustManager::Pairs extra{{"network_placement", ad.networkPlacement},
                                     {"creative_id", ad.creative}};
    if (kind_ != AdKind::Banner) {
        extra.emplace_back("ad_uuid", placements_[ad.unit].id);
        extra.emplace_back("ad_placement_source", AnySource);
    }
    VimbelAdjustManager::TrackAdRevenue(RevenueSource, ad.revenue, "USD", ad.network, ad.unit, ad.placement,
                                        format, ad.unit, extra);
    forwardRevenue(ad.revenue);
    LtvManager::UpdateRevenue(float(ad.revenue));
    for (const char* event : {"ad_impression", "custom_ad_impression"}) {
        VimbelFirebaseManager::LogEvent(event, {{"ad_platform", "applovin_max"},
                                                {"ad_source", ad.network},
                                                {"ad_unit_name", ad.unit},
                                                {"ad_format", format},
                                                {"value", ad.revenue},
                                                {"currency", "USD"}});
    }
    VimbelFacebookManager::LogAppEvent("AdImpression", float(ad.revenue), {{"fb_currency", "USD"}});
}
