// The settings of levels that are built in space instead of on a board.
#pragma once

#include "framework/config/config_catalog.h"

struct ScriptablePlexen3DConfig : Config {
    // They are offered before the start level and then at every so many. When all were played they come
    // again, but for the sequential ones.
    bool Plexen3DEnabled = true;
    std::int32_t SequentialPlexen3DLevels = 2, Plexen3DStartLevel = 37, Plexen3DLevelCadence = 20;

    std::int32_t Plexen3DLevelSet = 0;  // above 0: the number of another table
    bool InteractiveCoinMultiplierPlexen3DEnabled = true, Plexen3DWithRewarded = false;

    Vector3 StartTilt;  // degrees by which the camera looks past the level's top, so that its depth shows
    float TutorialThreshold = 20;     // degrees by which the player has turned a level when he needs no hint
    bool ForceGhostSkin = true;       // ordinary snakes are see-through
    float DynamicCameraPadding = 50;  // the corners stay in sight while the level is turned
    float InputIsDragDistance = 20;   // pixels after which a press turns the level instead of tapping a snake
    float InputSensibility = 0.25f;   // degrees a pixel
    FIELDS(Config, Plexen3DEnabled, SequentialPlexen3DLevels, Plexen3DStartLevel, Plexen3DLevelCadence,
           ForceGhostSkin, DynamicCameraPadding, InputIsDragDistance, InputSensibility, Plexen3DLevelSet,
           InteractiveCoinMultiplierPlexen3DEnabled, Plexen3DWithRewarded, TutorialThreshold, StartTilt)

    const char* remote() const override {
        return "Plexen3DEnabled, SequentialPlexen3DLevels, Plexen3DStartLevel, Plexen3DLevelCadence, "
               "Plexen3DLevelSet, InteractiveCoinMultiplierPlexen3DEnabled, Plexen3DWithRewarded";
    }
};

namespace Configs {
inline constexpr ConfigOf<ScriptablePlexen3DConfig> Plexen3D{};
}
