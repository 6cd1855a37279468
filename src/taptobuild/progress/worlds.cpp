/*
 * Carries the player from board to board and from world to world. UncoverBeaconSystem waits until
 * the loaded board's beacon is in sight, and CollectBoardSystem until its order is collected. The
 * latter then opens the map at the next board if that is still locked, or with an offer of
 * prestige at the end of any world but the last. PrestigeSystem answers the request by wiping the
 * world and beginning the next. Windows open late, through delayed calls and announcements, so
 * they check again that their board is still there and that prestige does not block them.
 */
#include "taptobuild/progress/worlds.h"

#include "ecs/contexts.h"
#include "framework/saving/player_prefs.h"
#include "framework/services/taptic_feedback_service.h"
#include "taptobuild/board/board_input.h"
#include "taptobuild/board/board_loading.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/boosts/level_boosts.h"
#include "taptobuild/camps/camps.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/progress/quests.h"
#include "taptobuild/progress/world_config.h"
#include "taptobuild/progress/world_screen.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored_keys.h"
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

static bool isInLastWorld() { return Configs::TapToBuildWorld->IsLastWorld(mode().selectedWorld().Value); }

// -1 while a board outside the selected world is loaded, which is why stepToBoard asks
// isOnWorldBoard first.
static int loadedIndex() { return selectedWorld().GetBoardIndex(loadedBoard().SaveKey); }

namespace {

struct WorldUserDataSystem final : IInitializeSystem {
    void Initialize() override {
        const int last = int(Configs::TapToBuildWorld->Worlds.size()) - 1;
        // With 3 worlds a stored 7 becomes 2. The lower bound is applied last, so that an empty
        // list, where last is -1, still gives 0. The result is written back, so that the store
        // agrees with the mode.
        mode().ReplaceSelectedWorld(std::max(std::min(PlayerPrefs::GetInt(StoredKeys::World), last), 0));
        PlayerPrefs::SetInt(StoredKeys::World, mode().selectedWorld().Value);
    }
};

// The new world is stored in the same frame as the wipe. The old board stays in sight until the clouds have
// come, but it is neither played nor saved, and so it pays nothing.
struct PrestigeSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    PrestigeSystem() : UnfilteredReactiveSystem(mode(), {M::RequestPrestige().Added()}) {}

    void Trigger() override {
        // The request is dropped, not put off: the player has to ask again.
        if (isInLastWorld() || mode().isPrestigeUiUpdateBlocker()) return;
        // Must come before the wipe: a later save of the old board could bring back the progress
        // that has just been cleared.
        mode().isSaveSystemEnabled(false);
        stopBoardInput();
        wipeWorld();
        beginNextWorld();
        BoardService::LoadSelectedBoardWithClouds();
        ModalService::Instance().CloseModal<WorldMainScreenView>();
    }

private:
    // Goes by selectedWorld, so it must run before beginNextWorld moves that on.
    void wipeWorld() {
        for (const auto& board : selectedWorld().Sequence) board->ResetProgress();
        ResetTemporaryUpgrades();
        setUpgradeLevel(UpgradeType::Bank, 0);
        setUpgradeLevel(UpgradeType::Warehouse, 0);
        SetCurrency(TapToBuildCurrencyType::SoftCurrency, 0);
        AnimateSoftCurrency(0);
    }

    void beginNextWorld() {
        // Trigger has turned the last world away, so there is a world at this index.
        mode().ReplaceSelectedWorld(mode().selectedWorld().Value + 1);
        PlayerPrefs::SetInt(StoredKeys::World, mode().selectedWorld().Value);
        // The new world's first board is remembered before the selection, which is to find it and
        // not a board of the old world.
        BoardService::rememberBoard(*selectedWorld().GetBoard(0), 0);
        BoardService::selectLastWorldBoard();
        // Level and experience are set before savePlayerData, so that the new values are the ones
        // saved.
        mode().ReplacePlayerLevel(1);
        mode().ReplacePlayerXp(0);
        SaveGameService::savePlayerData();
    }
};

}  // namespace

