// The levels beside the normal ones: one row a level, which names its file as "1301" or "1301_2".
#pragma once

#include "engine/scene/checked_content.h"
#include "framework/config/config_catalog.h"

// A loose board, cleared against the clock for the coins of its snakes.
struct BonusLevelConfig : Record {
    std::string LevelName;
    std::int32_t MinLevel = 0;
    bool OverrideLevelTime = false;  // these seconds instead of the usual ones
    std::int32_t Seconds = 0;
    std::string Type;
    FIELDS(Record, LevelName, MinLevel, OverrideLevelTime, Seconds, Type)
};
struct ScriptableBonusLevelsConfig : Config, CheckedContent {
    std::vector<BonusLevelConfig> Levels;
    FIELDS(Config, Levels)
    std::vector<std::string> faults() const override;
};

struct BossLevelConfig : Record {
    std::string LevelName;
    std::int32_t MinLevel = 0, Moves = 0, Seconds = 0, Reward = 0;
    std::string Type;
    FIELDS(Record, LevelName, MinLevel, Moves, Seconds, Reward, Type)
};
struct ScriptableBossLevelsConfig : Config, CheckedContent {
    std::vector<BossLevelConfig> Levels;
    FIELDS(Config, Levels)
    std::vector<std::string> faults() const override;
};

struct Plexen3DLevelConfig : Record {
    std::string LevelName, Type;
    std::int32_t Reward = 0;
    FIELDS(Record, LevelName, Type, Reward)
};
struct ScriptablePlexen3DLevelsConfig : Config, CheckedContent {
    std::vector<Plexen3DLevelConfig> Levels;
    FIELDS(Config, Levels)
    std::vector<std::string> faults() const override;
};

namespace Configs {
inline constexpr ConfigOf<ScriptableBonusLevelsConfig> BonusLevels{};
inline constexpr ConfigOf<ScriptableBossLevelsConfig> BossLevels{};
inline constexpr ConfigOf<ScriptablePlexen3DLevelsConfig> Plexen3DLevels{};
}  // namespace Configs
