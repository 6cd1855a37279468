// Lives, and what it takes to go on with a lost level of any kind.
#pragma once

#include "engine/core/curve.h"
#include "framework/config/config_catalog.h"
#include "framework/config/guarded_config.h"

struct ScriptableLevelLivesConfig : Config, GuardedConfig {
    bool LevelLivesEnabled = false;

    // What a video gives back, and what coins do; the price rises with every time in the same level.
    std::int32_t RecoverLives = 1, RecoverSecondsForRvAmount = 20;
    bool RecoverLivesForCoinsEnabled = true;
    std::int32_t RecoverLivesForCoinsAmount = 3;
    std::vector<std::int32_t> RecoveryCoinsCostPerRevive = {100, 200, 300};
    std::int32_t RecoverSecondsForCoinsAmount = 30;

    std::int32_t LevelLivesMinimumLevel = 11, LevelLivesMaximumLevel = 100'000;

    // How hearts stand, come back, go and first appear: seconds, and how far the change is at each moment.
    std::int32_t LivesPerRow = 3;
    float LiveRecoverScaleTime = 0.4f;
    Curve LiveRecoverScaleCurve = Curve::through({{0, 0}, {0.6f, 1.3f}, {1, 1}});
    float LiveSpendScaleTime = 0.4f;  // a level whose last heart goes ends when it is gone
    Curve LiveSpendScaleCurve = Curve::through({{0, 0}, {0.35f, -0.35f}, {1, 1}});
    float LiveInScaleTime = 0.3f, LiveInDelayCadence = 0.08f;
    Curve LiveInScaleCurve = Curve::through({{0, 0}, {0.65f, 1.15f}, {1, 1}});

    FIELDS(Config, LevelLivesEnabled, RecoverLives, RecoverSecondsForRvAmount, RecoverLivesForCoinsEnabled,
           RecoverLivesForCoinsAmount, RecoveryCoinsCostPerRevive, RecoverSecondsForCoinsAmount,
           LevelLivesMinimumLevel, LevelLivesMaximumLevel, LivesPerRow, LiveRecoverScaleTime,
           LiveRecoverScaleCurve, LiveSpendScaleTime, LiveSpendScaleCurve, LiveInScaleTime,
           LiveInDelayCadence, LiveInScaleCurve)
    const char* remote() const override {
        return "LevelLivesEnabled, RecoverLives, RecoverLivesForCoinsEnabled, LevelLivesMinimumLevel, "
               "LevelLivesMaximumLevel";
    }
    std::vector<std::string> faults() const override;
};

namespace Configs {
inline constexpr ConfigOf<ScriptableLevelLivesConfig> LevelLives{};
}
