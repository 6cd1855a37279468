// What each normal level asks for: one row a level, in the order in which they are played.
//
// Other sets of levels bring tables of their own, which lie beside these. Those of set 3 are "Coilvane
// BaseLevels_3", "LevelMovesConfig_3", "LevelTimesConfig_3" and "LevelLivesCountConfig_3".
#pragma once

#include "engine/core/asset_library.h"
#include "framework/config/config_catalog.h"

enum class LevelDifficulty : std::int32_t { Easy, Medium, Hard, VeryHard };
inline const char* enumNames(LevelDifficulty) { return "Easy, Medium, Hard, VeryHard"; }

struct ScriptableBaseLevelsConfig : Config {
    std::vector<std::string> LevelNames;  // "12", or "12_3" for a variant
    FIELDS(Config, LevelNames)
};

// Moves, seconds and lives: −1 is no limit, and 0 leaves the player what the last try has left.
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

namespace Configs {
inline constexpr ConfigOf<ScriptableBaseLevelsConfig> BaseLevels{};
inline constexpr ConfigOf<ScriptableLevelLivesCountConfig> LevelLivesCount{};
inline constexpr ConfigOf<ScriptableLevelMovesConfig> LevelMoves{};
inline constexpr ConfigOf<ScriptableLevelTimesConfig> LevelTimes{};
}  // namespace Configs

// Puts the table of that name in the place of the usual one, if there is such a table.
template <class Table>
void useTable(const std::string& name) {
    if (!AssetLibrary::exists("DataAsset", name)) return;
    if (auto table = AssetLibrary::load<Table>(name)) ConfigCatalog::OverrideConfig(std::move(table));
}

// Puts the tables of the sets that the settings ask for in the place of the usual ones, as far as there are
// any. The limits follow the set's number even while its levels are switched off.
void useLevelSets();
