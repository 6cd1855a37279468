// When the mode asks for an interstitial. Whether one comes is still the advertisement service's business.
#pragma once

#include "ecs/systems.h"
#include "framework/config/config_catalog.h"

namespace TapToBuild {

struct ScriptableTapToBuildAdsConfig : Config {
    std::int32_t AdUnlockLevel = 5;
    // Seconds between two interstitials: early in a session, how long that lasts, and afterwards.
    std::int32_t InitialAdFreeSeconds = 300, InitialAdFreeSecondsDuration = 600, AdFreeSeconds = 180;
    // Seconds from the moment to the request.
    float AdDelayGridUnlock = 2, AdDelayCrateDepletion = 1, AdDelayLevelUp = 2.5f, AdDelayEvolution = 1.5f;
    std::int32_t AdCrateDepletionThreshold = 20;
    FIELDS(Config, AdUnlockLevel, InitialAdFreeSeconds, InitialAdFreeSecondsDuration, AdFreeSeconds,
           AdDelayGridUnlock, AdDelayCrateDepletion, AdDelayLevelUp, AdDelayEvolution,
           AdCrateDepletionThreshold)

    int GetAdFreeSeconds() const;
    bool IsOnAdBreak() const;
};

// Each asks after its own delay, and a request that doesn't fit then is dropped. What comes between two taps
// waits for a pause: new land, or a window that closes. A player who wants a video or a purchase isn't kept
// from it, nor interrupted right after it.
struct TapToBuildAdService {
    static bool ShouldShowInterstitial();
    // None follows at once on what the player has paid with gems or tickets. He gets these for nothing, too,
    // so they don't buy him a whole pause.
    static void sparePlayer();
    static void ShowEvolutionInterstitial();
    static void ShowGridUnlockInterstitial();
    static void ShowCrateDepletionInterstitial();
    static void ShowLevelUpInterstitial();
};

class TapToBuildAdsFeature final : public Feature {
public:
    TapToBuildAdsFeature();
};

}  // namespace TapToBuild

namespace Configs {
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildAdsConfig> TapToBuildAds{};
}
