// How many levels this player has ever started, won and tried again. What happens in one pass counts once,
// however many entities tell of it.
#pragma once

#include "ecs/systems.h"

// Stands behind the system that starts levels: a level counts as tried again when its figures say so.
class LevelCountersFeature final : public Feature {
public:
    LevelCountersFeature();
};
