// The luck that upgrades, boosts and experts bring to the board.
//
// Their features only set components; here those are read, and an absent one changes nothing. The draws come
// in a fixed order, so that a seeded game repeats itself.
#pragma once

#include "taptobuild/objects/object_config.h"

namespace TapToBuild {

// A board's boost may put something else in the place of a crate's next item.
bool tryReplaceLoot(const std::string& nodeId, std::string& item);
// What the warehouse, or else an expert, makes of an item; none when it stays as it is.
const BoardObjectConfig* tryHigherLevelSpawn(const BoardObjectConfig& node, const BoardObjectConfig& item);
// The size of two stacks together, which luck never lowers.
int luckyStackSize(const MergeConfig& merge, int joined);
// A boost and an expert may each leave a free copy of what has just evolved on that cell.
void trySpawnFreeCopies(const MergeConfig& merge, Vector2Int cell);

struct Gain {
    int amount = 0;
    bool isMultiplied = false;
};
Gain drawXp(const std::string& evolvedId, int baseXp);
Gain drawPoints(int basePoints);

// On what buildings earn, beyond the board's own multiplier.
float boostedIncomeMultiplier(float multiplier);

}  // namespace TapToBuild
