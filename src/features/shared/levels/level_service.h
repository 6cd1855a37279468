// What the whole game asks about levels. This header only reads; what starts a level, ends it or pays for it
// joins the same namespace in the room that does it.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/math.h"
#include "features/shared/levels/level_kind.h"

class LevelConfig;

namespace LevelService {

inline constexpr const char* CompletedLevelsKey = "Coilvane.CompletedLevels";
inline constexpr const char* HighestLevelKey = "Coilvane.HighestLevel";

// --- how far the player has come ---
// Normal levels won so far. It runs on past the last level of the table, into those that come again.
std::int32_t CompletedLevels();
std::int32_t HighestLevel();  // reached in the table
std::int32_t LevelCount();    // of the table
inline bool IsAtLevelCap() { return HighestLevel() >= LevelCount() - 1; }
std::int32_t RemovedLowerLevels();  // the first ones, which don't come again
inline std::int32_t RepeatingLevelCount() { return LevelCount() - RemovedLowerLevels(); }
// The row of the table that is played as the player's n-th level, counted from 0.
std::int32_t ConvertLevelIndex(std::int32_t running);
// Won levels of the other kinds on the road.
std::int32_t BonusPlayedLevels();
std::int32_t BossPlayedLevels();
std::int32_t Plexen3DPlayedLevels();

// --- the level being played ---
bool IsPlayingLevel();
bool isUndecided();              // one is played, and neither won nor lost
std::string CurrentLevelType();  // a LevelKind; empty before the first level
std::int32_t CurrentLevel();     // its row in the table of its kind
std::int32_t CurrentLevelID();
std::int32_t CurrentLevelVariant();
std::int32_t LastShownLevel();  // the number that the player saw last, from 0; −1 for none

// The pass through the levels that is being played, as 0 or 1: every other pass turns the board half round.
// What must stay upright on it takes the counter-rotation.
std::int32_t GetNormalizedIteration();
inline float GetIterationLevelRotation() { return GetNormalizedIteration() == 1 ? 180 : 0; }
inline float GetIterationLevelCounterRotation() { return -GetIterationLevelRotation(); }

// --- level files ---
// "12_3" is level 12, variant 3. What is missing or no number counts as 0.
struct Name {
    std::int32_t level = 0, variant = 0;
};
Name SplitLevelName(std::string_view name);

// From the lowest to the highest of all paths and propellers. A board with nothing on it has no size.
Box CalculateLevelSize(const LevelConfig& level);
float GetFadeoutDistance(Vector3 size);

}  // namespace LevelService
