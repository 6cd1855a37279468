// Everything that is played once the main scene is there.
#pragma once

#include "ecs/systems.h"

class GameFeaturesAfterLoadingMainScene final : public Feature {
public:
    GameFeaturesAfterLoadingMainScene();
};
