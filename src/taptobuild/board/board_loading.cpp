/*
 * Chooses the board to show and swaps it in over two passes. Whoever wants a board sets
 * SelectedBoard and flags an entity RequestBoardLoad; here the round's start does so directly, the
 * cloud transition after a delay. CreateBoardSystem keeps that request while it saves and clears
 * the old board, and takes it up when no LoadedBoard is left. The selection is read as late as
 * that, so a change made under the clouds still counts.
 */
#include "taptobuild/board/board_loading.h"

#include "components/game_state.h"
#include "device/telemetry.h"
#include "framework/saving/player_prefs.h"
#include "taptobuild/board/board_generator.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/board/scenery.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/progress/world_config.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored_keys.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/ui/effects_config.h"

namespace TapToBuild {

using M = TapToBuildMatcher;
// At their default duration of 4 seconds the clouds have then gone 2.25 / 4 of the way from -reach
// to reach, an eighth of reach past the middle. A change of LoadAnimDuration doesn't move this
// moment.
static constexpr float SecondsUntilCovered = 2.25f;

int BoardService::LastBoardIndex() { return PlayerPrefs::GetInt(StoredKeys::LastBoardIndex); }

void BoardService::rememberBoard(const BoardMapData& board, int index) {
    PlayerPrefs::SetString(StoredKeys::Board, board.SaveKey);
    PlayerPrefs::SetInt(StoredKeys::LastBoardIndex, index);
}

// Walks back from the last board: of five boards with the first three unlocked it tries 4 and 3
// and stops at 2. The first board is taken without asking.
static int latestIndex() {
    const WorldData& world = selectedWorld();
    int index = world.boardCount() - 1;
    while (index > 0 && !world.GetBoard(index)->IsBoardUnlocked()) --index;
    return index;
}

const BoardMapData& BoardService::GetLatestBoardMapData() { return *selectedWorld().GetBoard(latestIndex()); }

int BoardService::GetCompletedBoardCount() {
    // Indices start at 0, so the index is also the number of boards before it in this world.
    return latestIndex() + Configs::TapToBuildWorld->boardsBefore(mode().selectedWorld().Value);
}

void BoardService::selectLastWorldBoard() {
    const WorldData& world = selectedWorld();
    const int index = world.GetBoardIndexSafe(PlayerPrefs::GetString(StoredKeys::Board), LastBoardIndex());
    mode().ReplaceSelectedBoard(world.GetBoard(index)->SaveKey, BoardType::World);
}

void BoardService::LoadSelectedBoardWithClouds() {
    if (mode().isPrestigeUiUpdateBlocker()) return;  // the load that is under way takes the latest selection
    mode().isPrestigeUiUpdateBlocker(true);
    mode().CreateEntity().isRequestBoardLoadingAnimation(true);
    whileOpen().after(SecondsUntilCovered, [] {
        // Cleared when the load is asked for, not when it is done; a call after this starts new
        // clouds.
        mode().isPrestigeUiUpdateBlocker(false);
        mode().CreateEntity().isRequestBoardLoad(true);
    });
}

namespace {

struct BoardUserDataSystem final : IInitializeSystem {
    void Initialize() override {
        for (const auto& world : Configs::TapToBuildWorld->Worlds) {
            // The boards of all worlds have their turn before the last board is selected below.
            for (const auto& board : world->Sequence) board->AttemptFullFallback();
        }
        BoardService::selectLastWorldBoard();
    }
};

struct InitializeBoardLoadingSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    InitializeBoardLoadingSystem()
        : UnfilteredReactiveSystem(mode(), {M::RequestBoardLoadingAnimation().Added()}) {}

    void Trigger() override { CreateGameCanvasView("BoardLoadingScreen"); }
};

struct RequestBoardLoadOnRoundStartSystem final : UnfilteredReactiveSystem<GameStateEntity> {
    RequestBoardLoadOnRoundStartSystem()
        : UnfilteredReactiveSystem(gameState(), {GameStateMatcher::StartRound().Added()}) {}

    void Trigger() override { mode().CreateEntity().isRequestBoardLoad(true); }
};

// Requests that come while a load is under way are one with it.
struct CreateBoardSystem final : CollectingSystem, IInitializeSystem {
    CreateBoardSystem() : CollectingSystem(watch(mode(), {M::RequestBoardLoad().Added()})) {}

    std::string toString() const override { return simpleName(); }
    void Initialize() override { RefreshConfigMap(); }

    void Execute() override {
        if (collector_.count() == 0) return;
        // Returns without Clear(), so the collector still holds the request in the next pass,
        // which then builds.
        if (mode().hasLoadedBoard()) return clearAway();
        // Cleared before building, so that a request raised by the build itself is kept for the
        // next pass.
        Clear();
        build(resolveSelection());
    }

private:
    void clearAway() {
        // Must come first: saving needs LoadedBoard and leaves out objects that are flagged
        // Destroyed.
        SaveGameService::saveBoard();
        BoardGenerator::DestroyCurrentBoard();
        mode().RemoveLoadedBoard();
    }

    // An event's board returns early and isn't remembered. When the event can't be found, a world
    // board takes its place.
    std::shared_ptr<BoardMapData> resolveSelection() {
        if (mode().selectedBoard().Type == BoardType::Event) {
            if (const TimedEventConfig* event = timedEvents().GetTimedEvent(mode().selectedBoard().Value))
                return event->Board;
        }
        const WorldData& world = selectedWorld();
        const int index =
            world.GetBoardIndexSafe(mode().selectedBoard().Value, BoardService::LastBoardIndex());
        const std::shared_ptr<BoardMapData>& board = world.GetBoard(index);
        mode().ReplaceSelectedBoard(board->SaveKey, BoardType::World);
        BoardService::rememberBoard(*board, index);
        return board;
    }

    void build(const std::shared_ptr<BoardMapData>& board) {
        // The input map takes its size from LoadedBoard, and LoadBoard() its key and the areas to
        // compare with, so this comes before both.
        mode().SetLoadedBoard(board, mode().selectedBoard().Type);
        GridService::RefreshInputMap();
        Telemetry::always(Vendor::CrashReports, "Loaded board", board->SaveKey);
        if (const auto saved = SaveGameService::LoadBoard())
            return BoardGenerator::CreateBoardFromSave(*saved, *board);
        // Reached without a usable save, so a board counts as started here and not when it is
        // resumed.
        BoardGenerator::CreateBoard(*board);
        TrackBoardStart();
    }
};

}  // namespace

BoardFeature::BoardFeature() {
    Add<BoardUserDataSystem>();
    Add<InitializeBoardLoadingSystem>();
    Add<RequestBoardLoadOnRoundStartSystem>();
    Add<CreateBoardSystem>();
    Add<SceneryFeature>();
}

void BoardLoadingScreenView::Link(Contexts& contexts, GameEntity& entity) {
    EffectView::Link(contexts, entity);
    playSound(Configs::TapToBuildEffects->WooshAudio);
    // Twice the width, at least 2160: a screen 1440 wide gives 2880, and the clouds travel from
    // -2880 to 2880.
    const float reach = 2 * std::max(rect().size().x, 1080.0f);
    BackgroundImage->color(BackgroundImage->color().withAlpha(0.5f));
    LoadAnimParent->anchoredPosition({-reach, 0});
    TweenSequence(this)
        .append(Tween::moveAnchored(LoadAnimParent, {reach, 0}, LoadAnimDuration).ease(Ease::Linear))
        .callAt(BackgroundDarkAnimDuration,
                [this] { BackgroundImage->color(BackgroundImage->color().withAlpha(0)); })
        .realTime();
}

}  // namespace TapToBuild
