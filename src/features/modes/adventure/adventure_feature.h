// Adventures: a themed trail of levels that runs out in a few days.
//
// The first one's time runs from the level that opens it. Winning the last level completes an adventure, and
// a start of the game after its time expires it; either way the next one of the list begins at once, and
// after the last comes the first.
#pragma once

#include "ecs/systems.h"

class AdventureModeFeature final : public Feature {
public:
    AdventureModeFeature();
};
