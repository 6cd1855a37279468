// What developers may do to levels, to the purse and to purchases, in the debug console.
#pragma once

#include <functional>

#include "device/debug_console.h"
#include "ecs/system.h"

// An option that is refused unless the snake game has the screen.
void addSnakeGameOption(DebugOption option);

// Such an option that takes numbers from `least` to 2147483646.
void addDebugNumber(const char* category, const char* name, std::function<std::int32_t()> read,
                    std::function<void(std::int32_t)> write, std::int32_t least = 1);

struct LevelCheatsSystem final : IInitializeSystem {
    void Initialize() override;
};
