// Levels come round again, and then look different: the snakes change colours from one pass to the next, and
// every other pass shows the board from its other side.
#pragma once

#include "features/shared/levels/level_config.h"

struct ConfigModifier {
    static constexpr std::int32_t ColorModule = 10;

    // Changes the level in place; the first pass, 0, leaves it alone.
    static std::shared_ptr<LevelConfig> Modify(std::shared_ptr<LevelConfig> level, std::int32_t iteration);
    static void UpdateSnakeColors(LevelConfig& level, std::int32_t colorOffset);

    // Mirrors all paths. The game turns the whole board instead.
    static Vector2 GetModificationMatrix(std::int32_t levelIteration);
    static void ModifyPoints(LevelConfig& level, Vector2 factors);
};

struct ColorDictionary {
    static ::Color GetColor(ColorEnum color);
};
