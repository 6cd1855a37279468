/*
 * Gives the challenge popups their own behavior: the answers to the invitation, the payment for a
 * win, and the reason, offer and refill after a loss. The loss popup draws on the Game context's
 * mark of a dead snake and on the moves and seconds left. The mark is looked at first, and the
 * limits explain the loss only when it isn't there.
 */
#include "features/modes/challenges/challenge_popups.h"

#include "features/economy/coins/currency.h"
#include "features/flow/level/game_service.h"
#include "features/flow/popups/snakes_left.h"
#include "features/modes/challenges/challenge_flow.h"
#include "features/modes/challenges/challenge_reports.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/modes/shared/lack.h"
#include "features/puzzle/snakes/dead_cause.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/text/localization.h"

namespace {

using L = Localization;

std::string difficultyName() { return ChallengesService::nameOf(ChallengesService::currentDifficulty()); }

// What a lost challenge is short of. With a single limit it is always that one.
Lack lackBelow(float seconds) {
    // Without any limit neither flag of the result is set. The callers choose the threshold: the
    // texts ask with Lack::RunOut, while goOn asks with Lack::TooShort.
    const bool hasBoth = movesLeft() && secondsLeft();
    return hasBoth ? Lack::below(seconds) : Lack{movesLeft().has_value(), secondsLeft().has_value()};
}

// Reads the mark directly, so callers first check that there is one.
bool wasTrapped() { return game().snakeDeadLost().Cause == DeadCause::Trap; }

}  // namespace

// --- the invitation ---

void ChallengeOfferPopupView::AddListeners() {
    on(*PlayButton, [this] { answer(true); });
    on(*SkipButton, [this] { answer(false); });
}

void ChallengeOfferPopupView::answer(bool isAccepted) {
    settle();
    // Both answers are reported and close the popup; a yes opens the challenge screen before that.
    TrackChallengeOfferPopupEvent(isAccepted);
    if (isAccepted) ChallengeFlow::openScreen();
    Close();
}

// --- won ---

std::int32_t ChallengeCompletePopup::GetReward() const {
    const GameEntity* challenge = ChallengesService::current();
    return challenge ? ChallengesService::rewardOf(*challenge) : 0;
}

bool ChallengeCompletePopup::allowsBar() const {
    return Configs::Coilvane->InteractiveCoinMultiplierChallengeBossEnabled;
}

std::string ChallengeCompletePopup::barSubLocation() const { return "challenge_" + difficultyName(); }

void ChallengeCompletePopup::collect() {
    CollectCurrencyAt(reward(), Badge->object().position().xy());
    reportCurrencyReceived("level_end", difficultyName() + "_challenge", reward(),
                           format("challenge_{0}", LevelService::CurrentLevel()));
}

void ChallengeCompletePopup::whenPaid(bool) {
    // Claimed with or without a multiplied reward. Setting the flag also wakes the save system,
    // which stores the challenge.
    if (GameEntity* challenge = ChallengesService::current()) challenge->isChallengeRewardClaimed(true);
}

void ChallengeCompletePopup::Continue() {
    const Action leave = whileOpen([this] {
        ChallengeFlow::leave();
        Close();
    });
    // Leaving is passed on as the step after the interstitial, so the challenge and the popup are
    // both left in one action.
    handOver(
        [this, leave] { ShowInterstitial(*ContinueButton, {"challenge", "challenge_complete", ""}, leave); });
}

// --- lost ---

void ChallengeFailPopup::OnDestroyed(GameEntity& entity) {
    // The mark must not outlive the popup, or the next loss by moves or time would be explained as
    // a dead snake.
    if (game().hasSnakeDeadLost()) game().RemoveSnakeDeadLost();
    GoOnPopupView::OnDestroyed(entity);
}

std::string ChallengeFailPopup::reasonOfLoss() const {
    if (game().hasSnakeDeadLost())
        return wasTrapped() ? L::ChallengeFailPopupTitleTrapped() : L::ChallengeFailPopupTitleSnakeDead();
    return lackBelow(Lack::RunOut).title();
}

std::string ChallengeFailPopup::offerOf(Refill refill) const {
    if (game().hasSnakeDeadLost())
        return wasTrapped() ? L::ChallengeFailPopupReviveTrapped() : L::ChallengeFailPopupTitleRetryLevel();
    // The number of moves goes through enoughMoves here just as in goOn, so the text promises what
    // is then given.
    return lackBelow(Lack::RunOut).offer(enoughMoves(refill.moves), refill.seconds);
}

GoOnPopupView::Places ChallengeFailPopup::places() const {
    return {.retry = {"challenge", "challenge_fail_retry", ""},
            .giveUp = {"challenge", "challenge_fail", ""},
            .spending = lackBelow(Lack::RunOut)
                            .choose<const char*>("add_moves", "add_time", "add_moves_and_time",
                                                 "add_moves_and_time")};
}

// A snake that comes back to life brings no more than the player needs to win at all.
void ChallengeFailPopup::goOn(Refill refill) {
    // Both amounts are read before either is set, so the sums below start from what was left at
    // the loss.
    const auto moves = movesLeft();
    const auto time = secondsLeft();
    const Lack lack = lackBelow(Lack::TooShort);
    if (game().hasSnakeDeadLost()) {
        // Replaces the moves instead of adding the refill to them.
        if (moves) setMovesLeft(enoughMoves(*moves));
        // Time is topped up only when it is at or below Lack::TooShort; a player with more keeps
        // just that.
        if (time && *time <= Lack::TooShort) setSecondsLeft(*time + float(refill.seconds));
    } else {
        // Here the refill is added: 3 moves left and 5 more make 8. Reading value() can't fail,
        // because lackBelow sets a flag only for a limit that exists.
        if (lack.moves) setMovesLeft(moves.value() + enoughMoves(refill.moves));
        if (lack.time) setSecondsLeft(time.value() + float(refill.seconds));
    }
    // With both limits the clock stands still again until the first move after the revival. With
    // time alone the flag stays up and the clock goes on.
    if (game().hasChallengeRemainingMovesAndTime()) game().isChallengeFirstMove(false);
    GameService::Revive();
}

// TrackChallengeLevelEnd reports nothing once no challenge is current, so this has to happen
// before leave().
void ChallengeFailPopup::whenGivenUp() { TrackChallengeLevelEnd("fail"); }
void ChallengeFailPopup::leave() { ChallengeFlow::leave(); }
