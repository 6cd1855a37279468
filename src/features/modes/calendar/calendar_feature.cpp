/*
 * Takes a calendar level from its start event to its win. The start system settles the month,
 * builds the level and opens the day; the first snake move then uses up the try, and a win marks
 * the day and promises coins. They share monthlyCalendarActiveDay, which counts from 1, while
 * levels and day marks are indexed from 0, hence the repeated "- 1". The systems for moves, wins
 * and time do nothing unless the current level is the calendar's. Debug builds also get cheats
 * that edit the same data.
 */
#include "features/modes/calendar/calendar_feature.h"

#include "components/app.h"
#include "components/game.h"
#include "device/debug_console.h"
#include "ecs/reactive_system.h"
#include "engine/platform/phone.h"
#include "features/economy/coins/owed_coins.h"
#include "features/flow/level/level_cheats.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/level/level_provider.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/modes/calendar/calendar_config.h"
#include "features/modes/calendar/calendar_data.h"
#include "features/modes/calendar/calendar_screen.h"
#include "features/modes/shared/level_clock.h"
#include "features/shared/levels/level_service.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/opening_views.h"
#include "ui/screens/game_ui_view.h"

// It borrows the clock of boss levels, with more moves than anybody makes.
bool CreateMonthlyCalendarLevel(std::int32_t levelIndex) {
    constexpr std::int32_t Countless = 10'000;
    logDebug("Level", format("Create MonthlyCalendar Level {0}", levelIndex));
    // The index is checked: a month with fewer levels than days throws here for a day beyond its
    // list.
    const MonthlyCalendarLevelConfig& row =
        MonthlyCalendarData::instance().month().Levels.at(std::size_t(levelIndex));
    if (game().hasAdventureCurrentMoves()) game().RemoveAdventureCurrentMoves();
    // A level that can't be created leaves the boss clock and the lives as they were.
    if (!CustomLevelProvider::current().createAsNamed(row.LevelName)) return false;
    // Cleared so that the clock waits for a move before it runs, as it does again after a retry.
    game().isBossFirstMove(false);
    game().ReplaceBossMovesAndTime(Countless, float(row.Seconds));
    // The first value is what the level grants, the second what is left of it; a retry refills
    // just the second.
    game().ReplaceCurrentLevelLivesCount(row.Lives);
    game().ReplaceLevelLives(row.Lives);
    return true;
}

namespace {

MonthlyCalendarData& data() { return MonthlyCalendarData::instance(); }
bool isCalendarLevel() { return LevelService::CurrentLevelType() == LevelKind::MonthlyCalendar; }

struct InitializeMonthlyCalendarSystem final : IInitializeSystem {
    void Initialize() override {
        // The data must be tracked before data() is first called, since instance() dereferences
        // what the service finds. mend() follows at once, so that later readers meet a valid
        // month.
        app().dataManager().Value->AddDataToTrack(std::make_shared<MonthlyCalendarData>());
        data().mend();
        game().ReplaceMonthlyCalendarActiveDay(Clock::utcNow().day());
        CreateGameCanvasView(game(), "MonthlyCalendarGameUI", true);
    }
};

// A day that was chosen in a month that has ended since, perhaps during its video, gives way to today.
struct MonthlyCalendarLevelStartSystem final : ReactiveSystem<GameEntity> {
    MonthlyCalendarLevelStartSystem()
        : ReactiveSystem(game(), {GameMatcher::MonthlyCalendarStartLevelEvent().Added()}) {}

    void Execute(Entities) override {
        // The chosen day belongs to the old month, so it is replaced only when the month really
        // changes. While a chest is owed the month stays, and so does the choice.
        if (data().rollOver()) game().ReplaceMonthlyCalendarActiveDay(Clock::utcNow().day());
        const std::int32_t day = game().monthlyCalendarActiveDay().Value;
        LevelService::CleanUp();
        game().ReplaceLevelType(LevelKind::MonthlyCalendar);
        // Leaves before dayOpened(), so a level that can't be built costs no try.
        if (!CreateMonthlyCalendarLevel(day - 1)) return MonthlyCalendar::leaveLevel();
        LevelService::InitializeMetaData(day - 1, LevelKind::MonthlyCalendar);
        game().ReplaceCurrentLevel(day - 1);
        CustomLevelProvider::current().OnLevelStart();
        // Without this, the first move would not be recorded and the try would stay free.
        data().dayOpened();
    }
};

// Whoever only looks at the board keeps his try.
struct MonthlyCalendarFirstMoveSystem final : UnfilteredReactiveSystem<GameEntity> {
    MonthlyCalendarFirstMoveSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::SnakeMoved().Added()}) {}

    void Trigger() override {
        // Every move triggers this, but dayStarted clears the flag, so just the first one after
        // opening counts.
        if (!isCalendarLevel() || !data().awaitsFirstMove()) return;
        data().dayStarted(game().monthlyCalendarActiveDay().Value - 1);
        // Stored at once, so that quitting right after the move doesn't give the try back.
        data().store();
    }
};

// A win that comes after its month's end still counts towards that month's chests.
struct MonthlyCalendarLevelWonSystem final : ReactiveSystem<GameEntity> {
    MonthlyCalendarLevelWonSystem() : ReactiveSystem(game(), {GameMatcher::LevelComplete().Added()}) {}

    void Execute(Entities) override {
        if (!isCalendarLevel()) return;
        // Does nothing for a day that was won before; the coins below are promised for each win
        // all the same.
        data().DayFinished(game().monthlyCalendarActiveDay().Value - 1);
        data().store();
        OwedCoins::promise(Configs::CoilvaneMonthlyCalendar->CoinsRewardForLevel);
    }
};

