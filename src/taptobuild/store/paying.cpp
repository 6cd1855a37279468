/*
 * Carries out payments by currency, video or ticket, and opens the store. A currency payment is
 * checked before it is spent, and a refusal may lead to a popup or to the store's offers tab.
 * Videos and ticket questions are answered later through callbacks, which therefore hold their own
 * copies of the offer and the outcomes. A ticket is spent through the same tryPay as other
 * currencies.
 */
#include "taptobuild/store/paying.h"

#include "components/game.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/ui/floating_texts.h"
#include "taptobuild/ui/texts.h"

namespace TapToBuild {

using enum TapToBuildCurrencyType;

// Serves both to create the store and to recognise an open one by its asset, so the two can't
// drift apart.
static constexpr const char* StoreScreen = "TapToBuildStoreScreen";

static TapToBuildEntity* openStoreEntity() {
    // A modal marked as destroyed may still be in the group; without the check the tab would be
    // set on a store that is closing.
    for (const GameEntity& modal : game().GetEntities(GameMatcher::Modal())) {
        if (modal.hasAsset() && modal.asset().Value == StoreScreen && !modal.isDestroyed())
            return modal.linkedTapToBuildEntity().Value;
    }
    return nullptr;
}

static bool isPopupOpen() {
    for (const GameEntity& modal : game().GetEntities(GameMatcher::Modal())) {
        if (modal.modalCategory().Value == ModalCategory::Popup && !modal.isDestroyed()) return true;
    }
    return false;
}

// Over a popup it opens as one itself, so that the popup waits beneath it and comes back afterwards.
void openStore(std::optional<StoreUiTab> tab) {
    TapToBuildEntity* store = openStoreEntity();
    if (!store) store = isPopupOpen() ? &CreateGamePopup(StoreScreen) : &CreateGameScreen(StoreScreen);
    if (!tab) return;
    // The target tab sits on one entity at a time, so it is taken from its former holder, which
    // may be this same store, before it is added. A store whose view is linked hears of it through
    // its listener; one linked later reads it in Link.
    if (TapToBuildEntity* former = mode().storeTargetUiTabEntity()) former->RemoveStoreTargetUiTab();
    store->AddStoreTargetUiTab(*tab);
}

bool tryPay(const Payment& payment) {
    // With 30 held and a price of 50 nothing is spent, the refusal is shown and the result is
    // false. Callers hand over the goods only on true.
    if (CanAfford(payment.currency, payment.amount)) {
        SpendCurrency(payment.currency, payment.source, payment.details, payment.amount, true);
        return true;
    }
    if (payment.refusal == Refusal::NotEnoughCashPopup) CreateGamePopup("NotEnoughCashPopup");
    if (payment.refusal == Refusal::Store) openStore(StoreUiTab::Offers);
    return false;
}

Task<TransactionResult> buyProduct(const std::shared_ptr<ScriptableIapItem>& product,
                                   std::string entryPoint) {
    // Without a product the caller gets a default result, and the purchase service isn't asked.
    if (!product) return TransactionResult{};
    return OskelnService::Instance().Iap->PurchaseProduct(product, std::move(entryPoint));
}

void watchVideo(const VideoOffer& offer, VideoOutcome reward, VideoOutcome otherwise) {
    const auto whenShown = [=](bool isEarned) {
        if (!isModeRunning()) return;
        // Either outcome may be an empty function, which must not be called. With WhenEarned, a
        // video that earned nothing runs `otherwise` and reports nothing; with WhenShown it
        // reports as well.
        if (const VideoOutcome& outcome = isEarned ? reward : otherwise) outcome();
        if (offer.report == VideoOffer::WhenShown || (offer.report == VideoOffer::WhenEarned && isEarned))
            TrackRewardedVideoFunnel(offer.funnel.empty() ? offer.feature : offer.funnel, "accepted");
    };
    // No video was shown, so even WhenShown reports nothing here.
    const auto whenThereIsNone = [otherwise] {
        if (otherwise && isModeRunning()) otherwise();
    };
    OskelnService::Instance().AdService->ShowRewardedVideo({offer.feature, offer.location, offer.details},
                                                           whenShown, whenThereIsNone);
}

bool hasTickets() { return Configs::TapToBuild->TicketFeatureEnabled && CanAfford(Ticket, 1); }

std::string ticketsLeftText() {
    return filledText("TapToBuild.Ticket.Left", "amount", GetCurrency(Ticket).text());
}

bool trySpendTicket(const std::string& source, const std::string& details) {
    // The payment leaves its refusal at Silence, so a player without a ticket sees no popup from
    // here.
    if (!tryPay({Ticket, 1, source, details})) return false;
    ShowFloatingText(Localization::find("TapToBuild.Ticket.Used"), true);
    return true;
}

void offerVideoOrTicket(const VideoOffer& offer, VideoOutcome reward, VideoOutcome otherwise) {
    if (!hasTickets()) return watchVideo(offer, std::move(reward), std::move(otherwise));
    const auto whenAnswered = [=](TicketConfirmationPopupResult result) {
        using enum TicketConfirmationPopupResult;
        if (result == RvSelected) return watchVideo(offer, reward, otherwise);
        // The ticket is spent only if it was chosen. A dismissed popup, or a ticket that can no
        // longer be paid, ends in `otherwise`.
        const bool isPaid = result == TicketSelected && trySpendTicket("items_chest", "items_chest");
        if (const VideoOutcome& outcome = isPaid ? reward : otherwise) outcome();
    };
    CreateGamePopup("ConsumeTicketConfirmationPopupView").AddTicketConfirmationPopupCallback(whenAnswered);
}

}  // namespace TapToBuild
