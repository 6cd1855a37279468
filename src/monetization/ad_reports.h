// What others hear of one format of advertisements: the publisher of each step, and everyone who counts money
// of what was paid.
#pragma once

#include <map>

#include "device/ad_mediation.h"

enum class AdStep {
    Requested,
    Loaded,
    LoadFailed,
    ShowCalled,
    Displayed,
    Clicked,
    Rewarded,
    Hidden,
    DisplayFailed
};

class AdReports {
public:
    explicit AdReports(AdKind kind) : kind_(kind) {}

    void beginCycle() { ++cycle_; }  // the best paid unit is asked for again
    void tell(AdStep step, const AdFacts& ad, const AdFailure& failure = {});
    void tellRevenue(const AdFacts& ad);

private:
    // One advertisement from its request to its end.
    struct Placement {
        std::string id, mediationInfo;
        bool isRewarded = false;
    };
    void tellPlacement(const char* event, int result, const Placement& placement);

    const AdKind kind_;
    int cycle_ = 0;
    std::map<std::string, Placement> placements_;  // by unit
};
