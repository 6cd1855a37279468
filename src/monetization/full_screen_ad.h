// One format of advertisement that takes the whole screen: keeps one loaded, shows it, and says how it ended.
//
// A format has one unit, or several, the best paid first. Each one that loads asks for the next, and the best
// of those that are there is shown. When nothing loads, the next unit is tried after a wait that grows.
#pragma once

#include <optional>
#include <set>

#include "engine/core/task.h"
#include "engine/scene/delayed_call.h"
#include "monetization/ad_loading.h"
#include "monetization/ad_reports.h"
#include "monetization/subscriptions.h"

struct ShowAdResult {
    bool Success = false;   // it was shown and closed
    bool Rewarded = false;  // and watched to its end
    std::string Message;    // why it wasn't shown
};

class FullScreenAd {
public:
    FullScreenAd(AdKind kind, std::vector<std::string> units, const RetryPeriods& retries,
                 std::string prebidSlot = {});
    FullScreenAd(const FullScreenAd&) = delete;

    Event<> Displayed;

    void Load() { request(0); }
    bool isLoading() const { return !loading_.empty(); }
    bool IsLoaded() const { return isLoaded_; }  // though it may have lapsed since
    bool isReady() const { return bestLoaded() != nullptr; }
    // The same for one who is about to show it: the publisher hears of that, and one that lapsed is replaced.
    bool checkReady();
    Task<ShowAdResult> Show(AdPurpose purpose);

private:
    const std::string* bestLoaded() const;
    std::size_t indexOf(const std::string& unit) const;
    void request(std::size_t index);
    void finish(ShowAdResult result);

    void whenLoaded(const AdFacts& ad);
    void whenLoadFailed(const std::string& unit, const AdFailure& failure);
    void whenDisplayed(const AdFacts& ad);
    void whenPaid(const AdFacts& ad) { reports_.tellRevenue(ad); }
    void whenClicked(const AdFacts& ad) { reports_.tell(AdStep::Clicked, ad); }
    void whenRewarded(const AdFacts& ad);
    void whenHidden(const AdFacts& ad);
    void whenDisplayFailed(const AdFailure& failure, const AdFacts& ad);

    const AdKind kind_;
    const std::vector<std::string> units_;
    RetryPeriods retries_;
    std::string prebidSlot_;  // for the first request only
    AdReports reports_;
    std::set<std::string> loading_;
    bool isLoaded_ = false, isRewarded_ = false;
    TimerHandle patience_;
    std::optional<Completion<ShowAdResult>> showing_;
    Subscriptions<FullScreenAd> handlers_{*this};
};
