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

static constexpr const char* StoreScreen = "TapToBuildStoreScreen";

static TapToBuildEntity* openStoreEntity() {
    GameContext& views = Contexts::sharedInstance().game;
    for (const GameEntity& modal : views.GetEntities(GameMatcher::Modal())) {
        if (modal.hasAsset() && modal.asset().Value == StoreScreen && !modal.isDestroyed())
            return modal.linkedTapToBuildEntity().Value;
    }
    return nullptr;
}

static bool isPopupOpen() {
    GameContext& views = Contexts::sharedInstance().game;
    for (const GameEntity& modal : views.GetEntities(GameMatcher::Modal())) {
        if (modal.modalCategory().Value == ModalCategory::Popup && !modal.isDestroyed()) return true;
    }
    return false;
}

// Over a popup it opens as one itself, so that the popup waits beneath it and comes back afterwards.
void openStore(TapToBuildContext& game, std::optional<StoreUiTab> tab) {
    TapToBuildEntity* store = openStoreEntity();
    if (!store)
        store = isPopupOpen() ? &CreateGamePopup(game, StoreScreen) : &CreateGameScreen(game, StoreScreen);
    if (!tab) return;
    if (TapToBuildEntity* former = game.storeTargetUiTabEntity()) former->RemoveStoreTargetUiTab();
    store->AddStoreTargetUiTab(*tab);
}

bool tryPay(TapToBuildContext& game, const Payment& payment) {
    if (CanAfford(game, payment.currency, payment.amount)) {
        SpendCurrency(game, payment.currency, payment.source, payment.details, payment.amount, true);
        return true;
    }
    if (payment.refusal == Refusal::NotEnoughCashPopup) CreateGamePopup(game, "NotEnoughCashPopup");
    if (payment.refusal == Refusal::Store) openStore(game, StoreUiTab::Offers);
    return false;
}

Task<TransactionResult> buyProduct(const std::shared_ptr<ScriptableIapItem>& product,
                                   std::string entryPoint) {
    if (!product) return TransactionResult{};
    return OskelnService::Instance().Iap->PurchaseProduct(product, std::move(entryPoint));
}

void watchVideo(const VideoOffer& offer, VideoOutcome reward, VideoOutcome otherwise) {
    const auto whenShown = [=](bool isEarned) {
        if (!isModeRunning()) return;
        if (const VideoOutcome& outcome = isEarned ? reward : otherwise) outcome();
        if (offer.report == VideoOffer::WhenShown || (offer.report == VideoOffer::WhenEarned && isEarned))
            TrackRewardedVideoFunnel(offer.funnel.empty() ? offer.feature : offer.funnel, "accepted");
    };
    const auto whenThereIsNone = [otherwise] {
        if (otherwise && isModeRunning()) otherwise();
    };
    OskelnService::Instance().AdService->ShowRewardedVideo({offer.feature, offer.location, offer.details},
                                                           whenShown, whenThereIsNone);
}

bool hasTickets(TapToBuildContext& game) {
    return Configs::TapToBuild->TicketFeatureEnabled && CanAfford(game, Ticket, 1);
}

std::string ticketsLeftText(TapToBuildContext& game) {
    return filledText("TapToBuild.Ticket.Left", "amount", GetCurrency(game, Ticket).text());
}

bool trySpendTicket(TapToBuildContext& game, const std::string& source, const std::string& details) {
    if (!tryPay(game, {Ticket, 1, source, details})) return false;
    ShowFloatingText(Contexts::sharedInstance(), Localization::find("TapToBuild.Ticket.Used"), true);
    return true;
}

void offerVideoOrTicket(TapToBuildContext& game, const VideoOffer& offer, VideoOutcome reward,
                        VideoOutcome otherwise) {
    if (!hasTickets(game)) return watchVideo(offer, std::move(reward), std::move(otherwise));
    const auto whenAnswered = [=, &game](TicketConfirmationPopupResult result) {
        using enum TicketConfirmationPopupResult;
        if (result == RvSelected) return watchVideo(offer, reward, otherwise);
        const bool isPaid = result == TicketSelected && trySpendTicket(game, "items_chest", "items_chest");
        if (const VideoOutcome& outcome = isPaid ? reward : otherwise) outcome();
    };
    CreateGamePopup(game, "ConsumeTicketConfirmationPopupView")
        .AddTicketConfirmationPopupCallback(whenAnswered);
}

}  // namespace TapToBuild
