// Lives, and what it takes to go on with a lost level.
#pragma once

#include "engine/ease.h"
#include "framework/configs.h"

struct ScriptableLevelLivesConfig : Config {
    bool LevelLivesEnabled = false;
    std::int32_t LevelLivesMinimumLevel = 11, LevelLivesMaximumLevel = 100'000;

    // What a video gives back, and what coins do; the price rises with every time in the same level.
    std::int32_t RecoverLives = 1, RecoverSecondsForRvAmount = 20;
    bool RecoverLivesForCoinsEnabled = true;
    std::int32_t RecoverLivesForCoinsAmount = 3, RecoverSecondsForCoinsAmount = 30;
    std::vector<std::int32_t> RecoveryCoinsCostPerRevive = {100, 200, 300};

    // How hearts come, go and come back, in seconds.
    std::int32_t LivesPerRow = 5;
    float LiveInScaleTime = 0.3f, LiveInDelayCadence = 0.08f, LiveSpendScaleTime = 0.4f,
          LiveRecoverScaleTime = 0.4f;

    FIELDS(Config, LevelLivesEnabled, LevelLivesMinimumLevel, LevelLivesMaximumLevel, RecoverLives,
           RecoverSecondsForRvAmount, RecoverLivesForCoinsEnabled, RecoverLivesForCoinsAmount,
           RecoverSecondsForCoinsAmount, RecoveryCoinsCostPerRevive, LivesPerRow, LiveInScaleTime,
           LiveInDelayCadence, LiveSpendScaleTime, LiveRecoverScaleTime)
    const char* remote() const override {
        return "LevelLivesEnabled, RecoverLives, RecoverLivesForCoinsEnabled, LevelLivesMinimumLevel, "
               "LevelLivesMaximumLevel";
    }
};
