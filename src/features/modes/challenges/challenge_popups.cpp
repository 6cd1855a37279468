#include "features/modes/challenges/challenge_popups.h"

#include "features/economy/coin_multiplier/multiplier_sweep.h"
#include "features/economy/coins/currency.h"
#include "features/flow/level/game_service.h"
#include "features/modes/challenges/challenge_flow.h"
#include "features/modes/challenges/challenge_reports.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/modes/special_levels/lack.h"
#include "features/puzzle/snakes/dead_cause.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/level_lives_settings.h"
#include "framework/text/localization.h"

namespace {

using L = Localization;

GameContext& game() { return Contexts::sharedInstance().game; }
std::string difficultyName() { return ChallengesService::nameOf(ChallengesService::currentDifficulty()); }

// A clock that has run out keeps its last frame.
bool hasRunOut(float seconds) { return seconds <= 0.1f; }

// What a lost challenge is short of. With a single limit it is always that one.
Lack lackNow() {
    if (!game().hasChallengeRemainingMovesAndTime())
        return {game().hasChallengeRemainingMoves(), game().hasChallengeRemainingTime()};
    const ChallengeRemainingMovesAndTimeComponent& left = game().challengeRemainingMovesAndTime();
    return {left.Moves <= 0, hasRunOut(left.Time)};
}

bool wasTrapped() { return game().snakeDeadLost().Cause == DeadCause::Trap; }

std::string reasonOfLoss() {
    if (game().hasSnakeDeadLost())
        return wasTrapped() ? L::ChallengeFailPopupTitleTrapped() : L::ChallengeFailPopupTitleSnakeDead();
    return lackNow().title();
}

std::string offerOf(std::int32_t moves, std::int32_t seconds) {
    if (game().hasSnakeDeadLost())
        return wasTrapped() ? L::ChallengeFailPopupReviveTrapped() : L::ChallengeFailPopupTitleRetryLevel();
    return lackNow().offer(moves, seconds);
}

// A snake that comes back to life brings no more than the player needs to go on at all.
void refill(std::int32_t moves, std::int32_t seconds) {
    const bool hasDied = game().hasSnakeDeadLost();
    const auto moreMoves = [&](std::int32_t left) { return hasDied ? std::max(left, 1) : left + moves; };
    const auto moreTime = [&](float left) {
        return hasDied && !hasRunOut(left) ? left : left + float(seconds);
    };
    if (game().hasChallengeRemainingMoves())
        game().ReplaceChallengeRemainingMoves(moreMoves(game().challengeRemainingMoves().Value));
    if (game().hasChallengeRemainingTime())
        game().ReplaceChallengeRemainingTime(moreTime(game().challengeRemainingTime().Value));
    if (game().hasChallengeRemainingMovesAndTime()) {
        const Lack lack = lackNow();
        const ChallengeRemainingMovesAndTimeComponent& left = game().challengeRemainingMovesAndTime();
        game().ReplaceChallengeRemainingMovesAndTime(lack.moves ? moreMoves(left.Moves) : left.Moves,
                                                     lack.time ? moreTime(left.Time) : left.Time);
        game().isChallengeFirstMove(false);
    }
}

}  // namespace

// --- the invitation ---

void ChallengeOfferPopupView::AddListeners() {
    on(*PlayButton, [this] { answer(true); });
    on(*SkipButton, [this] { answer(false); });
}

void ChallengeOfferPopupView::answer(bool isAccepted) {
    settle();
    TrackChallengeOfferPopupEvent(isAccepted);
    if (isAccepted) ChallengeFlow::openScreen();
    Close();
}

// --- won ---

void ChallengeRewardUiView::Setup() {
    motion_.kill();
    Inside->object().localScale({});
}

void ChallengeRewardUiView::SetReward(std::int32_t amount) { RewardLabel->text(format("x{0}", amount)); }

void ChallengeRewardUiView::Show(std::function<void()> onComplete) {
    motion_ =
        TweenSequence(this)
            .insert(0.2f, Tween::scale(Inside->object(), 1, Seconds - 0.2f))
            .insert(0.2f, Tween::moveAnchored(Inside->object(), {0, 80}, 0.2f).onlyY().ease(Ease::OutQuad))
            .insert(0.4f, Tween::moveAnchored(Inside->object(), {0, 0}, 0.2f).onlyY().ease(Ease::InQuad));
    if (onComplete) motion_.whenCompleted(std::move(onComplete));
}

void ChallengeCompletePopup::Link(Contexts& contexts, GameEntity& entity) {
    InteractiveCoinMultiplierService::CreateInteractiveCoinMultiplier(contexts, *Bar);
    LevelRewardPopupView::Link(contexts, entity);
    Subtitle->SetLocalizedText("Challenge.CompletePopup.Description");
    Bar->Location = "level_end";
    Bar->SubLocation = "challenge_" + difficultyName();
    Bar->OnSuccess += {this, &ChallengeCompletePopup::whenPaid};
    Bar->OnCancel += {this, &ChallengeCompletePopup::whenPaid};
    const bool hasBar = InteractiveCoinMultiplierService::CheckMultiplierAvailable() &&
                        Configs::Coilvane->InteractiveCoinMultiplierChallengeBossEnabled;
    BarRow->object().active(hasBar);
    ButtonRow->object().active(!hasBar);
}