// As if the board had been played to its end.
static void skipBoard() {
    const BoardMapData& board = loadedBoard();
    TapToBuildEntity& order = *orderOfLoadedBoard();
    // Set in place and not by a Replace call, so the assignment itself does not wake
    // CollectBoardSystem, which would celebrate and open the map.
    order.beaconOrder().Status = OrderStatus::Collected;
    storeOrder(order);
    TapToBuildEntity* camp = GetEntityWithTapToBuildCampObject(mode(), board.CampLevelSaveKey());
    // A missing camp is created and one below level 0 is raised to 0. A camp that has got further
    // keeps its level.
    if (!camp)
        CampService::TryCreateCampObject(board, true);
    else if (camp->tapToBuildCampObject().Level < 0)
        camp->ReplaceTapToBuildCampObject(board.CampLevelSaveKey(), 0);
    // Raised to the highest level that an area asks for, but never lowered: at level 12, areas of
    // 10, 15 and 14 give 15.
    int level = playerLevel();
    for (const LockedAreaData& area : board.LockedAreas) level = std::max(level, area.UnlockLevel);
    mode().ReplacePlayerLevel(level);
    mode().ReplacePlayerXp(0);
}

static void stepToBoard(int offset) {
    if (mode().isPrestigeUiUpdateBlocker() || !isOnWorldBoard()) return;
    if (!mode().isSaveSystemEnabled()) throw std::logic_error("The tutorial must be over for that");
    const int target = loadedIndex() + offset;
    if (target < 0) return ShowFloatingText(Localization::find("TapToBuild.World.CantGoBack"), true);
    // Of 5 boards, a step on from index 4 gives 5 and asks for prestige. In the last world
    // PrestigeSystem drops the request.
    if (target >= selectedWorld().boardCount()) return mode().CreateEntity().isRequestPrestige(true);
    // Works on the loaded board, so it must be done before the load is requested. A step back
    // leaves the board as it is.
    if (offset > 0) skipBoard();
    mode().ReplaceSelectedBoard(selectedWorld().GetBoard(target)->SaveKey, BoardType::World);
    mode().CreateEntity().isRequestBoardLoad(true);
}

WorldFeature::WorldFeature() {
    Add<WorldUserDataSystem>();
    Add<PrestigeSystem>();
    addCheat("Board", "LoadNext", [] { stepToBoard(1); });
    addCheat("Board", "LoadPrevious", [] { stepToBoard(-1); });
    addCheat("Board", "BoardCompletedPopup", [] {
        if (isOnWorldBoard()) CreateGamePopup("BoardCompletedPopup");
    });
}

// Both components are what WorldMainScreenView::Link goes by: the index takes away the way back,
// and the offer brings up the popup.
static void openWorldScreenAt(int discoveredIndex, bool offersPrestige) {
    TapToBuildEntity& screen = CreateGameScreen("WorldMainScreen");
    screen.AddDiscoveredBoardIndex(discoveredIndex);
    screen.isPrestigeOffer(offersPrestige);
}

static void celebrateSoon() {
    whileOpen().after(0.5f, [] {
        announcements().word([] {
            TapticFeedbackService::Instance().Impact(ImpactFeedback::Heavy);
            requestUiEffect(UiEffectType::BoardComplete);
            playSound(Configs::TapToBuildEffects->BoardCompletedSFX);
        });
    });
}

namespace {

// Its popup pays the reward and opens the order; until then it comes again with every load.
struct UncoverBeaconSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    // Either event can bring the beacon into sight: a load that finds it uncovered, or the removal
    // of the area over it.
    UncoverBeaconSystem()
        : UnfilteredReactiveSystem(mode(), {M::LoadedBoard().Added(), M::LockedArea().Removed()}) {}

