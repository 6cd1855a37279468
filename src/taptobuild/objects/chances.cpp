#include "taptobuild/objects/chances.h"

#include "components/tap_to_build.h"
#include "framework/helpers/random_service.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/boosts/generic_boosts.h"
#include "taptobuild/objects/board_objects.h"

namespace TapToBuild {

static bool roll(float chance) { return RandomService::Game.chance(chance); }

template <class Component>
static float totalOf(const TapToBuildEntity* holder, Component& (TapToBuildEntity::*skill)() const) {
    return holder ? (holder->*skill)().Value : 0;
}

// A skill that no expert has costs no draw.
static bool expertSucceeds(float chance) { return chance > 0 && roll(chance); }

bool tryReplaceLoot(TapToBuildContext& game, const std::string& nodeId, std::string& item) {
    const TapToBuildEntity* boost = GetEntityWithSpawnChance(game, nodeId);
    if (!boost || !roll(boost->spawnChance().Chance)) return false;
    item = boost->spawnChance().ObjectId;
    return true;
}

// None when the chain doesn't lead from the object to that level.
static const BoardObjectConfig* grownTo(TapToBuildContext& game, const BoardObjectConfig& object, int level) {
    const BoardObjectConfig* grown = &object;
    while (grown && grown->Level < level) {
        const MergeConfig* merge = findMerge(game, grown->Id);
        const BoardObjectConfig* next = merge ? findObject(game, merge->EvolutionId) : nullptr;
        grown = next && next->Level > grown->Level ? next : nullptr;
    }
    return grown && grown->Level == level ? grown : nullptr;
}

static const BoardObjectConfig* tryWarehouse(TapToBuildContext& game, const BoardObjectConfig& node,
                                             const BoardObjectConfig& item) {
    if (!game.hasHigherLevelSpawnChance()) return nullptr;
    const HigherLevelSpawnChanceComponent& warehouse = game.higherLevelSpawnChance();
    if (node.Type != warehouse.SourceType) return nullptr;
    const float chance = boostedHigherLevelSpawnChance(game, warehouse.Chance);
    return roll(chance) ? grownTo(game, item, warehouse.Level) : nullptr;
}

const BoardObjectConfig* tryHigherLevelSpawn(TapToBuildContext& game, const BoardObjectConfig& node,
                                             const BoardObjectConfig& item) {
    constexpr int ExpertsLevel = 2;
    if (const BoardObjectConfig* better = tryWarehouse(game, node, item)) return better;
    const float skill = totalOf(game.expertChanceToSpawnHigherLevelItemEntity(),
                                &TapToBuildEntity::expertChanceToSpawnHigherLevelItem);
    return node.Type == "crate" && expertSucceeds(skill) ? grownTo(game, item, ExpertsLevel) : nullptr;
}

int luckyStackSize(TapToBuildContext& game, const MergeConfig& merge, int joined) {
    const int full = merge.StackAmount;
    const TapToBuildEntity* boost = GetEntityWithDoubleStackChance(game, merge.SourceId);
    const float oneMore = totalOf(game.expertChanceToDoubleStackItemsEntity(),
                                  &TapToBuildEntity::expertChanceToDoubleStackItems);
    const float fullAtOnce = totalOf(game.expertChanceToInstantStackItemsEntity(),
                                     &TapToBuildEntity::expertChanceToInstantStackItems);
    if (joined < full && boost && roll(boost->doubleStackChance().Chance)) ++joined;
    if (joined < full && expertSucceeds(oneMore)) ++joined;
    return expertSucceeds(fullAtOnce) ? std::max(joined, full) : joined;
}

static void spawnFreeCopy(TapToBuildContext& game, const MergeConfig& merge, Vector2Int from) {
    const Vector2Int size = findObject(game, merge.EvolutionId)->Size;
    const auto cell = GridService::TryGetNearestEmptyGridPosition(game, from, size);
    if (TapToBuildEntity* copy = cell ? throwObject(game, merge.EvolutionId, from, *cell) : nullptr)
        copy->showSparkle(true);
}

void trySpawnFreeCopies(TapToBuildContext& game, const MergeConfig& merge, Vector2Int cell) {
    const TapToBuildEntity* boost = GetEntityWithFreeDupeChance(game, merge.SourceId);
    if (boost && roll(boost->freeDupeChance().Chance)) spawnFreeCopy(game, merge, cell);
    const float skill =
        totalOf(game.expertChanceToSpawnFreeDupeEntity(), &TapToBuildEntity::expertChanceToSpawnFreeDupe);
    if (merge.DupeCost && expertSucceeds(skill)) spawnFreeCopy(game, merge, cell);
}

static float cityHallChance(TapToBuildContext& game) {
    return game.hasEvolutionXpMultiplier() ? game.evolutionXpMultiplier().Chance : 0;
}

static Gain drawMultiplied(TapToBuildContext& game, int base, float chance) {
    if (!roll(chance) || !game.hasEvolutionXpMultiplier()) return {base};
    return {base * game.evolutionXpMultiplier().Multiplier, true};
}

Gain drawXp(TapToBuildContext& game, const std::string& evolvedId, int baseXp) {
    float chance = cityHallChance(game);
    if (const TapToBuildEntity* boost = GetEntityWithXpMultiplierChance(game, evolvedId))
        chance += boost->xpMultiplierChance().Chance;
    const Gain gain = drawMultiplied(game, baseXp, boostedXpMultiplierChance(game, chance));
    const float skill =
        totalOf(game.expertEvolutionXpMultiplierEntity(), &TapToBuildEntity::expertEvolutionXpMultiplier);
    return roll(skill) ? Gain{gain.amount + 2 * baseXp, true} : gain;
}

Gain drawPoints(TapToBuildContext& game, int basePoints) {
    return drawMultiplied(game, basePoints, cityHallChance(game));
}

float boostedIncomeMultiplier(TapToBuildContext& game, float multiplier) {
    const float boost =
        totalOf(game.softCurrencyMultiplierEntity(), &TapToBuildEntity::softCurrencyMultiplier);
    const float skill =
        totalOf(game.expertSoftCurrencyMultiplierEntity(), &TapToBuildEntity::expertSoftCurrencyMultiplier);
    return multiplier * (1 + boost) + std::max(skill, 0.f);
}

}  // namespace TapToBuild
