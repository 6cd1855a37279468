// How challenges are reached, and how their lives come back.
#pragma once

#include "framework/config/config_catalog.h"

struct PrefabChallengeConfig : Config {
    static constexpr std::int32_t UsualRecharge = 1800, UsualLives = 5;

    bool ChallengeInMainMenuEnabled = true;
    bool HardChallengesEnabled = true;
    std::int32_t HardChallengeUnlockLevel = 10;                  // completed normal challenges
    std::int32_t PreviewLevels = 3, ChallengeDivisionSize = 10;  // where the screen shows groups
    bool LivesEnabled = true;                                    // or else a further try costs a video
    std::int32_t RechargeSeconds = UsualRecharge, MaxLifeAmount = UsualLives;
    FIELDS(Config, ChallengeInMainMenuEnabled, HardChallengesEnabled, HardChallengeUnlockLevel, PreviewLevels,
           ChallengeDivisionSize, LivesEnabled, RechargeSeconds, MaxLifeAmount)

    const char* remote() const override {
        return "ChallengeInMainMenuEnabled, HardChallengesEnabled, HardChallengeUnlockLevel, PreviewLevels, "
               "ChallengeDivisionSize, LivesEnabled, RechargeSeconds, MaxLifeAmount";
    }

    // A senseless value is logged and gives way to the usual one.
    std::int32_t rechargeSeconds();
    std::int32_t mostLives();
    std::int32_t groupSize();
};

namespace Configs {
inline constexpr ConfigOf<PrefabChallengeConfig> Challenge{};
}
