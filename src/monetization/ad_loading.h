// What all formats share when they ask for an advertisement.
#pragma once

#include <vector>

#include "device/ad_mediation.h"
#include "engine/scene/delayed_call.h"

// Waits between attempts, in real seconds: one after the other, and round again. A success starts them anew.
// Without any there is no second attempt.
class RetryPeriods {
public:
    explicit RetryPeriods(std::vector<int> seconds = {}) : seconds_(std::move(seconds)) {}
    RetryPeriods(const RetryPeriods& other) : seconds_(other.seconds_) {}
    ~RetryPeriods() { cancel(); }

    void retry(std::function<void()> attempt);  // in place of one that still waits
    void cancel() { waiting_.kill(); }
    void restart() { next_ = 0; }

private:
    const std::vector<int> seconds_;
    std::size_t next_ = 0;
    TimerHandle waiting_;
};

// One buyer bids before the auction, where the build has a slot with that buyer. The unit learns of the bid
// or of its failure, and loads either way.
void afterPrebid(const std::string& slot, const std::string& unit, std::function<void()> load);
