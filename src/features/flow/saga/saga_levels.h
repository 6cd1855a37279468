// Which kind of level each node of the map is: one row a node. The rows before the loop's start are played
// once, the others come again for ever.
#pragma once

#include "engine/scene/checked_content.h"
#include "features/shared/settings/saga_map_config.h"
#include "framework/config/config_catalog.h"

struct SagaLevelConfig : Record {
    LevelTypeEnum Type = LevelTypeEnum::Normal;
    FIELDS(Record, Type)
};

struct ScriptableSagaLevelsConfig : Config, CheckedContent {
    std::vector<SagaLevelConfig> Levels;
    FIELDS(Config, Levels)

    // Nodes count from 0. A loop that would start outside the table starts at its nearest row.
    LevelTypeEnum typeOf(std::int32_t node, std::int32_t loopStart) const;
    // Where a player stands who has won so many levels without a map.
    std::int32_t nodeAfter(std::int32_t completedLevels, std::int32_t loopStart) const;
    std::vector<std::string> faults() const override;
};

namespace Configs {
inline constexpr ConfigOf<ScriptableSagaLevelsConfig> SagaLevels{};
}
