// The levels beside the normal ones: one row a level, which names its file as "1301" or "1301_2".
#pragma once

#include "engine/scene/checked_content.h"
#include "framework/config/configs.h"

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

enum class AdventureLevelDifficulty : std::int32_t { Normal, Hard };
inline const char* enumNames(AdventureLevelDifficulty) { return "Normal, Hard"; }

struct AdventureLevelConfig : Record {
    std::string LevelName;
    std::int32_t Moves = 0, Time = 0, LevelReward = 0;
    AdventureLevelDifficulty Difficulty = AdventureLevelDifficulty::Normal;
    FIELDS(Record, LevelName, Moves, Time, LevelReward, Difficulty)
};
struct AdventureData : Record {
    std::vector<AdventureLevelConfig> AdventureLevels;
    FIELDS(Record, AdventureLevels)
};
struct ScriptableAdventureModeConfig : Config {
    std::vector<AdventureData> Adventures;
    bool AdventureLevelTime = false;  // its levels are limited by time instead of moves
    bool AvailableRewards = true;     // its skins can be won, and stand in the wardrobe
    FIELDS(Config, Adventures, AdventureLevelTime, AvailableRewards)
};

struct MonthlyCalendarLevelConfig : Record {
    std::string LevelName;
    std::int32_t Seconds = 0, Lives = 0;
    FIELDS(Record, LevelName, Seconds, Lives)
};
struct MonthlyCalendarMonthParams : Record {
    std::vector<MonthlyCalendarLevelConfig> Levels;
    FIELDS(Record, Levels)
};
struct ScriptableCoilvaneMonthlyCalendarConfig : Config {
    std::vector<MonthlyCalendarMonthParams> Months;  // January first
    FIELDS(Config, Months)
};
