/*
 * Turns each step of an advertisement's life into reports for the publisher, its partner and those
 * who count revenue. Steps enter through tell, which sends the publisher's record first, then
 * informs the partner and follows the placement for interstitials and rewarded videos. A request
 * creates an entry in requested_ under its unit; tellShowCall copies that entry to shown_, which
 * the later reports on the showing read. So the request has to come before the show call, and the
 * show call before the steps and the revenue of what is shown.
 */
#include "monetization/ad_reports.h"

#include "engine/base/codec.h"
#include "monetization/ltv_service.h"
#include "monetization/revenue_forwarding.h"
#include "publisher/analytics_manager.h"
#include "publisher/attribution_manager.h"
#include "publisher/dravin_event_utils.h"
#include "publisher/ltv_manager.h"
#include "publisher/monitoring_utils.h"
#include "publisher/quorret_publishing.h"
#include "publisher/social_network_manager.h"
#include "publisher/vimbel.h"

namespace {

constexpr std::string_view RevenueSource = VimbelAdjustManager::AppLovinMAXRevenueSource;

using PartnerFormat = QuorretPublishing::AdFormat;

struct Format {
    const char* name;
    PartnerFormat code;
    // A step that is missing here isn't reported for the format at all; see the early return in
    // tell.
    std::map<AdStep, const char*> events;
};

const Format& formatOf(AdKind kind) {
    using enum AdStep;
    // Rows are picked by the numeric value of AdKind, so their order must follow that enum. A new
    // kind needs its row at the same position.
    static const Format formats[] = {
        {"Fullscreen",
         PartnerFormat::Interstitial,
         {{Requested, "OnInterstitialRequested"},
          {Loaded, "OnInterstitialLoadedEvent"},
          {LoadFailed, "OnInterstitialFailedEvent"},
          {Displayed, "OnInterstitialShownEvent"},
          {Clicked, "OnInterstitialClickedEvent"},
          {Hidden, "OnInterstitialDismissedEvent"},
          {DisplayFailed, "OnInterstitialFailedToShowEvent"}}},
        {"Rewarded Video",
         PartnerFormat::Rewarded,
         {{Requested, "OnRewardedRequested"},
          {Loaded, "OnRewardedVideoLoadedEvent"},
          {LoadFailed, "OnRewardedVideoFailedEvent"},
          {Displayed, "OnRewardedVideoShownEvent"},
          {Clicked, "OnRewardedVideoClickedEvent"},
          {Rewarded, "OnRewardedVideoReceivedRewardEvent"},
          {Hidden, "OnRewardedVideoClosedEvent"},
          {DisplayFailed, "OnRewardedVideoFailedToPlayEvent"}}},
        {"FullScreen", PartnerFormat::None, {}},  // on opening the game; the publisher has no part in those
        {"Banner",
         PartnerFormat::Banner,
         {{Requested, "OnBannerRequested"},
          {Loaded, "OnAdLoadedEvent"},
          {LoadFailed, "OnAdFailedEvent"},
          {Clicked, "OnAdClickedEvent"},
          {Expanded, "OnAdExpandedEvent"},
          {Collapsed, "OnAdCollapsedEvent"}}},
    };
    return formats[int(kind)];
}

// Makes a missing fact null in the record, so that it differs from an empty text.
Json textOrNull(const std::string& text) { return text.empty() ? Json() : Json(text); }

Json recordOf(const AdFacts& ad, const std::string& format, int cycle, const AdFailure& failure) {
    // Any failure message blanks the facts in known, while the unit, format and cycle below still
    // come from the arguments.
    const AdFacts known = failure.message.empty() ? ad : AdFacts();  // a failure names its unit only
    // Without a network no advertisement is known, so the revenue is null. A known one that pays
    // nothing still reports 0.
    return Json::object({{"revenue", known.network.empty() ? Json() : Json(known.revenue)},
                         {"networkName", textOrNull(known.network)},
                         {"adUnitId", ad.unit},
                         {"placement", textOrNull(known.placement)},
                         {"networkPlacement", textOrNull(known.networkPlacement)},
                         {"creativeId", textOrNull(known.creative)},
                         {"adFormat", textOrNull(format)},
                         {"cycleId", cycle},
                         {"isReadyToShow", false},
                         {"errorMessage", textOrNull(failure.message)},
                         {"adLoadFailInfo", textOrNull(failure.loadDetails)}});
}

std::string mediationInfoOf(const AdFacts& ad) { return ad.creative + "|" + ad.network + "|" + ad.placement; }

}  // namespace

