// The settings of levels that are built in space instead of on a board.
#pragma once

#include "framework/configs.h"

struct ScriptablePlexen3DConfig : Config {
    bool ForceGhostSkin = true;       // ordinary snakes are see-through
    float DynamicCameraPadding = 50;  // the corners stay in sight while the level is turned
    float InputIsDragDistance = 20;   // pixels after which a press turns the level instead of tapping a snake
    float InputSensibility = 0.25f;   // degrees a pixel
    FIELDS(Config, ForceGhostSkin, DynamicCameraPadding, InputIsDragDistance, InputSensibility)
};
