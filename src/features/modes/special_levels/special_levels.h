// Which bonus level, boss level or level in space is due, and what it pays.
//
// Each table is played through as it stands and then comes again, shuffled, without its sequential rows.
#pragma once

#include <cstdint>

struct BonusLevelConfig;
struct BossLevelConfig;
struct Plexen3DLevelConfig;

namespace LevelService {

std::int32_t GetBonusLevelIndex();
std::int32_t GetBossLevelIndex();
std::int32_t GetPlexen3DLevelIndex();
const BonusLevelConfig& GetBonusLevelData();
const BossLevelConfig& GetBossLevelData();
const Plexen3DLevelConfig& GetPlexen3DLevelData();
std::int32_t GetBonusLevelReward();
std::int32_t GetBossLevelReward();
std::int32_t GetPlexen3DLevelReward();
void StartBonusLevel();
void StartBossLevel();
void StartPlexen3DLevel();

}  // namespace LevelService
