#include "taptobuild/currency/tickets.h"

#include "framework/text/localization.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/store/level_offer.h"
#include "taptobuild/store/store_config.h"
#include "taptobuild/ui/announcements.h"
#include "taptobuild/ui/floating_texts.h"
#include "ui/controls/price_text.h"

namespace TapToBuild {

using enum TapToBuildCurrencyType;

static constexpr const char* GiftSeenKey = "TicketPopupFirstTimeSeen";
static constexpr const char* GiftPopup = "FreeSkipTicketsPopup";
static constexpr const char* OfferPopup = "TicketOneTimeOfferPopupView";

static void giveFreeTickets(TapToBuildContext& game, int amount) {
    ReceiveCurrency(game, Ticket, "ticket_refill", "initial_ticket", amount);
}

class TicketRefillSystem final : public ReactiveSystem<TapToBuildEntity> {
public:
    explicit TicketRefillSystem(Contexts& contexts)
        : ReactiveSystem(contexts.tapToBuild, {TapToBuildMatcher::RequestTicketRefill().Added()}),
          contexts_(contexts) {}

protected:
    bool Filter(TapToBuildEntity& request) override { return request.hasRequestTicketRefill(); }
    void Execute(Entities requests) override {
        for (const TapToBuildEntity& request : requests)
            refill(request.requestTicketRefill().Amount, request.requestTicketRefill().Price);
    }

private:
    void refill(int amount, int price) {
        TapToBuildContext& game = contexts_.tapToBuild;
        if (price < 1) return giveFreeTickets(game, amount);
        const auto& product = Configs::TapToBuildStore->FirstTimeTicketOfferIAPProduct;
        if (!tryPay(game, {HardCurrency, price, "shop", product ? product->name() : "",
                           Refusal::NotEnoughCashPopup}))
            return;
        ReceiveCurrency(game, Ticket, "ticket_refill", "ticket", amount);
        ShowFloatingText(contexts_, Localization::find("TapToBuild.Ticket.Purchased"), true);
    }

    Contexts& contexts_;
};

static bool isGiftOpen(TapToBuildContext& game) {
    return Configs::TapToBuild->TicketFeatureEnabled && !game.isTicketPopupFirstTimeSeen();
}

TicketFeature::TicketFeature(Contexts& contexts) {
    TapToBuildContext& game = contexts.tapToBuild;
    Add<TicketRefillSystem>(contexts);
    Add<StoredFlag>(game, TapToBuildMatcher::TicketPopupFirstTimeSeen(), GiftSeenKey);
    Add<StoredFlag>(game, TapToBuildMatcher::TicketOneTimeOfferSeen(), "TicketOneTimeOfferSeen");
    Add<LevelOfferSystem>(contexts, "TicketOneTimeOffer", [&game](int level) {
        if (!Configs::TapToBuild->TicketFeatureEnabled ||
            level < Configs::TapToBuild->OneTimeOfferUnlockLevel || !game.isTicketPopupFirstTimeSeen() ||
            game.isTicketOneTimeOfferSeen())
            return false;
        game.isTicketOneTimeOfferSeen(true);
        announcements().window([&game] { CreateModalPopup(game, OfferPopup); });
        return true;
    });
    Add<LevelOfferSystem>(contexts, "TicketFirstTimeOffer", [&game](int level) {
        if (!isGiftOpen(game) || level != Configs::TapToBuild->FirstTimeOfferUnlockLevel) return false;
        announcements().window([&game] {
            if (isGiftOpen(game)) CreateModalPopup(game, GiftPopup);  // a boost may have brought it meanwhile
        });
        return true;
    });
}

void offerFirstTicketsIfDue(TapToBuildContext& game) {
    if (isGiftOpen(game) && playerLevelOf(game) >= Configs::TapToBuild->TicketFeatureUnlockLevel)
        CreateGamePopup(game, GiftPopup);
}

void TicketOneTimeOfferIapProduct::give(Contexts& contexts) const {
    TapToBuildContext& game = contexts.tapToBuild;
    const ShopOneTimeTicketOfferData& offer = Configs::TapToBuildStore->OneTimeTicketShopOption;
    ReceiveCurrency(game, Ticket, "purchase", "ticket_one_time_offer", offer.TicketAmount);
    ReceiveCurrency(game, HardCurrency, "purchase", "ticket_one_time_offer", offer.HardCurrency);
    AnimateHardCurrency(game, 0);
}

// The gift is given as it is shown, and stored with the note of it, so a game that ends here has lost
// nothing.
void FreeSkipTicketsPopup::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    const int amount = Configs::TapToBuild->InitialOfferTicketAmount;
    RewardAmount->Text(format("x{0}", amount));
    onGuarded(*ConfirmButton, [this] { Close(); });
    if (mode().isTicketPopupFirstTimeSeen()) return;
    mode().isTicketPopupFirstTimeSeen(true);
    PlayerPrefs::SetBool(GiftSeenKey, true);
    giveFreeTickets(mode(), amount);
}

void FreeSkipTicketsPopup::OnDestroyed(GameEntity& entity) {
    if (isModeRunning()) ShowFloatingText(contexts(), Localization::find("TapToBuild.Ticket.Claimed"), true);
    ModalUiPopup::OnDestroyed(entity);
}

void TicketOneTimeOfferPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    const ScriptableTapToBuildStoreConfig& store = *Configs::TapToBuildStore;
    showPrice(*PriceLabel, store.FirstTimeTicketOfferIAPProduct);
    TicketAmount->Text(format("x{0}", store.OneTimeTicketShopOption.TicketAmount));
    HardCurrencyAmount->Text(format("x{0}", store.OneTimeTicketShopOption.HardCurrency));
    onGuarded(*BuyButton, [this] { buy(); });
}

Task<> TicketOneTimeOfferPopupView::buy() {
    co_await buyProduct(Configs::TapToBuildStore->FirstTimeTicketOfferIAPProduct, "special_offer_popup");
    Close();
}

bool TicketOneTimeOfferButtonView::isShown() const {
    return Configs::TapToBuild->TicketFeatureEnabled && mode().isTicketOneTimeOfferSeen();
}

void TicketOneTimeOfferButtonView::OnClick() { CreateGamePopup(mode(), OfferPopup); }

void ConsumeTicketConfirmationPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    RemainingTicketLabel->Text(ticketsLeftText(mode()));
    if (entity.hasTicketConfirmationPopupCallback())
        callback_ = entity.ticketConfirmationPopupCallback().Value;
    onGuarded(*TicketButton, [this] { answer(TicketConfirmationPopupResult::TicketSelected); });
    onGuarded(*AdButton, [this] { answer(TicketConfirmationPopupResult::RvSelected); });
}

void ConsumeTicketConfirmationPopupView::OnDestroyed(GameEntity& entity) {
    if (isModeRunning()) std::exchange(callback_, {})(TicketConfirmationPopupResult::Dismissed);
    ModalUiPopup::OnDestroyed(entity);
}

void ConsumeTicketConfirmationPopupView::answer(TicketConfirmationPopupResult result) {
    Close();
    std::exchange(callback_, {})(result);
}

}  // namespace TapToBuild
