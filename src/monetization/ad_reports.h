// What others hear of one format of advertisements: the publisher and its partner of each step, and everyone
// who counts money of what was paid.
#pragma once

#include <map>

#include "device/ad_mediation.h"

enum class AdStep {
    Requested,
    Loaded,
    LoadFailed,
    Displayed,
    Clicked,
    Expanded,
    Collapsed,
    Rewarded,
    Hidden,
    DisplayFailed
};

// What an advertisement is shown for, in the publisher's words.
struct AdPurpose {
    std::string location, source;
    std::string category, item;  // of rewarded videos
};

class AdReports {
public:
    explicit AdReports(AdKind kind) : kind_(kind) {}

    void beginCycle() { ++cycle_; }  // the best paid unit is asked for again
    void tell(AdStep step, const AdFacts& ad, const AdFailure& failure = {});
    void tellReadiness(const std::string& unit, bool isReady) const;
    void tellShowCall(const std::string& unit, AdPurpose purpose);
    void tellRevenue(const AdFacts& ad) const;

private:
    // One advertisement from its request to its end.
    struct Placement {
        std::string id, mediationInfo;
        AdPurpose purpose;
        bool isRewarded = false;
    };
    enum class Result { Open = -1, Success, LoadFailed, ShowFailed };

    void tellPartner(AdStep step, const AdFacts& ad, const AdFailure& failure);
    void followInterstitial(AdStep step, const AdFacts& ad);
    void followRewardedVideo(AdStep step, const AdFacts& ad);
    void tellPlacement(const char* event, Result result, const Placement& placement) const;

    const AdKind kind_;
    int cycle_ = 0;
    std::map<std::string, Placement> requested_;  // by unit
    Placement shown_;                             // its unit may be requested again while it plays
};
