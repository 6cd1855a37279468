/*
 * Drives the popups that end a level: a reward badge that hops in, a prize popup that is paid by
 * bar or by button, and a popup that sells a way on. The popup classes fix the order of steps and
 * leave amounts, wording and destinations to virtual methods. Both ways to be paid meet in
 * goOnPaid; both ways to go on, video and coins, meet in grant.
 */
#include "features/modes/shared/mode_popups.h"

#include "components/game.h"
#include "features/economy/coin_multiplier/multiplier_sweep.h"
#include "features/flow/limits/lives_recovery.h"
#include "features/flow/popups/snakes_left.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/level_lives_settings.h"
#include "framework/text/localization.h"

void ChallengeRewardUiView::Setup() {
    // An earlier hop still running would scale the badge up again after it was hidden.
    motion_.kill();
    Inside->object().localScale({});
}

void ChallengeRewardUiView::SetReward(std::int32_t amount) { RewardLabel->text(format("x{0}", amount)); }

void ChallengeRewardUiView::Show(std::function<void()> onComplete) {
    // Times are from the start of the sequence: growth runs from 0.2 to 0.7, which is Seconds,
    // while the hop rises until 0.4 and lands at 0.6.
    motion_ =
        TweenSequence(this)
            .insert(0.2f, Tween::scale(Inside->object(), 1, Seconds - 0.2f))
            .insert(0.2f, Tween::moveAnchored(Inside->object(), {0, 80}, 0.2f).onlyY().ease(Ease::OutQuad))
            .insert(0.4f, Tween::moveAnchored(Inside->object(), {0, 0}, 0.2f).onlyY().ease(Ease::InQuad));
    if (onComplete) motion_.whenCompleted(std::move(onComplete));
}

// --- won ---

void PrizePopupView::Link(Contexts& contexts, GameEntity& entity) {
    InteractiveCoinMultiplierService::CreateInteractiveCoinMultiplier(*Bar);
    LevelRewardPopupView::Link(contexts, entity);
    Subtitle->SetLocalizedText(SubtitleKey);
    Bar->Location = "level_end";
    Bar->SubLocation = barSubLocation();
    Bar->OnSuccess += [this] { goOnPaid(true); };
    Bar->OnCancel += [this] { goOnPaid(false); };
    // Exactly one of the two rows is shown, so there is one way to collect. The active state of
    // BarRow also tells enter whether to bring the bar in.
    const bool hasBar = InteractiveCoinMultiplierService::CheckMultiplierAvailable() && allowsBar();
    BarRow->object().active(hasBar);
    ButtonRow->object().active(!hasBar);
}

void PrizePopupView::OnDestroyed(GameEntity& entity) {
    Bar->Close();
    LevelRewardPopupView::OnDestroyed(entity);
}

void PrizePopupView::showReward() {
    Badge->SetReward(reward());
    Bar->CustomEndCurrency(reward());
}

void PrizePopupView::enter(TweenSequence& entrance) {
    constexpr float Fade = 0.5f;
    // With RevealAt at 0.4 the badge starts at 0.5 and stands at 1.2, and the controls can be used
    // from 1.8.
    const float badgeAt = RevealAt + 0.1f, revealed = badgeAt + ChallengeRewardUiView::Seconds;
    const float usableAt = revealed + 0.6f;
    const auto add = [&](const Ref<UiGroup>& part, float at, float seconds) {
        EntranceStep step;
        step.Part = part;
        step.At = at;
        step.Duration = seconds;
        step.UsableAt = usableAt;
        step.Rises = part != Flare;
        get<PopupEntrance>()->Add(entrance, step);
    };
    Coins->Hide(0, 0);
    Badge->Setup();
    entrance.callAt(std::min(RevealAt - 0.1f, 0.4f), [this] { Coins->Visible(true); });
    entrance.callAt(badgeAt, [this] { Badge->Show(); });
    add(Flare, badgeAt + 0.2f, 0.3f);
    add(ButtonRow, usableAt, Fade);
    if (!BarRow->object().active()) return;
    const float barAt = revealed + Configs::Coilvane->InteractiveCoinMultiplierAppearDelay;
    add(Bar->Group, barAt, Fade);
    entrance.callAt(barAt, [this] { Bar->FadeIn(Fade); });
    entrance.callAt(usableAt, [this] { Bar->Interactable(true); });
}

void PrizePopupView::AddListeners() {
    // The bar pays by itself, so collect is called for the button only.
    on(*ContinueButton, [this] {
        collect();
        goOnPaid(false);
    });
}

void PrizePopupView::goOnPaid(bool isMultiplied) {
    continueAfterFlight();
    whenPaid(isMultiplied);
}

// --- lost ---

GoOnPopupView::Refill GoOnPopupView::forVideo() {
    return {LevelService::GetLivesToRecoverWithRv(), LevelService::GetSecondsToRecoverWithRv()};
}

GoOnPopupView::Refill GoOnPopupView::forCoins() {
    return {LevelService::GetLivesToRecoverWithCoins(), LevelService::GetSecondsToRecoverWithCoins()};
}

void GoOnPopupView::Link(Contexts& contexts, GameEntity& entity) {
    ChoicePopupView::Link(contexts, entity);
    Title->SetStaticText(reasonOfLoss());
    Subtitle->SetStaticText(chanceInWords(bringsEnoughMoves()));
    RetryButton->Label->SetStaticText(offerOf(forVideo()));
    // The coin button is optional, but a layout that has it needs CoinsLabel as well.
    if (!RetryCoinsButton) return;
    RetryCoinsButton->object().active(Configs::LevelLives->RecoverLivesForCoinsEnabled);
    RetryCoinsButton->Label->SetStaticText(offerOf(forCoins()));
    CoinsLabel->text(toText(LevelService::GetLivesRecoveryCoinCost()));
}

void GoOnPopupView::AddListeners() {
    on(*ContinueButton, [this] { giveUp(); });
    // The refill is read when it is granted, not when the label was written.
    on(*RetryButton, [this] { settleForVideo(places().retry, [this] { grant(forVideo()); }); });
    if (!RetryCoinsButton) return;
    on(*RetryCoinsButton, [this] {
        LevelService::RecoverLivesWithCoins([this] { grant(forCoins()); }, places().spending,
                                            LevelService::CurrentLevelType());
    });
}

// The count of revives sets their price in coins.
void GoOnPopupView::grant(Refill refill) {
    settle();
    // Cleared before goOn, so that the override finds the level open again.
    game().isLevelComplete(false);
    goOn(refill);
    if (raisesPrice()) game().ReplaceRevivesUsed(game().revivesUsed().Value + 1);
    Close();
}

void GoOnPopupView::giveUp() {
    settle();
    whenGivenUp();
    // Leaving and closing wait in the callback, so the popup isn't closed before the advertisement
    // has been asked for.
    ShowInterstitial(*ContinueButton, places().giveUp, whileOpen([this] {
        leave();
        Close();
    }));
}
