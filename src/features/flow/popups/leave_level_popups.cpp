#include "features/flow/popups/leave_level_popups.h"

#include "components/game.h"
#include "components/game_state.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/level/level_reports.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/shared/levels/level_meta_data.h"
#include "features/shared/levels/level_service.h"
#include "ui/modal/opening_views.h"

// A level that still waits behind the menu hasn't begun, so it can't end either.
static void endLevel(const char* result, std::int32_t LevelMetaData::* count) {
    if (!game().hasLastShownLevel()) return;
    LevelService::changeMetaData([&](LevelMetaData& data) { ++(data.*count); });
    reportLevelEnd(result);
}

// Without a map the player stays in the menu, behind which the level waits as it began.
void quitLevel() {
    endLevel("quit", &LevelMetaData::Fails);
    if (SagaMapService::SagaMapEnabled())
        SagaMapService::GoToMainMenu();
    else
        LevelService::StartCurrentLevel();
}

// The last snake may have set out while the advertisement was on its way; that win stands.
void RestartButton::OnRestart(UiButtonBase& button) {
    if (!LevelService::canBeGivenUp()) return;
    endLevel("retry", &LevelMetaData::Retries);
    ShowInterstitial(button, {"level", "level_retry", ""}, [then = OnInterstitialComplete] {
        if (!LevelService::IsPlayingLevel() || LevelService::isAsGoodAsWon()) return;
        if (then) then();
        LevelService::StartCurrentLevel();
    });
}

void LeaveLevelButton::whenCreated() {
    Button->AddClickListener([this](UiButtonBase&) {
        if (LevelService::canBeGivenUp()) CreateGamePopup(game(), Popup, true);
    });
}

void LeaveLevelButton::whenEnabled() { Button->object().active(LevelService::isUndecided()); }

void CoilvaneLevelRetryPopupView::AddListeners() {
    on(*TryAgainButton, [this] { TryAgain(); });
}

void CoilvaneLevelRetryPopupView::TryAgain() {
    settle();
    game().CreateEntity().isGiveUp(true);
    RestartLevel();
}

void CoilvaneLevelRetryPopupView::RestartLevel() {
    endLevel("retry", &LevelMetaData::Retries);
    LevelService::StartCurrentLevel();
    gameState().isPause(false);
    Close();
}

void CoilvaneLevelQuitPopupView::AddListeners() {
    on(*QuitButton, [this] { OnQuit(); });
}

void CoilvaneLevelQuitPopupView::OnQuit() {
    settle();
    game().CreateEntity().isGiveUp(true);
    if (LevelService::CurrentLevelType() == LevelKind::Adventure) {
        LevelService::CleanUp();
        game().isAdventureNavigationMenu(true);
    } else {
        QuitFromMain();
    }
    Close();
}

void CoilvaneLevelQuitPopupView::QuitFromMain() { quitLevel(); }
