#include "app/app_controller.h"

#include "engine/base/log.h"
#include "engine/core/asset_library.h"
#include "engine/scene/delayed_call.h"
#include "framework/loading/loader_names.h"
#include "framework/services/oskeln_service.h"

static constexpr float PatienceSeconds = 10;

void AppController::whenCreated() { loading_ = std::make_unique<LoadingSequence>(FirstLoadingScreen); }

void AppController::whenStarted() { load(); }

// A start that takes too long tells the log what it waits for.
Task<> AppController::load() {
    Tween warning = callLater(this, PatienceSeconds, [this] {
        if (loading_) logWarning("AppController", loading_->Loaders().stillLoading());
    });
    co_await loading_->Start();
    warning.kill();
    loading_.reset();
}

bool AppController::isFrameworkThere() const {
    return !loading_ || loading_->Loaders().GetLoader(InitOskelnLoader)->isOver();
}

// The main loop begins when the framework is there.
void AppController::eachStep() {
    const float progress = loading_ ? loading_->UpdateProgress() : 1;
    if (!isFrameworkThere()) return;
    OskelnService& service = OskelnService::Instance();
    service.LoadingProgress(progress);
    service.Update();
}

// Handlers of the pause store their last values; the engine saves when all have heard of it.
void AppController::whenPaused(bool paused) {
    if (isFrameworkThere()) OskelnService::Instance().AppPausedService.IsPaused(paused);
}

void AppController::whenFocused(bool focused) { OskelnService::Instance().FocusChanged(focused); }

void AppController::whenMemoryIsLow() {
    logInfo("AppController", "OnLowMemory");
    if (loading_) return logDebug("AppController", "Unused assets stay while the game is loading");
    logDebug("AppController", "Unloading unused assets");
    AssetLibrary::forgetUnused();
}

void AppController::whenQuitting() {
    if (loading_) loading_->Loaders().StopLoading();
    OskelnService::Instance().Deinit();
}
