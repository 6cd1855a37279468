/*
 * Settles which advertisement units this player gets, hands them and the player's segments to the
 * mediation service as options, starts it and loads the first advertisements. The constructor
 * picks the units from the config and the server's settings, and init sets the options and starts
 * the service. Two coroutines then wait until it is up: one loads the formats in turn, the other
 * reports the start to the publisher. Both take the same cancellation, which the manager's
 * destructor triggers.
 */
#include "monetization/mediation.h"

#include "engine/base/format.h"
#include "framework/config/config_catalog.h"
#include "framework/config/remote_config.h"
#include "monetization/analytics_consent.h"
#include "monetization/auto_interstitials.h"
#include "publisher/attribution_manager.h"
#include "publisher/expression_parser.h"
#include "publisher/ltv_manager.h"
#include "publisher/meta_data_utils.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"

using Units = AdUnitsConfig::Units;

static constexpr float SecondsBetweenFirstLoads = 1;

static void note(const std::string& text) { VimbelLog::Log("MEDIATION", text); }

// The server's settings from the last handshake; the usual ones without it.
static const OpenResponse& wishes() {
    // Static because the function returns a reference, which has to stay valid after the call.
    static const OpenResponse none;
    const VimbelCore* core = VimbelCore::Instance();
    return core ? core->openResponse : none;
}

// --- which units ---

static bool hasTestFloors(const AdUnitsConfig& units) {
    static constexpr const char* floors[] = {"High", "Mid", "Normal"};
    std::string missing;
    // Collects a name for each floor without a unit, such as "TestInterstitialMidAdUnitAndroid". A
    // list that is too short counts the same as one with empty entries.
    const auto check = [&](const char* kind, const Units& ids) {
        for (std::size_t i = 0; i < std::size(floors); ++i) {
            if (i < ids.size() && !ids[i].empty()) continue;
            missing += format("{0}Test{1}{2}AdUnitAndroid", missing.empty() ? "" : ",", kind, floors[i]);
        }
    };
    check("Interstitial", units.TestInterstitialFloors);
    check("Rewarded", units.TestRewardedVideoFloors);
    // One missing unit in either format turns the test off for both, and the event names all that
    // are missing.
    if (missing.empty()) {
        Vimbel::Event("bidfloor_test_flow_enabled");
        return true;
    }
    VimbelLog::Log("BIDFLOOR", "Bid floor test flow disabled due to missing IDs: " + missing);
    Vimbel::Event("bidfloor_test_flow_disabled", -1, Params::New().Set("missing_ids", missing));
    return false;
}

// Drops empty units and repeats but keeps the order, because the floors are walked from first to
// last: a, b, a becomes a, b.
static Units distinct(const Units& units) {
    Units kept;
    for (const std::string& unit : units) {
        if (!unit.empty() && std::ranges::find(kept, unit) == kept.end()) kept.push_back(unit);
    }
    return kept;
}

// The server may name another unit, but not none.
static AdUnitsConfig unitsOfPlayer() {
    AdUnitsConfig units = ConfigCatalog::Get<AdUnitsConfig>();
    for (const auto unit :
         {&AdUnitsConfig::Interstitial, &AdUnitsConfig::RewardedVideo, &AdUnitsConfig::Banner}) {
        // A freshly made config still holds the default names, so an emptied unit falls back to
        // its default.
        if ((units.*unit).empty()) units.*unit = AdUnitsConfig().*unit;
    }
    // The floors are checked only when the server asks for the test, so the events about it are
    // sent only then.
    const bool isTest = wishes().ad_config.bidfloor_test_flow_enabled && hasTestFloors(units);
    // The chosen list replaces the ordinary floors, so the code after this needn't know whether
    // the test is on.
    units.InterstitialFloors = distinct(isTest ? units.TestInterstitialFloors : units.InterstitialFloors);
    units.RewardedVideoFloors = distinct(isTest ? units.TestRewardedVideoFloors : units.RewardedVideoFloors);
    return units;
}

