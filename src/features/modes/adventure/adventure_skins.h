// What adventures have to do with the wardrobe: the snake on the map wears the player's skin, the levels wear
// the theme's environment, and whoever completes an adventure keeps that and the theme's hat.
#pragma once

#include "ecs/systems.h"

class AdventureSkinsFeature final : public Feature {
public:
    AdventureSkinsFeature();
};
