/*
 * Leads out of a lost level, either back into it for coins or to a new attempt. Link() finds the
 * reason, and the price, the texts and the pictures follow from it. Closing moves through Steps
 * and, after the last, does the same as trying again. A paid revival goes through
 * GrantRetryReward(), which puts the level back into play. Both ways share isDone_, so that only
 * one of them is taken.
 */
#include "features/level_popups/level_fail_popup.h"

#include "app/localization.h"
#include "components/game.h"
#include "features/coins/currency.h"
#include "features/level_flow/game_service.h"
#include "features/level_limits/level_lives_settings.h"
#include "features/levels/coilvane_config.h"
#include "features/levels/level_service.h"
#include "framework/wallet.h"

void CoilvaneLevelFailPopupViewV2::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    isDone_ = false;
    step_ = 0;
    // The reason must be known first, since GetContinuePrice() and describe() both read it.
    reason_ = reason();
    price_ = GetContinuePrice();
    describe();
    showStep();
}

void CoilvaneLevelFailPopupViewV2::Show(Completed whenDone) {
    ModalUiPopup::Show(std::move(whenDone));
    Entrance->PlayShow();
}

// Whoever lost the last life is revived like one whose snake was caught.
LevelFailReason CoilvaneLevelFailPopupViewV2::reason() const {
    GameContext& game = contexts().game;
    // The order decides when several hold: a lost snake outranks time that has run out, and time
    // outranks moves. If none applies, the snake counts as trapped.
    if (game.hasSnakeDeadLost()) return LevelFailReason::SnakeTrapped;
    if (game.hasLevelTime() && game.levelTime().Value <= 0) return LevelFailReason::Timeout;
    if (game.hasLevelMoves() && game.levelMoves().Value < 1) return LevelFailReason::OutOfMoves;
    return LevelFailReason::SnakeTrapped;
}

std::int32_t CoilvaneLevelFailPopupViewV2::GetContinuePrice() const {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    const std::int32_t price = reason_ == LevelFailReason::OutOfMoves ? config.MovesRevivePrice
                               : reason_ == LevelFailReason::Timeout  ? config.TimeRevivePrice
                                                                      : config.CaughtRevivePrice;
    // Counts this revival plus the earlier ones for the same reason. At a base price of 100 the
    // first costs 100, the second 200, and the third and all later ones 300.
    std::int32_t times = 1;
    for (GameEntity& revive : contexts().game.GetEntities(GameMatcher::Revive())) {
        if (revive.revive().Value == reason_) ++times;
    }
    return price * std::min(times, 3);
}

void CoilvaneLevelFailPopupViewV2::describe() {
    std::string gain;
    // The amounts promised here come from the same settings that GrantRetryReward() uses, and the
    // two must stay in step.
    if (reason_ == LevelFailReason::OutOfMoves) {
        Title->Text(Localization::LevelFailPopupTitleMoves());
        gain = Localization::LevelFailPopupReviveMoves(toText(Configs::Coilvane->LevelMovesToRecover));
    } else if (reason_ == LevelFailReason::Timeout) {
        Title->Text(Localization::LevelFailPopupTitleTime());
        gain =
            Localization::LevelFailPopupMoreTime(toText(Configs::LevelLives->RecoverSecondsForCoinsAmount));
    } else {
        Title->Text(Localization::LevelFailTitle());
        gain = Localization::LevelRevive();
    }
    Description->Text(Localization::LevelFailText());
    GainLabel->text(gain);
    PriceLabel->text(format("<sprite name=\"coin\"> {0}", price_));
    OutOfMoves->active(reason_ == LevelFailReason::OutOfMoves);
    OutOfTime->active(reason_ == LevelFailReason::Timeout);
    Caught->active(reason_ == LevelFailReason::SnakeTrapped);
}

