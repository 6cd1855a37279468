#include "taptobuild/progress/worlds.h"

#include "framework/services/taptic_feedback_service.h"
#include "taptobuild/board/board_loading.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/boosts/level_boosts.h"
#include "taptobuild/camps/camps.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/progress/quests.h"
#include "taptobuild/progress/world_config.h"
#include "taptobuild/progress/world_screen.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/ui/announcements.h"
#include "taptobuild/ui/effects_config.h"
#include "taptobuild/ui/floating_texts.h"
#include "taptobuild/ui/overlay_effects.h"
#include "taptobuild/ui/texts.h"
#include "taptobuild/upgrades/upgrades.h"
#include "ui/modal/modal_service.h"

namespace TapToBuild {

using M = TapToBuildMatcher;
static constexpr const char* WorldKey = "WorldIndex";

static bool isInLastWorld(TapToBuildContext& game) {
    return Configs::TapToBuildWorld->IsLastWorld(game.selectedWorld().Value);
}

static int loadedIndex(TapToBuildContext& game) {
    return selectedWorld(game).GetBoardIndex(loadedBoard(game).SaveKey);
}

class WorldUserDataSystem final : public IInitializeSystem {
public:
    explicit WorldUserDataSystem(Contexts& contexts) : game_(contexts.tapToBuild) {}

    void Initialize() override {
        const int last = int(Configs::TapToBuildWorld->Worlds.size()) - 1;
        game_.ReplaceSelectedWorld(std::max(std::min(PlayerPrefs::GetInt(WorldKey), last), 0));
        PlayerPrefs::SetInt(WorldKey, game_.selectedWorld().Value);
    }

private:
    TapToBuildContext& game_;
};

// The new world is stored in the same frame as the wipe. The old board stays in sight until the clouds have
// come, but it is neither played nor saved, and so it pays nothing.
class PrestigeSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit PrestigeSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {M::RequestPrestige().Added()}),
          contexts_(contexts),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override {
        if (isInLastWorld(game_) || game_.isPrestigeUiUpdateBlocker()) return;
        game_.isSaveSystemEnabled(false);
        stopBoardInput(contexts_);
        wipeWorld();
        beginNextWorld();
        BoardService::LoadSelectedBoardWithClouds(game_);
        ModalService::Instance().CloseModal<WorldMainScreenView>();
    }

private:
    void wipeWorld() {
        for (const auto& board : selectedWorld(game_).Sequence) board->ResetProgress(game_);
        ResetTemporaryUpgrades(game_);
        setUpgradeLevel(game_, UpgradeType::Bank, 0);
        setUpgradeLevel(game_, UpgradeType::Warehouse, 0);
        SetCurrency(game_, TapToBuildCurrencyType::SoftCurrency, 0);
        AnimateSoftCurrency(game_, 0);
    }

    void beginNextWorld() {
        game_.ReplaceSelectedWorld(game_.selectedWorld().Value + 1);
        PlayerPrefs::SetInt(WorldKey, game_.selectedWorld().Value);
        BoardService::RememberBoard(*selectedWorld(game_).GetBoard(0), 0);
        BoardService::SelectLastWorldBoard(game_);
        game_.ReplacePlayerLevel(1);
        game_.ReplacePlayerXp(0);
        SaveGameService::SavePlayerData(game_);
    }

    Contexts& contexts_;
    TapToBuildContext& game_;
};

// As if the board had been played to its end.
static void skipBoard(TapToBuildContext& game) {
    const BoardMapData& board = loadedBoard(game);
    TapToBuildEntity& order = *orderOfLoadedBoard(game);
    order.beaconOrder().Status = OrderStatus::Collected;
    storeOrder(order);
    TapToBuildEntity* camp = GetEntityWithTapToBuildCampObject(game, board.CampLevelSaveKey());
    if (!camp)
        CampService::TryCreateCampObject(game, board, true);
    else if (camp->tapToBuildCampObject().Level < 0)
        camp->ReplaceTapToBuildCampObject(board.CampLevelSaveKey(), 0);
    int level = game.playerLevel().Value;
    for (const LockedAreaData& area : board.LockedAreas) level = std::max(level, area.UnlockLevel);
    game.ReplacePlayerLevel(level);
    game.ReplacePlayerXp(0);
}

static void stepToBoard(TapToBuildContext& game, int offset) {
    if (game.isPrestigeUiUpdateBlocker() || !isOnWorldBoard(game)) return;
    const int target = loadedIndex(game) + offset;
    if (target < 0)
        return ShowFloatingText(Contexts::sharedInstance(), Localization::find("TapToBuild.World.CantGoBack"),
                                true);
    if (target >= selectedWorld(game).boardCount()) return game.CreateEntity().isRequestPrestige(true);
    if (offset > 0) skipBoard(game);
    game.ReplaceSelectedBoard(selectedWorld(game).GetBoard(target)->SaveKey, BoardType::World);
    game.CreateEntity().isRequestBoardLoad(true);
}

