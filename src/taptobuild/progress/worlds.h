// The way through the worlds: a board whose order is collected leads to the next, and the last board of a
// world to prestige, which wipes that world and begins the next one at level 1.
#pragma once

#include "ecs/systems.h"

namespace TapToBuild {

class WorldFeature final : public Feature {
public:
    WorldFeature();
};

// The two great moments of a board: its beacon comes to light, and its order is collected.
class BoardUnlockFeature final : public Feature {
public:
    BoardUnlockFeature();
};

}  // namespace TapToBuild
