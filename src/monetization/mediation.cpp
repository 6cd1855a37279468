#include "monetization/mediation.h"

#include "engine/format.h"
#include "framework/config_catalog.h"
#include "publisher/expression_parser.h"
#include "publisher/ltv_manager.h"
#include "publisher/meta_data_utils.h"
#include "publisher/service_adapters.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"

// What the server said at the last handshake; without one, nothing out of the ordinary.
static const OpenResponse& wishes() {
    static const OpenResponse none;
    const VimbelCore* core = VimbelCore::Instance();
    return core ? core->openResponse : none;
}

// The server may name another unit, but not none.
static std::string unit(std::string AdUnitsConfig::*format) {
    const std::string& chosen = ConfigCatalog::Get<AdUnitsConfig>().*format;
    return chosen.empty() ? AdUnitsConfig().*format : chosen;
}

std::vector<std::string> interstitialUnits() {
    const AdConfig& config = wishes().ad_config;
    if (config.bidfloor_enabled && config.bidfloor_int_enabled)
        return ConfigCatalog::Get<AdUnitsConfig>().InterstitialFloors;
    return {unit(&AdUnitsConfig::Interstitial)};
}

std::vector<std::string> rewardedVideoUnits() {
    const AdConfig& config = wishes().ad_config;
    if (config.bidfloor_enabled && config.bidfloor_rw_enabled)
        return ConfigCatalog::Get<AdUnitsConfig>().RewardedVideoFloors;
    return {unit(&AdUnitsConfig::RewardedVideo)};
}

std::string bannerUnit() { return unit(&AdUnitsConfig::Banner); }

// What makes no sense is the shortest wait.
RetryPeriods retryPeriods() {
    std::vector<int> seconds;
    for (const std::string& each : wishes().ad_config.GetList("retry_periods", {"2", "4", "8", "16"})) {
        seconds.push_back(int(std::clamp<std::int64_t>(parseInteger(each).value_or(1), 1, 3600)));
    }
    if (seconds.empty()) seconds = {1};
    return RetryPeriods(std::move(seconds));
}

// Advertisers pay more when they know whom they reach: {"12": [3, 4]}, the categories of each segment.
static Json segmentsOfPlayer() {
    const VimbelCore* core = VimbelCore::Instance();
    const ExpressionParser::Context player{{"isBuyer", LtvManager::IsBuyer()},
                                           {"level", MetaDataUtils::CurrentLevel.get()},
                                           {"totalInterstitialCount", MetaDataUtils::Interstitials.get()},
                                           {"totalRewardedCount", MetaDataUtils::RewardedAds.get()},
                                           {"timespend", core ? core->timeSpend / 60000 : 0},  // minutes
                                           {"ltv", LtvManager::LifeTimeRevenue()}};
    Json segments = Json::object();
    for (const SegmentGroup& group : wishes().segment_config.segments) {
        Json categories = Json::list();
        for (const SegmentCategory& each : group.categories) {
            if (each.condition.empty() || ExpressionParser::EvaluateExpression(player, each.condition))
                categories.append(each.categoryId);
        }
        if (categories.size() > 0) segments.set(toText(group.segmentId), std::move(categories));
    }
    return segments;
}

void startMediation() {
    if (wishes().internal_config.ads_disabled)
        return logInfo("Mediation", "The publisher wants no advertisements");
    VimbelAdjustManager::GetAdid([](const std::string& id) {
        const VimbelCore* core = VimbelCore::Instance();
        AdMediation::set("user_id", (core ? core->userId : "") + "|" + id);
    });
    AdMediation::set("segments", segmentsOfPlayer().text());
    AdMediation::started() += [] { Vimbel::Event("OnSdkInitializedEvent"); };
    AdMediation::start();
}
