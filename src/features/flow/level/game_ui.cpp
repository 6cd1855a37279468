#include "features/flow/level/game_ui.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "device/debug_console.h"
#include "engine/platform/phone.h"
#include "engine/scene/delayed_call.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/shared/levels/unlock_service.h"
#include "framework/text/localization.h"
#include "ui/modal/opening_views.h"

DefaultGameUiFeature::DefaultGameUiFeature(Contexts& contexts) {
    Add<InitializeGameUiSystem>(contexts);
    if (Phone::isDebugBuild()) Add<GameUICheats>();
}

void InitializeGameUiSystem::Initialize() {
    // The map brings a display of its own.
    if (!SagaMapService::SagaMapEnabled()) CreateGameCanvasView(contexts_.game, "CoilvaneGameUi", true);
    CreateGameCanvasView(contexts_.game, "LevelHelp", true);
}

static void ClearTutorialPopupFlags() {
    CoilvaneContext& board = Contexts::sharedInstance().coilvane;
    board.isBombTutorialShown(false);
    board.isPropellerTutorialShown(false);
    board.isTrapTutorialShown(false);
    board.isGemTutorialShown(false);
    board.isCarnivoreSnakeTutorialShown(false);
    board.isLockTutorialShown(false);
    board.isMultipleLockTutorialShown(false);
    board.isTubeTutorialShown(false);
}

void GameUICheats::Initialize() {
    DebugConsole::option({"Game UI", "ClearTutorialPopupFlags", ClearTutorialPopupFlags});
}

void CoilvaneGameUiView::UpdateVisible() {
    if (const auto transition = Transition()) return transition();
    DefaultGameUiView::UpdateVisible();
}

void CurrentLevelView::whenEnabled() {
    GameContext& game = Contexts::sharedInstance().game;
    listener_.create(game).AddAnyCompletedLevelsListener(*this);
    if (game.hasCompletedLevels()) show();
}

void CurrentLevelView::show() {
    Label->text(Localization::GameMenuLevel(toText(UnlockService::UnlockLevel() + 1)));
}

void LevelCompleteParticlesView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    callLater(this, Duration, [this] { Close(); });
}
