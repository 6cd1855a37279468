// Buildings that earn soft currency by themselves, each time their interval has run out, and their upgrades.
//
// A building pays once however long it was due; its next interval begins with the payment. Levels and
// intervals are stored for each board, by cell.
#pragma once

#include "ecs/systems.h"
#include "taptobuild/objects/object_config.h"

namespace TapToBuild {

class IdleFeature final : public Feature {
public:
    IdleFeature();
};

const IdleObjectConfig* findIdle(const std::string& objectId);
// Of an entity with an IdleTimer.
const IdleObjectConfig& idleOf(const TapToBuildEntity& building);
// With the loaded board's multipliers, and the reward with what boosts and experts add.
BigInteger idleReward(const TapToBuildEntity& building);
BigInteger idleUpgradeCost(const TapToBuildEntity& building);

// From now; shorter while the speed-up runs.
void startInterval(TapToBuildEntity& building, int level);
void collectDueBuildings();

// Crates cost coins and coins come from buildings, so a board keeps its last one.
bool isLastBuilding(const TapToBuildEntity& object);

}  // namespace TapToBuild
