// What the attribution service calls the events of this game.
#pragma once

#include "framework/config/config_catalog.h"

struct ScriptableCoilvaneServiceConfig : Config {
    std::string AdjustSkinUnlocked, AdjustSkinSelected;
    FIELDS(Config, AdjustSkinUnlocked, AdjustSkinSelected)
};

namespace Configs {
inline constexpr ConfigOf<ScriptableCoilvaneServiceConfig> CoilvaneService{};
}
