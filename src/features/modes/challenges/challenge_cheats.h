// What developers may do to challenges and their lives, in the debug console.
#pragma once

#include "ecs/system.h"

class ChallengesCheats final : public IInitializeSystem {
public:
    void Initialize() override;
};
