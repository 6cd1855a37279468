// Keeps the player's boosters from one run to the next, and lets those act that the bar offers.
#pragma once

#include "ecs/systems.h"

class BoosterFeature final : public Feature {
public:
    BoosterFeature();
};
