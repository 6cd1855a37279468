/*
 * Gives out tickets for requests, as a one-time gift and with a purchased offer, and asks the
 * player whether to spend one. Two stored flags put the gift before the offer: the gift popup sets
 * the first as it pays, and the offer waits for that one and sets its own when its window's turn
 * comes. Conditions may change while a window is queued, so the gift's are read again before it
 * opens. The confirmation popup takes a callback from its entity and hands the result to it.
 */
#include "taptobuild/currency/tickets.h"

#include "framework/text/localization.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/store/level_offer.h"
#include "taptobuild/store/store_config.h"
#include "taptobuild/ui/announcements.h"
#include "taptobuild/ui/floating_texts.h"
#include "ui/controls/price_text.h"

namespace TapToBuild {

using enum TapToBuildCurrencyType;

static constexpr const char* GiftPopup = "FreeSkipTicketsPopup";
static constexpr const char* OfferPopup = "TicketOneTimeOfferPopupView";

static void giveFreeTickets(int amount) {
    ReceiveCurrency(Ticket, "ticket_refill", "initial_ticket", amount);
}

namespace {

struct TicketRefillSystem final : ReactiveSystem<TapToBuildEntity> {
    TicketRefillSystem() : ReactiveSystem(mode(), {TapToBuildMatcher::RequestTicketRefill().Added()}) {}

    void Execute(Entities requests) override {
        for (const TapToBuildEntity& request : requests)
            refill(request.requestTicketRefill().Amount, request.requestTicketRefill().Price);
    }

private:
    void refill(int amount, int price) {
        // A price below 1 makes the request a gift, without payment or floating text. Otherwise
        // the tickets follow only after tryPay has succeeded.
        if (price < 1) return giveFreeTickets(amount);
        const auto& product = Configs::TapToBuildStore->FirstTimeTicketOfferIAPProduct;
        if (!tryPay(
                {HardCurrency, price, "shop", product ? product->name() : "", Refusal::NotEnoughCashPopup}))
            return;
        ReceiveCurrency(Ticket, "ticket_refill", "ticket", amount);
        ShowFloatingText(Localization::find("TapToBuild.Ticket.Purchased"), true);
    }
};

}  // namespace

static bool isGiftOpen() {
    return Configs::TapToBuild->TicketFeatureEnabled && !mode().isTicketPopupFirstTimeSeen();
}

TicketFeature::TicketFeature() {
    Add<TicketRefillSystem>();
    Add<StoredValue>(mode(), TapToBuildMatcher::TicketPopupFirstTimeSeen(), "TicketPopupFirstTimeSeen");
    Add<StoredValue>(mode(), TapToBuildMatcher::TicketOneTimeOfferSeen(), "TicketOneTimeOfferSeen");
    Add<LevelOfferSystem>("TicketOneTimeOffer", [](int level) {
        // Holds from the unlock level upwards, so a player who got the gift late can still get the
        // offer, while the gift below needs one exact level. With both set to 5, level 7 passes
        // here but not there.
        if (!Configs::TapToBuild->TicketFeatureEnabled ||
            level < Configs::TapToBuild->OneTimeOfferUnlockLevel || !mode().isTicketPopupFirstTimeSeen() ||
            mode().isTicketOneTimeOfferSeen())
            return false;
        announcements().window([] {
            mode().isTicketOneTimeOfferSeen(true);  // not earlier: this also shows the button
            // If the store isn't ready the popup is skipped, but the flag stays set: the offer
            // isn't announced again and is reached by its button.
            if (OskelnIapService::IsInitialized()) CreateModalPopup(OfferPopup);
        });
        return true;
    });
    Add<LevelOfferSystem>("TicketFirstTimeOffer", [](int level) {
        if (!isGiftOpen() || level != Configs::TapToBuild->FirstTimeOfferUnlockLevel) return false;
        announcements().window([] {
            if (isGiftOpen()) CreateModalPopup(GiftPopup);  // a boost may have brought it meanwhile
        });
        return true;
    });
}

// Catches players who are past the exact level of the queued gift, since any level from
// TicketFeatureUnlockLevel on will do. Once the gift popup has set its flag, this does nothing.
void offerFirstTicketsIfDue() {
    if (isGiftOpen() && playerLevel() >= Configs::TapToBuild->TicketFeatureUnlockLevel)
        CreateGamePopup(GiftPopup);
}

void TicketOneTimeOfferIapProduct::give() const {
    const ShopOneTimeTicketOfferData& offer = Configs::TapToBuildStore->OneTimeTicketShopOption;
    ReceiveCurrency(Ticket, "purchase", "ticket_one_time_offer", offer.TicketAmount);
    ReceiveCurrency(HardCurrency, "purchase", "ticket_one_time_offer", offer.HardCurrency);
    AnimateHardCurrency(0);
}

// The gift is given as it is shown, and stored with the note of it, so a game that ends here has lost
// nothing.
void FreeSkipTicketsPopup::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    const int amount = Configs::TapToBuild->InitialOfferTicketAmount;
    RewardAmount->Text(format("x{0}", amount));
    on(*ConfirmButton, [this] { Close(); });
    // The flag keeps the payment to one: a further popup of this kind only shows the amount.
    // Setting it also closes isGiftOpen() for a window that is still queued.
    if (mode().isTicketPopupFirstTimeSeen()) return;
    mode().isTicketPopupFirstTimeSeen(true);
    giveFreeTickets(amount);
}

