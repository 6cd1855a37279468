/*
 * Runs the views around a calendar level: the one during play, the popups after a win or a loss,
 * and the screen that opens a milestone's chest. The level's state comes from game(), the month
 * and its chests from MonthlyCalendarData. The win popup pays the coins, the loss popup revives
 * the level or leaves it, and the chest screen notes a chest as paid when its content is
 * collected. Ways out of a level go through MonthlyCalendar::leaveLevel, which also reopens the
 * calendar.
 */
#include "features/modes/calendar/calendar_popups.h"

#include "components/game.h"
#include "features/economy/coins/currency.h"
#include "features/economy/coins/owed_coins.h"
#include "features/flow/level/game_service.h"
#include "features/flow/level/level_progress.h"
#include "features/modes/calendar/calendar_config.h"
#include "features/modes/calendar/calendar_data.h"
#include "features/modes/calendar/calendar_feature.h"
#include "features/modes/calendar/calendar_screen.h"
#include "features/modes/shared/lack.h"
#include "features/shared/levels/level_service.h"
#include "framework/audio/audio.h"
#include "framework/text/localization.h"

static MonthlyCalendarData& data() { return MonthlyCalendarData::instance(); }
static const ScriptableCoilvaneMonthlyCalendarConfig& config() { return *Configs::CoilvaneMonthlyCalendar; }

std::string MonthlyCalendarGameView::title() const {
    return Localization::MonthlyCalendarGameUiLevel(toText(game().monthlyCalendarActiveDay().Value));
}

void MonthlyCalendarGameView::setUp() {
    BossGameUiView::setUp();
    // LastPlayedDay is None until a first move has been made in some calendar level, so the advice
    // is for newcomers.
    Advice->active(data().LastPlayedDay() == MonthlyCalendarData::None);
}

// The last snake may have set out while the advertisement was on its way; that win stands.
void MonthlyCalendarGameView::giveUp(UiButtonBase& button) {
    if (!LevelService::canBeGivenUp()) return;
    ShowInterstitial(button, {"monthly_calendar", "monthly_calendar_give_up", ""}, [] {
        if (!LevelService::isAsGoodAsWon()) MonthlyCalendar::leaveLevel();
    });
}

// --- won ---

void MonthlyCalendarCompletePopup::Link(Contexts& contexts, GameEntity& entity) {
    PraisePopupView::Link(contexts, entity);
    // Reset with each link, or a popup that is linked again would pay nothing.
    isPaid_ = false;
    Subtitle->SetStaticText(aboutActiveDay("MonthlyCalendar.Completed"));
    Badge->SetReward(config().CoinsRewardForLevel);
}

void MonthlyCalendarCompletePopup::enter(TweenSequence& entrance) {
    PraisePopupView::enter(entrance);
    Badge->Setup();
    entrance.callAt(0.5f, [this] { Badge->Show(); });
    // Pays without waiting for the button, which calls pay() too in case it is tapped before this
    // point.
    entrance.call([this] { pay(); });
}

void MonthlyCalendarCompletePopup::pay() {
    // The entrance and the button both come here; exchange sets the flag and returns its old
    // value, so whichever is second does nothing.
    if (std::exchange(isPaid_, true)) return;
    OwedCoins::settle();
    CollectCurrencyAt(config().CoinsRewardForLevel, Badge->object().position().xy());
}

void MonthlyCalendarCompletePopup::AddListeners() {
    on(*ContinueButton, [this] {
        settle();
        // Comes before the advertisement, so that the coins don't depend on how it ends.
        pay();
        ShowInterstitial(*ContinueButton, {"daily_quest", "daily_quest_complete", ""}, whileOpen([this] {
            MonthlyCalendar::leaveLevel();
            Close();
        }));
    });
}

// --- lost ---

using L = Localization;

// A level without the lives component can't run out of them.
static bool isOutOfLives() { return game().hasLevelLives() && game().levelLives().Value <= 0; }

static bool lacksOnlyLives() {
    const Lack lack = Lack::below(Lack::RunOut);
    // True only if neither moves nor time has run out, so a loss with several causes is described
    // by its moves or time.
    return !lack.moves && !lack.time && isOutOfLives();
}

std::string MonthlyCalendarFailPopup::reasonOfLoss() const {
    // A sprung trap goes before any other reason, here and in offerOf.
    if (hasTrapFired()) return L::ChallengeFailPopupTitleTrapped();
    return lacksOnlyLives() ? L::LevelFailPopupTitleLives() : Lack::below(Lack::RunOut).title();
}

std::string MonthlyCalendarFailPopup::offerOf(Refill refill) const {
    if (hasTrapFired()) return L::ChallengeFailPopupReviveTrapped();
    if (!lacksOnlyLives())
        return Lack::below(Lack::RunOut).offer(refill.moves, config().SecondsForReviveWithRv);
    // When lives are what is missing, refill.moves is a number of lives; goOn uses it in the same
    // way.
    return refill.moves == 1 ? L::LevelFailPopupOneLife() : L::LevelFailPopupMoreLives(toText(refill.moves));
}

GoOnPopupView::Places MonthlyCalendarFailPopup::places() const {
    // Uses the TooShort limit, where the texts above use RunOut. If time alone is short, the retry
    // is named "monthly_calendar_level_retry_time"; if neither moves nor time is, the name ends in
    // "lives" or "trapped".
    const Lack lack = Lack::below(Lack::TooShort);
    const auto reason =
        lack.choose<std::string>("move", "time", "move_time", isOutOfLives() ? "lives" : "trapped");
    return {.retry = {"monthly_calendar", "monthly_calendar_level_retry_" + reason, ""},
            .giveUp = {"monthly_calendar", "monthly_calendar_fail", ""},
            .spending = lack.choose<const char*>("add_moves", "add_time", "add_moves_and_time",
                                                 isOutOfLives() ? "lives" : "revive")};
}

