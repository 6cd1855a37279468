/*
 * Fills the season's popups with the pass they belong to and passes purchases on to the store. The
 * introduction, the offers and the thanks look up their pass while they are linked and do less
 * when there is none. Linking has to come before the listeners are added, since the offers attach
 * their purchase button only if a pass was found. What was bought is given by the product, not by
 * the popup, which merely waits for the result to decide about its button.
 */
#include "features/meta/battle_pass/battle_pass_popups.h"

#include "components/game.h"
#include "features/meta/battle_pass/battle_pass_service.h"
#include "features/shared/skins/skin_service.h"
#include "framework/services/oskeln_service.h"
#include "framework/text/localization.h"
#include "ui/controls/price_text.h"
#include "ui/modal/go_back.h"
#include "ui/modal/modal_service.h"

// The button is deaf until the store has answered, and stays so once it has sold.
static Task<> buy(Ref<UiButtonBase> button, std::shared_ptr<ScriptableIapItem> product,
                  std::string entryPoint) {
    // Product and entry point are taken by value because the caller goes on at the first wait, and
    // its own arguments may be gone. Without a shop the button is left as it was.
    const auto shop = OskelnService::Instance().Iap;
    if (!shop) co_return;
    // Set before the wait, so that a second click can't start another purchase while the first is
    // pending.
    button->IsInteractable = false;
    const TransactionResult result =
        co_await shop->PurchaseProduct(std::move(product), std::move(entryPoint));
    // The popup may have been closed while the store was busy, so the reference is tested again. A
    // failed purchase frees the button for another try.
    if (button) button->IsInteractable = !result.Success;
}

void BattlePassIntroPopup::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    pass_ = bridgedPass(entity, type().name);
}

void BattlePassIntroPopup::AddListeners() {
    ContinueButton->AddClickListener([this](UiButtonBase&) {
        // Without a pass the button still closes the popup, so the player isn't held in it.
        if (pass_) BattlePassService::ShowMainScreen(*pass_, "intro_popup");
        Close();
    });
}

// --- all rewards at once ---

void BattlePassOfferItemView::SetData(std::shared_ptr<Sprite> sprite, std::string count) {
    // The base must be named, because this overload hides the one with a single argument.
    BattlePassOfferSkinView::SetData(std::move(sprite));
    Count->text(std::move(count));
}

void BattlePassOfferPopup::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    pass_ = bridgedPass(entity, "BattlePassOfferView");
    if (!pass_) return;
    Countdown->Setup(*pass_);
    showLockedRewards();
    showPrice(*PurchaseButton->Label, themeOf(*pass_).GetAllRewardsIapProduct);
    // Read once, so that exactly one of the two panels is shown. Linking the popup is enough to
    // mark the last chance as seen, and that mark is among the saved values.
    const bool isLastChance = pass_->isBattlePassLastChance();
    if (isLastChance) pass_->isBattlePassLastChanceSeen(true);
    CountdownPanel->active(!isLastChance);
    LastChancePanel->active(isLastChance);
}

// Coins are added up; whatever else is still locked stands beside them.
void BattlePassOfferPopup::showLockedRewards() {
    constexpr const char* WithoutConfiguration = "+550";
    // Without the coins asset, coin rewards can't be told from others, so a fixed text is shown
    // and no items are listed.
    if (!CoinsConfiguration) return GoldRewardLabel->SetStaticText(WithoutConfiguration);
    std::int32_t coins = 0;
    for (BattlePassEntity* reward : BattlePassService::GetBattlePassNonEmptyRewards(idOf(*pass_))) {
        // Only rewards that the player can't have yet speak for the offer. Coins of 100 and 50
        // that are locked and 200 that are claimable give "+150".
        if (stateOf(*reward) != RewardState::Locked) continue;
        // A reward that is neither coins nor has a sprite is left out. CountText is a format that
        // takes the quantity.
        const InitializeBattlePassRewardData shown = BattlePassService::GetInitializeRewardData(*reward);
        if (shown.Type == CoinsConfiguration->name())
            coins += shown.Quantity;
        else if (shown.Sprite)
            ItemTemplate.instantiate(ItemContainer.get())
                .SetData(shown.Sprite, format(shown.CountText, shown.Quantity));
    }
    GoldRewardLabel->SetStaticText(format("+{0}", coins));
    // Hides the whole coin panel when there is nothing to add up, so that no "+0" is seen.
    GoldRewardLabel->object().parent()->active(coins > 0);
}

