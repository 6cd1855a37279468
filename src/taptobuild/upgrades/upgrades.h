// Buying the lasting upgrades, and the flag Affordable on every entity that has an UpgradeCost.
#pragma once

#include "ecs/systems.h"
#include "taptobuild/upgrades/upgrades_config.h"

namespace TapToBuild {

class UpgradesFeature final : public Feature {
public:
    UpgradesFeature();
};

// Stores the level and puts its effect and its price in force. An upgrade that isn't configured is passed
// over.
void setUpgradeLevel(UpgradeType type, int level);

}  // namespace TapToBuild
