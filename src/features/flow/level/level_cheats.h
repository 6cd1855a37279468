// What developers may do to levels, to the purse and to purchases, in the debug console.
#pragma once

#include <functional>

#include "ecs/system.h"

// An option that takes numbers from 1 to 2147483646.
void addDebugNumber(const char* category, const char* name, std::function<std::int32_t()> read,
                    std::function<void(std::int32_t)> write);

struct LevelCheatsSystem final : IInitializeSystem {
    void Initialize() override;
};
