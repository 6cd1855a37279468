#include "framework/services/oskeln_service.h"

#include <thread>

#include "engine/base/inbox.h"
#include "framework/saving/player_prefs.h"

static const std::thread::id mainThread = std::this_thread::get_id();

void onMainThread(std::function<void()> work) {
    if (std::this_thread::get_id() == mainThread)
        work();
    else
        Inbox::post(std::move(work));
}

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
