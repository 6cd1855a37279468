/*
 * Shows one challenge as a card and passes its buttons on to ChallengeFlow. A cell picks the card
 * that fits the challenge's type and calls Setup, which ties the card to a row and difficulty and
 * listens to that entity; ClearData undoes this. The entity is looked up through challenge() at
 * each use and may be null. The wallet is listened to for the card's whole life, the challenge
 * only between Setup and ClearData.
 */
#include "features/modes/challenges/challenge_card.h"

#include "engine/base/format.h"
#include "engine/core/asset_library.h"
#include "engine/scene/template.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/economy/coins/currency.h"
#include "features/economy/store/store.h"
#include "features/modes/challenges/challenge_config.h"
#include "features/modes/challenges/challenge_flow.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/modes/shared/level_clock.h"
#include "framework/saving/wallet.h"
#include "framework/text/localization.h"

// A screen that is on its way in or out silences it all the same.
void UiButtonWithTooltip::OnPointerClick(const PointerEvent&) {
    if (hears()) InvokeButtonClick();
}

void ChallengeUi::SetState(ChallengeState state) {
    // A part may be listed under several states. If one belongs to both Unlocked and Failed, the
    // Failed entry would switch it off again in state Unlocked, so the answer comes from all the
    // entries and not from the one at hand.
    const auto isShown = [&](const Ref<SceneObject>& part) {
        return std::ranges::any_of(StateConfigs, [&](const ChallengeStateConfig& config) {
            return config.State == state && std::ranges::count(config.Objects, part) > 0;
        });
    };
    for (const ChallengeStateConfig& config : StateConfigs) {
        for (const Ref<SceneObject>& part : config.Objects) part->active(isShown(part));
        if (config.State != state) continue;
        for (const Ref<Graphic>& image : ColoredImages) image->color(config.Color);
    }
}

// --- the card ---

void ChallengeUiView::whenCreated() {
    // The listeners are added once, while the card may change its challenge many times, so the
    // challenge is looked up at the click.
    const auto starts = [this](UiButtonBase& button, void (*start)(const GameEntity&)) {
        button.AddClickListener([this, start](UiButtonBase&) {
            if (challenge()) start(*challenge());
        });
    };
    starts(*Ui->PlayButton, ChallengeFlow::play);
    starts(*Ui->PlayAgainButton, ChallengeFlow::playAgain);
    starts(*Ui->RetryButton, ChallengeFlow::retry);
    Ui->UnlockButton->AddClickListener({this, &ChallengeUiView::UnlockButtonClicked});
    Wallet::Instance().OnBalanceChanged += {this, &ChallengeUiView::OnBalanceChanged};
}

void ChallengeUiView::whenDestroyed() {
    ClearData();
    Wallet::Instance().OnBalanceChanged -= {this, &ChallengeUiView::OnBalanceChanged};
}

// Null before Setup, after ClearData, or when the service finds no such challenge.
GameEntity* ChallengeUiView::challenge() const {
    return row_ ? ChallengesService::find(*row_, difficulty_) : nullptr;
}

void ChallengeUiView::Setup(Contexts&, GameEntity& challenge) {
    // A card is used again for other challenges; without this it would go on hearing the earlier
    // one.
    ClearData();
    row_ = challenge.challengeLevel().Value;
    difficulty_ = challenge.challengeLevel().Difficulty;
    challenge.AddChallengeStateListener(*this);
    challenge.AddChallengeRewardClaimedListener(*this);
    challenge.AddChallengeRewardClaimedRemovedListener(*this);
    challenge.AddChallengeScoreListener(*this);
    challenge.AddHardChallengeScoreListener(*this);

    for (const Ref<SceneObject>& icon : Ui->LifeIcons) icon->active(Configs::Challenge->LivesEnabled);
    for (const Ref<SceneObject>& icon : Ui->AdIcons) icon->active(!Configs::Challenge->LivesEnabled);
    // Rows count from 0, the label from 1.
    Ui->ChallengeLevelLabel->text(toText(*row_ + 1));
    Ui->UnlockCostsLabel->text(toText(challenge.challengeCosts().Value));
    Ui->UnavailableLabel->text(
        Localization::ChallengeScreenButtonUnavailable(toText(challenge.challengeUnlockLevel().Value)));
    refresh();
}

void ChallengeUiView::ClearData() {
    // Has to be fetched before row_ is reset, because challenge() finds it by that row.
    GameEntity* shown = challenge();
    row_.reset();
    // The five listeners are added and removed together, so the first one stands for them all.
    if (!shown || !shown->hasChallengeStateListener()) return;
    shown->RemoveChallengeStateListener(*this);
    shown->RemoveChallengeRewardClaimedListener(*this);
    shown->RemoveChallengeRewardClaimedRemovedListener(*this);
    shown->RemoveChallengeScoreListener(*this);
    shown->RemoveHardChallengeScoreListener(*this);
}