// A second clock, for a level that is given a MonthlyCalendarLevelTime.
struct MonthlyCalendarLevelTimeSystem final : IExecuteSystem {
    void Execute() override {
        if (!game().hasMonthlyCalendarLevelTime() || !isCalendarLevel()) return;
        // The component is replaced only when countDown returns a value.
        if (const auto seconds = countDown(game().monthlyCalendarLevelTime().Value, 0))
            game().ReplaceMonthlyCalendarLevelTime(*seconds);
    }
};

struct GameUiMonthlyCalendarBlockerSystem final : UnfilteredReactiveSystem<GameEntity>, ITearDownSystem {
    GameUiMonthlyCalendarBlockerSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::LevelType().AddedOrRemoved()}) {}

    // Lifts the block that was set in this system's name, which would otherwise outlast it.
    void TearDown() override { blockDefaultGameUi(game(), this, false); }

    // Runs when the level type is set as well as when it is removed, so that leaving the calendar
    // frees the default interface.
    void Trigger() override { blockDefaultGameUi(game(), this, isCalendarLevel()); }
};

struct MonthlyCalendarCheats final : IInitializeSystem {
    void Initialize() override {
        constexpr const char* Group = "Calendar";
        // Shared by the options that show, type and apply the number; the copies in their lambdas
        // keep it alive after Initialize returns.
        const auto wins = std::make_shared<std::int64_t>(0);
        const DebugOption options[] = {
            {Group, "OpenCalendar", MonthlyCalendar::open},
            {Group,
             "WinsToSet",
             {},
             [wins] { return toText(*wins); },
             [wins](const std::string& typed) { *wins = DebugConsole::number(typed, 0); }},
            {Group, "SetWins", [wins] { SetWins(*wins); }},
            {Group, "CompleteAllDays", [] { SetWins(MonthlyCalendarData::MostDays); }},
            {Group, "ResetAllDays", ResetAllDays},
            {Group, "SetCurrentDayCompleted",
             [] { onScreen(&MonthlyCalendarScreen::Debug_SetCurrentDayCompleted); }},
            {Group, "CheckProgressionAnimation",
             [] { onScreen(&MonthlyCalendarScreen::Debug_CheckProgressionAnimation); }},
            {Group, "ImportLevelsFromCopyBuffer", importThisMonth},
        };
        for (const DebugOption& option : options) addSnakeGameOption(option);
    }

private:
    // The earliest days are won, or taken back, first. An open screen would go on showing what was.
    static void SetWins(std::int64_t wins) {
        ModalService::Instance().CloseModal<MonthlyCalendarScreen>();
        MonthlyCalendarData::Days days = data().State();
        // Negative when wins are to be taken back. With days 1 and 3 won, asking for 4 makes
        // missing 2 and wins days 2 and 4; asking for 1 makes it -1 and takes back day 1. The
        // clamp keeps the loop within the list, as there are always enough days left to flip.
        std::int64_t missing =
            std::clamp<std::int64_t>(wins, 0, MonthlyCalendarData::MostDays) - data().TotalWins();
        for (std::size_t day = 0; missing != 0; ++day) {
            if (days[day] == (missing > 0)) continue;
            days[day] = missing > 0;
            missing += missing > 0 ? -1 : 1;
        }
        // The days are edited in a copy and set together, so that listeners hear of one change and
        // not one for each day.
        data().State(days);
    }

    static void ResetAllDays() {
        SetWins(0);
        data().ResetLastFinishedDay();
        // Otherwise the chests paid before would not be owed again when their wins are reached
        // anew. Begun tries and paid days stay as they are.
        data().ChestsPaid(0);
    }

    static void onScreen(void (MonthlyCalendarScreen::*action)()) {
        const GameEntity* screen = ModalService::Instance().GetScreenEntity<MonthlyCalendarScreen>();
        if (!screen) throw std::logic_error("The calendar must be open for that");
        (screen->view().Value->object().get<MonthlyCalendarScreen>()->*action)();
    }

    static void importThisMonth() {
        MonthlyLevelsImporter importer;
        importer.ImportLevelsFromCopyBuffer();
        if (importer.Levels.empty()) throw std::invalid_argument("The clipboard holds no levels");
        auto& levels =
            Configs::CoilvaneMonthlyCalendar->Months.at(std::size_t(data().CurrentMonth() - 1)).Levels;
        // Ten rows replace the first ten levels and leave the others; rows beyond the month's list
        // are ignored. The number of levels never changes.
        std::copy_n(importer.Levels.begin(), std::min(importer.Levels.size(), levels.size()), levels.begin());
    }
};

}  // namespace

MonthlyCalendarFeature::MonthlyCalendarFeature() {
    Add<InitializeMonthlyCalendarSystem>();
    Add<MonthlyCalendarLevelStartSystem>();
    Add<MonthlyCalendarFirstMoveSystem>();
    Add<MonthlyCalendarLevelWonSystem>();
    Add<MonthlyCalendarLevelTimeSystem>();
    Add<GameUiMonthlyCalendarBlockerSystem>();
    if (Phone::isDebugBuild()) Add<MonthlyCalendarCheats>();
}

void MonthlyCalendar::open() {
    // A second call while the calendar is open must not stack another screen on it.
    if (!ModalService::Instance().HasScreen<MonthlyCalendarScreen>())
        CreateGameScreen(game(), "MonthlyCalendarScreen");
}

void MonthlyCalendar::leaveLevel() {
    SagaMapService::GameModeBackWrapper({}, LevelService::StartCurrentLevel);
    open();
}
