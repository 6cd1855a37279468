#include "taptobuild/objects/evolution.h"

#include "framework/services/taptic_feedback_service.h"
#include "taptobuild/board/board_generator.h"
#include "taptobuild/discovery/discovery.h"
#include "taptobuild/objects/board_objects.h"
#include "taptobuild/objects/chances.h"
#include "taptobuild/objects/dupes.h"
#include "taptobuild/objects/flasher.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/ads.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/ui/context_ui.h"
#include "taptobuild/ui/effects_config.h"
#include "ui/views/effects.h"

namespace TapToBuild {

static const std::string StackUi = "StackUi";

StackSizeSystem::StackSizeSystem(Contexts& contexts)
    : ReactiveSystem(contexts.tapToBuild, {TapToBuildMatcher::StackSize().Added()}),
      contexts_(contexts),
      game_(contexts.tapToBuild) {}

void StackDepletedSystem::Execute(Entities stacks) {
    for (TapToBuildEntity& stack : stacks) removeObject(game_, stack);
}

// None for what can't evolve, or has gone.
static const MergeConfig* mergeOf(TapToBuildContext& game, const TapToBuildEntity& stack) {
    if (!stack.hasStackSize() || !stack.hasObjectId() || stack.isDestroyed()) return nullptr;
    return findMerge(game, stack.objectId().Value);
}

bool EvolutionSystem::Filter(TapToBuildEntity& stack) {
    const MergeConfig* merge = mergeOf(game_, stack);
    return merge && stack.stackSize().Value >= merge->StackAmount;
}

void EvolutionSystem::Execute(Entities stacks) {
    for (TapToBuildEntity& stack : stacks) evolve(stack);
}

void EvolutionSystem::evolve(TapToBuildEntity& stack) {
    const MergeConfig& merge = *mergeOf(game_, stack);
    const BoardObjectConfig* next = findObject(game_, merge.EvolutionId);
    if (!next) return logError("TapToBuild", "There is no object " + merge.EvolutionId + " to evolve into");
    const Vector2Int cell = stack.boardPosition().Value;
    removeObject(game_, stack);
    TapToBuildEntity& evolved = *BoardGenerator::CreateBoardObject(game_, {next->Id, cell});
    evolved.isEvolved(true);

    trySpawnDupe(game_, merge, cell);
    trySpawnFreeCopies(game_, merge, cell);
    reward(stack, next->Level);
    if (TryDiscovery(game_, next->Id)) {
        evolved.showSparkle(true);
        TrackEvolutionDiscovery(next->Type, next->Level);
    }
    celebrate(stack, evolved);
    TapToBuildAdService::ShowEvolutionInterstitial();
}

void EvolutionSystem::reward(const TapToBuildEntity& stack, int newLevel) {
    const auto& rewards = *game_.configMap().EvolutionRewards;
    const auto found = rewards.find(newLevel);
    if (found == rewards.end()) return logError("TapToBuild", format("Level {0} has no reward", newLevel));
    if (CanGainXp(contexts_)) {
        const Gain xp = drawXp(game_, stack.objectId().Value, found->second->Xp);
        gainXp(game_, xp.amount, pixelOf(stack), xp.isMultiplied);
    }
    if (CanGainPoints(contexts_)) {
        const Gain points = drawPoints(game_, found->second->Points);
        gainPoints(game_, points.amount, pixelOf(stack), points.isMultiplied);
    }
}

void EvolutionSystem::celebrate(const TapToBuildEntity& stack, TapToBuildEntity& evolved) {
    flashOnceSeen(later_, evolved);
    playSound(Configs::TapToBuildEffects->BoardObjectEvolutionAudio);
    ::CreateEffect(contexts_.game, "VFX/Evolution_Confetti", {.position = stack.tapToBuildPosition3().Value});
    TapticFeedbackService::Instance().Impact(configOf(game_, stack).Level > 1 ? ImpactFeedback::Heavy
                                                                              : ImpactFeedback::Medium);
}

void AssignStackUiSystem::Initialize() { InitializeContextUiPool(contexts_, StackUi); }

bool AssignStackUiSystem::Filter(TapToBuildEntity& stack) {
    return mergeOf(game_, stack) && stack.stackSize().Value > 1 && !stack.hasIdleTimer() &&
           !showsContextUi(stack, StackUi);
}

void AssignStackUiSystem::Execute(Entities stacks) {
    for (TapToBuildEntity& stack : stacks) CreateContextUi(contexts_, StackUi, stack);
}

}  // namespace TapToBuild
