// The daily race: the player against four rivals who don't exist.
//
// Each won normal level is a step for the player; the rivals follow curves of the time that has passed, and
// never reach the goal. The race ends at the goal or with its time, and the first three places are paid.
#pragma once

#include "ecs/systems.h"

class DailyRaceFeature final : public Feature {
public:
    DailyRaceFeature();
};