void ChallengeUiView::refresh() {
    const GameEntity* shown = challenge();
    if (!shown) return;
    Ui->SetState(shown->challengeState().Value);
    for (const Ref<TextBox>& label : Ui->RewardAmount)
        label->text(toText(CoinMultiplier::Apply(shown->challengeReward().Value)));
    Ui->ReplayRewardAmountLabel->text(toText(ChallengesService::rewardOf(*shown)));
    UpdateUnlockInteractable(*shown);
    showScore(*shown);
}

void ChallengeUiView::OnBalanceChanged(const std::string& currency, std::int32_t) {
    if (currency == CurrencyService::GoldCurrencyId && challenge()) UpdateUnlockInteractable(*challenge());
}

// The first two show the newcomer what to do.
void ChallengeUiView::UpdateUnlockInteractable(const GameEntity& challenge) {
    const bool canBuy = ChallengesService::IsChallengeAffordable(challenge.challengeCosts().Value);
    // Applies to rows 0 and 1 of the normal difficulty, while they are available and can be paid
    // for.
    const bool pulses = canBuy && difficulty_ == ChallengeDifficulty::Normal && *row_ < 2 &&
                        challenge.challengeState().Value == ChallengeState::Available;
    Ui->UnlockButton->IsEnabled(canBuy);
    // Leaves a running pulse alone, or each change of the balance would start it afresh.
    if (pulses == pulse_.isActive()) return;
    pulse_.kill();
    // A pulse that is killed midway leaves the button at some size in between, such as 1.03.
    Ui->UnlockButton->object().localScale(One);
    if (pulses) pulse_ = Tween::scale(Ui->UnlockButton, Vector3{1.05f, 1.07f, 1}, 0.8f).yoyo();
}

// With enough coins this only flags the challenge for unlocking and repaints nothing itself.
// Otherwise the store opens, or, where it is disabled, a tooltip explains, provided that somebody
// listens for it.
void ChallengeUiView::UnlockButtonClicked(UiButtonBase&) {
    GameEntity* shown = challenge();
    if (!shown) return;
    if (ChallengesService::IsChallengeAffordable(shown->challengeCosts().Value))
        shown->isChallengeUnlock(true);
    else if (Configs::Coilvane->StoreEnabled)
        OpenStore();
    else if (OnShowTooltip)
        OnShowTooltip(*Ui->TooltipPosition, Localization::ChallengeScreenAvailableTooltip());
}

// --- best results ---

static std::string movesText(std::int32_t moves) {
    return Localization::ChallengeScreenCompletedScoreMoves(toText(moves));
}
static std::string timeText(std::int32_t seconds) {
    return Localization::ChallengeScreenCompletedScoreTime(minutesAndSeconds(seconds));
}

void ChallengeUiViewMoves::showScore(const GameEntity& challenge) {
    if (challenge.hasChallengeScore()) Ui->ScoreLabel->text(movesText(challenge.challengeScore().Value));
}

void ChallengeUiViewTime::showScore(const GameEntity& challenge) {
    if (challenge.hasChallengeScore()) Ui->ScoreLabel->text(timeText(challenge.challengeScore().Value));
}

void ChallengeUiViewMovesAndTime::showScore(const GameEntity& challenge) {
    if (!challenge.hasHardChallengeScore()) return;
    const HardChallengeScoreComponent& best = challenge.hardChallengeScore();
    Ui->ScoreLabel->text(movesText(best.Moves));
    if (!Ui->HardScoreLabel) return;
    // The time appears only beside a full result: 12 moves with a time of 0 show the moves alone.
    Ui->HardScoreLabel->object().active(best.Moves > 0 && best.Time > 0);
    Ui->HardScoreLabel->text(timeText(best.Time));
}

void ChallengeUiViewCell::Setup(Contexts& contexts, GameEntity& challenge) {
    const std::string& type = challenge.challengeType().Value;
    // Cards are made on first need and kept by type, so a cell that is used again only switches
    // between them. The type completes the template's name: "Time" would load
    // "ChallengeUiViewTime". If there is no such template, no card is shown.
    if (!cards_.contains(type)) {
        const TemplateOf<ChallengeUiView> card = AssetLibrary::load<Template>("ChallengeUiView" + type);
        if (card) cards_[type] = &card.instantiate(&object());
    }
    for (const auto& [cardType, card] : cards_) {
        card->object().active(cardType == type);
        if (cardType == type)
            card->Setup(contexts, challenge);
        else
            card->ClearData();
    }
}
