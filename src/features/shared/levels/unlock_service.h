// How far the player has come, as every locked feature compares it with its own level.
#pragma once

#include <cstdint>

struct UnlockService {
    // On the map special levels count too; without it, the normal ones that were won.
    static std::int32_t UnlockLevel();
};
