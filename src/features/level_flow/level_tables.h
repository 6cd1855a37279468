// What each normal level asks for: one row a level, in the order in which they are played.
//
// Other sets of levels bring tables of their own; they lie beside these as "NAME_3" for set 3.
#pragma once

#include "framework/configs.h"

enum class LevelDifficulty : std::int32_t { Easy, Medium, Hard, VeryHard };
inline const char* enumNames(LevelDifficulty) { return "Easy, Medium, Hard, VeryHard"; }

struct ScriptableBaseLevelsConfig : Config {
    std::vector<std::string> LevelNames;  // "12", or "12_3" for a variant
    FIELDS(Config, LevelNames)
};

// Moves, seconds and lives: −1 is no limit.
struct LevelMovesConfig : Record {
    std::int32_t Moves = -1;
    LevelDifficulty Difficulty = LevelDifficulty::Easy;
    FIELDS(Record, Moves, Difficulty)
};
struct ScriptableLevelMovesConfig : Config {
    std::vector<LevelMovesConfig> LevelMovesConfigs;
    FIELDS(Config, LevelMovesConfigs)
};

struct LevelTimesConfig : Record {
    std::int32_t Time = -1;
    LevelDifficulty Difficulty = LevelDifficulty::Easy;
    FIELDS(Record, Time, Difficulty)
};
struct ScriptableLevelTimesConfig : Config {
    std::vector<LevelTimesConfig> LevelTimeConfigs;
    FIELDS(Config, LevelTimeConfigs)
};

struct ScriptableLevelLivesCountConfig : Config {
    std::vector<std::int32_t> Lives;
    FIELDS(Config, Lives)
};

// Puts the tables of the wanted set in the place of the usual ones, as far as it has any.
void useLevelSet(std::int32_t set);
