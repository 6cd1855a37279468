// Keeps the towns' progress, holds the current one's prices, presents the feature and notices a finished
// town.
#pragma once

#include "ecs/systems.h"

class CityBuildingFeature final : public Feature {
public:
    CityBuildingFeature();
};
