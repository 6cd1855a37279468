/*
 * Opens the canvases of the game, keeps the level label in step with the completed levels, and
 * closes the win particles after their duration.
 */
#include "features/level_flow/game_ui.h"

#include "app/localization.h"
#include "components/game.h"
#include "engine/delayed_call.h"
#include "ui/opening_views.h"

void InitializeGameUiSystem::Initialize() {
    CreateGameCanvasView(contexts_.game, "CoilvaneGameUi", true);
    CreateGameCanvasView(contexts_.game, "LevelHelp", true);
}

void CurrentLevelView::whenCreated() {
    GameContext& game = Contexts::sharedInstance().game;
    listener_.create(game).AddAnyCompletedLevelsListener(*this);
    // A count that was set before this view existed is shown straight away.
    if (game.hasCompletedLevels()) show(game.completedLevels().Value);
}

void CurrentLevelView::show(std::int32_t completedLevels) {
    // Three completed levels show as level 4, the one to be played next.
    Label->text(Localization::GameMenuLevel(toText(completedLevels + 1)));
}

void LevelCompleteParticlesView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    callLater(this, Duration, [this] { Close(); });
}
