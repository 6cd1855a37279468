/*
 * Puts the map's icon on the pause button when the map is on. A click sets the pause flag first
 * and then opens the menu that belongs to the active game.
 */
#include "features/game/pause_button.h"

#include "components/app.h"
#include "components/game_state.h"
#include "features/flow/level/level_progress.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/saga_map_config.h"
#include "ui/modal/opening_views.h"

void PauseButton::whenCreated() {
    if (!Configs::SagaMap->SagaMapEnabled) return;
    ButtonIcon->sprite(Configs::SagaMap->SettingsPauseIcon);
    ButtonIcon->rect().size({140, 140});
    ButtonIcon->catchesTouches(true);
    // The background is optional, so a button without one is simply left as it is.
    if (ButtonBackground) ButtonBackground->enabled(false);
}

// The menu leads to other levels, and so away from one that is as good as won.
void PauseButton::Pause(UiButtonBase&) {
    if (LevelService::IsPlayingLevel() && !LevelService::canBeGivenUp()) return;
    gameState().isPause(true);
    CreateGameScreen(game(), GetAssetName(), IsWindowPooled());
}

// With an active game whose GameName is "Coilvane" this gives "Coilvane MainMenu", and with no
// active game plain "MainMenu".
std::string PauseButton::GetAssetName() const {
    const AppEntity* playing = app().activeGameEntity();
    return playing ? playing->game().GameName + " MainMenu" : "MainMenu";
}
