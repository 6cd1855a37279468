#include "features/modes/special_levels/special_level_results.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "features/economy/coin_multiplier/multiplier_sweep.h"
#include "features/economy/coins/currency.h"
#include "features/economy/coins/owed_coins.h"
#include "features/flow/level/game_service.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/modes/special_levels/lack.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/level_lives_settings.h"
#include "framework/text/localization.h"

namespace {

GameContext& game() { return Contexts::sharedInstance().game; }

// A clock that has run out keeps its last frame, and one that is all but out is no use to go on with.
constexpr float RunOut = 0.1f, TooShort = 0.9f;  // seconds

// What the level being played has run out of.
Lack lackBelow(float seconds) {
    const std::string type = LevelService::CurrentLevelType();
    if (type == LevelKind::Bonus)
        return {.time = !game().hasBonusTime() || game().bonusTime().Value <= seconds};
    if (type != LevelKind::Boss) return {};
    return {.moves = game().bossMovesAndTime().Moves <= 0, .time = game().bossMovesAndTime().Time <= seconds};
}

AdCallParameters retryVideo(const SpecialLevelKind& kind) {
    const auto reason = lackBelow(TooShort).choose<const char*>("move", "time", "move_time", "trapped");
    return {kind.name, kind.name + "_level_retry_" + reason, ""};
}

// Whatever has lost the level: the dead are back, what ran out is filled up, and the clock waits for a move.
void goOn(std::int32_t moves, std::int32_t seconds) {
    const Lack lack = lackBelow(TooShort);
    const float moreTime = lack.time ? float(seconds) : 0;
    if (LevelService::CurrentLevelType() == LevelKind::Boss) {
        const BossMovesAndTimeComponent& left = game().bossMovesAndTime();
        game().ReplaceBossMovesAndTime(left.Moves + (lack.moves ? moves : 0), left.Time + moreTime);
    } else if (game().hasBonusTime()) {
        game().ReplaceBonusTime(game().bonusTime().Value + moreTime);
    }
    game().isBossFirstMove(false);
    game().isBonusFirstMove(false);
    game().isLevelComplete(false);
    GameService::Revive();
}

}  // namespace

// --- won ---

void SpecialLevelCompletePopup::Link(Contexts& contexts, GameEntity& entity) {
    InteractiveCoinMultiplierService::CreateInteractiveCoinMultiplier(contexts, *Bar);
    LevelRewardPopupView::Link(contexts, entity);
    Subtitle->SetLocalizedText(SubtitleKey);
    Bar->Location = "level_end";
    Bar->SubLocation = kind().coinSource;
    for (const bool isMultiplied : {true, false}) {
        (isMultiplied ? Bar->OnSuccess : Bar->OnCancel) += [this, isMultiplied] {
            whenPaid(isMultiplied);
            continueAfterFlight();
        };
    }
    const bool hasBar =
        InteractiveCoinMultiplierService::CheckMultiplierAvailable() && kind().hasMultiplierBar();
    BarRow->object().active(hasBar);
    ButtonRow->object().active(!hasBar);
}

void SpecialLevelCompletePopup::OnDestroyed(GameEntity& entity) {
    Bar->Close();
    LevelRewardPopupView::OnDestroyed(entity);
}

void SpecialLevelCompletePopup::showReward() {
    CurrencyReward->text(format("x{0}", reward()));
    Bar->CustomEndCurrency(reward());
}

void SpecialLevelCompletePopup::enter(TweenSequence& entrance) {
    constexpr float Fade = 0.5f, UsableAfter = 0.6f;
    const float revealed = RevealAt + 0.8f;
    const float barAt = revealed + Configs::Coilvane->InteractiveCoinMultiplierAppearDelay;
    const auto add = [&](const Ref<UiGroup>& part, float at, float seconds, float usableAt) {
        EntranceStep step;
        step.Part = part;
        step.At = at;
        step.Duration = seconds;
        step.UsableAt = usableAt;
        step.Rises = part == Bar->Group || part == ButtonRow;
        step.Punch = part == Prize ? 0.3f : 0;
        get<PopupEntrance>()->Add(entrance, step);
    };
    whenShown();
    Coins->Hide(0, 0);
    entrance.callAt(std::min(RevealAt - 0.1f, 0.4f), [this] { Coins->Visible(true); });
    add(Prize, RevealAt + 0.3f, Fade, revealed);
    add(Flare, RevealAt + 0.3f, 0.3f, revealed);
    add(ButtonRow, revealed + UsableAfter, Fade, revealed + UsableAfter);
    if (!BarRow->object().active()) return;
    add(Bar->Group, barAt, Fade, revealed + UsableAfter);
    entrance.callAt(barAt, [this] { Bar->FadeIn(Fade); });
    entrance.callAt(revealed + UsableAfter, [this] { Bar->Interactable(true); });
}

void SpecialLevelCompletePopup::AddListeners() {
    on(*ContinueButton, [this] { collect(); });
}

void SpecialLevelCompletePopup::collect() {
    whenPaid(false);
    payAndContinue(*ContinueButton, reward());
    reportCurrencyReceived("level_end", kind().coinSource, reward(), "complete");
}

void SpecialLevelCompletePopup::Continue() {
    LevelCompleteHelper::ShowRank(whileOpen([this] { advertiseAndLeave(); }));
}

