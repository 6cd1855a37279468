// What developers may do to challenges and their lives, in the debug console.
#pragma once

#include "ecs/system.h"

struct ChallengesCheats final : IInitializeSystem {
    void Initialize() override;
};
