// For a game that is played in rounds: a round begins at no points, and the best score ever is kept.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"

class RoundsFeature final : public Feature {
public:
    explicit RoundsFeature(Contexts& contexts);
};