void BattlePassOfferPopup::AddListeners() {
    // OnClickOnPurchase uses the pass without a test and relies on this one.
    if (pass_) PurchaseButton->AddClickListener({this, &BattlePassOfferPopup::OnClickOnPurchase});
}

void BattlePassOfferPopup::OnClickOnPurchase(UiButtonBase& button) {
    // Must be set before the purchase starts: the product looks at this mark when it delivers, and
    // shows the thanks only if it is there.
    pass_->isDisplayBattlePassIapPopup(true);
    buy(&button, themeOf(*pass_).GetAllRewardsIapProduct,
        pass_->isBattlePassLastChance() ? "battle_pass_offer_last_offer" : "battle_pass_offer_iap_getall");
}

// --- the booster ---

void BattlePassTokensBoosterPopup::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    pass_ = bridgedPass(entity, type().name);
    if (!pass_) return;
    const IBattlePassConfig& config = configOf(*pass_);
    Countdown->Setup(*pass_);
    // Feeds the countdown's listener by hand with the full duration, as no booster need be running
    // while one is offered.
    Countdown->OnAnyBattlePassTokensBoosterCountdown(*pass_, config.TokensBoosterDurationSeconds);
    BoosterTag->Setup(*pass_);
    // The floating divisor keeps parts of hours: 5400 seconds become 1.5, where an integer one
    // would give 1.
    Description->SetStaticText(format(Localization::find(Description->LocalizeTextKey()),
                                      config.TokensBoosterDurationSeconds / 3600.0,
                                      config.boosterMultiplier()));
    showPrice(*BuyButton->Label, themeOf(*pass_).TokensBoosterIapProduct);
}

void BattlePassTokensBoosterPopup::AddListeners() {
    if (!pass_) return;
    BuyButton->AddClickListener([this](UiButtonBase& button) {
        buy(&button, themeOf(*pass_).TokensBoosterIapProduct, "battle_pass_iap_tokens_booster");
    });
}

// --- after a purchase ---

void BattlePassIapSuccessPopup::Link(Contexts& contexts, GameEntity& entity) {
    ModalZunderView::Link(contexts, entity);
    // Button and back key are set up before the pass is looked for, so the popup can be dismissed
    // even when there is none and the animation is skipped.
    PlayButton->AddClickListener([this](UiButtonBase&) { dismiss(); });
    takeBackKey(app(), {this, &BattlePassIapSuccessPopup::dismiss});
    if (!bridgedPass(entity, type().name)) return;
    TweenSequence growing(this);
    // The steps run one after the other. With the default times and three elements, the particles
    // start after 0.5 + 3 * 0.5 = 2 seconds.
    growing.interval(TweenDelay);
    for (const Ref<SceneObject>& element : Elements) {
        // One number taken from x serves all axes, so the elements are expected to be scaled
        // evenly.
        const float grown = element->localScale().x * TweenElementScaleMulti;
        growing.append(Tween::scale(element, grown, TweenElementSpeed).ease(TweenCurve));
    }
    growing.call([this] { Particles->play(); });
}

void BattlePassIapSuccessPopup::Unlink() {
    // Names the same object and method as takeBackKey in Link, so that the back key no longer
    // leads to this popup.
    returnBackKey(app(), {this, &BattlePassIapSuccessPopup::dismiss});
    ModalZunderView::Unlink();
    PlayButton->RemoveAllClickListeners();
}

void BattlePassIapSuccessPopup::dismiss() { ModalService::Instance().CloseAllPopups(); }

// --- a skin was won ---

void BattlePassSkinUnlockedPopup::claim(const std::string& skinId) {
    // The id must be that of a known skin, as the result of the search is dereferenced directly.
    SkinService::grant(*SkinService::find(skinId), SkinSelectionMethod::Manual);
    Explanation->object().active(false);
    rejoice();
}
