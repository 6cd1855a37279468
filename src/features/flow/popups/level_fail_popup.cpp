/*
 * Offers to continue a lost level for coins, and leads a player who declines through further steps
 * to leaving it. Link fixes the reason, price, moves and seconds once, and the texts, the payment
 * and the grant all use these same values. The close button goes through Next, which shows one
 * step after another and finally calls Leave. Revive takes the coins and lets GrantRetryReward
 * reopen the level; the entity it leaves behind raises the next price for the same reason.
 */
#include "features/flow/popups/level_fail_popup.h"

#include "components/game.h"
#include "features/economy/coins/currency.h"
#include "features/economy/store/store.h"
#include "features/flow/level/game_service.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/limits/lives_recovery.h"
#include "features/flow/limits/paid_continuation.h"
#include "features/flow/popups/leave_level_popups.h"
#include "features/flow/popups/snakes_left.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "features/shared/levels/unlock_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/text/localization.h"

// Counted from 0, so Steps needs at least three entries; Steps.at throws if one is missing.
static constexpr std::size_t LastStep = 2;

// A player without lives is revived like one whose snake was caught.
static LevelFailReason reasonOfLoss() {
    // The first match wins, so a dead snake outranks an expired clock.
    if (game().hasSnakeDeadLost()) return LevelFailReason::SnakeTrapped;
    if (game().hasLevelLives() && game().levelLives().Value < 1) return LevelFailReason::SnakeTrapped;
    // A level without a clock counts as having 1 second left and so is never a timeout.
    if (secondsLeft().value_or(1) <= 0) return LevelFailReason::Timeout;
    // Only the presence of a move count is tested here, not its value.
    return movesLeft() ? LevelFailReason::OutOfMoves : LevelFailReason::SnakeTrapped;
}

void CoilvaneLevelFailPopupViewV2::Link(Contexts& contexts, GameEntity& entity) {
    ChoicePopupView::Link(contexts, entity);
    step_ = 0;
    // The reason comes before the price, which depends on it, and describe needs all four values.
    reason_ = reasonOfLoss();
    price_ = GetContinuePrice();
    moves_ = enoughMoves(Configs::Coilvane->LevelMovesToRecover);
    seconds_ = LevelService::GetSecondsToRecoverWithCoins();
    describe();
    showStep();
}

std::int32_t CoilvaneLevelFailPopupViewV2::GetContinuePrice() const {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    const std::int32_t price = reason_ == LevelFailReason::OutOfMoves ? config.MovesRevivePrice
                               : reason_ == LevelFailReason::Timeout  ? config.TimeRevivePrice
                                                                      : config.CaughtRevivePrice;
    // Starts at 1 for the purchase on offer and adds the earlier ones for the same reason. A base
    // price of 100 gives 100, 200, 300 and then stays at 300.
    std::int32_t times = 1;
    for (GameEntity& revive : game().GetEntities(GameMatcher::Revive())) {
        if (revive.revive().Value == reason_) ++times;
    }
    return price * std::min(times, 3);
}

void CoilvaneLevelFailPopupViewV2::describe() {
    if (reason_ == LevelFailReason::OutOfMoves) {
        Title->Text(Localization::LevelLostMovesTitle());
        Description->text(Localization::LevelLostMovesText(toText(moves_)));
    } else if (reason_ == LevelFailReason::Timeout) {
        Title->Text(Localization::LevelLostTimeTitle());
        Description->text(Localization::LevelLostTimeText(toText(seconds_)));
    } else {
        // SnakeTrapped also stands for a level without lives, so the title has to tell the two
        // apart again.
        Title->Text(game().hasSnakeDeadLost() ? Localization::LevelLostCaughtTitle()
                                              : Localization::LevelFailPopupTitleLives());
        Description->text(Localization::LevelLostCaughtText());
    }
    SnakesLeft->text(leftInWords());
    Loss->SetLocalizedText(hasFreedAny() ? "Level.FailPopup.Warning" : "Level.FailPopup.WarningAnew");
    MovesLabel->text(format("+{0}", moves_));
    TimeLabel->text(format("+{0}", seconds_));
    PriceLabel->text(toText(price_));
    OutOfMoves->active(reason_ == LevelFailReason::OutOfMoves);
    OutOfTime->active(reason_ == LevelFailReason::Timeout);
    Caught->active(reason_ == LevelFailReason::SnakeTrapped);
}

