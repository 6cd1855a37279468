// What the rest of the game asks about levels.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/math.h"

class LevelConfig;
class LevelMetaData;

struct LevelService {
    // --- how far the player has come ---
    // Normal levels won so far. It runs on past the last level of the table, into those that come again.
    static std::int32_t CompletedLevels();
    static std::int32_t HighestLevel();  // reached in the table
    static std::int32_t LevelCount();    // of the table
    static bool IsAtLevelCap() { return HighestLevel() >= LevelCount() - 1; }
    static std::int32_t RemovedLowerLevels();  // the first ones, which don't come again
    static std::int32_t RepeatingLevelCount() { return LevelCount() - RemovedLowerLevels(); }
    // The row of the table that is played as the player's n-th level, counted from 0.
    static std::int32_t ConvertLevelIndex(std::int32_t running);

    // --- going on ---
    // Each asks for a level; it is there in the same frame or the next.
    static void StartLevel(std::int32_t level);  // and makes it the one that the player has reached
    static void StartCurrentLevel();
    static void StartNextLevel();  // after a won one
    static void StartPreviousLevel();
    static void CleanUp();  // the last level leaves nothing behind

    // --- the level being played ---
    static bool IsPlayingLevel();
    static std::int32_t CurrentLevel();  // its row in the table of its kind
    static std::int32_t CurrentLevelID();
    static std::int32_t CurrentLevelVariant();
    static std::int32_t LastShownLevel();  // the number that the player saw last, from 0; −1 for none
    // Its figures so far, made anew unless they belong to the same level.
    static void InitializeMetaData(std::int32_t level, const std::string& type);
    static void ChangeMetaData(const std::function<void(LevelMetaData&)>& change);
    // Loses the level after a moment of real time, unless it was won, left or gone on with by then.
    static void FailLater(float seconds);
    static void CancelFail();

    // Builds the board of a level and lets the player touch it.
    static void StartLevel(std::shared_ptr<LevelConfig> config, std::int32_t iteration);

    // "Normal", "Challenge", "Boss", "Bonus", "Adventure", "MonthlyCalendar", "Plexen3D"; empty before the
    // first level.
    static std::string CurrentLevelType();

    // The pass through the levels that is being played, as 0 or 1: every other pass turns the board half
    // round. What must stay upright on it takes the counter-rotation.
    static std::int32_t GetNormalizedIteration();
    static float GetIterationLevelRotation() { return GetNormalizedIteration() == 1 ? 180 : 0; }
    static float GetIterationLevelCounterRotation() { return -GetIterationLevelRotation(); }

    // "12_3" is level 12, variant 3. What is missing or no number counts as 0.
    struct Name {
        std::int32_t level = 0, variant = 0;
    };
    static Name SplitLevelName(std::string_view name);

    // From the lowest to the highest of all paths and propellers. A board with nothing on it has no size.
    static Box CalculateLevelSize(const LevelConfig& level);
    static float GetFadeoutDistance(Vector3 size);
    static void SetFadeoutDistance(Vector3 size);
};
