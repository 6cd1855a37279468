// One format of advertisement that takes the whole screen: keeps one loaded, shows it, and says how it ended.
//
// A format has one unit, or several, the best paid first. Each one that loads asks for the next, and the best
// of those that are there is shown. When nothing loads, the next unit is tried after a wait that grows.
#pragma once

#include <optional>

#include "device/ad_mediation.h"
#include "engine/task.h"
#include "engine/tween.h"
#include "monetization/ad_reports.h"

struct ShowAdResult {
    bool Success = false;   // it was shown and closed
    bool Rewarded = false;  // and watched to its end
    std::string Message;    // why it wasn't shown
};

// Waits between attempts, in seconds: one after the other, and round again. A success starts them anew.
class RetryPeriods {
public:
    explicit RetryPeriods(std::vector<int> seconds) : seconds_(std::move(seconds)) {}  // at least one
    float next() { return float(seconds_[next_++ % seconds_.size()]); }
    void restart() { next_ = 0; }

private:
    std::vector<int> seconds_;
    std::size_t next_ = 0;
};

class FullScreenAd {
public:
    FullScreenAd(AdKind kind, std::vector<std::string> units, RetryPeriods retries);
    ~FullScreenAd();
    FullScreenAd(const FullScreenAd&) = delete;

    void Load() { request(0); }
    bool IsLoading() const { return isLoading_; }
    bool IsReady() const { return bestLoaded() != nullptr; }
    Task<ShowAdResult> Show(std::string placement);

private:
    const std::string* bestLoaded() const;
    void request(std::size_t unit);
    std::size_t indexOf(const std::string& unit) const;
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
    AdReports reports_;
    bool isLoading_ = false, isRewarded_ = false;
    Tween retry_, patience_;
    std::optional<Completion<ShowAdResult>> showing_;
};