    void Trigger() override {
        TapToBuildEntity *order = orderOfLoadedBoard(), *beacon = findBeacon();
        if (!order || order->beaconOrder().Status != OrderStatus::Inactive) return;
        // Areas removed later wake the system again, but the same beacon is celebrated once. The
        // handle tells beacons apart by entity, not by id.
        if (!beacon || beacon->isObscured() || celebrated_.get() == beacon) return;
        celebrated_ = *beacon;
        stopBoardInput();
        mode().discoveredObjects().Value->insert(beacon->objectId().Value);
        celebrateSoon();
        whileOpen().after(Configs::TapToBuildEffects->BoardCompleteDelay, [this] {
            announcements().window([this] {
                // The beacon may have gone with its board while the window waited its turn.
                if (celebrated_ && !mode().isPrestigeUiUpdateBlocker())
                    CreateGamePopup("BoardWonderDiscoveredPopup").AddDiscoveredBoardIndex(loadedIndex() + 1);
            });
        });
    }

private:
    EntityHandle celebrated_;
};

// A player who left before he went on is led on again when the finished board is loaded.
struct CollectBoardSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    CollectBoardSystem()
        : UnfilteredReactiveSystem(mode(), {M::BeaconOrder().Added(), M::LoadedBoard().Added()}) {}

    void Trigger() override {
        const TapToBuildEntity* order = orderOfLoadedBoard();
        if (!order) return;
        const bool isCollected = order->beaconOrder().Status == OrderStatus::Collected;
        // Both memories are renewed before the return below, so that the next trigger compares
        // with this one even if nothing was collected.
        const bool wasCollected = std::exchange(wasCollected_, isCollected);
        const bool isNewLoad =
            std::exchange(load_, *mode().loadedBoardEntity()).get() != mode().loadedBoardEntity();
        // Goes on in two cases: the order has just become collected, or a board was loaded with it
        // collected. Another change to a collected order within the same load stops here.
        if (!isCollected || (wasCollected && !isNewLoad)) return;
        // Only a completion in play is tracked, or each load of a finished board would count
        // again. Boards are numbered across worlds: after worlds of 4 and 6 boards, index 2 gives
        // 12.
        if (!isNewLoad)
            TrackBoardComplete(Configs::TapToBuildWorld->boardsBefore(mode().selectedWorld().Value) +
                               loadedIndex());
        if (!isInLastWorld() || !selectedWorld().IsLastBoard(loadedIndex()))
            leadOn(loadedIndex());
        else if (!isNewLoad)
            celebrate([] { CreateGamePopup("LastBoardCompletedPopup"); });
    }

private:
    void leadOn(int index) {
        const WorldData& world = selectedWorld();
        if (world.IsLastBoard(index)) return complete(index, true);
        const BoardMapData& next = *world.GetBoard(index + 1);
        // The player has been led on before, so a finished board that is loaded again stays quiet.
        if (next.IsBoardUnlocked()) return;
        stopBoardInput();
        // Only selected here. The loading is left to the tap on the map.
        mode().ReplaceSelectedBoard(next.SaveKey, BoardType::World);
        complete(index + 1, false);
    }

    void complete(int nextIndex, bool endsWorld) {
        // loadedBoard() is still the finished board, even if leadOn has just selected the next.
        mode().CreateEntity().AddTapToBuildRequestCampObjectUnlock(loadedBoard().CampLevelSaveKey());
        celebrate([=] { openWorldScreenAt(nextIndex, endsWorld); });
    }

    void celebrate(std::function<void()> thenOpen) {
        celebrateSoon();
        // One second after the effects of celebrateSoon are due. The handle is copied because
        // load_ is overwritten by the next load: the copy still stands for this board, and if that
        // has gone, nothing opens.
        whileOpen().after(1.5f, [thenOpen, load = load_] {
            announcements().window([thenOpen, load] {
                if (load && !mode().isPrestigeUiUpdateBlocker()) thenOpen();
            });
        });
    }

    EntityHandle load_;  // the holder of LoadedBoard, which is a new one with each load
    bool wasCollected_ = false;
};

}  // namespace

// The two don't act on the same state of an order: the first needs it Inactive, the second
// Collected.
BoardUnlockFeature::BoardUnlockFeature() {
    Add<UncoverBeaconSystem>();
    Add<CollectBoardSystem>();
}

}  // namespace TapToBuild
