#include "features/modes/calendar/calendar_popups.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "features/economy/coins/currency.h"
#include "features/economy/coins/owed_coins.h"
#include "features/flow/level/game_service.h"
#include "features/modes/calendar/calendar_config.h"
#include "features/modes/calendar/calendar_data.h"
#include "features/modes/calendar/calendar_feature.h"
#include "features/modes/calendar/calendar_screen.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/level_lives_settings.h"
#include "framework/audio/audio.h"
#include "framework/text/localization.h"

static GameContext& game() { return Contexts::sharedInstance().game; }
static MonthlyCalendarData& data() { return MonthlyCalendarData::instance(); }
static const ScriptableCoilvaneMonthlyCalendarConfig& config() { return *Configs::CoilvaneMonthlyCalendar; }

std::string MonthlyCalendarGameView::title() const {
    return Localization::MonthlyCalendarGameUiLevel(toText(game().monthlyCalendarActiveDay().Value));
}

// The last snake may have left while the advertisement was on its way; that win stands.
void MonthlyCalendarGameView::giveUp(UiButtonBase& button) {
    if (!LevelService::IsUndecided()) return;
    ShowInterstitial(button, {"monthly_calendar", "monthly_calendar_give_up", ""}, [] {
        if (!game().isLevelComplete()) MonthlyCalendar::leaveLevel();
    });
}

// --- won ---

void MonthlyCalendarCompletePopup::Link(Contexts& contexts, GameEntity& entity) {
    PraisePopupView::Link(contexts, entity);
    isPaid_ = false;
    const DateTime date = data().playedDate;
    Subtitle->SetStaticText(
        format(Localization::find("MonthlyCalendar.Completed"), monthName(date.month()), date.day()));
    CurrencyReward->text(format("+{0}", config().CoinsRewardForLevel));
}

void MonthlyCalendarCompletePopup::enter(TweenSequence& entrance) {
    PraisePopupView::enter(entrance);
    entrance.call([this] { pay(); });
}

void MonthlyCalendarCompletePopup::pay() {
    if (std::exchange(isPaid_, true)) return;
    OwedCoins::settle();
    CollectCurrencyAt(game(), config().CoinsRewardForLevel, CurrencyReward->object().position().xy());
}

void MonthlyCalendarCompletePopup::AddListeners() {
    on(*ContinueButton, [this] {
        settle();
        pay();
        ShowInterstitial(*ContinueButton, {"daily_quest", "daily_quest_complete", ""}, whileOpen([this] {
            MonthlyCalendar::leaveLevel();
            Close();
        }));
    });
}

// --- lost ---

namespace {

// A clock that has run out keeps its last frame, and one that is all but out is no use to go on with.
constexpr float RunOut = 0.1f, TooShort = 0.9f;  // seconds

enum class Lack { Moves, Time, MovesAndTime, Lives, Nothing };

bool isOutOfLives() { return game().hasLevelLives() && game().levelLives().Value <= 0; }

Lack lackBelow(float seconds) {
    const BossMovesAndTimeComponent& left = game().bossMovesAndTime();
    if (left.Moves <= 0) return left.Time <= seconds ? Lack::MovesAndTime : Lack::Moves;
    if (left.Time <= seconds) return Lack::Time;
    return isOutOfLives() ? Lack::Lives : Lack::Nothing;
}

// As a video and as coins report it.
struct Reason {
    const char *video, *spending;
};

Reason reasonOfRetry() {
    constexpr Reason ByLack[] = {{"move", "add_moves"},
                                 {"time", "add_time"},
                                 {"move_time", "add_moves_and_time"},
                                 {"lives", "lives"},
                                 {"trapped", "revive"}};
    return ByLack[int(lackBelow(TooShort))];
}

struct Words {
    std::string title, offer;
};

Words wordsFor(std::int32_t lives) {
    using L = Localization;
    if (Contexts::sharedInstance().coilvane.GetGroup(CoilvaneMatcher::TrapFired()).count() > 0)
        return {L::ChallengeFailPopupTitleTrapped(), L::ChallengeFailPopupReviveTrapped()};
    const std::string amount = toText(lives), seconds = toText(config().SecondsForReviveWithRv);
    switch (lackBelow(RunOut)) {
        case Lack::Moves:
            return {L::ChallengeFailPopupTitleMoves(), L::ChallengeFailPopupReviveMovesCustom(amount)};
        case Lack::Time:
            return {L::ChallengeFailPopupTitleTime(), L::ChallengeFailPopupReviveTimeCustom(seconds)};
        case Lack::MovesAndTime:
            return {L::ChallengeFailPopupTitleMovesAndTime(),
                    L::ChallengeFailPopupReviveMovesAndTimeCustom(amount, seconds)};
        case Lack::Lives:
            return {L::LevelFailPopupTitleLives(),
                    lives == 1 ? L::LevelFailPopupOneLife() : L::LevelFailPopupMoreLives(amount)};
        case Lack::Nothing: break;
    }
    return {L::ChallengeFailPopupTitleAccident(), L::ChallengeFailPopupRetry()};
}

}  // namespace

