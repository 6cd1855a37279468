/*
 * Rolls the dice for loot, stacking, free copies, XP and income. Chances are read from components
 * on the mode or on entities found by object id, and an absent holder counts as zero or as no
 * boost. The draws go through one game generator, so adding, dropping or reordering a roll shifts
 * the results after it in a seeded game. Where a boost and an expert both apply, they are rolled
 * separately and can both succeed.
 */
#include "taptobuild/objects/chances.h"

#include "components/tap_to_build.h"
#include "framework/helpers/random_service.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/boosts/generic_boosts.h"
#include "taptobuild/objects/board_objects.h"

namespace TapToBuild {

static bool roll(float chance) { return RandomService::Game.chance(chance); }

// Takes the component's getter as a member pointer, so one null check serves all skills: no holder
// gives 0.
template <class Component>
static float totalOf(const TapToBuildEntity* holder, Component& (TapToBuildEntity::*skill)() const) {
    return holder ? (holder->*skill)().Value : 0;
}

// A skill that no expert has costs no draw.
static bool expertSucceeds(float chance) { return chance > 0 && roll(chance); }

// The item is written only on success, so on false the caller still has its original choice.
bool tryReplaceLoot(const std::string& nodeId, std::string& item) {
    const TapToBuildEntity* boost = GetEntityWithSpawnChance(mode(), nodeId);
    if (!boost || !roll(boost->spawnChance().Chance)) return false;
    item = boost->spawnChance().ObjectId;
    return true;
}

// The source type is compared before the roll, so other nodes cost no draw. Null can mean that the
// warehouse doesn't apply, that the roll failed, or that grownTo found nothing.
static const BoardObjectConfig* tryWarehouse(const BoardObjectConfig& node, const BoardObjectConfig& item) {
    if (!mode().hasHigherLevelSpawnChance()) return nullptr;
    const HigherLevelSpawnChanceComponent& warehouse = mode().higherLevelSpawnChance();
    if (node.Type != warehouse.SourceType) return nullptr;
    const float chance = boostedHigherLevelSpawnChance(warehouse.Chance);
    return roll(chance) ? grownTo(item, warehouse.Level) : nullptr;
}

// The expert gets a turn whenever the warehouse yields nothing, even after a lost roll. The crate
// test precedes the roll, so other nodes don't draw for the expert.
const BoardObjectConfig* tryHigherLevelSpawn(const BoardObjectConfig& node, const BoardObjectConfig& item) {
    constexpr int ExpertsLevel = 2;
    if (const BoardObjectConfig* better = tryWarehouse(node, item)) return better;
    const float skill = totalOf(mode().expertChanceToSpawnHigherLevelItemEntity(),
                                &TapToBuildEntity::expertChanceToSpawnHigherLevelItem);
    return node.Type == "crate" && expertSucceeds(skill) ? grownTo(item, ExpertsLevel) : nullptr;
}

// With a StackAmount of 5 and 3 joined, the boost may make it 4 and the first expert 5; the second
// expert goes straight to 5. Two stacks that join to 6 stay at 6, since the single steps stop at
// full and std::max keeps the larger size.
int luckyStackSize(const MergeConfig& merge, int joined) {
    const int full = merge.StackAmount;
    const TapToBuildEntity* boost = GetEntityWithDoubleStackChance(mode(), merge.SourceId);
    const float oneMore = totalOf(mode().expertChanceToDoubleStackItemsEntity(),
                                  &TapToBuildEntity::expertChanceToDoubleStackItems);
    const float fullAtOnce = totalOf(mode().expertChanceToInstantStackItemsEntity(),
                                     &TapToBuildEntity::expertChanceToInstantStackItems);
    if (joined < full && boost && roll(boost->doubleStackChance().Chance)) ++joined;
    if (joined < full && expertSucceeds(oneMore)) ++joined;
    return expertSucceeds(fullAtOnce) ? std::max(joined, full) : joined;
}

// The roll has been won by now, so a board without a free cell forfeits the copy.
static void spawnFreeCopy(const MergeConfig& merge, Vector2Int from) {
    const Vector2Int size = findObject(merge.EvolutionId)->Size;
    const auto cell = GridService::TryGetNearestEmptyGridPosition(from, size);
    if (TapToBuildEntity* copy = cell ? throwObject(merge.EvolutionId, from, *cell) : nullptr)
        copy->showSparkle(true);
}

// The first copy occupies its cell before the second looks for one, so both can appear side by
// side. The expert's copy is limited to merges that have a DupeCost.
void trySpawnFreeCopies(const MergeConfig& merge, Vector2Int cell) {
    const TapToBuildEntity* boost = GetEntityWithFreeDupeChance(mode(), merge.SourceId);
    if (boost && roll(boost->freeDupeChance().Chance)) spawnFreeCopy(merge, cell);
    const float skill =
        totalOf(mode().expertChanceToSpawnFreeDupeEntity(), &TapToBuildEntity::expertChanceToSpawnFreeDupe);
    if (merge.DupeCost && expertSucceeds(skill)) spawnFreeCopy(merge, cell);
}

static float cityHallChance() {
    return mode().hasEvolutionXpMultiplier() ? mode().evolutionXpMultiplier().Chance : 0;
}

// The roll comes before the component check, so it is made even when there is no multiplier to
// apply.
static Gain drawMultiplied(int base, float chance) {
    if (!roll(chance) || !mode().hasEvolutionXpMultiplier()) return {base};
    return {base * mode().evolutionXpMultiplier().Multiplier, true};
}

// City hall and boost chances are added up for a single roll, then the expert adds twice the base
// on top. With a base of 10 and a multiplier of 3, both successes give 30 + 20 = 50, and the
// expert alone gives 10 + 20 = 30.
Gain drawXp(const std::string& evolvedId, int baseXp) {
    float chance = cityHallChance();
    if (const TapToBuildEntity* boost = GetEntityWithXpMultiplierChance(mode(), evolvedId))
        chance += boost->xpMultiplierChance().Chance;
    const Gain gain = drawMultiplied(baseXp, boostedXpMultiplierChance(chance));
    const float skill =
        totalOf(mode().expertEvolutionXpMultiplierEntity(), &TapToBuildEntity::expertEvolutionXpMultiplier);
    return roll(skill) ? Gain{gain.amount + 2 * baseXp, true} : gain;
}

Gain drawPoints(int basePoints) { return drawMultiplied(basePoints, cityHallChance()); }

// The boost scales and the skill is added afterwards, unscaled: a multiplier of 2 with a boost of
// 0.5 and a skill of 1 gives 2 * 1.5 + 1 = 4. A negative skill counts as 0.
float boostedIncomeMultiplier(float multiplier) {
    const float boost =
        totalOf(mode().softCurrencyMultiplierEntity(), &TapToBuildEntity::softCurrencyMultiplier);
    const float skill =
        totalOf(mode().expertSoftCurrencyMultiplierEntity(), &TapToBuildEntity::expertSoftCurrencyMultiplier);
    return multiplier * (1 + boost) + std::max(skill, 0.f);
}

}  // namespace TapToBuild
