// The settings of the map on which levels follow each other as nodes of a path.
#pragma once

#include "engine/core/curve.h"
#include "engine/graphics/sprite.h"
#include "framework/config/config_catalog.h"

enum class LevelTypeEnum : std::int32_t { Normal, Challenge, Boss, Bonus, Plexen3D };
inline const char* enumNames(LevelTypeEnum) { return "Normal, Challenge, Boss, Bonus, Plexen3D"; }

// How the nodes of one kind of level look.
struct NodeLevelType : Record {
    ::LevelTypeEnum LevelTypeEnum = ::LevelTypeEnum::Normal;
    Color LevelTypeColor;
    std::shared_ptr<Sprite> IconSprite;
    FIELDS(Record, LevelTypeEnum, LevelTypeColor, IconSprite)
};

struct ScriptableSagaMapConfig : Config {
    static constexpr std::int32_t LastNode = 1'000'000'000;  // nobody comes further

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
    // How far the road follows a finger, and glides on after it; how the meadow follows the road.
    float ScrollSpeed = 1, ScrollInertia = 10, ScrollParallaxMultiplier = 1, ScrollParallaxOffset = 0;
    std::vector<NodeLevelType> NodeLevelTypes;
    Color IdleColor, CompletedColor, NextColor;

    FIELDS(Config, SagaMapEnabled, SagaMapAlternativeView, SagaMainMenuMinLevel, SagaLevelsLoopStart,
           SagaLevelsOverride, SagaMapContinuePlaying, SagaMapContinueIgnorePopup, BackIcon,
           SettingsPauseIcon, SagaTransitionAnimationEnabled, NodesRange, NodesDistance, NodesOffset,
           NodeIncreaseTime, NodeIncreaseEase, ScrollSpeed, ScrollInertia, ScrollParallaxMultiplier,
           ScrollParallaxOffset, NodeLevelTypes, IdleColor, CompletedColor, NextColor)

    const char* remote() const override {
        return "SagaMapEnabled, SagaMapAlternativeView, SagaMainMenuMinLevel, SagaLevelsLoopStart, "
               "SagaLevelsOverride, SagaMapContinuePlaying, SagaMapContinueIgnorePopup, "
               "SagaTransitionAnimationEnabled";
    }
};

namespace Configs {
inline constexpr ConfigOf<ScriptableSagaMapConfig> SagaMap{};
}
