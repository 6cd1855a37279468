/*
 * Passes on loading progress only when the value changes, and raises Updating before Updated in
 * each update, or neither while the application is paused.
 */
#include "framework/services/oskeln_service.h"

#include "framework/saving/player_prefs.h"

void OskelnService::LoadingProgress(float value) {
    if (loadingProgress_ == value) return;
    loadingProgress_ = value;
    LoadingProgressed(value);
}

void OskelnService::Update() {
    if (AppPausedService.IsPaused()) return;
    Updating();
    Updated();
}

void OskelnService::Deinit() {
    PlayerPrefs::Save();
    Deinited();
    PlayerPrefs::Save();
}
