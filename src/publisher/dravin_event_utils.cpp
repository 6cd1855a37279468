/*
 * Sends a token to the attribution service when play reaches a milestone. A Send method matches a
 * number against a table fixed here, whose tokens come from the config, and unless it returns
 * early calls CheckDynamicEvents, which evaluates the conditions that FetchTokenLogicsFromEndpoint
 * last brought from the server. Ad counts are raised between these two steps, so the tables see
 * the count before the ad and the conditions the count after it. Tokens of unique events are kept
 * in the preferences and loaded by the constructor, so they hold across runs.
 */
#include "publisher/dravin_event_utils.h"

#include "framework/config/config_catalog.h"
#include "framework/helpers/text_list.h"
#include "publisher/attribution_manager.h"
#include "publisher/expression_parser.h"
#include "publisher/ltv_manager.h"
#include "publisher/meta_data_utils.h"
#include "publisher/publisher_ids.h"
#include "publisher/signed_call.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"

static constexpr std::string_view Tag = "[DravinEventUtils]";
static constexpr const char* SentTokensKey = "Kovr_Sent_Tokens";
// The number already sent is also the index of the next entry in PlayMinutes, so an entry inserted
// before the end would shift what existing installations send.
static constexpr StoredCount PlayTimesSent{"Kovr_PlayTime_Counter_v2"};

namespace {

struct Milestone {
    int at;
    std::string AdjustTokens::* token;
};
using Tokens = AdjustTokens;
constexpr Milestone Levels[] = {{20, &Tokens::Level_20},    {50, &Tokens::Level_50},
                                {100, &Tokens::Level_100},  {200, &Tokens::Level_200},
                                {300, &Tokens::Level_300},  {500, &Tokens::Level_500},
                                {1000, &Tokens::Level_1000}};
constexpr Milestone Interstitials[] = {{10, &Tokens::FullScreenWatched_10},
                                       {25, &Tokens::FullScreenWatched_25},
                                       {50, &Tokens::FullScreenWatched_50}};
constexpr Milestone RewardedAds[] = {
    {10, &Tokens::RewardedWatched_10}, {25, &Tokens::RewardedWatched_25}, {50, &Tokens::RewardedWatched_50}};
constexpr Milestone PlayMinutes[] = {{30, &Tokens::Timespend_30},
                                     {60, &Tokens::Timespend_60},
                                     {120, &Tokens::Timespend_120},
                                     {210, &Tokens::Timespend_210}};
// Highest first, because SendRevenueEvents takes the first that is reached: 7.5 misses 10 and
// sends Revenue_5 alone. In rising order, 1 would win each time.
constexpr Milestone Revenues[] = {
    {10, &Tokens::Revenue_10}, {5, &Tokens::Revenue_5}, {2, &Tokens::Revenue_2}, {1, &Tokens::Revenue_1}};

void SendToAdjust(const std::string& token) {
    if (token.empty()) return VimbelLog::Log(Tag, "Token is not filled, no condition is matched");
    if (token.find("TEMP_OSKELN") != token.npos)
        return VimbelLog::LogError(Tag,
                                   "Token is not injected. Make sure you imported the oskeln correctly.");
    VimbelAdjustManager::TrackAdjustEvent(token);
}
void send(const Milestone& milestone) { SendToAdjust(ConfigCatalog::Get<AdjustTokens>().*milestone.token); }
void sendAt(std::span<const Milestone> milestones, int value) {
    // Equality lets a number count only when it is hit: level 50 sends Level_50, level 51 nothing.
    for (const Milestone& each : milestones) {
        if (each.at == value) send(each);
    }
}

}  // namespace

DravinEventUtils::DravinEventUtils() {
    for (std::string& token : splitAt(',', Preferences::getText(SentTokensKey)))
        if (!token.empty()) sentTokens_.insert(std::move(token));
}

