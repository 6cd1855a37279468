/*
 * Turns a full stack into the next object of its chain and hands out what goes with it.
 * EvolutionSystem picks stacks that have reached their merge's amount, and evolve swaps the object
 * on the same cell before it tries extras, pays rewards and celebrates. The old stack is off the
 * board by then, but its entity still supplies the id, level and drawn position that those steps
 * read. Stacks still short of full get a UI that shows their progress.
 */
#include "taptobuild/objects/evolution.h"

#include "ecs/contexts.h"
#include "framework/services/taptic_feedback_service.h"
#include "taptobuild/board/board_generator.h"
#include "taptobuild/discovery/discovery.h"
#include "taptobuild/objects/board_objects.h"
#include "taptobuild/objects/chances.h"
#include "taptobuild/objects/dupes.h"
#include "taptobuild/objects/flasher.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/ads.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/ui/context_ui.h"
#include "taptobuild/ui/effects_config.h"

namespace TapToBuild {

static constexpr const char* StackUi = "StackUi";

StackSizeSystem::StackSizeSystem() : ReactiveSystem(mode(), {TapToBuildMatcher::StackSize().Added()}) {}

void StackDepletedSystem::Execute(Entities stacks) {
    for (TapToBuildEntity& stack : stacks) removeObject(stack);
}

// None for what can't evolve, or has gone.
static const MergeConfig* mergeOf(const TapToBuildEntity& stack) {
    // A destroyed stack keeps its components until the frame ends; without this check it could
    // evolve again or be given a UI.
    if (!stack.hasStackSize() || !stack.hasObjectId() || stack.isDestroyed()) return nullptr;
    return findMerge(stack.objectId().Value);
}

static void reward(const TapToBuildEntity& stack, int newLevel) {
    const auto& rewards = *mode().configMap().EvolutionRewards;
    const auto found = rewards.find(newLevel);
    // An evolution to a level without an entry still takes place, only without XP or points.
    if (found == rewards.end()) return logError("TapToBuild", format("Level {0} has no reward", newLevel));
    if (CanGainXp()) {
        // The chance is looked up by the id of the stack that evolved, while the amount comes from
        // the new object's level. XP is drawn before points, which keeps a seeded game repeatable.
        const Gain xp = drawXp(stack.objectId().Value, found->second->Xp);
        gainXp(xp.amount, pixelOf(stack), xp.isMultiplied);
    }
    if (CanGainPoints()) {
        const Gain points = drawPoints(found->second->Points);
        gainPoints(points.amount, pixelOf(stack), points.isMultiplied);
    }
}

static void celebrate(const TapToBuildEntity& stack, TapToBuildEntity& evolved) {
    flashOnceSeen(evolved);
    playSound(Configs::TapToBuildEffects->BoardObjectEvolutionAudio);
    CreateEffect("VFX/Evolution_Confetti", {.position = stack.tapToBuildPosition3().Value});
    // Judged by the old stack: going from level 1 to 2 gives the medium impact, from level 2 on
    // the heavy one.
    TapticFeedbackService::Instance().Impact(configOf(stack).Level > 1 ? ImpactFeedback::Heavy
                                                                       : ImpactFeedback::Medium);
}

static void evolve(TapToBuildEntity& stack) {
    const MergeConfig& merge = *mergeOf(stack);
    const BoardObjectConfig* next = findObject(merge.EvolutionId);
    // Checked before anything is removed, so a stack with an unknown successor stays on the board.
    if (!next) return logError("TapToBuild", "There is no object " + merge.EvolutionId + " to evolve into");
    // Read before removeObject, which takes the position away. The removal in turn has to come
    // before the creation, to free the cell for the successor.
    const Vector2Int cell = stack.boardPosition().Value;
    removeObject(stack);
    TapToBuildEntity& evolved = *BoardGenerator::CreateBoardObject({next->Id, cell});
    evolved.isEvolved(true);

    // The successor already stands on the cell, so the dupe and then the free copies look for
    // places around it. Their order decides who gets the nearest cell and which random numbers
    // each one uses.
    trySpawnDupe(merge, cell);
    trySpawnFreeCopies(merge, cell);
    reward(stack, next->Level);
    if (TryDiscovery(next->Id)) {
        evolved.showSparkle(true);
        TrackEvolutionDiscovery(next->Type, next->Level);
    }
    celebrate(stack, evolved);
    TapToBuildAdService::ShowEvolutionInterstitial();
}

// A stack may exceed the amount, and the surplus isn't carried over: with a StackAmount of 3, a
// stack of 4 still becomes one object.
bool EvolutionSystem::Filter(TapToBuildEntity& stack) {
    const MergeConfig* merge = mergeOf(stack);
    return merge && stack.stackSize().Value >= merge->StackAmount;
}

void EvolutionSystem::Execute(Entities stacks) {
    for (TapToBuildEntity& stack : stacks) evolve(stack);
}

void AssignStackUiSystem::Initialize() { InitializeContextUiPool(StackUi); }

// A single item shows no progress, nor does anything with an idle timer. EvolutionSystem runs
// earlier in the feature, so a stack it has just used up is already destroyed and gets no UI.
bool AssignStackUiSystem::Filter(TapToBuildEntity& stack) {
    return mergeOf(stack) && stack.stackSize().Value > 1 && !stack.hasIdleTimer() &&
           !showsContextUi(stack, StackUi);
}

void AssignStackUiSystem::Execute(Entities stacks) {
    for (TapToBuildEntity& stack : stacks) CreateContextUi(StackUi, stack);
}

}  // namespace TapToBuild
