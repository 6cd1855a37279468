// What the rest of the game asks about levels.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/math.h"

class LevelConfig;

struct LevelService {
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
