// The player's level and the experience towards the next. It is read from the stored player data at the
// start; the board's save writes it.
#pragma once

#include "ecs/systems.h"

namespace TapToBuild {

class PlayerLevelFeature final : public Feature {
public:
    PlayerLevelFeature();
};

int playerLevel();  // 0 until it is loaded

// Experience is earned on a world's board, below the highest level, unless the beacon's order is open.
bool CanGainXp();
bool CanGainPoints();  // on an event's board

// The amount flies to its bar from that pixel of the screen.
void gainXp(int amount, Vector3 pixel, bool isMultiplied = false);
void gainPoints(int amount, Vector3 pixel, bool isMultiplied = false);

}  // namespace TapToBuild
