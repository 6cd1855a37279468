/*
 * Marks the game as paused and then opens the main menu, the active game's own if there is one.
 */
#include "ui/pause_button.h"

#include "components/app.h"
#include "components/game_state.h"
#include "ecs/contexts.h"
#include "ui/opening_views.h"

void PauseButton::Pause(UiButtonBase&) {
    Contexts& contexts = Contexts::sharedInstance();
    contexts.gameState.isPause(true);
    const AppEntity* playing = contexts.app.activeGameEntity();
    CreateGameScreen(contexts.game, playing ? playing->game().GameName + " MainMenu" : "MainMenu", true);
}
