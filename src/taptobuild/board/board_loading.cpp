#include "taptobuild/board/board_loading.h"

#include "components/game_state.h"
#include "components/input.h"
#include "device/telemetry.h"
#include "taptobuild/board/board_generator.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/board/scenery.h"
#include "taptobuild/objects/input_panel.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/progress/world_config.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/ui/effects_config.h"

namespace TapToBuild {

using M = TapToBuildMatcher;
static constexpr const char* BoardKey = "BoardIndex";  // holds the board's save key, in spite of its name
static constexpr const char* IndexKey = "LastBoardIndex";
static constexpr float SecondsUntilCovered = 2.25f;

int BoardService::LastBoardIndex() { return PlayerPrefs::GetInt(IndexKey); }

void BoardService::RememberBoard(const BoardMapData& board, int index) {
    PlayerPrefs::SetString(BoardKey, board.SaveKey);
    PlayerPrefs::SetInt(IndexKey, index);
}

static int latestIndex(const WorldData& world) {
    int index = world.boardCount() - 1;
    while (index > 0 && !world.GetBoard(index)->IsBoardUnlocked()) --index;
    return index;
}

const BoardMapData& BoardService::GetLatestBoardMapData(TapToBuildContext& game) {
    return *selectedWorld(game).GetBoard(latestIndex(selectedWorld(game)));
}

int BoardService::GetCompletedBoardCount(TapToBuildContext& game) {
    return latestIndex(selectedWorld(game)) +
           Configs::TapToBuildWorld->boardsBefore(game.selectedWorld().Value);
}

void BoardService::SelectLastWorldBoard(TapToBuildContext& game) {
    const WorldData& world = selectedWorld(game);
    const int index = world.GetBoardIndexSafe(PlayerPrefs::GetString(BoardKey), LastBoardIndex());
    game.ReplaceSelectedBoard(world.GetBoard(index)->SaveKey, BoardType::World);
}

void BoardService::LoadSelectedBoardWithClouds(TapToBuildContext& game) {
    if (game.isPrestigeUiUpdateBlocker()) return;  // the load that is under way takes the latest selection
    game.isPrestigeUiUpdateBlocker(true);
    game.CreateEntity().isRequestBoardLoadingAnimation(true);
    whileOpen().after(SecondsUntilCovered, [&game] {
        game.isPrestigeUiUpdateBlocker(false);
        game.CreateEntity().isRequestBoardLoad(true);
    });
}

void stopBoardInput(Contexts& contexts) {
    clearSelection(contexts.tapToBuild);
    contexts.input.ReplaceTapToBuildInputState(InputState::None);
}

class BoardUserDataSystem final : public IInitializeSystem {
public:
    explicit BoardUserDataSystem(Contexts& contexts) : game_(contexts.tapToBuild) {}

    void Initialize() override {
        for (const auto& world : Configs::TapToBuildWorld->Worlds) {
            for (const auto& board : world->Sequence) board->AttemptFullFallback();
        }
        BoardService::SelectLastWorldBoard(game_);
    }

private:
    TapToBuildContext& game_;
};

class InitializeBoardLoadingSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit InitializeBoardLoadingSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {M::RequestBoardLoadingAnimation().Added()}),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override { CreateGameCanvasView(game_, "BoardLoadingScreen"); }

private:
    TapToBuildContext& game_;
};

class RequestBoardLoadOnRoundStartSystem final : public UnfilteredReactiveSystem<GameStateEntity> {
public:
    explicit RequestBoardLoadOnRoundStartSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.gameState, {GameStateMatcher::StartRound().Added()}),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override { game_.CreateEntity().isRequestBoardLoad(true); }

private:
    TapToBuildContext& game_;
};

// Requests that come while a load is under way are one with it.
class CreateBoardSystem final : public CollectingSystem, public IInitializeSystem {
public:
    explicit CreateBoardSystem(Contexts& contexts)
        : CollectingSystem(watch(contexts.tapToBuild, {M::RequestBoardLoad().Added()})),
          contexts_(contexts),
          game_(contexts.tapToBuild) {}

    std::string toString() const override { return simpleName(); }
    void Initialize() override { RefreshConfigMap(contexts_); }

    void Execute() override {
        if (collector_.count() == 0) return;
        if (game_.hasLoadedBoard()) return clearAway();
        Clear();
        build(resolveSelection());
    }

private:
    void clearAway() {
        SaveGameService::SaveBoard(game_);
        BoardGenerator::DestroyCurrentBoard(game_);
        game_.RemoveLoadedBoard();
    }

    std::shared_ptr<BoardMapData> resolveSelection() {
        if (game_.selectedBoard().Type == BoardType::Event) {
            if (const TimedEventConfig* event = timedEvents().GetTimedEvent(game_.selectedBoard().Value))
                return event->Board;
        }
        const WorldData& world = selectedWorld(game_);
        const int index =
            world.GetBoardIndexSafe(game_.selectedBoard().Value, BoardService::LastBoardIndex());
        const std::shared_ptr<BoardMapData>& board = world.GetBoard(index);
        game_.ReplaceSelectedBoard(board->SaveKey, BoardType::World);
        BoardService::RememberBoard(*board, index);
        return board;
    }

    void build(const std::shared_ptr<BoardMapData>& board) {
        game_.SetLoadedBoard(board, game_.selectedBoard().Type);
        GridService::RefreshInputMap(game_);
        Telemetry::always(Vendor::CrashReports, "Loaded board", board->SaveKey);
        if (const auto saved = SaveGameService::LoadBoard(game_))
            return BoardGenerator::CreateBoardFromSave(game_, *saved, *board);
        BoardGenerator::CreateBoard(game_, *board);
        TrackBoardStart();
    }

    Contexts& contexts_;
    TapToBuildContext& game_;
};

BoardFeature::BoardFeature(Contexts& contexts) {
    Add<BoardUserDataSystem>(contexts);
    Add<InitializeBoardLoadingSystem>(contexts);
    Add<RequestBoardLoadOnRoundStartSystem>(contexts);
    Add<CreateBoardSystem>(contexts);
    Add<SceneryFeature>(contexts);
}

void BoardLoadingScreenView::Link(Contexts& contexts, GameEntity& entity) {
    EffectView::Link(contexts, entity);
    playSound(Configs::TapToBuildEffects->WooshAudio);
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