void FreeSkipTicketsPopup::OnDestroyed(GameEntity& entity) {
    if (isModeRunning()) ShowFloatingText(Localization::find("TapToBuild.Ticket.Claimed"), true);
    ModalUiPopup::OnDestroyed(entity);
}

void TicketOneTimeOfferPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    const ScriptableTapToBuildStoreConfig& store = *Configs::TapToBuildStore;
    showPrice(*PriceLabel, store.FirstTimeTicketOfferIAPProduct);
    // These amounts come from the shop option that TicketOneTimeOfferIapProduct::give() pays out,
    // so label and grant change together.
    TicketAmount->Text(format("x{0}", store.OneTimeTicketShopOption.TicketAmount));
    HardCurrencyAmount->Text(format("x{0}", store.OneTimeTicketShopOption.HardCurrency));
    on(*BuyButton, [this] { buy(); });
}

Task<> TicketOneTimeOfferPopupView::buy() {
    co_await buyProduct(Configs::TapToBuildStore->FirstTimeTicketOfferIAPProduct, "special_offer_popup");
    Close();
}

bool TicketOneTimeOfferButtonView::isShown() const {
    return Configs::TapToBuild->TicketFeatureEnabled && mode().isTicketOneTimeOfferSeen();
}

void TicketOneTimeOfferButtonView::OnClick() { CreateGamePopup(OfferPopup); }

void ConsumeTicketConfirmationPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    RemainingTicketLabel->Text(ticketsLeftText());
    if (entity.hasTicketConfirmationPopupCallback())
        callback_ = entity.ticketConfirmationPopupCallback().Value;
    on(*TicketButton, [this] { answer(TicketConfirmationPopupResult::TicketSelected); });
    on(*AdButton, [this] { answer(TicketConfirmationPopupResult::RvSelected); });
}

void ConsumeTicketConfirmationPopupView::OnDestroyed(GameEntity& entity) {
    // After a button's answer callback_ is already empty, so this is for a popup closed without
    // one. Once the mode has stopped, no answer is sent.
    if (isModeRunning()) std::exchange(callback_, {})(TicketConfirmationPopupResult::Dismissed);
    ModalUiPopup::OnDestroyed(entity);
}

void ConsumeTicketConfirmationPopupView::answer(TicketConfirmationPopupResult result) {
    // Needs Close() to return before OnDestroyed() runs, or Dismissed would take the callback
    // ahead of the player's choice.
    Close();
    std::exchange(callback_, {})(result);
}

}  // namespace TapToBuild
