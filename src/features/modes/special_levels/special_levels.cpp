/*
 * Works out which row of each special table is due and what it pays. The three kinds share one
 * path: the count of played levels goes through dueRow() to an index, rowOf() fetches that row,
 * and the start functions put the index on a new entity as a request. The index is derived afresh
 * at each call, so once the count has changed, a reward read here may belong to another row than
 * the level just played.
 */
#include "features/modes/special_levels/special_levels.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/modes/special_levels/special_level_tables.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/replay_order.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/plexen3d_config.h"

template <class Row>
static const Row& rowOf(const std::vector<Row>& table, std::int32_t index) {
    // at() throws for an index outside the table; a negative one turns into a huge size and throws
    // too, as does any index into an empty table.
    return table.at(std::size_t(index));
}

template <class Row>
static std::int32_t dueRow(const std::vector<Row>& table, std::int32_t played, std::int32_t sequential) {
    return replayedRow(played, sequential, std::int32_t(table.size()));
}

// --- bonus levels ---

std::int32_t LevelService::GetBonusLevelIndex() {
    return dueRow(Configs::BonusLevels->Levels, BonusPlayedLevels(),
                  Configs::Coilvane->SequentialBonusLevels);
}
const BonusLevelConfig& LevelService::GetBonusLevelData() {
    return rowOf(Configs::BonusLevels->Levels, GetBonusLevelIndex());
}
std::int32_t LevelService::GetBonusLevelReward() {
    const std::int32_t freed = game().hasBonusFreedSnakes() ? game().bonusFreedSnakes().Value : 0;
    // At 3 coins a snake, 5 freed pay 15 and none still pays 1.
    return std::max(freed * Configs::Coilvane->BonusCurrencyPerSnake, 1);
}
void LevelService::StartBonusLevel() { game().CreateEntity().AddStartBonusLevel(GetBonusLevelIndex()); }

// --- boss levels ---

std::int32_t LevelService::GetBossLevelIndex() {
    return dueRow(Configs::BossLevels->Levels, BossPlayedLevels(), Configs::Coilvane->SequentialBossLevels);
}
const BossLevelConfig& LevelService::GetBossLevelData() {
    return rowOf(Configs::BossLevels->Levels, GetBossLevelIndex());
}
std::int32_t LevelService::GetBossLevelReward() { return CoinMultiplier::Apply(GetBossLevelData().Reward); }
void LevelService::StartBossLevel() { game().CreateEntity().AddStartBossLevel(GetBossLevelIndex()); }

// --- levels in space ---

std::int32_t LevelService::GetPlexen3DLevelIndex() {
    return dueRow(Configs::Plexen3DLevels->Levels, Plexen3DPlayedLevels(),
                  Configs::Plexen3D->SequentialPlexen3DLevels);
}
const Plexen3DLevelConfig& LevelService::GetPlexen3DLevelData() {
    return rowOf(Configs::Plexen3DLevels->Levels, GetPlexen3DLevelIndex());
}
std::int32_t LevelService::GetPlexen3DLevelReward() {
    return CoinMultiplier::Apply(GetPlexen3DLevelData().Reward);
}
void LevelService::StartPlexen3DLevel() {
    game().CreateEntity().AddStartPlexen3DLevel(GetPlexen3DLevelIndex());
}