// Floors are used only when the general switch and the one of this format are on and the list has
// a unit. In the other cases the waterfall is the one usual unit, so it has an entry either way.
static Units waterfall(bool AdConfig::* usesFloors, const Units& floors, const std::string& usual) {
    const AdConfig& config = wishes().ad_config;
    return config.bidfloor_enabled && config.*usesFloors && !floors.empty() ? floors : Units{usual};
}

// A period that makes no sense becomes the shortest one.
static RetryPeriods retryPeriods() {
    std::vector<int> seconds;
    for (const std::string& each : wishes().ad_config.GetList("retry_periods", {"2", "4", "8", "16"})) {
        // Text without a number gives 1, and so do 0 and negative numbers; 7200 is cut to 3600.
        seconds.push_back(int(std::clamp<std::int64_t>(parseInteger(each).value_or(1), 1, 3600)));
    }
    return RetryPeriods(std::move(seconds));
}

// Members are initialised in the order in which the class declares them. units_ stands first
// there, and has to, because the formats read it while they are being made.
KovrAdvertisementManager::KovrAdvertisementManager()
    : units_(unitsOfPlayer()),
      interstitial(AdKind::Interstitial,
                   waterfall(&AdConfig::bidfloor_int_enabled, units_.InterstitialFloors, units_.Interstitial),
                   retryPeriods(), units_.PrebidInterstitial),
      rewardedVideo(
          AdKind::Rewarded,
          waterfall(&AdConfig::bidfloor_rw_enabled, units_.RewardedVideoFloors, units_.RewardedVideo),
          retryPeriods(), units_.PrebidRewardedVideo),
      banner(units_.Banner, retryPeriods(), units_.PrebidBanner) {}

// We walk down the floors ourselves, so the service must neither repeat nor reload them. It keeps one list of
// such units, the last that it was given.
void KovrAdvertisementManager::announceFloors() const {
    for (const Units& floors : {units_.InterstitialFloors, units_.RewardedVideoFloors}) {
        std::string list;
        for (const std::string& unit : floors) {
            list += (list.empty() ? "" : ",") + unit;
            AdMediation::option("disable_auto_retries", "true", unit);
        }
        if (!list.empty()) AdMediation::option("disable_b2b_ad_unit_ids", list);
    }
}

// --- who the player is ---

// Advertisers pay more when they know whom they reach: {"12": [3, 4]}, the categories of each segment.
static Json segmentsOfPlayer() {
    const VimbelCore* core = VimbelCore::Instance();
    // These names are what the conditions in the server's settings can refer to, so renaming one
    // here breaks the conditions that use it.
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
            // A category without a condition takes everyone. Categories don't exclude each other,
            // so a player can match several of one segment.
            if (!each.condition.empty() && !ExpressionParser::EvaluateExpression(player, each.condition))
                continue;
            note(format("User matched category '{0}' (ID: {1}) in segment '{2}'", each.name, each.categoryId,
                        group.name));
            categories.append(each.categoryId);
        }
        // A segment in which nothing matched is left out instead of being sent with an empty list.
        if (categories.size() == 0) continue;
        note(format("Added segment '{0}' (ID: {1}) with categories: {2}", group.name, group.segmentId,
                    categories.text()));
        segments.set(toText(group.segmentId), std::move(categories));
    }
    return segments;
}

// Leaves the option unset when there are no segments or none matches, and notes which of the two
// it was.
static void announceSegments() {
    if (wishes().segment_config.segments.empty()) return note("Invalid segment configuration");
    const Json segments = segmentsOfPlayer();
    if (segments.size() == 0) return note("No matching categories found for user in any segment group");
    AdMediation::option("segments", segments.text());
    note("Successfully set segment collection");
}

