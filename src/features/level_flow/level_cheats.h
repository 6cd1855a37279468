// What developers may do to levels and to the purse, in the debug console.
#pragma once

#include "ecs/system.h"

class LevelCheatsSystem final : public IInitializeSystem {
public:
    void Initialize() override;
};
