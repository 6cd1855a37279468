// Brings the records of challenges to their entities, and every change back.
#pragma once

#include "ecs/systems.h"

// Earlier versions kept a value for each field, and later one record for both difficulties of a row.
struct ChallengeUserDataMigrationSystem final : IInitializeSystem {
    void Initialize() override;
};

// Stands behind all that changes challenges, so that a change is stored in the frame that pays for it.
class ChallengeSavesFeature final : public Feature {
public:
    ChallengeSavesFeature();
};