void AdReports::tell(AdStep step, const AdFacts& ad, const AdFailure& failure) {
    const Format& format = formatOf(kind_);
    const auto event = format.events.find(step);
    // Nothing below runs for a step without an event, such as Displayed for a banner or any step
    // of the format on opening the game.
    if (event == format.events.end()) return;
    Vimbel::AdEventV2(event->second, recordOf(ad, format.name, cycle_, failure).text());

    // A new request replaces the whole entry of its unit, so the mediation info of the former one
    // can't leak into it. The fresh id ties the later reports of this advertisement together. This
    // has to happen before the calls below, which read the entry.
    if (step == AdStep::Requested && kind_ != AdKind::Banner) requested_[ad.unit] = {.id = newUlid()};
    tellPartner(step, ad, failure);
    if (kind_ == AdKind::Interstitial) followInterstitial(step, ad);
    if (kind_ == AdKind::Rewarded) followRewardedVideo(step, ad);
    if (step == AdStep::Loaded || step == AdStep::Hidden) Vimbel::ResetSoundWithDelay();
}

void AdReports::tellPartner(AdStep step, const AdFacts& ad, const AdFailure& failure) {
    using Partner = QuorretPublishing;
    // Looking up a unit that was never requested adds an empty entry, so the id is then empty
    // rather than an error.
    const std::string& id = requested_[ad.unit].id;  // a banner has none
    switch (step) {
        case AdStep::Requested: return Partner::LogAdLoadEvent(ad.unit);
        case AdStep::Loaded:
            Partner::LogAdLoadedEvent(id, ad.creative, ad.latency);
            return Partner::LogAdLoadedDetailsEvent(ad.unit, id, ad.network, formatOf(kind_).code,
                                                    ad.revenue);
        case AdStep::LoadFailed:
            return Partner::LogAdLoadFailedEvent(id, failure.latency, failure.codeName, failure.message);
        // Clicks and failed showings belong to what is on screen, so they take the id from shown_.
        // The entry in requested_ may already be that of the next request.
        case AdStep::Clicked: return Partner::LogAdClickEvent(shown_.id, ad.creative, ad.latency);
        case AdStep::DisplayFailed:
            return Partner::LogAdFailedEvent(shown_.id, ad.creative, ad.latency, failure.codeName,
                                             failure.message);
        default: return;
    }
}

void AdReports::followInterstitial(AdStep step, const AdFacts& ad) {
    if (step == AdStep::Loaded) {
        // Kept with the request at loading time, so that tellShowCall copies it along and even the
        // first report of the showing carries it.
        requested_[ad.unit].mediationInfo = mediationInfoOf(ad);
    } else if (step == AdStep::DisplayFailed) {
        tellPlacement("ad_placement_interstitial_ad_show_failed", Result::ShowFailed, shown_);
    } else if (step == AdStep::Hidden) {
        tellPlacement("ad_placement_interstitial_ad_closed", Result::Success, shown_);
        DravinEventUtils::Instance().SendInterstitialEvents();
    }
}

// Unlike interstitials, videos get their mediation info only once they are displayed, so the
// report of the tap goes out without it.
void AdReports::followRewardedVideo(AdStep step, const AdFacts& ad) {
    if (step == AdStep::LoadFailed) {
        tellPlacement("ad_placement_rewarded_ad_show_failed", Result::ShowFailed, requested_[ad.unit]);
    } else if (step == AdStep::Displayed) {
        shown_.mediationInfo = mediationInfoOf(ad);
    } else if (step == AdStep::Rewarded) {
        // Has to be set before Hidden arrives, since that step reports a video as skipped unless
        // it was rewarded. The copy in tellShowCall clears the mark for the next video.
        shown_.isRewarded = true;
        DravinEventUtils::Instance().SendRewardedEvents();
    } else if (step == AdStep::Hidden && !shown_.isRewarded) {
        tellPlacement("ad_placement_rewarded_ad_skipped", Result::Success, shown_);
    }
}

