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
    explicit IdleFeature(Contexts& contexts);
};

const IdleObjectConfig* findIdle(TapToBuildContext& game, const std::string& objectId);
// Of an entity with an IdleTimer.
const IdleObjectConfig& idleOf(TapToBuildContext& game, const TapToBuildEntity& building);
// With the loaded board's multipliers, and the reward with what boosts and experts add.
BigInteger idleReward(TapToBuildContext& game, const TapToBuildEntity& building);
BigInteger idleUpgradeCost(TapToBuildContext& game, const TapToBuildEntity& building);

// From now; shorter while the speed-up runs.
void startInterval(TapToBuildContext& game, TapToBuildEntity& building, int level);
void collectDueBuildings(Contexts& contexts);

// Crates cost coins and coins come from buildings, so a board must keep one. When this is the only one, the
// player is told so.
bool refuseToGiveUp(Contexts& contexts, const TapToBuildEntity& object);

}  // namespace TapToBuild