Task<> DravinEventUtils::FetchTokenLogicsFromEndpoint() {
    BaseData request;
    VimbelCore::Instance()->fill(request);
    const ServerReply reply = co_await signedCall(publisherUrl("/v3/event/retrieve"), request);
    constexpr std::size_t MostEvents = 200;  // each is looked at whenever something happens
    // The list is replaced only by a reply that can be read; after a failure the former one stays
    // in use. Entries past the first 200 are dropped.
    if (EventLogicResponse logic; reply.read(logic)) {
        if (logic.events.size() > MostEvents) logic.events.resize(MostEvents);
        dynamicEvents_ = std::move(logic.events);
    } else if (reply.isSuccess())
        VimbelLog::Log(Tag, "No logic received from the server");
    else
        VimbelLog::LogError(Tag, "Error parsing JSON: " + reply.error);
}

void DravinEventUtils::SendLevelEvents(int level) {
    sendAt(Levels, level);
    CheckDynamicEvents();
}

// The count before this advertisement decides, so the eleventh reports the first ten.
void DravinEventUtils::SendInterstitialEvents() {
    sendAt(Interstitials, MetaDataUtils::Interstitials.get());
    MetaDataUtils::Interstitials.raise();
    MetaDataUtils::SessionInterstitials.raise();
    CheckDynamicEvents();
}

void DravinEventUtils::SendRewardedEvents() {
    sendAt(RewardedAds, MetaDataUtils::RewardedAds.get());
    MetaDataUtils::RewardedAds.raise();
    MetaDataUtils::SessionRewardedAds.raise();
    CheckDynamicEvents();
}

// One at a time, in their order.
void DravinEventUtils::SendTimeSpendEvents(std::int64_t minutes) {
    const std::size_t next = std::size_t(PlayTimesSent.get());
    if (next >= std::size(PlayMinutes)) return;
    // One milestone at most per call: a first call at 70 minutes sends the one for 30, the next
    // call the one for 60.
    if (PlayMinutes[next].at <= minutes) {
        send(PlayMinutes[next]);
        PlayTimesSent.raise();
    }
    CheckDynamicEvents();
    Preferences::saveNow();  // the player is leaving, and no frame may follow
}

void DravinEventUtils::SendRevenueEvents(float revenue) {
    const auto reached = std::find_if(std::begin(Revenues), std::end(Revenues),
                                      [&](const auto& each) { return revenue >= each.at; });
    if (reached == std::end(Revenues)) return;
    send(*reached);
    CheckDynamicEvents();
}

void DravinEventUtils::CheckDynamicEvents() {
    const VimbelCore* core = VimbelCore::Instance();
    if (!core) return;
    // Neither this return nor the one for an empty list touches isNewSession_, so newSession still
    // holds when the first conditions arrive.
    if (!core->openResponse.internal_config.dynamic_events_enabled) {
        if (!std::exchange(hasToldDisabled_, true))
            VimbelLog::Log("<ADJUSTEVENTS>", "Dynamic Events Disabled");
        return;
    }
    if (dynamicEvents_.empty()) return VimbelLog::Log(Tag, "No dynamic events to check");
    const ExpressionParser::Context context{
        {"level", MetaDataUtils::CurrentLevel.get()},
        {"totalInterstitialCount", MetaDataUtils::Interstitials.get()},
        {"totalRewardedCount", MetaDataUtils::RewardedAds.get()},
        {"timespend", core->timeSpend / 60'000},
        {"ltv", LtvManager::LifeTimeRevenue()},
        {"newSession", isNewSession_},
    };
    for (const DynamicEvent& event : dynamicEvents_) {
        // The stored set is asked first, which spares evaluating a condition that can't send
        // again. An event that isn't unique has no such memory and goes out at each check where
        // its condition holds.
        if (event.unique && sentTokens_.contains(event.token)) continue;
        if (!ExpressionParser::EvaluateExpression(context, event.condition)) continue;
        SendToAdjust(event.token);
        if (!event.unique) continue;
        sentTokens_.insert(event.token);
        // Written as one comma-separated text, the form the constructor splits.
        Preferences::setText(SentTokensKey, joined({sentTokens_.begin(), sentTokens_.end()}, ","));
        Preferences::save();
    }
    isNewSession_ = false;
}