void CoilvaneLevelFailPopupViewV2::showStep() {
    // Without any steps configured the popup stays as the scene has it, and Steps is not indexed.
    if (step_ >= Steps.size()) return;
    // Enabling goes first, so an object in both lists ends up disabled.
    for (const Ref<SceneObject>& object : Steps[step_].Enabled) object->active(true);
    for (const Ref<SceneObject>& object : Steps[step_].Disabled) object->active(false);
    // The first step keeps the title that describe() gave for the reason.
    if (step_ == 0) return;
    // With three steps, the second has the title for giving up and the third the level's number.
    Title->Text(step_ + 1 == Steps.size()
                    ? Localization::GameMenuLevel(toText(LevelService::CompletedLevels() + 1))
                    : Localization::LevelFailPopupTitleGiveUp());
}

void CoilvaneLevelFailPopupViewV2::AddListeners() {
    CloseButton->AddClickListener({this, &CoilvaneLevelFailPopupViewV2::OnClose});
    ReviveButton->AddClickListener({this, &CoilvaneLevelFailPopupViewV2::OnRevive});
    TryAgainButton->AddClickListener({this, &CoilvaneLevelFailPopupViewV2::OnTryAgain});
}
void CoilvaneLevelFailPopupViewV2::RemoveListeners() {
    for (const auto& button : {CloseButton, ReviveButton, TryAgainButton}) button->RemoveAllClickListeners();
}

void CoilvaneLevelFailPopupViewV2::OnClose(UiButtonBase& button) {
    // With three steps, the first two clicks show steps 1 and 2, and the third click restarts the
    // level.
    if (++step_ >= Steps.size()) return OnTryAgain(button);
    showStep();
}

void CoilvaneLevelFailPopupViewV2::OnTryAgain(UiButtonBase&) {
    if (std::exchange(isDone_, true)) return;
    contexts().game.CreateEntity().isGiveUp(true);
    RestartLevel();
}

void CoilvaneLevelFailPopupViewV2::RestartLevel() {
    LevelService::StartCurrentLevel();
    Close();
}

// Without enough coins the price shakes its head.
void CoilvaneLevelFailPopupViewV2::OnRevive(UiButtonBase&) {
    // The flag is only read here and set after the payment, so a player short of coins can still
    // choose another way.
    if (isDone_) return;
    if (!Wallet::Instance().TryTakeCurrency(CurrencyService::GoldCurrencyId, price_)) {
        // A shake still running is finished first, or repeated clicks would move the price from
        // its place.
        Tween::completeAll(PriceLabel->object());
        Tween::punchPosition(PriceLabel, {12, 0, 0}, 0.4f);
        return;
    }
    isDone_ = true;
    GrantRetryReward();
    // Indexed by LevelFailReason, so the order must match the enum: moves, snake, time.
    static constexpr const char* Places[] = {"add_moves", "revive", "add_time"};
    reportCurrencySpent(Places[int(reason_)], LevelService::CurrentLevelType(), price_);
}

void CoilvaneLevelFailPopupViewV2::GrantRetryReward() {
    GameContext& game = contexts().game;
    const float seconds = float(Configs::LevelLives->RecoverSecondsForCoinsAmount);
    game.isLevelComplete(false);
    game.isLevelFirstMove(false);
    if (reason_ == LevelFailReason::SnakeTrapped) {
        GameService::Revive();
        // A revived player gets at least half the seconds: with a setting of 30, 8 seconds left
        // become 15, while 40 stay 40.
        if (game.hasLevelTime()) game.ReplaceLevelTime(std::max(game.levelTime().Value, seconds / 2));
    } else {
        game.isLevelFailed(false);
        if (reason_ == LevelFailReason::Timeout)
            game.ReplaceLevelTime(game.levelTime().Value + seconds);
        else
            game.ReplaceLevelMoves(game.levelMoves().Value + Configs::Coilvane->LevelMovesToRecover);
    }
    GameEntity& revive = game.CreateEntity();
    revive.AddRevive(reason_);
    // These entities are what GetContinuePrice() counts. Marked for clean-up with the level, they
    // don't raise the price in later ones.
    revive.isCleanUpWithLevel(true);
    // Counts revivals for any reason. The component must already exist, since it is read without a
    // check.
    game.ReplaceRevivesUsed(game.revivesUsed().Value + 1);
    Close();
}
