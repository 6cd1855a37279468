// Finds the player's node at the start, before any level is asked for, and stores it as he goes on.
#pragma once

#include "ecs/systems.h"

class SagaMapFeature final : public Feature {
public:
    SagaMapFeature();
};
