/*
 * Turns calls about the terms, the economy and advertisements into telemetry events for a single
 * vendor. The Log methods and Init() put their arguments under fixed keys and pass them to tell(),
 * which sends them. The two ids take another way, through Telemetry::always(), so they should be
 * set before the events that are to carry them. The class keeps no state of its own.
 */
#include "publisher/quorret_publishing.h"

#include "device/telemetry.h"

// Names the vendor in one place for all events. Name and parameters are taken by value and moved
// on, which spares a second copy.
static void tell(std::string event, Telemetry::Parameters parameters = {}) {
    Telemetry::send(Vendor::Partner, std::move(event), std::move(parameters));
}

// Goes to always() and not to tell(), since the id accompanies events and isn't one itself.
void QuorretPublishing::QuorretGameId(const std::string& id) {
    Telemetry::always(Vendor::Partner, "game_id", id);
}
void QuorretPublishing::DravinUserId(const std::string& id) {
    Telemetry::always(Vendor::Partner, "user_id", id);
}
// Nothing here holds back a second call: an early start followed by a usual one sends two events,
// told apart by is_early.
void QuorretPublishing::Init(bool isEarlyInit) { tell("init", {{"is_early", isEarlyInit}}); }

// The event's name differs from the method's, so look for attribution_started in the reports.
void QuorretPublishing::LogAdjustInitializedEvent() { tell("attribution_started"); }
void QuorretPublishing::LogShowTosEvent() { tell("terms_shown"); }
void QuorretPublishing::LogAcceptTosEvent() { tell("terms_accepted"); }

// The ending balance isn't worked out here. For 30 earned on top of 100, the caller passes 30, 100
// and 130.
void QuorretPublishing::LogGameEconomyEvent(std::string_view action, std::string_view currency,
                                            std::int64_t amount, std::int64_t startingBalance,
                                            std::int64_t endingBalance) {
    tell("economy", {{"action", action},
                     {"currency", currency},
                     {"amount", amount},
                     {"starting_balance", startingBalance},
                     {"ending_balance", endingBalance}});
}

// Every advertisement event here carries the impression id under this same key, so one
// advertisement can be followed from its loading to its click or failure.
void QuorretPublishing::LogAdLoadEvent(std::string_view impressionId) {
    tell("ad_load", {{"impression", impressionId}});
}

void QuorretPublishing::LogAdLoadedEvent(std::string_view impressionId, std::string_view creativeId,
                                         int loadMs) {
    tell("ad_loaded", {{"impression", impressionId}, {"creative", creativeId}, {"load_ms", loadMs}});
}

void QuorretPublishing::LogAdLoadedDetailsEvent(std::string_view adUnitId, std::string_view impressionId,
                                                std::string_view networkName, AdFormat format,
                                                double revenue) {
    // The format travels as its number in AdFormat, so Rewarded is sent as 3. Reordering the enum
    // would change what the reports mean.
    tell("ad_loaded_details", {{"unit", adUnitId},
                               {"impression", impressionId},
                               {"network", networkName},
                               {"format", int(format)},
                               {"revenue", revenue}});
}

// Has no creative id, unlike ad_failed; the code and message keys are the same in both.
void QuorretPublishing::LogAdLoadFailedEvent(std::string_view impressionId, int loadMs,
                                             std::string_view errorCode, std::string_view errorMessage) {
    tell("ad_load_failed",
         {{"impression", impressionId}, {"load_ms", loadMs}, {"code", errorCode}, {"message", errorMessage}});
}

void QuorretPublishing::LogAdClickEvent(std::string_view impressionId, std::string_view creativeId,
                                        int loadMs) {
    tell("ad_click", {{"impression", impressionId}, {"creative", creativeId}, {"load_ms", loadMs}});
}

void QuorretPublishing::LogAdFailedEvent(std::string_view impressionId, std::string_view creativeId,
                                         int loadMs, std::string_view errorCode,
                                         std::string_view errorMessage) {
    tell("ad_failed", {{"impression", impressionId},
                       {"creative", creativeId},
                       {"load_ms", loadMs},
                       {"code", errorCode},
                       {"message", errorMessage}});
}

void QuorretPublishing::LogAdImpressionEvent(std::string_view adUnitId, std::string_view impressionId,
                                             AdFormat format, std::string_view networkAdaptor,
                                             std::string_view networkPlacementId, double revenue,
                                             std::string_view revenueAccuracy) {
    // The adaptor goes under "network", the key that ad_loaded_details uses for the network's
    // name.
    tell("ad_impression", {{"unit", adUnitId},
                           {"impression", impressionId},
                           {"format", int(format)},
                           {"network", networkAdaptor},
                           {"network_placement", networkPlacementId},
                           {"revenue", revenue},
                           {"revenue_accuracy", revenueAccuracy}});
}
