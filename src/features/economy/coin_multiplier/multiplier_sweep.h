// The light of the multiplier bar: it crosses the pieces from left to right at a steady pace, and begins
// again on the left. Every bar on the screen has an entity that says where its light stands.
#pragma once

#include "ecs/systems.h"

class InteractiveCoinMultiplierView;

struct InteractiveCoinMultiplierService {
    static GameEntity& CreateInteractiveCoinMultiplier(InteractiveCoinMultiplierView& view);
    // One for each piece. Where the upgrade has fewer than that, the others stay as they were.
    static std::vector<float> GetMultipliers(bool getUpgradedValues);
    // The first normal levels end without it.
    static bool CheckMultiplierAvailable();
};

class InteractiveCoinMultiplierFeature final : public Feature {
public:
    InteractiveCoinMultiplierFeature();
};
