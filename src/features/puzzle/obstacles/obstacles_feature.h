// The rules of everything on a board that isn't a plain snake.
#pragma once

#include "ecs/systems.h"

class ObstaclesFeature final : public Feature {
public:
    ObstaclesFeature();
};

class GemsFeature final : public Feature {
public:
    GemsFeature();
};
