// What developers may do to levels, to the purse and to purchases, in the debug console.
#pragma once

#include "ecs/system.h"

class LevelCheatsSystem final : public IInitializeSystem {
public:
    void Initialize() override;
};
