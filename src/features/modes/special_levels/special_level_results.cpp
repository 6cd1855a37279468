/*
 * Ends a special level, either paying its coins and moving on or offering to continue a lost one.
 * The row found through Kind supplies the names, the reward and the way out, so one set of popups
 * serves the whole family. On the winning side collect() pays, and Continue() goes by way of an
 * interstitial to the next level. Both the bonus retry and the fail popup's goOn() lead to
 * refillAndRevive(), which puts the same level back in play.
 */
#include "features/modes/special_levels/special_level_results.h"

#include "components/game.h"
#include "features/economy/coins/currency.h"
#include "features/economy/coins/owed_coins.h"
#include "features/flow/level/game_service.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/popups/snakes_left.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/modes/shared/lack.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/text/localization.h"

// The placement tells what was lacking: with only time short, a kind named "x" gives
// "x_level_retry_time"; with neither limit short it ends in "trapped".
static AdCallParameters retryVideo(const SpecialLevelKind& kind) {
    const Lack lack = Lack::below(Lack::TooShort);
    const auto reason = lack.choose<const char*>("move", "time", "move_time", "trapped");
    return {kind.name, kind.name + "_level_retry_" + reason, ""};
}

// However the level was lost, dead snakes come back, moves or time that ran out are filled up, and the clock
// waits.
static void refillAndRevive(std::int32_t moves, std::int32_t seconds) {
    // Read once, before either counter grows; only what is short gets more, so a player with time
    // to spare gains none.
    const Lack lack = Lack::below(Lack::TooShort);
    if (lack.moves) setMovesLeft(movesLeft().value() + moves);
    if (lack.time) setSecondsLeft(secondsLeft().value() + float(seconds));
    // The rules systems hold runClock() back until the next move sets their flag again. Clearing
    // both saves asking which kind is played.
    game().isBossFirstMove(false);
    game().isBonusFirstMove(false);
    GameService::Revive();
}

// --- won ---

void SpecialLevelCompletePopup::enter(TweenSequence& entrance) {
    whenShown();
    PrizePopupView::enter(entrance);
}

void SpecialLevelCompletePopup::collect() {
    CollectCurrencyAt(reward(), Badge->object().position().xy());
    reportCurrencyReceived("level_end", kind().coinSource, reward(), "complete");
}

void SpecialLevelCompletePopup::Continue() {
    handOver([this] { advertiseAndLeave(); });
}

void SpecialLevelCompletePopup::advertiseAndLeave() {
    ShowInterstitial(*ContinueButton, {kind().name, kind().name + "_level_continue", ""}, whileOpen([this] {
        SagaMapService::CompleteNextLevelWrapper({}, LevelService::StartNextLevel);
        Close();
    }));
}

// --- a bonus level's end ---

void BonusLevelCompletePopup::Link(Contexts& contexts, GameEntity& entity) {
    SpecialLevelCompletePopup::Link(contexts, entity);
    const bool isWon = game().isLevelComplete();
    Subtitle->object().active(isWon);
    KeepEarningLabel->active(!isWon);
    RetryRow->active(!isWon);
    // Shows the same setting that retry() hands out, so the label and the refill agree.
    RetryButton->Label->SetStaticText(
        Localization::BonusPopupRetryButtonText(toText(Configs::Coilvane->BonusLevelsRetryExtraSeconds)));
}

// A bonus level that wasn't won comes again at the next start, so nothing is owed for it.
void BonusLevelCompletePopup::OnAnyCoinMultiplierEnabled(GameEntity& entity) {
    SpecialLevelCompletePopup::OnAnyCoinMultiplierEnabled(entity);
    if (!game().isLevelComplete()) OwedCoins::settle();
}

void BonusLevelCompletePopup::AddListeners() {
    SpecialLevelCompletePopup::AddListeners();
    on(*RetryButton, [this] { retry(); });
}

// A bar that stands still is waiting for its own video.
void BonusLevelCompletePopup::retry() {
    if (!Bar->LinkedEntity()->isInteractiveCoinMultiplierMoving()) return;
    settleForVideo(retryVideo(kind()), [this] {
        refillAndRevive(0, Configs::Coilvane->BonusLevelsRetryExtraSeconds);
        kind().report("LevelExtraTime", "extra_time");
        Close();
    });
}

// Once its coins are taken the node is passed, however the run ends.
void BonusLevelCompletePopup::whenPaid(bool isMultiplied) {
    if (isMultiplied) kind().report("UseCurrencyMultiplier", "circular_bonus");
    // With 12 as the current level, 13 is stored.
    if (SagaMapService::SagaMapEnabled()) SagaMapService::storeProgress(SagaMapService::CurrentLevel() + 1);
}

void BonusLevelCompletePopup::Continue() {
    // Reported only now, as a retry could still follow while the popup was open. A bonus level
    // counts as "complete" even when its time ran out.
    kind().reportEnd("complete");
    SpecialLevelCompletePopup::Continue();
}

// --- lost ---

std::string SpecialLevelFailPopup::reasonOfLoss() const {
    // The wording goes by Lack::RunOut, whereas the refill goes by Lack::TooShort.
    return loss().areSnakesCaught() ? loss().caughtTitle() : Lack::below(Lack::RunOut).title();
}

std::string SpecialLevelFailPopup::offerOf(Refill refill) const {
    if (loss().areSnakesCaught()) return loss().caughtOffer();
    // Passes the moves through enoughMoves() as goOn() does, so that the offer names what is then
    // given.
    return Lack::below(Lack::RunOut).offer(enoughMoves(refill.moves), refill.seconds);
}

GoOnPopupView::Places SpecialLevelFailPopup::places() const {
    return {.retry = retryVideo(kind()),
            .giveUp = {kind().name, kind().name + "_fail", ""},
            .spending = Lack::below(Lack::TooShort)
                            .choose<const char*>("add_moves", "add_time", "add_moves_and_time", "revive")};
}

void SpecialLevelFailPopup::goOn(Refill refill) {
    refillAndRevive(enoughMoves(refill.moves), refill.seconds);
}

void SpecialLevelFailPopup::whenGivenUp() {
    // This and leave() test the flag in opposite ways, so the loss is reported in just one of
    // them.
    if (loss().isReportedBeforeAd) kind().reportEnd("fail");
}

void SpecialLevelFailPopup::leave() {
    if (!loss().isReportedBeforeAd) kind().reportEnd("fail");
    loss().leave();
}