WorldFeature::WorldFeature(Contexts& contexts) {
    Add<WorldUserDataSystem>(contexts);
    Add<PrestigeSystem>(contexts);
    addCheat("Board", "LoadNext", [](TapToBuildContext& game) { stepToBoard(game, 1); });
    addCheat("Board", "LoadPrevious", [](TapToBuildContext& game) { stepToBoard(game, -1); });
    addCheat("Board", "BoardCompletedPopup", [](TapToBuildContext& game) {
        if (isOnWorldBoard(game)) CreateGamePopup(game, "BoardCompletedPopup");
    });
}

static void openWorldScreenAt(TapToBuildContext& game, int discoveredIndex, bool offersPrestige) {
    TapToBuildEntity& screen = CreateGameScreen(game, "WorldMainScreen");
    screen.AddDiscoveredBoardIndex(discoveredIndex);
    screen.isPrestigeOffer(offersPrestige);
}

static void celebrateSoon(TapToBuildContext& game) {
    whileOpen().after(0.5f, [&game] {
        announcements().word([&game] {
            TapticFeedbackService::Instance().Impact(ImpactFeedback::Heavy);
            requestUiEffect(game, UiEffectType::BoardComplete);
            playSound(Configs::TapToBuildEffects->BoardCompletedSFX);
        });
    });
}

// Its popup pays the reward and opens the order; until then it comes again with every load.
class UncoverBeaconSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit UncoverBeaconSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild,
                                   {M::LoadedBoard().Added(), M::LockedArea().Removed()}),
          contexts_(contexts),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override {
        const TapToBuildEntity *order = orderOfLoadedBoard(game_), *beacon = findBeacon(game_);
        if (!order || order->beaconOrder().Status != OrderStatus::Inactive) return;
        if (!beacon || beacon->isObscured() || celebrated_.get() == beacon) return;
        celebrated_ = *findBeacon(game_);
        stopBoardInput(contexts_);
        game_.discoveredObjects().Value->insert(beacon->objectId().Value);
        celebrateSoon(game_);
        whileOpen().after(Configs::TapToBuildEffects->BoardCompleteDelay, [this] {
            announcements().window([this] {
                if (celebrated_ && !game_.isPrestigeUiUpdateBlocker())
                    CreateGamePopup(game_, "BoardWonderDiscoveredPopup")
                        .AddDiscoveredBoardIndex(loadedIndex(game_) + 1);
            });
        });
    }

private:
    Contexts& contexts_;
    TapToBuildContext& game_;
    EntityHandle celebrated_;
};

// A player who left before he went on is led on again when the finished board is loaded.
class CollectBoardSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit CollectBoardSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {M::BeaconOrder().Added(), M::LoadedBoard().Added()}),
          contexts_(contexts),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override {
        const TapToBuildEntity* order = orderOfLoadedBoard(game_);
        if (!order) return;
        const bool isCollected = order->beaconOrder().Status == OrderStatus::Collected;
        const bool wasCollected = std::exchange(wasCollected_, isCollected);
        const bool isNewLoad =
            std::exchange(load_, *game_.loadedBoardEntity()).get() != game_.loadedBoardEntity();
        if (!isCollected || (wasCollected && !isNewLoad)) return;
        if (!isNewLoad)
            TrackBoardComplete(Configs::TapToBuildWorld->boardsBefore(game_.selectedWorld().Value) +
                               loadedIndex(game_));
        leadOn(loadedIndex(game_));
    }

private:
    void leadOn(int index) {
        const WorldData& world = selectedWorld(game_);
        if (world.IsLastBoard(index)) {
            if (!isInLastWorld(game_)) complete(index, true);
            return;
        }
        const BoardMapData& next = *world.GetBoard(index + 1);
        if (next.IsBoardUnlocked()) return;
        stopBoardInput(contexts_);
        game_.ReplaceSelectedBoard(next.SaveKey, BoardType::World);
        complete(index + 1, false);
    }

    void complete(int nextIndex, bool endsWorld) {
        game_.CreateEntity().AddTapToBuildRequestCampObjectUnlock(loadedBoard(game_).CampLevelSaveKey());
        celebrateSoon(game_);
        whileOpen().after(1.5f, [this, nextIndex, endsWorld, load = load_] {
            announcements().window([this, nextIndex, endsWorld, load] {
                if (load && !game_.isPrestigeUiUpdateBlocker())
                    openWorldScreenAt(game_, nextIndex, endsWorld);
            });
        });
    }

    Contexts& contexts_;
    TapToBuildContext& game_;
    EntityHandle load_;  // the holder of LoadedBoard, which is a new one with each load
    bool wasCollected_ = false;
};

BoardUnlockFeature::BoardUnlockFeature(Contexts& contexts) {
    Add<UncoverBeaconSystem>(contexts);
    Add<CollectBoardSystem>(contexts);
}

}  // namespace TapToBuild
