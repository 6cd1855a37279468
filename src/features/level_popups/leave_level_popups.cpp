/*
 * Begins the current level anew on a click, after noting the give-up, the retry and the end
 * result.
 */
#include "features/level_popups/leave_level_popups.h"

#include "components/game.h"
#include "features/level_flow/level_meta_data.h"
#include "features/level_flow/level_reports.h"
#include "features/levels/level_service.h"

void CoilvaneLevelRetryPopupView::AddListeners() {
    TryAgainButton->AddClickListener({this, &CoilvaneLevelRetryPopupView::OnTryAgain});
}

void CoilvaneLevelRetryPopupView::OnTryAgain(UiButtonBase&) {
    // Listeners go first, so that a second click can't count another retry or start the level
    // twice.
    RemoveListeners();
    contexts().game.CreateEntity().isGiveUp(true);
    LevelService::ChangeMetaData([](LevelMetaData& data) { ++data.Retries; });
    contexts().game.ReplaceLevelEndResult("retry");
    reportLevelEnd("retry");
    LevelService::StartCurrentLevel();
    Close();
}
