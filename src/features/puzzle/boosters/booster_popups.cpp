/*
 * Fills and answers the two booster popups. Link reads the kind and amount from the entities and
 * hands them to present, which keeps them for the button. OnGet then grants the boosters in its
 * own way, and closeWithBoosters tells the slot that the rise was a purchase.
 */
#include "features/puzzle/boosters/booster_popups.h"

#include "components/game.h"
#include "features/economy/coins/currency.h"
#include "features/economy/store/store.h"
#include "framework/helpers/rich_text.h"
#include "framework/text/localization.h"
#include "ui/screens/game_ads.h"

void BoosterPopupView::present(BoosterType type, std::int32_t amount) {
    type_ = type;
    amount_ = amount;
    Icon->sprite(BoosterService::Icon(type));
    Title->SetLocalizedText(BoosterService::GetBoosterNameKey(type));
    Description->SetLocalizedText(BoosterService::GetBoosterDescriptionKey(type));
    Amount->SetStaticText(format("x{0}", amount));
}

void BoosterPopupView::closeWithBoosters() {
    // Set before the popup closes, because the slot looks at it when the bar is shown again.
    game().isBoosterJustBought(true);
    Close();
}

void BoosterUnlockPopupView::Link(Contexts& contexts, GameEntity& entity) {
    BoosterPopupView::Link(contexts, entity);
    // The same setting fills the count of a new player, so the popup shows what was there already.
    present(entity.boosterParameter().Value, Configs::Boosters->InitBoostersAmount);
}

// The slot hears of its count again, and lets the icon fly in.
void BoosterUnlockPopupView::OnGet(UiButtonBase&) {
    // The mark goes first: the slot reads and clears it when the count is reported.
    BoosterService::Inventory(type_).isBoosterClaimed(true);
    BoosterService::AddBoosters(type_, 0);
    closeWithBoosters();
}

void BoosterBuyMorePopupView::Link(Contexts& contexts, GameEntity& entity) {
    BoosterPopupView::Link(contexts, entity);
    present(board().boosterPopupTarget().Value, entity.boosterCostAndAmount().Amount);
    cost_ = entity.boosterCostAndAmount().Cost;
    // The sign of the price chooses the label here and the way of paying in OnGet, so both must
    // use the same test.
    GetButton->Label->SetStaticText(cost_ > 0 ? RichTextUtils::GetCoinText(cost_)
                                              : RichTextUtils::GetRvText(Localization::BoosterBuyRV()));
}

void BoosterBuyMorePopupView::OnGet(UiButtonBase&) {
    if (cost_ > 0)
        buyWithCoins();
    else if (!Configs::Boosters->BoostersForCoinsEnabled)
        buyWithVideo();
}

void BoosterBuyMorePopupView::buyWithCoins() {
    // Without enough coins the store opens, nothing is given, and the popup keeps its listeners
    // for another try.
    if (!CurrencyService::TryTakeGoldCurrency(cost_)) return OpenStore();
    // Taken off before the boosters are added, so that a second tap during the closing can't buy
    // again.
    RemoveListeners();
    BoosterService::AddBoosters(type_, amount_);
    closeWithBoosters();
}

// A video that was watched pays, also when the popup is gone by then.
void BoosterBuyMorePopupView::buyWithVideo() {
    const auto give = [self = Ref<BoosterBuyMorePopupView>(this), type = type_, amount = amount_] {
        BoosterService::AddBoosters(type, amount);
        // A popup that is on its way out already must not be closed twice.
        if (self && !self->isClosing()) self->closeWithBoosters();
    };
    ShowRewardedVideo(*GetButton, {"booster", "buy", ""}, give);
}
