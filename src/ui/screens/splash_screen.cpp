/*
 * Keeps the splash screen in step with loading and destroys it a frame after the game becomes
 * ready. Tasks that need the player put a reason into a shared set and take it out when they are
 * done; the view hears of each replacement and shows itself only while the set is empty.
 */
#include "ui/screens/splash_screen.h"

#include "components/app.h"
#include "framework/services/oskeln_service.h"

static void block(AppContext& app, SplashScreenBlockerReason reason, bool blocks) {
    // The set is changed in place through its shared pointer, so the Replace call below is what
    // announces the change.
    const auto reasons = app.splashScreenBlockers().Value;
    if (blocks)
        reasons->insert(reason);
    else
        reasons->erase(reason);
    app.ReplaceSplashScreenBlockers(reasons);
}

Task<> hideSplashScreenWhile(Contexts& contexts, SplashScreenBlockerReason reason, Task<> task) {
    if (!task.isDone()) {
        block(contexts.app, reason, true);
        co_await Wait::until([task] { return task.isDone(); });
        block(contexts.app, reason, false);
    }
    // Asked for last, so that a failure thrown here can't leave the reason in the set.
    task.result();
}

void SplashScreenView::whenStarted() {
    listener_.create(Contexts::sharedInstance().app).AddAnySplashScreenBlockersListener(*this);
    // Read once by hand, because the event tells only of later progress.
    UpdateProgress(OskelnService::Instance().LoadingProgress());
    OskelnService::Instance().LoadingProgressed += {this, &SplashScreenView::UpdateProgress};
    GameStateService::Instance().ReadyChanged += {this, &SplashScreenView::OnReadyChanged};
}

void SplashScreenView::whenDestroyed() {
    OskelnService::Instance().LoadingProgressed -= {this, &SplashScreenView::UpdateProgress};
    GameStateService::Instance().ReadyChanged -= {this, &SplashScreenView::OnReadyChanged};
    listener_.destroy();
}

void SplashScreenView::UpdateProgress(float progress) {
    if (!std::isnan(progress)) Fill->fill(progress);
}

void SplashScreenView::OnAnySplashScreenBlockers(
    AppEntity&, const std::shared_ptr<std::unordered_set<SplashScreenBlockerReason>>& value) {
    object().active(value->empty());
}

void SplashScreenView::OnReadyChanged(bool isReady) {
    if (isReady) leave();
}

// The game draws its first picture beneath before it is uncovered.
Task<> SplashScreenView::leave() {
    co_await Wait::frame();
    object().destroy();
}
