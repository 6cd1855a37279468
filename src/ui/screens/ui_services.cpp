/*
 * Turns what the advertisement, purchase and connection services want into changes of the contexts
 * and into popups. The loading cover is a single flag in the app context that all three classes
 * set and clear; nothing counts the requests, so the last write decides. Purchases and
 * advertisements also tell AppPausedService when they begin and end, so each start needs its
 * matching completion. Popups are made by name and filled with data, while their views answer for
 * themselves.
 */
#include "ui/screens/ui_services.h"

#include "components/app.h"
#include "components/game.h"
#include "components/game_state.h"
#include "framework/services/oskeln_service.h"
#include "framework/text/localization.h"
#include "ui/controls/theme.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/opening_views.h"
#include "ui/screens/splash_screen.h"
#include "ui/screens/system_popups.h"

// --- advertisements ---

void AdsUIService::SetLoadingAd() {
    contexts_.app.isAsyncLoading(true);
    // The flag above comes first, because the fade is marked on the entity that carries it.
    contexts_.app.asyncLoadingEntity()->isAsyncLoadingFadeIn(true);
    OskelnService::Instance().AppPausedService.IsShowingAd(true);
}

void AdsUIService::SetLoadingAdComplete() {
    contexts_.app.isAsyncLoading(false);
    OskelnService::Instance().AppPausedService.IsShowingAd(false);
}

// The cover fades in for just as long.
Task<> AdsUIService::Transition() {
    const float seconds = Configs::Theme->AsyncLoadingFadeInDuration;
    // A duration of zero or less ends the task without waiting.
    if (seconds > 0) co_await Wait::seconds(seconds);
}

void AdsUIService::ShowNoAdsAvailablePopup() { CreateGamePopup(contexts_.game, "NoAdsPopup"); }

// --- purchases ---

void IapUIService::SetLoadingState(bool isLoading) { contexts_.app.isAsyncLoading(isLoading); }

void IapUIService::OnPurchasingStarted() {
    OskelnService::Instance().AppPausedService.IsPurchasing = true;
    contexts_.app.isAsyncLoading(true);
    contexts_.app.asyncLoadingEntity()->isCancelable(true);
}

// A player who cancelled a purchase needs no popup to know it.
static bool shallTell(const TransactionResult& result) {
    // Comes before the configuration, so no item can bring a popup back for a cancelled purchase.
    if (result.Message == "user_cancelled") return false;
    const bool usually = result.Success ? Configs::Iap->SpawnSuccessPopup : Configs::Iap->SpawnFailPopup;
    // The configuration gives the usual choice for this outcome, and the item, if there is one,
    // has the last word.
    return result.Item ? result.Item->ApplyPopupMode(result.Success, usually) : usually;
}

// The store's reason is a word for our support; the player gets a sentence of his own above it.
static std::string failureText(const std::string& reason) {
    // Without a reason there is no text at all; otherwise the sentence stands on the first line
    // and the reason below it at 70% size.
    return reason.empty() ? "" : Localization::IapFailMessage() + "\n<size=70%>" + reason + "</size>";
}

// Every purchase ends here, whoever began it, so this is where the game hears of it.
void IapUIService::OnPurchasingComplete(const TransactionResult& result) {
    // The purchase state and the cover are cleared before anything can return early, so a purchase
    // that ends without a popup still frees the screen.
    OskelnService::Instance().AppPausedService.IsPurchasing = false;
    contexts_.app.isAsyncLoading(false);
    if (result.Success)
        contexts_.game.isPurchaseSuccessful(true);
    else
        contexts_.game.isPurchaseFailed(true);
    // Only the popup depends on this: the success or failure flag is already set, even for a
    // cancelled purchase.
    if (!shallTell(result)) return;
    // A popup of the same kind that is still open is enough, so a second result adds none; a
    // success may still appear beside a failure.
    const ModalService& open = ModalService::Instance();
    if (result.Success && !open.HasModal<IapSuccessView>())
        tell(true, Localization::IapSuccessTitle(), result.Item ? result.Item->GrantMessage() : "");
    if (!result.Success && !open.HasModal<IapFailedView>())
        tell(false, Localization::IapFailTitle(), failureText(result.Message));
}

void IapUIService::OnRestorationComplete(bool succeeded) {
    // The player is told in both cases; neither the popup settings nor an open popup are asked
    // here.
    if (succeeded)
        tell(true, Localization::IapRestoredTitle(), Localization::IapRestoredMessage());
    else
        tell(false, Localization::IapNotRestoredTitle(), Localization::IapNotRestoredMessage());
}

void IapUIService::tell(bool succeeded, std::string title, std::string message) {
    CreateModalPopup(contexts_.game, succeeded ? Configs::Iap->SuccessPopup : Configs::Iap->FailPopup)
        .AddGenericPopupData(std::make_shared<GenericPopupData>(std::move(title), std::move(message), ""));
}

// --- everything else ---

Task<> PopupsUIService::ShowNoInternetPopup() {
    // The popup is made at once, not when the caller awaits. The task ends with the popup's
    // answer, and until then the splash screen is hidden so that it can't cover the button.
    const Task<bool> answered = answerOf(CreateAppPopup(contexts_.game, "NoInternetPopup"));
    return hideSplashScreenWhile(contexts_, SplashScreenBlockerReason::NoInternet, answered);
}

void PopupsUIService::ShowReachabilityPopup() {
    // Stands before the test below, so a repeated call pauses the game again even though the popup
    // is already there.
    contexts_.gameState.isPause(true);
    if (reachabilityPopup_) return;
    reachabilityPopup_ = &CreateAppPopup(contexts_.game, "ReachabilityPopup");
    reachabilityPopup_->OnDestroyEntity += [this](Entity& closed) {
        // Hiding clears the pointer before the entity is gone, and a new popup may be opened in
        // between. The comparison keeps the late end of the old one from forgetting the new one.
        if (&closed == reachabilityPopup_) reachabilityPopup_ = nullptr;
    };
}

// The game stays paused until the player goes on.
void PopupsUIService::HideReachabilityPopup() {
    // The exchange makes a second call harmless: it finds null and marks nothing.
    if (GameEntity* popup = std::exchange(reachabilityPopup_, nullptr)) popup->isDestroyed(true);
}

void PopupsUIService::ShowAsyncLoading(bool cancelable) {
    contexts_.app.isAsyncLoading(true);
    // Written on every call, so a cover that is already up takes over the latest wish, be it true
    // or false.
    contexts_.app.asyncLoadingEntity()->isCancelable(cancelable);
}

void PopupsUIService::HideAsyncLoading() { contexts_.app.isAsyncLoading(false); }

void PopupsUIService::ShowGenericPopup(std::string title, std::string text, std::string buttonText) {
    CreateAppPopup(contexts_.game, "GenericDebugPopup")
        .AddGenericPopupData(
            std::make_shared<GenericPopupData>(std::move(title), std::move(text), std::move(buttonText)));
}
