// What hides the interface around the board by itself.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"

class GameUiFeature final : public Feature {
public:
    explicit GameUiFeature(Contexts& contexts);
};
