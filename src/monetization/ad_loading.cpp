/*
 * Times the next attempt to load an advertisement, and fetches an outside bid before a load where
 * a slot for it exists.
 */
#include "monetization/ad_loading.h"

#include "engine/scene/delayed_call.h"

void RetryPeriods::retry(std::function<void()> attempt) {
    if (seconds_.empty()) return;
    cancel();
    // The periods repeat: with 2 and 4 seconds the waits are 2, 4, 2, 4, until restart goes back
    // to the first.
    waiting_ = callLater(nullptr, float(seconds_[next_++ % seconds_.size()]), std::move(attempt)).realTime();
}

void afterPrebid(const std::string& slot, const std::string& unit, std::function<void()> load) {
    if (slot.empty()) return load();
    AdMediation::prebid(slot, [unit, load = std::move(load)](bool hasBid, const std::string& answer) {
        // The bid has to be handed to the unit before load asks for the advertisement.
        AdMediation::option(hasBid ? "amazon_ad_response" : "amazon_ad_error", answer, unit);
        load();
    });
}
