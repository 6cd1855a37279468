/*
 * Runs the gift from the closed box to the payment. A click on the claim button draws the amount,
 * hands it to the multiplier bar and starts the opening animation. The bar becomes usable at the
 * end of that sequence, and its result leads to RewardGiven, which counts the gift and closes the
 * popup.
 */
#include "features/meta/daily_gift/daily_gift_popup.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "engine/scene/delayed_call.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/economy/coin_multiplier/multiplier_sweep.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/audio/audio.h"
#include "framework/helpers/assets.h"
#include "framework/helpers/random_service.h"
#include "framework/helpers/rich_text.h"
#include "framework/text/localization.h"

void DailyGiftPopupUiView::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    Reward->alpha(0);
    Coins->Hide(0, 0);
    InteractiveCoinMultiplierService::CreateInteractiveCoinMultiplier(*Multiplier);
    Multiplier->Location = "daily_gift";
    Multiplier->OnSuccess += {this, &DailyGiftPopupUiView::RewardGiven};
    // Declining the multiplier ends in the same place as winning it, so the gift counts as taken
    // either way.
    Multiplier->OnCancel += {this, &DailyGiftPopupUiView::RewardGiven};
}

void DailyGiftPopupUiView::OnDestroyed(GameEntity& entity) {
    Multiplier->Close();
    ModalUiPopup::OnDestroyed(entity);
}

// Also after another popup has lain over this one.
void DailyGiftPopupUiView::AddListeners() {
    // Listeners can be added again after a claim, and without this test a second click would draw
    // a second gift.
    if (!isClaimed_) ClaimButton->AddClickListener({this, &DailyGiftPopupUiView::OnClaimButton});
}

void DailyGiftPopupUiView::OnClaimButton(UiButtonBase&) {
    isClaimed_ = true;
    RemoveListeners();
    ClaimGroup->catchesTouches(false);
    Tween::fade(ClaimGroup, 0, 0.35f);
    fillBox();
    openBox();
}

void DailyGiftPopupUiView::fillBox() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    // At least 1 goes into the multiplier, even if the config allows 0 or less.
    const std::int32_t coins = CoinMultiplier::Apply(
        std::max(RandomService::Game.integer(config.DailyGiftMin, config.DailyGiftMax), 1));
    RewardLabel->SetStaticText(
        Localization::DailyGiftReward(RichTextUtils::GetCoinText(RichTextUtils::GetSignedNumber(coins))));
    Multiplier->CustomEndCurrency(coins);
}

void DailyGiftPopupUiView::openBox() {
    // The box fades from 2.3 s, the reward appears from 2.7 s, and the bar takes touches from 2.95
    // s. Each time builds on the one before, so a longer opening moves them all.
    constexpr float Opened = 2.3f, Shown = Opened + 0.4f, Offered = Shown + 0.25f, Fade = 0.5f;  // seconds
    GiftAnimator->trigger("Open");
    TweenSequence(this)
        .callAt(Opened, [] { CreateGameAudio(audio(), Assets::Load<SoundAsset>("reward")); })
        .insert(Opened, Tween::fade(GiftContainer, 0, Fade))
        .insert(Shown, Tween::fade(Reward, 1, Fade))
        .callAt(Offered,
                [this] {
                    Coins->Show(Fade, 0);
                    Multiplier->FadeIn(Fade);
                    Multiplier->Interactable(true);
                })
        .realTime();
}

// It stays until the coins have landed.
void DailyGiftPopupUiView::RewardGiven() {
    // The only place here that counts a gift: a popup that goes away earlier leaves the count as
    // it was.
    board().ReplaceDailyGiftClaimCount(board().dailyGiftClaimCount().Value + 1);
    callLater(this, 2, [this] { Close(); }).realTime();
}
