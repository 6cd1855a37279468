// The settings of the map on which levels follow each other as nodes of a path.
#pragma once

#include "engine/core/curve.h"
#include "engine/graphics/sprite.h"
#include "framework/config/configs.h"

struct ScriptableSagaMapConfig : Config {
    bool SagaMapEnabled = false;
    bool SagaMapAlternativeView = false;      // without the path
    std::int32_t SagaMainMenuMinLevel = 0;    // from which the map is the player's home
    std::int32_t SagaLevelsLoopStart = 0;     // the first row that comes again
    std::string SagaLevelsOverride;           // names another table of levels
    bool SagaMapContinuePlaying = false;      // a win leads to the next node, not back to the map
    bool SagaMapContinueIgnorePopup = false;  // special levels start without their offer
    std::shared_ptr<Sprite> BackIcon, SettingsPauseIcon;
    bool SagaTransitionAnimationEnabled = true;

    std::int32_t NodesRange = 10;  // on each side of the current one
    float NodesDistance = 10, NodesOffset = 0;
    float NodeIncreaseTime = 0.6f;  // seconds
    Curve NodeIncreaseEase = Curve::easeInOut();

    FIELDS(Config, SagaMapEnabled, SagaMapAlternativeView, SagaMainMenuMinLevel, SagaLevelsLoopStart,
           SagaLevelsOverride, SagaMapContinuePlaying, SagaMapContinueIgnorePopup, BackIcon,
           SettingsPauseIcon, SagaTransitionAnimationEnabled, NodesRange, NodesDistance, NodesOffset,
           NodeIncreaseTime, NodeIncreaseEase)

    const char* remote() const override {
        return "SagaMapEnabled, SagaMapAlternativeView, SagaMainMenuMinLevel, SagaLevelsLoopStart, "
               "SagaLevelsOverride, SagaMapContinuePlaying, SagaMapContinueIgnorePopup, "
               "SagaTransitionAnimationEnabled";
    }
};
