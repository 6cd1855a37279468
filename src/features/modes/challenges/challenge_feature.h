// Harder boards beside the normal levels: the systems that carry each from unavailable to completed.
#pragma once

#include "ecs/systems.h"

// Makes an entity of each row. Their states come with their records.
struct InitializeChallengeSystem final : IInitializeSystem {
    void Initialize() override;
};

class ChallengeFeature final : public Feature {
public:
    ChallengeFeature();
};
