/*
 * Shows the month as a sheet of days, lets the player pick an open one and starts its level, for
 * free or after a video. eachStep calls showToday, which fills the sheet from MonthlyCalendarData
 * and starts CheckProgressAnimation for a pending win and unpaid chests. While that runs, isBusy_
 * keeps a change of date from rebuilding the sheet under it. The chosen day lives in the game's
 * active day component, which the texts and the level start read, so it has to be set before them.
 */
#include "features/modes/calendar/calendar_screen.h"

#include "components/game.h"
#include "engine/canvas/ui_canvas.h"
#include "features/modes/calendar/calendar_cell.h"
#include "features/modes/calendar/calendar_config.h"
#include "features/modes/calendar/calendar_data.h"
#include "features/modes/calendar/calendar_feature.h"
#include "features/shared/levels/unlock_service.h"
#include "framework/helpers/text_helpers.h"
#include "framework/text/localization.h"
#include "framework/text/time_formatter.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/opening_views.h"
#include "ui/screens/game_ads.h"

static MonthlyCalendarData& data() { return MonthlyCalendarData::instance(); }
static std::int32_t activeDay() { return game().monthlyCalendarActiveDay().Value; }

std::string aboutActiveDay(std::string_view key, bool isShort) {
    const std::string text = Localization::find(key), first = Localization::DateFirst();
    const std::string month = toText(data().lastDay(), isShort ? "MMM" : "MMMM");
    // The first of the month may have a word of its own, such as "1er"; where the language has
    // none, the number 1 is used.
    return activeDay() == 1 && !first.empty() ? format(text, month, first) : format(text, month, activeDay());
}

// French writes its months in small letters.
static std::string asTitle(const std::string& name) { return upperCase(name.substr(0, 1)) + name.substr(1); }

void MonthlyCalendarScreen::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiScreen::Link(contexts, entity);
    DatePickerContent->CanSelectDate = [](DateTime date) {
        const DateTime now = Clock::utcNow();
        // Once the month on the sheet has ended, covers(now) fails and no day can be picked, so
        // chests can still be collected but nothing played.
        return data().covers(now) && !data().isWon(date.day()) && date <= now;
    };
    DatePickerContent->OnSelectionChanged += [this] { SelectionChanged(); };
}

void MonthlyCalendarScreen::AddListeners() {
    PlayButton->AddClickListener([this](UiButtonBase&) { PlayLevel(); });
}

// Also at midnight, or when the last chest of an ended month is collected, once nothing moves on the sheet.
void MonthlyCalendarScreen::eachStep() {
    if (isLeaving()) return;
    // An empty date, set by whenEnabled, forces a fresh sheet even while busy. For an ended month
    // shownDate_ is its last day and differs from today, so the sheet is rebuilt as soon as
    // isBusy_ drops, which gives rollOver another try.
    if (shownDate_ == DateTime{} || (shownDate_ != Clock::utcNow().date() && !isBusy_)) showToday();
}

StandardDatePickerCell* MonthlyCalendarScreen::cellOf(std::int32_t day) const {
    return static_cast<StandardDatePickerCell*>(DatePickerContent->cellOf(day));
}

// The latest open day is selected. One that is yet to be celebrated looks open, and doesn't count on the bar.
void MonthlyCalendarScreen::showToday() {
    data().rollOver();
    shownDate_ = data().covers(Clock::utcNow()) ? Clock::utcNow().date() : data().lastDay();
    MonthTitle->SetStaticText(asTitle(toText(data().lastDay(), "MMMM")));
    DateTitle->SetLocalizedText(data().month().EventName);
    KeyArt->sprite(AssetLibrary::load<Sprite>(data().month().KeyArt.address()));
    Background->color(data().month().Tint);

    // LastFinishedDay counts from 0 and is negative when nothing is pending: index 3 means day 4,
    // and -1 gives 0, which matches no cell.
    const std::int32_t pendingDay = data().LastFinishedDay() + 1;
    DatePickerContent->showMonthOf(shownDate_);
    game().ReplaceMonthlyCalendarActiveDay(shownDate_.day());
    // Has to come before the loop, where a successful selection shows the button again through
    // SelectionChanged. If today is the 10th and days 10 and 9 are won, the loop stops at 8; if no
    // day is open, the button stays hidden.
    PlayButton->object().active(false);
    for (std::int32_t day = shownDate_.day(); day >= 1 && !DatePickerContent->selectedDay(); --day)
        DatePickerContent->select(day);
    for (std::int32_t day = 1; day <= data().daysInMonth(); ++day) {
        cellOf(day)->Completed(data().isWon(day) && day != pendingDay);
        cellOf(day)->SetInitialSettings(true, day == DatePickerContent->selectedDay());
    }
    ProgressView->Initialize(std::max(data().TotalWins() - (pendingDay > 0 ? 1 : 0), 0));
    start(CheckProgressAnimation());
}

