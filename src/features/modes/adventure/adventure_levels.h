// Which level of an adventure is due, and how it is built. Whoever has finished the last one stays on it.
#pragma once

#include <cstdint>
#include <vector>

struct AdventureLevelConfig;

namespace LevelService {

std::int32_t CurrentAdventureIndex();
std::int32_t CurrentAdventureLevelIndex();
const std::vector<AdventureLevelConfig>& GetAdventureLevels(std::int32_t adventureIndex);
const AdventureLevelConfig& GetCurrentLevelData();
const AdventureLevelConfig& GetLastPlayedAdventureLevelData();
void StartAdventureLevel(std::int32_t index);
inline void StartCurrentAdventureLevel() { StartAdventureLevel(CurrentAdventureLevelIndex()); }

}  // namespace LevelService

// With its moves or its time; false when the level can't be played.
bool CreateAdventureLevel(std::int32_t levelIndex, std::int32_t adventureIndex);
