/*
 * Turns saved progress into rows of the configured adventures, and builds the level that a row
 * names. The two current indices are cut to the present length of their lists, and the lookup of
 * the due level rests on them. A start is only requested here, through an entity that carries the
 * index. The building itself is CreateAdventureLevel, which also decides whether time or moves
 * limit the level.
 */
#include "features/modes/adventure/adventure_levels.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/base/format.h"
#include "features/flow/level/level_provider.h"
#include "features/modes/adventure/adventure_config.h"

template <class Row>
static const Row& rowOf(const std::vector<Row>& table, std::int32_t index) {
    // at() throws for an index outside the table. A negative one becomes huge in the cast, so it
    // throws as well.
    return table.at(std::size_t(index));
}

// An update or the server may have shortened the lists since these were stored.
std::int32_t LevelService::CurrentAdventureIndex() {
    // The stored count serves as the index of the adventure under way. With 5 adventures last is
    // 4, so a stored 2 gives 2 and a stored 7 gives 4.
    const std::int32_t last = std::int32_t(Configs::AdventureMode->Adventures.size()) - 1;
    return game().hasAdventuresCompleted() ? std::min(game().adventuresCompleted().Value, last) : 0;
}

std::int32_t LevelService::CurrentAdventureLevelIndex() {
    const std::int32_t last = std::int32_t(GetAdventureLevels(CurrentAdventureIndex()).size()) - 1;
    return game().hasAdventureLevelsCompleted() ? std::min(game().adventureLevelsCompleted().Value, last) : 0;
}

const std::vector<AdventureLevelConfig>& LevelService::GetAdventureLevels(std::int32_t adventureIndex) {
    return rowOf(Configs::AdventureMode->Adventures, adventureIndex)->AdventureLevels;
}

const AdventureLevelConfig& LevelService::GetCurrentLevelData() {
    return rowOf(GetAdventureLevels(CurrentAdventureIndex()), CurrentAdventureLevelIndex());
}

const AdventureLevelConfig& LevelService::GetLastPlayedAdventureLevelData() {
    const std::int32_t adventure = game().hasLastAdventurePlayed() ? game().lastAdventurePlayed().Value : 0;
    const std::int32_t level =
        game().hasLastAdventureLevelPlayed() ? game().lastAdventureLevelPlayed().Value : 0;
    return rowOf(GetAdventureLevels(adventure), level);
}

void LevelService::StartAdventureLevel(std::int32_t index) {
    game().CreateEntity().AddStartAdventureLevel(index);
}

bool CreateAdventureLevel(std::int32_t levelIndex, std::int32_t adventureIndex) {
    logDebug("Level", format("Create Adventure Level {0}", levelIndex));
    const AdventureLevelConfig& row =
        LevelService::GetAdventureLevels(adventureIndex).at(std::size_t(levelIndex));
    // The count belongs to the level before. The reports read a missing one as 0 moves used.
    if (game().hasAdventureCurrentMoves()) game().RemoveAdventureCurrentMoves();
    // A failed build leaves here, before either limit is touched.
    if (!CustomLevelProvider::current().CreateLevel(row.LevelName, adventureIndex, 0)) return false;
    // Only one limit may stand. Each branch removes the other's component, or a level limited by
    // moves would keep the time of the one before it.
    if (Configs::AdventureMode->AdventureLevelTime) {
        if (game().hasAdventureLevelMoves()) game().RemoveAdventureLevelMoves();
        game().ReplaceLevelTime(float(row.Time));
    } else {
        if (game().hasLevelTime()) game().RemoveLevelTime();
        game().ReplaceAdventureLevelMoves(row.Moves);
    }
    return true;
}