void MonthlyCalendarScreen::SelectionChanged() {
    game().ReplaceMonthlyCalendarActiveDay(*DatePickerContent->selectedDay());
    PlayButton->object().active(true);
    PlayButton->Label->SetStaticText(upperCase(aboutActiveDay("MonthlyCalendar.Play", true)));
    const bool isFree = data().isFree(activeDay());
    RvIcon->active(!isFree);
    PlayButton->Stakes = isFree ? Stake::Nothing : Stake::Much;
}

void MonthlyCalendarScreen::PlayLevel() {
    if (data().isWon(activeDay()) || isLeaving()) return;
    // The video may end after the screen is gone, hence the Ref that is tested. The day is kept
    // from the moment of the click; if the calendar has moved on to another month by then, today's
    // number replaces it.
    const auto begin = [screen = Ref<MonthlyCalendarScreen>(this), day = activeDay(), date = shownDate_] {
        if (screen) screen->Close();
        game().ReplaceMonthlyCalendarActiveDay(data().covers(date) ? day : Clock::utcNow().day());
        game().CreateEntity().isMonthlyCalendarStartLevelEvent(true);
    };
    if (data().isFree(activeDay())) return begin();
    ShowRewardedVideo(*PlayButton, {"daily_quest", "daily_quest_another_date", ""}, [begin] {
        begin();
        // Read after begin(), which may have changed the active day, so the payment goes to the
        // day that is really played.
        data().dayPaid(activeDay());
    });
}

// An entity is flagged first, and gone while its view still leaves the screen.
bool MonthlyCalendarScreen::isLeaving() const {
    return isClosing() || !LinkedEntity() || LinkedEntity()->isDestroyed();
}

// --- after a win ---

// What a player who leaves hasn't seen waits for his next visit.
Routine MonthlyCalendarScreen::CheckProgressAnimation() {
    const auto isUncovered = [] { return !ModalService::Instance().HasPopup<ModalZunderView>(); };
    isBusy_ = true;
    co_await Wait::seconds(0.5f);
    co_await Wait::until(isUncovered);
    if (isLeaving()) co_return;
    if (const std::int32_t index = data().LastFinishedDay(); index >= 0) {
        // Cleared before the celebration, so one that is cut short isn't played again.
        data().ResetLastFinishedDay();
        co_await celebrate(index + 1);
    }
    while (data().owesChest()) {
        co_await Wait::seconds(0.4f);
        co_await Wait::until(isUncovered);
        if (isLeaving()) co_return;
        GameEntity& chest = CreateGamePopup(game(), "MonthlyCalendarChestOpenScreen", true);
        // The number already paid is also the index of the next chest: after two, milestone 2 is
        // offered. The loop ends once the popups have paid what is owed.
        chest.AddMonthlyCalendarMilestone(data().ChestsPaid());
        co_await answerOf(chest);
    }
    isBusy_ = false;
}

Routine MonthlyCalendarScreen::celebrate(std::int32_t day) {
    const Ref<UiCanvas> above = &ProgressView->object().add<UiCanvas>();
    above->order(100);
    const Ref<StandardDatePickerCell> cell = cellOf(day);
    if (cell) {
        cell->Completed(true);
        co_await cell->SetCompletedAnimated();
    }
    const Ref<SceneObject> star =
        &ProgressParticles.instantiate(cell ? &cell->object() : DatePickerContent->Days.get());
    star->parent(ProgressView->ParticleTarget.get());
    // The middle point of a curve that ends at the target, the local origin. From (0, -400) it is
    // (200, -200), so halfway the star is at (100, -200), 100 to the side of the straight line.
    const Vector3 from = star->localPosition(), bow = Vector3{from.x - from.y, from.y + from.x, from.z} / 2;
    const auto fly = [star, from, bow](float part) {
        star->localPosition(lerp(lerp(from, bow, part), lerp(bow, Vector3{}, part), part));
    };
    const Tween flight = Tween::value<float>(star.get(), 0, 1, 1, fly).ease(Ease::OutCubic);
    co_await flight;
    star->destroy();
    co_await ProgressView->PlayProgressAnimation();
    above->destroy();
}

void MonthlyCalendarScreen::Debug_SetCurrentDayCompleted() {
    if (!isBusy_) start(cellOf(activeDay())->SetCompletedAnimated());
}

void MonthlyCalendarScreen::Debug_CheckProgressionAnimation() {
    if (isBusy_) return;
    cellOf(activeDay())->Completed(false);
    // Stored from 0, as CheckProgressAnimation expects it.
    data().LastFinishedDay(activeDay() - 1);
    start(CheckProgressAnimation());
}

// --- the button ---

bool MonthlyCalendarButton::isShown() const {
    const ScriptableCoilvaneMonthlyCalendarConfig& config = *Configs::CoilvaneMonthlyCalendar;
    return config.MonthlyCalendarEnabled && UnlockService::UnlockLevel() >= config.UnlockLevel;
}

void MonthlyCalendarButton::update() {
    const DateTime now = Clock::utcNow();
    badge(data().isFree(now.day()) ? "!" : "");
    caption(TimeFormatter::FormatTimeDynamic3Elements(std::int64_t(EndOfMonth(now).unixSeconds()) -
                                                      GetNowTimestamp()));
}

void MonthlyCalendarButton::open() { MonthlyCalendar::open(); }
