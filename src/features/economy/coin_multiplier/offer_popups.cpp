/*
 * Sells the multiplier and its upgrade through two popups on a common base, and runs the two
 * buttons that reopen them. The base shows the price of whatever product() names, starts the
 * purchase and closes after a success; isBuying_ ties the shop's general answers to the popup that
 * asked. The buttons keep no record of the offer themselves: they listen to the game context and
 * work out from it afresh whether to show.
 */
#include "features/economy/coin_multiplier/offer_popups.h"

#include "engine/scene/delayed_call.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/economy/coin_multiplier/multiplier_bar.h"
#include "features/economy/coin_multiplier/multiplier_offers.h"
#include "framework/helpers/time_helpers.h"
#include "framework/services/oskeln_service.h"
#include "framework/text/localization.h"
#include "ui/controls/price_text.h"

void PurchasePopupView::Link(Contexts& contexts, GameEntity& entity) {
    constexpr float FoldedHeight = 350;
    ModalUiPopup::Link(contexts, entity);
    entity.AddAnyPurchaseSuccessfulListener(*this);
    entity.AddAnyPurchaseFailedListener(*this);
    showPrice(*PurchaseButton->Label, product());
    const Vector2 size = Panel->sizeDelta();
    // Only the height unfolds, from 350 to the panel's own, which is why the size is read first.
    Tween::resize(Panel, size, 0.5f).from(Vector2{size.x, FoldedHeight});
    Entrance->Play();
}

void PurchasePopupView::AddListeners() { PurchaseButton->AddClickListener({this, &PurchasePopupView::buy}); }

void PurchasePopupView::buy(UiButtonBase&) {
    // Set before the shop is called, so that further taps do nothing until a failure clears it.
    // After a success it stays set, which bars a second purchase while the popup waits to close.
    if (std::exchange(isBuying_, true)) return;
    OskelnService::Instance().Iap->PurchaseProduct(product(), "in_game_ui");
}

void PurchasePopupView::OnAnyPurchaseSuccessful(GameEntity&) {
    // The listener hears of any success, and one that this popup didn't ask for mustn't close it.
    if (!isBuying_) return;
    Cheer->play();
    callLater(this, 0.6f, [this] { Close(); }).realTime();
}

// --- the multiplier ---

void OfferCoinMultiplierIapPopUpView::Link(Contexts& contexts, GameEntity& entity) {
    PurchasePopupView::Link(contexts, entity);
    ContentLabel->Text(
        Localization::CoinMultiplierIapMultiplierPopUpContentPermanent(CoinMultiplier::word("Loud")));
    Factor->text(format("x{0}", Configs::Coilvane->CoinMultiplierFactor));
    pulse_ = Tween::punchScale(PurchaseButton, One * 0.05f, 0.8f, 1).ease(Ease::InOutQuad).yoyo();
}

std::shared_ptr<ScriptableIapItem> OfferCoinMultiplierIapPopUpView::product() const {
    return Configs::Coilvane->CoinMultiplayerProduct;
}

void OfferCoinMultiplierIapPopUpView::buy(UiButtonBase& button) {
    pulse_.kill();
    // A pulse stopped midway leaves the button off its true size. Nothing starts it again in this
    // popup, even if the purchase fails.
    button.object().localScale(One);
    PurchasePopupView::buy(button);
}

void CoinMultiplierOfferButton::whenCreated() {
    Button->AddClickListener([](UiButtonBase&) { openCoinMultiplierOffer(); });
}

void CoinMultiplierOfferButton::whenEnabled() {
    GameEntity& listener = listener_.create(game());
    listener.AddAnyCoinMultiplierEnabledListener(*this);
    listener.AddAnyCurrentLevelListener(*this);
    listener.AddAnyCoinMultiplierOfferTimeoutListener(*this);
    // The listeners tell only of changes, so what happened while the button was disabled has to be
    // read here.
    update();
}

// "2d 5h". Where a day lasts a minute, its seconds stand for the hours.
static std::string daysAndHours(float seconds) {
    // With a day of 86400 seconds, 190800 give 2 days and 18000 seconds over, which at 3600 an
    // hour are 5. With a day of 60, 125 seconds give 2 and 5 as well.
    const float day = offerDay(), hour = day > 3600 ? 3600 : 1;
    return formatTime("{0}d {1}h", int(seconds / day), int(std::fmod(seconds, day) / hour));
}

void CoinMultiplierOfferButton::update() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    const bool expires = config.CanCoinMultiplierOfferExpire && game().hasCoinMultiplierOfferTimeout();
    const float left = expires ? game().coinMultiplierOfferTimeout().Value : 0;
    // An offer that can't expire has left at 0, so the time counts only where expires is set. The
    // level must be known before it is compared, hence hasCurrentLevel comes first.
    const bool isOpen = config.IsCoinMultiplierEnabled && game().isCoinPopUpOffered() &&
                        !game().isCoinMultiplierEnabled() && (!expires || left > 0) &&
                        game().hasCurrentLevel() &&
                        game().currentLevel().Value >= config.CoinMultiplierLevelOffer;
    Button->object().active(isOpen);
    if (!isOpen) return;
    ButtonLabel->Text(
        Localization::CoinMultiplierIapMultiplierPopUpButtonLabel(CoinMultiplier::word("Verb")));
    TimeOutLabel->object().active(expires);
    TimeOutLabel->Text(daysAndHours(left));
}

// --- the upgrade ---

void CoinMultiplierUpgradePopupUiView::Link(Contexts& contexts, GameEntity& entity) {
    PurchasePopupView::Link(contexts, entity);
    // This wakes MultiplierUpgradeOfferButton, which from now on shows as long as the upgrade is
    // for sale.
    game().isCoinMultiplierUpgradeOfferShown(true);
    const std::vector<float>& multipliers = *game().coinMultiplierUpgradeMultipliers().Value;
    for (std::size_t i = 0; i < std::min(Labels.size(), multipliers.size()); ++i)
        Labels[i]->text(format("x{0}", multipliers[i]));
    UpgradedLabel->text(format("x{0}", multipliers[InteractiveCoinMultiplierView::UpgradedPlace]));
    Tween::scale(UpgradeIcon, 1.5f, UpgradeIconScaleTime).ease(UpgradeIconScaleEase).loops();
    Tween::scale(UpgradedPiece, 1, 0.5f).from(Vector3()).delay(0.35f).ease(Ease::OutBounce);
}

std::shared_ptr<ScriptableIapItem> CoinMultiplierUpgradePopupUiView::product() const {
    return CoinMultiplierUpgradeService::GetIAPProduct();
}

void MultiplierUpgradeOfferButton::whenCreated() {
    Button->AddClickListener([](UiButtonBase&) { CoinMultiplierUpgradeService::CreateOfferPopup(); });
}

void MultiplierUpgradeOfferButton::whenEnabled() {
    GameEntity& listener = listener_.create(game());
    listener.AddAnyCoinMultiplierUpgradedListener(*this);
    listener.AddAnyCoinMultiplierUpgradeOfferShownListener(*this);
    update();
}

void MultiplierUpgradeOfferButton::update() {
    Button->object().active(game().isCoinMultiplierUpgradeOfferShown() &&
                            CoinMultiplierUpgradeService::isForSale());
}