// A clock with more left than the retry would give stays as it is. Either way it waits for the next move.
void MonthlyCalendarFailPopup::goOn(Refill refill) {
    constexpr std::int32_t PlentyOfMoves = 1000;
    // Lives are refilled only when none are left, so a loss to the clock keeps the remaining ones.
    if (isOutOfLives()) game().ReplaceLevelLives(refill.moves);
    GameService::Revive();
    game().isBossFirstMove(false);
    const float left = game().bossMovesAndTime().Time, more = float(config().SecondsForReviveWithRv);
    // With 30 seconds to give, 12 left become 42, while 45 stay 45. The moves are set high again
    // because this mode doesn't limit them.
    game().ReplaceBossMovesAndTime(PlentyOfMoves, left <= more ? left + more : left);
}

void MonthlyCalendarFailPopup::leave() { MonthlyCalendar::leaveLevel(); }

// --- a milestone's chest ---

void MonthlyCalendarChestOpenScreen::Link(Contexts& contexts, GameEntity& entity) {
    ChoicePopupView::Link(contexts, entity);
    const std::int32_t milestone = entity.monthlyCalendarMilestone().Value;
    // Still the month that earned the chest, since rollOver waits while one is owed.
    const MonthlyCalendarMonthParams& month = data().month();
    Closed->sprite(ClosedChests.at(month.chestOf(milestone)));
    Opened->sprite(OpenedChests.at(month.chestOf(milestone)));
    rewards_ = month.MilestoneRewards.at(std::size_t(milestone)).Rewards;
    for (std::size_t i = 0; i < RewardViews.size(); ++i) {
        // Views without a reward are hidden. The others start at no size, for OpenChest to let
        // them grow.
        RewardViews[i]->object().active(i < rewards_.size());
        RewardViews[i]->object().localScale({});
        if (i < rewards_.size()) RewardViews[i]->SetupReward(rewards_[i]);
    }
    // Appears only after a doubled reward has been collected.
    CloseButton->object().active(false);
    showOpen(false);
    ChestClosedIdleAnimation->Play();
}

void MonthlyCalendarChestOpenScreen::showOpen(bool isOpen) {
    Closed->object().active(!isOpen);
    Opened->object().active(isOpen);
    OpenButton->object().active(!isOpen);
    CollectButton->object().active(isOpen);
    CollectButtonRv->object().active(isOpen);
}

void MonthlyCalendarChestOpenScreen::AddListeners() {
    on(*OpenButton, [this] { OpenChest(); });
    on(*CollectButton, [this] { collect(1); });
    // The double amount is collected in the callback of the video, not on the tap.
    on(*CollectButtonRv,
       [this] { settleForVideo({"daily-quest", "daily-quest-double-reward", ""}, [this] { collect(2); }); });
    // Clears the listeners it has so far, so that closing does nothing more than close.
    CloseButton->RemoveAllClickListeners();
    CloseButton->AddClickListener([this](UiButtonBase&) { Close(); });
}

// The buttons come last, so that a second tap on "Open" doesn't choose between them.
void MonthlyCalendarChestOpenScreen::OpenChest() {
    showOpen(true);
    CreateGameAudio(audio(), OpenSound);
    TweenSequence opening(this);
    opening.append(Tween::punchScale(Chest, One * 0.2f, 0.4f, 4));
    // Rewards appear one after another, at 0.2, 0.35 and 0.5 seconds for three of them.
    for (std::size_t i = 0; i < rewards_.size(); ++i)
        opening.insert(0.2f + 0.15f * float(i),
                       Tween::scale(RewardViews.at(i), 1, 0.35f).ease(Ease::OutBack));
    for (const Ref<UiButtonBase>& button : {CollectButtonRv, CollectButton}) {
        button->object().localScale({});
        // Both buttons are inserted at the same time, so neither can be tapped ahead of the other.
        opening.insert(0.7f, Tween::scale(button, 1, 0.25f).ease(Ease::OutBack));
    }
}

void MonthlyCalendarChestOpenScreen::collect(std::int32_t factor) {
    const bool isDoubled = factor > 1;
    settle();
    // ChestsPaid is a count, so milestone 0 makes it 1. Once no reached chest is owed, rollOver
    // may leave an ended month.
    data().ChestsPaid(LinkedEntity()->monthlyCalendarMilestone().Value + 1);
    data().store();
    for (std::size_t i = 0; i < rewards_.size(); ++i) {
        RewardView& view = *RewardViews.at(i);
        if (isDoubled && rewards_[i].RewardDefinition->AffectedByMultiplier)
            view.ApplyMultiplier(rewards_[i], factor);
        rewards_[i].Collect(view.Icon->object().position().xy(), factor);
    }
    // Both choices go away, so that the chest can't be collected twice while the screen lingers.
    CollectButton->object().active(false);
    CollectButtonRv->object().active(false);
    CloseButton->object().active(isDoubled);
    // Closes by itself in either case; a doubled reward stays longer, and its close button lets
    // the player cut that short.
    later(isDoubled ? 2.3f : 1.5f, [this] { Close(); });
}