void ChallengeCompletePopup::OnDestroyed(GameEntity& entity) {
    Bar->Close();
    LevelRewardPopupView::OnDestroyed(entity);
}

std::int32_t ChallengeCompletePopup::GetReward() const {
    const GameEntity* challenge = ChallengesService::current();
    return challenge ? ChallengesService::rewardOf(*challenge) : 0;
}

void ChallengeCompletePopup::showReward() {
    Badge->SetReward(reward());
    Bar->CustomEndCurrency(reward());
}

void ChallengeCompletePopup::enter(TweenSequence& entrance) {
    constexpr float BadgeAt = 0.5f, Revealed = BadgeAt + ChallengeRewardUiView::Seconds,
                    UsableAt = Revealed + 0.6f, Fade = 0.5f;
    const auto add = [&](const Ref<UiGroup>& part, float at, float seconds) {
        EntranceStep step;
        step.Part = part;
        step.At = at;
        step.Duration = seconds;
        step.UsableAt = UsableAt;
        step.Rises = part != Flare;
        get<PopupEntrance>()->Add(entrance, step);
    };
    Coins->Hide(0, 0);
    Badge->Setup();
    entrance.callAt(0.3f, [this] { Coins->Visible(true); });
    entrance.callAt(BadgeAt, [this] { Badge->Show(); });
    add(Flare, BadgeAt + 0.2f, 0.3f);
    add(ButtonRow, UsableAt, Fade);
    if (!BarRow->object().active()) return;
    const float barAt = Revealed + Configs::Coilvane->InteractiveCoinMultiplierAppearDelay;
    add(Bar->Group, barAt, Fade);
    entrance.callAt(barAt, [this] { Bar->FadeIn(Fade); });
    entrance.callAt(UsableAt, [this] { Bar->Interactable(true); });
}

void ChallengeCompletePopup::AddListeners() {
    on(*ContinueButton, [this] { collect(); });
}

void ChallengeCompletePopup::collect() {
    CollectCurrencyAt(game(), reward(), Badge->object().position().xy());
    reportCurrencyReceived("level_end", difficultyName() + "_challenge", reward(),
                           format("challenge_{0}", LevelService::CurrentLevel()));
    whenPaid();
}

void ChallengeCompletePopup::whenPaid() {
    continueAfterFlight();
    if (GameEntity* challenge = ChallengesService::current()) challenge->isChallengeRewardClaimed(true);
}

void ChallengeCompletePopup::Continue() {
    const Action leave = whileOpen([this] {
        ChallengeFlow::leave();
        Close();
    });
    LevelCompleteHelper::ShowRank(whileOpen([this, leave] {
        ShowInterstitial(*ContinueButton, {"challenge", "challenge_complete", ""}, leave);
    }));
}

// --- lost ---

void ChallengeFailPopup::Link(Contexts& contexts, GameEntity& entity) {
    ChoicePopupView::Link(contexts, entity);
    Title->SetStaticText(reasonOfLoss());
    RetryButton->Label->SetStaticText(
        offerOf(LevelService::GetLivesToRecoverWithRv(), LevelService::GetSecondsToRecoverWithRv()));
    RetryCoinsButton->object().active(Configs::LevelLives->RecoverLivesForCoinsEnabled);
    RetryCoinsButton->Label->SetStaticText(
        offerOf(LevelService::GetLivesToRecoverWithCoins(), LevelService::GetSecondsToRecoverWithCoins()));
    CoinsLabel->text(toText(LevelService::GetLivesRecoveryCoinCost()));
}

void ChallengeFailPopup::OnDestroyed(GameEntity& entity) {
    if (game().hasSnakeDeadLost()) game().RemoveSnakeDeadLost();
    ChoicePopupView::OnDestroyed(entity);
}

void ChallengeFailPopup::AddListeners() {
    on(*ContinueButton, [this] { giveUp(); });
    on(*RetryButton, [this] { RetryWithRv(); });
    on(*RetryCoinsButton, [this] { RetryWithCoins(); });
}

void ChallengeFailPopup::RetryWithRv() {
    settleForVideo({"challenge", "challenge_fail_retry", ""}, [this] {
        goOn(LevelService::GetLivesToRecoverWithRv(), LevelService::GetSecondsToRecoverWithRv());
    });
}

void ChallengeFailPopup::RetryWithCoins() {
    LevelService::RecoverLivesWithCoins(
        [this] {
            goOn(LevelService::GetLivesToRecoverWithCoins(), LevelService::GetSecondsToRecoverWithCoins());
        },
        lackNow().choose<const char*>("add_moves", "add_time", "add_moves_and_time", "add_moves_and_time"),
        LevelKind::Challenge);
}

// The count of revives sets their price in coins.
void ChallengeFailPopup::goOn(std::int32_t moves, std::int32_t seconds) {
    settle();
    refill(moves, seconds);
    game().isLevelComplete(false);
    game().ReplaceRevivesUsed(game().revivesUsed().Value + 1);
    GameService::Revive();
    Close();
}

void ChallengeFailPopup::giveUp() {
    settle();
    TrackChallengeLevelEnd("fail");
    ShowInterstitial(*ContinueButton, {"challenge", "challenge_fail", ""}, whileOpen([this] {
        ChallengeFlow::leave();
        Close();
    }));
}
