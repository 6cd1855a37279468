// When levels end, what comes back after the last one, and how long a result may be looked at.
#pragma once

#include "engine/sound/sound.h"
#include "framework/config/config_catalog.h"

struct PrefabLevelConfig : Config {
    bool AllowRevive = true;
    // The player is asked for a few stars after these levels, until there are some.
    std::int32_t RatePopupLevelStart = 15, RatePopupLevelInterval = 25;
    std::int32_t MinLevelForAds = 5;
    std::int32_t MinLevelForBottomUi = 3;

    // After the last level the others come again and again, but for the first ones, which are too easy by
    // then. Each time they are shuffled a little: within groups, so that they still grow harder.
    bool ShuffleEnabled = true;
    float RemovedLowerLevels = 0.2f;  // the part of the levels that doesn't come back
    std::int32_t ShuffleGroups = 8;

    // Seconds from the end of a level to its confetti and its popup.
    float WinParticlesDelay = 0, WinAnimationDuration = 0.2f, FailAnimationDuration = 0.8f;
    std::shared_ptr<SoundAsset> LevelCompleteSfx, LevelFailedSfx, LevelCompleteConfettiSfx;

    FIELDS(Config, AllowRevive, RatePopupLevelStart, RatePopupLevelInterval, MinLevelForAds,
           MinLevelForBottomUi, ShuffleEnabled, RemovedLowerLevels, ShuffleGroups, WinParticlesDelay,
           WinAnimationDuration, FailAnimationDuration, LevelCompleteSfx, LevelFailedSfx,
           LevelCompleteConfettiSfx)
    const char* remote() const override {
        return "AllowRevive, RatePopupLevelStart, RatePopupLevelInterval, MinLevelForAds, ShuffleEnabled";
    }
};

namespace Configs {
inline constexpr ConfigOf<PrefabLevelConfig> Level{};
}