void CoilvaneLevelFailPopupViewV2::AddListeners() {
    // Closing only moves to the next step, while trying again restarts at once from whichever step
    // shows the button.
    on(*CloseButton, [this] { Next(); });
    on(*ReviveButton, [this] { Revive(); });
    on(*TryAgainButton, [this] { RestartLevel(); });
}

// --- giving up ---

void CoilvaneLevelFailPopupViewV2::Next() {
    // Checked before the increment, so step_ can't run past the last entry.
    if (step_ == LastStep) {
        settle();
        return later(0.1f, [this] { Leave(); });
    }
    ++step_;
    showStep();
}

void CoilvaneLevelFailPopupViewV2::showStep() {
    const FailStep& step = Steps.at(step_);
    // Disabled is applied second, so an object listed in both ends up hidden.
    for (const Ref<SceneObject>& object : step.Enabled) object->active(true);
    for (const Ref<SceneObject>& object : step.Disabled) object->active(false);
    if (step.Animation) step.Animation->Play();
    if (step_ != LastStep) return;
    // These replace what describe wrote in Link. The give-up is recorded on reaching this step,
    // before the player chooses how to leave it.
    Title->Text(GetCurrentLevel());
    SnakesLeft->text("");
    Description->text(Localization::LevelLostFailed());
    game().CreateEntity().isGiveUp(true);
}

std::string CoilvaneLevelFailPopupViewV2::GetCurrentLevel() const {
    return Localization::GameMenuLevel(toText(UnlockService::UnlockLevel() + 1));
}

// Without a map the level is the player's home, so there is nowhere else to go.
void CoilvaneLevelFailPopupViewV2::Leave() {
    if (!SagaMapService::SagaMapEnabled()) return RestartLevel();
    quitLevel();
    Close();
}

void CoilvaneLevelFailPopupViewV2::RestartLevel() {
    // Needed for the button, which comes here directly; by way of Leave, Next has already called
    // it.
    settle();
    LevelService::StartCurrentLevel();
    Close();
}

// --- going on ---

// Without enough coins the price shakes its head, and the store has more.
void CoilvaneLevelFailPopupViewV2::Revive() {
    // Indexed by the value of LevelFailReason, so the order must follow the enum: Timeout is 2 and
    // gives "add_time".
    static constexpr const char* Places[] = {"add_moves", "revive", "add_time"};
    if (!CurrencyService::TryTakeGoldCurrency(price_)) {
        // Finishes a shake that is still running, so that quick presses don't start the next one
        // from a shifted position.
        Tween::completeAll(ReviveButton->object());
        Tween::punchPosition(ReviveButton, {12, 0, 0}, 0.4f);
        return OpenStore();
    }
    settle();
    GrantRetryReward();
    reportCurrencySpent(Places[int(reason_)], CurrentLevelType(), price_);
}

void CoilvaneLevelFailPopupViewV2::GrantRetryReward() {
    // Both end flags are cleared before anything is granted.
    game().isLevelComplete(false);
    game().isLevelFailed(false);
    PaidContinuation paid;
    paid.Level = LevelService::CurrentLevelID();
    // A revive records its price and brings no moves or seconds, while the other reasons fill in
    // just one of the two and hand it out through give.
    if (reason_ == LevelFailReason::SnakeTrapped) {
        paid.Coins = price_;
        GameService::Revive();
    } else {
        game().isLevelFirstMove(false);  // the clock waits for the next one
        if (reason_ == LevelFailReason::Timeout)
            paid.Seconds = seconds_;
        else
            paid.Moves = moves_;
        paid.give();
    }
    paid.store();
    // What else the level lacks would lose it again at once.
    if (const auto left = movesLeft()) setMovesLeft(enoughMoves(*left));
    // With 30 seconds on offer the floor is 15: 8 seconds left become 15, but 40 stay 40.
    if (const auto left = secondsLeft()) setSecondsLeft(std::max(*left, float(seconds_) / 2));
    // GetContinuePrice counts these entities by reason. They are marked to go with the level,
    // whereas revivesUsed counts every reason together.
    GameEntity& revive = game().CreateEntity();
    revive.AddRevive(reason_);
    revive.isCleanUpWithLevel(true);
    game().ReplaceRevivesUsed(game().revivesUsed().Value + 1);
    Close();
}
