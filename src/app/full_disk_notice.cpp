/*
 * Opens the popup when a level or the main menu begins while Preferences reports a refusal, then
 * sets a flag that makes the filter turn down every later occasion.
 */
#include "app/full_disk_notice.h"

#include "engine/base/preferences.h"
#include "ui/modal/opening_views.h"

FullDiskNoticeSystem::FullDiskNoticeSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::StartLevel().Added(), GameMatcher::MainMenu().Added()}),
      game_(contexts.game) {}

bool FullDiskNoticeSystem::Filter(GameEntity&) { return !isTold_ && Preferences::isRefused(); }

void FullDiskNoticeSystem::Execute(Entities) {
    isTold_ = true;
    game_.isFirstPopUpShown(true);
    CreateGamePopup(game_, "FullDiskPopup");
}
