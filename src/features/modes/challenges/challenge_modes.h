// The limits of a challenge: moves, time, or both. Each has its counter in the Game context and a view of its
// own for as long as the challenge is played. One without a budget has no limit.
#pragma once

#include "ecs/systems.h"

class ChallengeModesFeature final : public Feature {
public:
    ChallengeModesFeature();
};