// The publisher matches the start with the attribution service's name for the phone, so it waits a little for
// that. The mediation gets the name whenever it comes.
static Task<> reportStart(Cancellation ended) {
    const Completion<> named;
    // The callback captures the completion by value, since the name may come after the wait below
    // has given up and the coroutine is gone.
    VimbelAdjustManager::GetAdid([named](const std::string& id) {
        VimbelCore* core = VimbelCore::Instance();
        // An empty name leaves the completion unset, so the wait below runs until its time is up.
        if (id.empty()) return;
        if (core) core->adjustId = id;
        AdMediation::option("user_id", (core ? core->userId : "") + "|" + id);
        named.set();
    });
    co_await Wait::until(&AdMediation::isStarted, ended);
    const float patience = RemoteConfig::GetInstance().GetFloat("adjust_adid_timeout", 1);
    // The patience counts from when the mediation is up. A name that came before that costs no
    // further wait.
    const double end = Clock::monotonicSeconds() + patience;
    co_await Wait::until([=] { return named.isDone() || Clock::monotonicSeconds() >= end; }, ended);
    // A cancelled wait ends here too, so without this check a manager that is gone would still
    // report a start.
    if (ended.isCancelled()) co_return;
    // Running out of time is only logged; the event goes out with or without the name.
    if (!named.isDone())
        VimbelLog::LogError("Adjust", format("ADID fetch timed out after {0} seconds", patience));
    Vimbel::Event("OnSdkInitializedEvent");
}

// --- the start ---

bool KovrAdvertisementManager::init() {
    // Comes before the check for disabled advertisements, so it also happens for players who get
    // none.
    introduceToAnalytics();
    if (wishes().internal_config.ads_disabled) {
        note("Ads are disabled via config");
        return false;
    }
    const bool isVerbose = RemoteConfig::GetInstance().GetBool("oskeln_ads_verbose_logging_enabled", false);
    if (wishes().ad_config.bidfloor_enabled) announceFloors();
    if (!units_.PrebidAppId.empty()) {
        AdMediation::option("prebid_app", units_.PrebidAppId);
        AdMediation::option("prebid_mraid_versions", "1.0,2.0,3.0");
    }
    AdMediation::option("key", units_.AppKey);
    AdMediation::option("verbose", isVerbose ? "true" : "false");
    announceSegments();
    AdMediation::start();
    // Neither task is awaited: init returns while both still wait for the service.
    loadFirstAds(ended_);
    reportStart(ended_);
    return true;
}

// They load one after the other, so that they don't take the network from each other and from the start.
Task<> KovrAdvertisementManager::loadFirstAds(Cancellation ended) {
    const AutoInterstitialsConfig& automatic = ConfigCatalog::Get<AutoInterstitialsConfig>();
    // Both values are taken before the first wait, so what changes while the mediation starts no
    // longer counts here.
    const bool isSpared = automatic.sparesPlayer();
    const float bannerDelay = automatic.Enabled ? secondsOfPlayUntil(automatic.FirstBannerDelay) : 0;

    co_await Wait::until(&AdMediation::isStarted, ended);
    if (RemoteConfig::GetInstance().GetBool("max_mediation_debugger_enabled", false))
        AdMediation::showDebugger();
    // With a banner delay of 30 seconds, the interstitial loads 1 second after the service is up,
    // the rewarded video after 2 and the banner after 32. A spared player gets only the rewarded
    // video.
    co_await Wait::realSeconds(SecondsBetweenFirstLoads, ended);
    // The manager may have been destroyed during a wait, so the cancellation is asked before a
    // member is touched. It is a parameter held by value and can be read even then.
    if (!ended.isCancelled() && !isSpared) interstitial.Load();
    co_await Wait::realSeconds(SecondsBetweenFirstLoads, ended);
    if (!ended.isCancelled()) rewardedVideo.Load();
    co_await Wait::realSeconds(bannerDelay, ended);
    if (!ended.isCancelled() && !isSpared) banner.allow();
}