void SpecialLevelCompletePopup::advertiseAndLeave() {
    const auto leave = [this] {
        SagaMapService::CompleteNextLevelWrapper({}, LevelService::StartNextLevel);
        Close();
    };
    ShowInterstitial(*ContinueButton, {kind().name, kind().name + "_level_continue", ""},
                     whileOpen([this, leave] { later(1.5f, leave); }));
}

// --- a bonus level's end ---

void BonusLevelCompletePopup::Link(Contexts& contexts, GameEntity& entity) {
    SpecialLevelCompletePopup::Link(contexts, entity);
    const bool isWon = contexts.game.isLevelComplete();
    Subtitle->object().active(isWon);
    KeepEarningLabel->active(!isWon);
    RetryRow->active(!isWon);
    RetryButton->Label->SetStaticText(
        Localization::BonusPopupRetryButtonText(toText(Configs::Coilvane->BonusLevelsRetryExtraSeconds)));
}

// One that wasn't won comes again at the next start, so nothing is owed for it.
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
        goOn(0, Configs::Coilvane->BonusLevelsRetryExtraSeconds);
        kind().report("LevelExtraTime", "extra_time");
        Close();
    });
}

// Once its coins are taken the node is passed, however the run ends.
void BonusLevelCompletePopup::whenPaid(bool isMultiplied) {
    if (isMultiplied) kind().report("UseCurrencyMultiplier", "circular_bonus");
    if (SagaMapService::SagaMapEnabled()) SagaMapService::storeProgress(SagaMapService::CurrentLevel() + 1);
}

void BonusLevelCompletePopup::Continue() {
    kind().reportEnd("complete");
    SpecialLevelCompletePopup::Continue();
}

// --- lost ---

void SpecialLevelFailPopup::Link(Contexts& contexts, GameEntity& entity) {
    ChoicePopupView::Link(contexts, entity);
    if (RetryCoinsButton) {
        RetryCoinsButton->object().active(Configs::LevelLives->RecoverLivesForCoinsEnabled);
        CoinsLabel->text(toText(LevelService::GetLivesRecoveryCoinCost()));
    }
    describe();
}

void SpecialLevelFailPopup::describe() {
    using L = Localization;
    if (Kind == LevelKind::Plexen3D) {
        const bool hasDead = SnakeService::GetDeadSnakes().count() > 0;
        Title->SetStaticText(hasDead ? L::Plexen3DFailPopupTitleTrapped()
                                     : L::ChallengeFailPopupTitleAccident());
        RetryButton->Label->SetStaticText(hasDead ? L::Plexen3DFailPopupReviveTrapped()
                                                  : L::ChallengeFailPopupRetry());
        return;
    }
    const bool isTrapped = contexts().coilvane.GetGroup(CoilvaneMatcher::TrapFired()).count() > 0;
    const Lack lack = lackBelow(RunOut);
    const auto offer = [&](std::int32_t moves, std::int32_t seconds) {
        return isTrapped ? L::ChallengeFailPopupReviveTrapped() : lack.offer(moves, seconds);
    };
    Title->SetStaticText(isTrapped ? L::ChallengeFailPopupTitleTrapped() : lack.title());
    RetryButton->Label->SetStaticText(
        offer(LevelService::GetLivesToRecoverWithRv(), LevelService::GetSecondsToRecoverWithRv()));
    if (RetryCoinsButton) {
        RetryCoinsButton->Label->SetStaticText(
            offer(LevelService::GetLivesToRecoverWithCoins(), LevelService::GetSecondsToRecoverWithCoins()));
    }
}

void SpecialLevelFailPopup::AddListeners() {
    on(*ContinueButton, [this] { giveUp(); });
    on(*RetryButton, [this] {
        settleForVideo(retryVideo(kind()), [this] {
            grant(LevelService::GetLivesToRecoverWithRv(), LevelService::GetSecondsToRecoverWithRv());
        });
    });
    if (!RetryCoinsButton) return;
    on(*RetryCoinsButton, [this] {
        LevelService::RecoverLivesWithCoins(
            [this] {
                grant(LevelService::GetLivesToRecoverWithCoins(),
                      LevelService::GetSecondsToRecoverWithCoins());
            },
            lackBelow(TooShort).choose<const char*>("add_moves", "add_time", "add_moves_and_time", "revive"),
            Kind);
    });
}

// The count of revives sets their price in coins.
void SpecialLevelFailPopup::grant(std::int32_t moves, std::int32_t seconds) {
    settle();
    goOn(moves, seconds);
    if (RetryCoinsButton) game().ReplaceRevivesUsed(game().revivesUsed().Value + 1);
    Close();
}

void SpecialLevelFailPopup::giveUp() {
    settle();
    if (Kind == LevelKind::Bonus) kind().reportEnd("fail");
    ShowInterstitial(*ContinueButton, {kind().name, kind().name + "_fail", ""},
                     whileOpen([this] { leave(); }));
}

void SpecialLevelFailPopup::leave() {
    if (Kind == LevelKind::Bonus) {
        LevelService::StartCurrentLevel();
    } else {
        kind().reportEnd("fail");
        SagaMapService::GoToMainMenu();
    }
    Close();
}
