// What the attribution service calls the events of this game.
#pragma once

#include "framework/config/configs.h"

struct ScriptableCoilvaneServiceConfig : Config {
    std::string AdjustSkinUnlocked, AdjustSkinSelected;
    FIELDS(Config, AdjustSkinUnlocked, AdjustSkinSelected)
};