void MonthlyCalendarFailPopup::Link(Contexts& contexts, GameEntity& entity) {
    ChoicePopupView::Link(contexts, entity);
    const Words words = wordsFor(LevelService::GetLivesToRecoverWithRv());
    Title->SetStaticText(words.title);
    RetryButton->Label->SetStaticText(words.offer);
    RetryCoinsButton->Label->SetStaticText(wordsFor(LevelService::GetLivesToRecoverWithCoins()).offer);
    RetryCoinsButton->object().active(Configs::LevelLives->RecoverLivesForCoinsEnabled);
    CoinsLabel->text(toText(LevelService::GetLivesRecoveryCoinCost()));
}

void MonthlyCalendarFailPopup::AddListeners() {
    on(*RetryButton, [this] {
        settleForVideo(
            {"monthly_calendar", format("monthly_calendar_level_retry_{0}", reasonOfRetry().video), ""},
            [this] { grant(LevelService::GetLivesToRecoverWithRv()); });
    });
    on(*RetryCoinsButton, [this] {
        LevelService::RecoverLivesWithCoins([this] { grant(LevelService::GetLivesToRecoverWithCoins()); },
                                            reasonOfRetry().spending, LevelKind::MonthlyCalendar);
    });
    on(*ContinueButton, [this] {
        settle();
        ShowInterstitial(*ContinueButton, {"monthly_calendar", "monthly_calendar_fail", ""},
                         whileOpen([this] {
                             MonthlyCalendar::leaveLevel();
                             Close();
                         }));
    });
}

// A clock with more left than the retry would give stays as it is. Either way it waits for the next move.
void MonthlyCalendarFailPopup::grant(std::int32_t lives) {
    constexpr std::int32_t PlentyOfMoves = 1000;
    settle();
    if (isOutOfLives()) game().ReplaceLevelLives(lives);
    GameService::Revive();
    game().isLevelComplete(false);
    game().isBossFirstMove(false);
    const float left = game().bossMovesAndTime().Time, more = float(config().SecondsForReviveWithRv);
    game().ReplaceBossMovesAndTime(PlentyOfMoves, left <= more ? left + more : left);
    game().ReplaceRevivesUsed(game().revivesUsed().Value + 1);
    Close();
}

// --- a milestone's chest ---

void MonthlyCalendarChestOpenScreen::Link(Contexts& contexts, GameEntity& entity) {
    ChoicePopupView::Link(contexts, entity);
    month_ = data().firstDay();
    rewards_ =
        data().month().MilestoneRewards.at(std::size_t(entity.monthlyCalendarMilestone().Value)).Rewards;
    for (std::size_t i = 0; i < RewardViews.size(); ++i) {
        RewardViews[i]->object().active(i < rewards_.size());
        RewardViews[i]->object().localScale({});
        if (i < rewards_.size()) RewardViews[i]->SetupReward(rewards_[i]);
    }
    CloseButton->object().active(false);
    showOpen(false);
    ChestClosedIdleAnimation->Play();
}

void MonthlyCalendarChestOpenScreen::showOpen(bool isOpen) {
    Closed->active(!isOpen);
    Opened->active(isOpen);
    OpenButton->object().active(!isOpen);
    CollectButton->object().active(isOpen);
    CollectButtonRv->object().active(isOpen);
}

void MonthlyCalendarChestOpenScreen::AddListeners() {
    on(*OpenButton, [this] { OpenChest(); });
    on(*CollectButton, [this] { collect(1); });
    on(*CollectButtonRv,
       [this] { settleForVideo({"daily-quest", "daily-quest-double-reward", ""}, [this] { collect(2); }); });
    CloseButton->RemoveAllClickListeners();
    CloseButton->AddClickListener([this](UiButtonBase&) { Close(); });
}

// The buttons come last, so that a second tap on "Open" doesn't choose between them.
void MonthlyCalendarChestOpenScreen::OpenChest() {
    showOpen(true);
    CreateGameAudio(contexts().audio, OpenSound);
    TweenSequence opening(this);
    opening.append(Tween::punchScale(Chest, One * 0.2f, 0.4f, 4));
    for (std::size_t i = 0; i < rewards_.size(); ++i)
        opening.insert(0.2f + 0.15f * float(i),
                       Tween::scale(RewardViews.at(i), 1, 0.35f).ease(Ease::OutBack));
    for (const Ref<UiButtonBase>& button : {CollectButtonRv, CollectButton}) {
        button->object().localScale({});
        opening.insert(0.7f, Tween::scale(button, 1, 0.25f).ease(Ease::OutBack));
    }
}

void MonthlyCalendarChestOpenScreen::collect(std::int32_t factor) {
    const bool isDoubled = factor > 1;
    settle();
    if (data().covers(month_)) data().ChestsPaid(LinkedEntity()->monthlyCalendarMilestone().Value + 1);
    data().store();
    for (std::size_t i = 0; i < rewards_.size(); ++i) {
        RewardView& view = *RewardViews.at(i);
        if (isDoubled && rewards_[i].RewardDefinition->AffectedByMultiplier)
            view.ApplyMultiplier(rewards_[i], factor);
        rewards_[i].Collect(view.Icon->object().position().xy(), factor);
    }
    CollectButton->object().active(false);
    CollectButtonRv->object().active(false);
    CloseButton->object().active(isDoubled);
    later(isDoubled ? 2.3f : 1.5f, [this] { Close(); });
}