void AdReports::tellReadiness(const std::string& unit, bool isReady) const {
    if (kind_ != AdKind::Interstitial) return;
    Json record = recordOf({.unit = unit}, "", cycle_, {});
    // recordOf writes false here for every record; only this call knows the real state. The empty
    // format given above becomes null.
    record.set("isReadyToShow", isReady);
    Vimbel::AdEventV2("OnInterstitialUserShowCall", record.text());
}

void AdReports::tellShowCall(const std::string& unit, AdPurpose purpose) {
    // A copy, because the unit may be requested again while this one plays, and that would replace
    // the entry. The purpose is filled in afterwards, as the request knew nothing of it.
    shown_ = requested_[unit];
    shown_.purpose = std::move(purpose);
    if (kind_ == AdKind::Interstitial)
        tellPlacement("ad_placement_interstitial_ad_show_called", Result::Open, shown_);
    if (kind_ == AdKind::Rewarded) tellPlacement("ad_placement_rewarded_ad_tapped", Result::Open, shown_);
}

// The result goes out as a number: Open is -1, Success 0, LoadFailed 1 and ShowFailed 2. The level
// is read at the moment of the report, not at the request.
void AdReports::tellPlacement(const char* event, Result result, const Placement& placement) const {
    const int level = MonitoringUtils::Instance().GetCurrentLevel().level;
    const AdPurpose& purpose = placement.purpose;
    // Rewarded videos have a call of their own that takes the id and the mediation info apart. For
    // the others the id is joined on as a fourth part: "creative|network|placement|id".
    if (kind_ == AdKind::Rewarded) {
        Vimbel::RewardedEvent(event, level, purpose.category, purpose.source, purpose.item, placement.id,
                              int(result), placement.mediationInfo);
    } else {
        Vimbel::Event(event, level,
                      Params::New()
                          .Set("ad_placement_source", purpose.source)
                          .Set("mediation_info", placement.mediationInfo + "|" + placement.id)
                          .Set("result", int(result)));
    }
}

// Advertisements on opening the game count for our own sum, all others for the publisher's.
void AdReports::tellRevenue(const AdFacts& ad) const {
    const char* format = formatOf(kind_).name;
    // The early return keeps this format out of the forwarding, the publisher's sum and the
    // impression events below. Only our own sum and the attribution get its revenue.
    if (kind_ == AdKind::AppOpen) {
        LtvService::Instance().IncreaseAdLtv(float(ad.revenue));
        return VimbelAdjustManager::TrackAdRevenue(RevenueSource, ad.revenue, "USD", ad.network, ad.unit,
                                                   ad.placement, format, "");
    }
    VimbelAdjustManager::Pairs extra{
        {"ad_format", format}, {"network_placement", ad.networkPlacement}, {"creative_id", ad.creative}};
    // Banners get no id when they are requested, so they are reported without one and without a
    // purpose. For the other formats shown_ must still hold the advertisement that was paid for.
    if (kind_ != AdKind::Banner) {
        extra.emplace_back("ad_uuid", shown_.id);
        extra.emplace_back("ad_placement_source", shown_.purpose.source);
    }
    // tellShowCall stores these for any format, but only rewarded videos report them.
    if (kind_ == AdKind::Rewarded) {
        extra.emplace_back("ad_placement_category", shown_.purpose.category);
        extra.emplace_back("ad_placement_item", shown_.purpose.item);
    }
    VimbelAdjustManager::TrackAdRevenue(RevenueSource, ad.revenue, "USD", ad.network, ad.unit, ad.placement,
                                        ad.format, ad.unit, extra);
    forwardRevenue(ad.revenue);
    LtvManager::UpdateRevenue(float(ad.revenue));
    // The same impression is logged under two names with equal values, so adding up both events
    // would count the revenue twice.
    for (const char* event : {"ad_impression", "custom_ad_impression"}) {
        VimbelFirebaseManager::LogEvent(event, {{"ad_platform", "applovin_max"},
                                                {"ad_source", ad.network},
                                                {"ad_unit_name", ad.unit},
                                                {"ad_format", format},
                                                {"value", ad.revenue},
                                                {"currency", "USD"}});
    }
    VimbelFacebookManager::LogAppEvent("AdImpression", float(ad.revenue), {{"fb_currency", "USD"}});
    QuorretPublishing::LogAdImpressionEvent(ad.unit, shown_.id, formatOf(kind_).code, ad.network,
                                            ad.networkPlacement, ad.revenue, ad.revenuePrecision);
}
