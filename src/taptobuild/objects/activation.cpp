/*
 * Carries out taps on board objects. ActivateBoardObjectSystem picks up entities newly flagged as
 * activated and sends each down one of three paths: a board button buys a crate or lifts clouds, a
 * resource node gives its next item, and anything else is tried as a stack to merge. The paths
 * make their checks first and change balance, stock or stacks only after them, so a tap that can't
 * go through ends early. Flights are display on top of that, started once the stock or the stacks
 * have been settled.
 */
#include "taptobuild/objects/activation.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "framework/services/taptic_feedback_service.h"
#include "framework/text/localization.h"
#include "taptobuild/board/board_generator.h"
#include "taptobuild/board/board_input.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/crates/purchased_crates.h"
#include "taptobuild/crates/video_crates.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/discovery/discovery.h"
#include "taptobuild/objects/board_objects.h"
#include "taptobuild/objects/chances.h"
#include "taptobuild/objects/flasher.h"
#include "taptobuild/objects/spawn_options.h"
#include "taptobuild/shell/ads.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/ui/announcements.h"
#include "taptobuild/ui/effects_config.h"
#include "taptobuild/ui/floating_texts.h"
#include "taptobuild/ui/moving.h"
#include "taptobuild/ui/overlay_effects.h"

namespace TapToBuild {

static void vibrate(ImpactFeedback strength) { TapticFeedbackService::Instance().Impact(strength); }

// Workers would say it all the time.
static void reportOutOfSpace() {
    if (!mode().hasActivateWorkersBoost())
        ShowFloatingText(Localization::TapToBuildFloatingTextOutOfSpace(), true);
}

// Stamina offers a refill and coins bring up a text; another currency only clears the selection.
static void reportOutOf(TapToBuildCurrencyType currency) {
    if (currency == TapToBuildCurrencyType::Stamina) CreateGamePopup("StaminaRefillPopup");
    if (currency == TapToBuildCurrencyType::SoftCurrency)
        ShowFloatingText(Localization::TapToBuildFloatingTextNotEnoughCoins(), true);
    clearSelection();
}

static void payForCrate(const TapToBuildEntity& button) {
    const ActivationCostComponent& cost = button.activationCost();
    if (cost.Value <= 0) return;
    SpendCurrency(cost.Type, "spawn_button", "", cost.Value, false);
    const std::string& effect = GetCurrencyConfig(cost.Type).SpendTextRes;
    if (!effect.empty()) createOnGameCanvas(effect, pixelOf(button)).AddVisualAsset(toText(cost.Value));
}

// Tells whether a crate has come.
static bool buyCrate(const TapToBuildEntity& button) {
    const ActivationCostComponent& cost = button.activationCost();
    // Each test that fails returns before anything is created or charged.
    if (!CanAfford(cost.Type, cost.Value)) {
        reportOutOf(cost.Type);
        return false;
    }
    const auto cell = GridService::TryGetEmptyGridPositionInCrateRow();
    if (!cell) {
        reportOutOfSpace();
        return false;
    }
    if (!mode().hasCurrentSpawnChestOptions()) return false;

    const bool isVideoCrate = RvCrateService::IsRvSpawn();
    const CurrentSpawnChestOptionsComponent& options = mode().currentSpawnChestOptions();
    const std::string crateId = isVideoCrate ? options.Rv : options.Standard->GetRandomObjectId();
    TapToBuildEntity* crate = BoardGenerator::CreateBoardObject({crateId, *cell});
    // Payment waits until the crate exists, so a failed creation costs nothing; a video crate
    // isn't charged at all.
    if (!crate) return false;
    RvCrateService::AdjustSpawn(*crate, isVideoCrate);
    if (!isVideoCrate) payForCrate(button);
    vibrate(ImpactFeedback::Medium);
    flashOnceSeen(*crate);
    return true;
}

static void liftClouds(TapToBuildEntity& clouds) {
    if (!isAllowed(InputState::UnlockButton) || !hasReached(clouds)) return;

    // The container is shared and changed in place. Handing it back through ReplaceLockedAreaMap
    // announces the change to whatever reacts to the component.
    const auto lockedCells = mode().lockedAreaMap().Value;
    for (const Vector2Int cell : cellsOf(clouds.lockedArea().Value)) lockedCells->erase(cell);
    clouds.isDestroyed(true);
    mode().ReplaceLockedAreaMap(lockedCells);
    playSound(Configs::TapToBuildEffects->CloudUnlockAudio);
    vibrate(ImpactFeedback::Heavy);
    announcements().word([] { requestUiEffect(UiEffectType::NewLand); });
    TapToBuildAdService::ShowGridUnlockInterstitial();
}

static void tapButton(TapToBuildEntity& button) {
    // Only the crate button is refused before it moves; clouds bounce even if liftClouds then
    // turns the tap down.
    if (button.isSpawnButton() && !isAllowed(InputState::SpawnButton)) return;
    button.showAnimatedActivation(true);
    if (button.isSpawnButton()) {
        // A held finger goes on pressing while the jetty is full.
        const float volume = buyCrate(button) ? 1 : 0.25f;
        playSound(Configs::TapToBuildEffects->RedButtonPressAudio, volume);
    } else if (button.hasLockedArea()) {
        liftClouds(button);
    }
}

static void takeItem(TapToBuildEntity& node) {
    // Stock and index move together: 3 items left at index 0 become 2 left at index 1.
    node.ReplaceStackSize(node.stackSize().Value - 1);
    node.ReplaceLootIndex(node.lootIndex().Value + 1);
    vibrate(ImpactFeedback::Medium);
}

static void spawnLoot(TapToBuildEntity& node, const BoardObjectConfig& item, bool isSpecial) {
    const BoardObjectConfig* better = tryHigherLevelSpawn(configOf(node), item);
    const BoardObjectConfig& config = better ? *better : item;
    // The cell is sought for the object finally chosen, as a better one may have another size.
    const auto cell = GridService::TryGetNearestEmptyGridPosition(node.boardPosition().Value, config.Size);
    TapToBuildEntity* object = cell ? BoardGenerator::CreateBoardObject({config.Id, *cell}) : nullptr;
    // Nothing has been taken from the node yet, so with a full board the item stays for the next
    // tap.
    if (!object) return reportOutOfSpace();

    takeItem(node);
    if (node.stackSize().Value > 0) node.showAnimatedActivation(true);
    object->showSparkle(better || isSpecial);
    IapCrateService::Tick(node);
    TryDiscovery(config.Id);
    // The object belongs to its cell already; it only appears to fly there from the node.
    const Vector3 place = object->tapToBuildPosition3().Value;
    TweenService::Move(*object, node.tapToBuildPosition3().Value, place).ease(Ease::OutBack);
}

static void awardHardCurrency(TapToBuildEntity& node, std::int64_t amount) {
    ReceiveCurrency(TapToBuildCurrencyType::HardCurrency, "resource_node", node.objectId().Value, amount);
    AnimateHardCurrency(amount, pixelOf(node));
    takeItem(node);
}

static void tapNode(TapToBuildEntity& node) {
    if (!isAllowed(InputState::ResourceNodes)) return;
    // Nodes with either kind of crate are handed over here and don't reach the loot below.
    if (node.hasPremiumCrate()) return RvCrateService::Tap(node);
    if (node.hasIapCrate()) return IapCrateService::Tap(node);
    // An emptied node does nothing, and where TrySpawn returns true the tap ends there.
    if (node.stackSize().Value <= 0 || IapCrateService::TrySpawn(node)) return;
    const int index = node.hasLootIndex() ? node.lootIndex().Value : 0;
    const int count = node.hasLootData() ? int(node.lootData().Value->size()) : 0;
    // With 3 entries index 3 is already outside; the tap is logged and takes nothing.
    if (index < 0 || index >= count) {
        return logWarning("TapToBuild", format("Issue: loot index ({0}) not within data ({1}) for {2}", index,
                                               count, node.objectId().Value));
    }
    // A copy, so that a replacement changes this tap's item and not the node's list.
    std::string item = node.lootData().Value->at(std::size_t(index));
    const bool isSpecial = tryReplaceLoot(node.objectId().Value, item);
    // An item that is neither an object nor an amount of hard currency gives nothing and stays in
    // the node.
    if (const BoardObjectConfig* object = findObject(item))
        spawnLoot(node, *object, isSpecial);
    else if (const std::int64_t amount = hardCurrencyOf(item); amount > 0)
        awardHardCurrency(node, amount);
}

static void flyInto(TapToBuildEntity& source, TapToBuildEntity& target, bool comesBack) {
    const auto strength = configOf(target).Level > 1 ? ImpactFeedback::Heavy : ImpactFeedback::Medium;
    const Vector3 home = source.tapToBuildPosition3().Value, goal = target.tapToBuildPosition3().Value;
    // Positions are copied and the entities held by handles, since either may be gone when the
    // flight ends.
    const auto arrive = [=, flown = EntityHandle(source), filled = EntityHandle(target)] {
        if (filled) UseFlash2D(*filled);
        vibrate(strength);
        if (!flown) return;
        flown->isFlying(true);
        // A used-up source loses its stack only on arrival; one with a leftover flies home.
        if (!comesBack) return flown->ReplaceStackSize(0);
        UseFlash2D(*flown);
        TweenService::Move(*flown, goal, home);
    };
    UseFlash2D(source);
    TweenService::Move(source, home, goal, arrive).ease(Ease::InBack);
}

// Both stacks are settled for the save at once, so that leaving in mid-flight doubles nothing.
static void tapStack(TapToBuildEntity& target) {
    const MergeConfig* merge = findMerge(target.objectId().Value);
    if (!isAllowed(InputState::Stacks) || !merge || target.hasDupe()) return;
    // A full target, or one still in flight, takes no more.
    if (target.stackSize().Value >= merge->StackAmount || target.isFlying()) return;
    TapToBuildEntity* source =
        GridService::TryGetFurthestEntityWithObjectId(merge->SourceId, target.boardPosition().Value);
    if (!source) return;

    const int joined = luckyStackSize(*merge, target.stackSize().Value + source->stackSize().Value);
    // With a StackAmount of 5, a joined size of 7 fills the target to 5 and leaves 2 with the
    // source, which then flies back.
    const int leftover = std::max(joined - merge->StackAmount, 0);
    ++mode().tapToBuildTrackingData().Value->ObjectsMerged;
    target.ReplaceStackSize(joined - leftover);
    target.showAnimatedActivation(true);
    if (leftover > 0)
        source->ReplaceStackSize(leftover);
    else
        source->isUnsavedObject(true);
    flyInto(*source, target, leftover > 0);
}

ActivateBoardObjectSystem::ActivateBoardObjectSystem()
    : ReactiveSystem(mode(), {TapToBuildMatcher::ActivatedBoardObject().Added()}) {}

void ActivateBoardObjectSystem::Execute(Entities tapped) {
    if (!mode().hasLoadedBoard()) return;
    for (TapToBuildEntity& entity : tapped) {
        // An earlier tap in the same batch may have destroyed it.
        if (entity.isDestroyed()) continue;
        // Buttons are told apart first, since whatever fails both tests is taken for a stack;
        // tapStack itself turns away what has no merge.
        if (entity.hasBoardButton())
            tapButton(entity);
        else if (findResourceNode(entity.objectId().Value))
            tapNode(entity);
        else
            tapStack(entity);
    }
}

}  // namespace TapToBuild
