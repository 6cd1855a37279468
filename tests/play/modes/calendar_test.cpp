/*
 * Plays the monthly calendar: choosing a day, paying for it with a video, winning it and
 * collecting the chests that the won days earn. visit() sets the clock, opens the calendar from
 * the home map and hands over to the test, so restarts and later dates are further visits with one
 * Profile. MonthlyCalendarData holds the won days and the number of chests paid; tests write to it
 * to skip ahead and then win the deciding day in play. Visits ended by EndOfRun::Killed show what
 * was already stored when the game stopped.
 */
#include "engine/base/preferences.h"
#include "features/flow/limits/lives_recovery.h"
#include "features/modes/calendar/calendar_data.h"
#include "features/modes/calendar/calendar_progress.h"
#include "features/modes/calendar/calendar_screen.h"
#include "features/shared/settings/level_settings.h"
#include "framework/helpers/assets.h"
#include "framework/text/localization.h"
#include "play/kept.h"
#include "play/map.h"
#include "play/modes/dates.h"
#include "play/tapping.h"

using namespace results;

namespace {

MonthlyCalendarData& data() { return MonthlyCalendarData::instance(); }

// Begins on the calendar's screen.
void visit(const Profile& profile, DateTime date, const std::function<void(Player&)>& session,
           EndOfRun end = EndOfRun::Quit) {
    play(
        profile,
        [&](Player& player) {
            // The clock is set before the calendar opens, so that its first month and active day
            // belong to the wanted date.
            setClock(date);
            Configs::Level->MinLevelForAds = 1000;
            Configs::Coilvane->GoldenSnakeEnabled = false;
            saga::goHome(player, 22);
            player.wait(2);  // until videos are there
            player.tap("Calendar");
            player.wait(2);
            session(player);
        },
        end);
}

void playDay(Player& player) {
    player.tap("PlayButton");
    // The level type changes only once the day's level has begun. The limit of 40 seconds leaves
    // room for a video that may come first.
    ASSERT_TRUE(
        player.waitUntil([] { return LevelService::CurrentLevelType() == LevelKind::MonthlyCalendar; }, 40));
    passExplanations(player);
}

void backToCalendar(Player& player) {
    ASSERT_TRUE(player.seesWithin(8, "ContinueButton"));
    player.wait(2);
    player.tap("ContinueButton");
    player.wait(1);
}

void winDay(Player& player) {
    playDay(player);
    win(player);
    backToCalendar(player);
}

void openChest(Player& player) {
    ASSERT_TRUE(player.seesWithin(8, "OpenButton"));
    player.wait(1);
    player.tap("OpenButton");
    player.wait(1.5);
}

// Marks days 1 to count as won without playing them; count may be at most 31. The days go in first
// because chestsReached depends on them, and marking those chests as paid keeps them from opening
// during the test. After nine days one chest counts as paid, and the tenth win earns the second.
void winFirstDays(int count) {
    MonthlyCalendarData::Days days(31);
    std::fill_n(days.begin(), count, true);
    data().State(days);
    data().ChestsPaid(data().chestsReached());
}

}  // namespace

TEST(Calendar, OnlyTheFirstTryOfTodayIsFreeAndALookIsNone) {
    Profile profile({"SagaMap"});
    visit(
        profile, {2026, 3, 7},
        [](Player& player) {
            EXPECT_EQ(player.text("PlayButton"), "PLAY MAR 7");
            EXPECT_FALSE(player.sees("Video"));
            // The 8th is still to come, so tapping it leaves the 7th selected.
            player.tap("8");
            EXPECT_EQ(player.text("PlayButton"), "PLAY MAR 7");
            player.tap("3");
            EXPECT_EQ(player.text("PlayButton"), "PLAY MAR 3");
            EXPECT_TRUE(player.sees("Video"));
            player.tap("7");
            playDay(player);
            EXPECT_TRUE(player.sees("Day 7"));
            // Nothing has been moved yet, so opening the level was only a look and the free try
            // remains. Further down a freed snake makes it count.
            player.tap("CancelButton");
            player.wait(1.5);
            EXPECT_FALSE(player.sees("Video"));
            playDay(player);
            EXPECT_TRUE(player.sees("A bump costs a heart!"));
            ASSERT_NO_FATAL_FAILURE(freeASnake(player));
            player.tap("CancelButton");
            player.wait(1.5);
            EXPECT_TRUE(player.sees("Video"));
        },
        EndOfRun::Killed);
    visit(profile, {2026, 3, 7}, [](Player& player) { EXPECT_TRUE(player.sees("Video")); });
    // The same day and month a year later is a different day, with a free try of its own.
    visit(profile, {2027, 3, 7}, [](Player& player) { EXPECT_FALSE(player.sees("Video")); });
}

TEST(Calendar, ADayThatAVideoHasPaidForStaysThePlayersUntilHeMoves) {
    Profile profile({"SagaMap"});
    const auto costsAVideo = [](Player& player, const char* day) {
        player.tap(day);
        return player.sees("Video");
    };
    const auto openAndLeave = [](Player& player) {
        playDay(player);
        player.tap("CancelButton");
        player.wait(1.5);
    };
    visit(
        profile, {2026, 3, 7},
        [&](Player& player) {
            // Both past days are paid for with a video and left without a move. The visit on the
            // next date, after a kill, must still have both of them open.
            for (const char* day : {"3", "4"}) {
                EXPECT_TRUE(costsAVideo(player, day));
                openAndLeave(player);
            }
        },
        EndOfRun::Killed);
    visit(profile, {2026, 3, 8}, [&](Player& player) {
        EXPECT_FALSE(costsAVideo(player, "4"));
        EXPECT_FALSE(costsAVideo(player, "3"));
        playDay(player);
        ASSERT_NO_FATAL_FAILURE(freeASnake(player));
        player.tap("CancelButton");
        player.wait(1.5);
        // Freeing a snake used up the 3rd alone; the 4th keeps its paid try.
        EXPECT_TRUE(costsAVideo(player, "3"));
        EXPECT_FALSE(costsAVideo(player, "4"));
    });
}

TEST(Calendar, TheTenthWinOpensAChestThatWaitsUntilItHasPaidOnce) {
    Profile profile({"SagaMap"});
    visit(
        profile, {2026, 4, 15},
        [](Player& player) {
            winFirstDays(9);
            const int before = coins();
            playDay(player);
            ASSERT_NO_FATAL_FAILURE(freeAllBut(player, 0));
            backToCalendar(player);
            EXPECT_EQ(coins(), before + 40);
            const Picture& bar = *player.find("Fill")->get<Picture>();
            // The bar still shows nine wins when the calendar returns, although the coins are
            // there already. It reaches ten by the time the chest can be opened.
            EXPECT_FLOAT_EQ(bar.fill(), 9 / 30.0f);
            ASSERT_TRUE(player.seesWithin(8, "OpenButton"));
            EXPECT_FLOAT_EQ(bar.fill(), 10 / 30.0f);
        },
        EndOfRun::Killed);
    visit(
        profile, {2026, 4, 15},
        [](Player& player) {
            const int before = coins();
            // The back button must not dismiss a chest that is waiting: OpenButton can still be
            // tapped afterwards.
            player.pressBack();
            player.tap("OpenButton");
            player.wait(1.5);
            player.tap("CollectButtonRv");
            ASSERT_TRUE(player.waitUntil([&] { return coins() > before; }, 40));
            EXPECT_FALSE(player.sees("CollectButton"));
            // Waits on after the first coins have arrived, so that a second payment would show up
            // in the sum.
            player.wait(5);
            EXPECT_EQ(coins(), before + 400);
            EXPECT_FALSE(player.sees("OpenButton"));
            // Days 1 to 9 and the 15th are won, so the calendar picks the latest open day before
            // today.
            EXPECT_EQ(player.text("PlayButton"), "PLAY APR 14");
        },
        EndOfRun::Killed);
    visit(profile, {2026, 4, 15}, [](Player& player) { EXPECT_FALSE(player.sees("OpenButton")); });
}

TEST(Calendar, AChestThatIsOwedWaitsForTheNextVisit) {
    visit(Profile({"SagaMap"}), {2026, 4, 15}, [](Player& player) {
        winFirstDays(10);
        // Takes back the mark that winFirstDays has set, so the chests of ten wins are owed at
        // once.
        data().ChestsPaid(0);
        // Leaves the calendar at different moments of its opening. A chest that is on its way must
        // not appear over the map, and must still come once the player stays.
        for (const double stay : {0.3, 0.7, 0.85}) {
            player.pressBack();
            EXPECT_FALSE(player.seesWithin(3, "OpenButton")) << "over the map";
            player.tap("Calendar");
            player.wait(stay);
        }
        EXPECT_TRUE(player.seesWithin(3, "OpenButton"));
    });
}

TEST(Calendar, AChestIsMarkedAsPaidInTheFrameThatBringsAllThatItHolds) {
    visit(Profile({"SagaMap"}), {2026, 4, 15}, [](Player& player) {
        winFirstDays(9);
        winDay(player);
        openChest(player);
        const int before = coins();
        player.tap("CollectButtonRv");
        // Follows the stored record rather than the screen. Chests paid, coins and wings have to
        // change in one step, from 1 0 3 to 2 400 5; any state between them would let a kill lose
        // part of the prize or pay it twice.
        const auto states = keptWithin(player, 12, [&](const Kept& kept) {
            return toText(Json::parse(kept.text("MonthlyCalendarData"))["ChestsPaid"].asInteger()) + " " +
                   toText(std::stoi(kept.coins()) - before) + " " + kept.text("BoosterCountWingsKey");
        });
        EXPECT_THAT(states, testing::ElementsAre("1 0 3", "2 400 5"));
    });
}

TEST(Calendar, AWonDayIsStoredWithItsCoinsLongBeforeItsWindowPaysThem) {
    visit(Profile({"SagaMap"}), {2026, 4, 15}, [](Player& player) {
        playDay(player);
        const int before = coins();
        // Only the win is set and no window is tapped afterwards. The stored record must still go
        // straight from no win and no coins to one win and 40 coins.
        game().isLevelComplete(true);
        const auto states = keptWithin(player, 8, [&](const Kept& kept) {
            return Json::parse(kept.text("MonthlyCalendarData"))["TotalWins"].text() + " " +
                   toText(std::stoi(kept.coins()) - before);
        });
        EXPECT_THAT(states, testing::ElementsAre("0 0", "1 40"));
    });
}

TEST(Calendar, ALeapDayFillsItsMonthAndMidnightBeginsTheNext) {
    visit(Profile({"SagaMap"}), {2028, 2, 29, 22}, [](Player& player) {
        // February 2028 has 29 days, so 28 days and the one played fill it. The chest for the full
        // month pays 500, and no day is left to play.
        winFirstDays(28);
        winDay(player);
        openChest(player);
        const int before = coins();
        player.tap("CollectButton");
        player.wait(3);
        EXPECT_EQ(coins(), before + 500);
        EXPECT_FALSE(player.sees("PlayButton"));

        setClock({2028, 3, 31, 23, 59});
        player.wait(1);
        EXPECT_EQ(player.text("PlayButton"), "PLAY MAR 31");
        playDay(player);
        // Midnight passes during the level. The win still pays its 40, which makes 540 in all, but
        // it belongs to March: April begins with no wins.
        setClock({2028, 4, 1});
        win(player);
        backToCalendar(player);
        EXPECT_EQ(coins(), before + 540);
        EXPECT_EQ(data().TotalWins(), 0);
        EXPECT_EQ(player.text("PlayButton"), "PLAY APR 1");
    });
}

TEST(Calendar, AnEndedMonthWaitsUntilItsChestsAreCollected) {
    const Profile profile({"SagaMap"});
    visit(
        profile, {2026, 12, 31, 23, 50},
        [](Player& player) {
            winFirstDays(30);
            // The last day is begun in December and won after the new year, then the game is
            // killed. The next visit must find December full, with its chest unpaid.
            playDay(player);
            setClock({2027, 1, 1});
            win(player);
        },
        EndOfRun::Killed);
    visit(profile, {2027, 1, 2}, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(8, "OpenButton"));
        EXPECT_TRUE(player.sees("December"));
        // The old month stays on screen and offers no day to play. Only collecting its chest
        // brings January.
        EXPECT_FALSE(player.sees("PlayButton"));
        player.wait(1);
        player.tap("OpenButton");
        player.wait(1.5);
        const int before = coins();
        player.tap("CollectButton");
        player.wait(4);
        EXPECT_EQ(coins(), before + 500);
        EXPECT_EQ(player.text("PlayButton"), "PLAY JAN 2");
        EXPECT_EQ(player.text("TotalWinsLabel"), "0");
    });
}

TEST(Calendar, AMonthThatTheClockLeavesComesBackWithWhatItsChestsHavePaid) {
    visit(Profile({"SagaMap"}), {2026, 4, 15}, [](Player& player) {
        winFirstDays(12);
        const auto winsOn = [&](DateTime date) {
            setClock(date);
            player.wait(1);
            return data().TotalWins();
        };
        // The next month, an earlier one and the same month of another year each begin empty, and
        // none of them may overwrite April.
        for (const DateTime wrong : {DateTime(2026, 5, 1), DateTime(2026, 2, 3), DateTime(2027, 4, 15)})
            EXPECT_EQ(winsOn(wrong), 0);
        EXPECT_EQ(winsOn({2026, 4, 15}), 12);
        // The chests paid come back together with the twelve wins; otherwise April would offer
        // them again.
        EXPECT_FALSE(player.seesWithin(3, "OpenButton"));
    });
}

TEST(Calendar, EachLanguageNamesADayInItsWay) {
    visit(Profile({"SagaMap"}), {2026, 3, 1}, [](Player&) {
        EXPECT_EQ(aboutActiveDay("MonthlyCalendar.Play"), "Play March 1");
        LocalizationService::Instance().Language("French");
        EXPECT_EQ(aboutActiveDay("MonthlyCalendar.Play"), "Jouer le 1er mars");
        // In French only the first of a month takes the ordinal 1er; from the second on the plain
        // number is used.
        game().ReplaceMonthlyCalendarActiveDay(2);
        EXPECT_EQ(aboutActiveDay("MonthlyCalendar.Play"), "Jouer le 2 mars");
    });
}

TEST(Calendar, ARetryGivesWhatWasLacking) {
    visit(Profile({"SagaMap"}), {2026, 1, 1}, [](Player& player) {
        CurrencyService::AddGoldCurrency(5000);
        playDay(player);
        const struct {
            float seconds;
            int lives;
            const char* title;
            float secondsAfter;
        } cases[] = {{0.05f, 2, "Time is up", 30.05f}, {45, 0, "No lives left", 45}};
        // A retry refills only what ran out. With 0.05 seconds left the time grows by 30 to 30.05,
        // and with 45 seconds left it stays at 45. Lives end one above their base: two become
        // three, while none becomes the bought amount plus one.
        for (const auto& loss : cases) {
            game().ReplaceBossMovesAndTime(9000, loss.seconds);
            game().ReplaceLevelLives(loss.lives);
            lose(player);
            EXPECT_TRUE(player.sees(loss.title));
            player.tap("RetryCoinsButton");
            player.wait(2);
            EXPECT_FLOAT_EQ(game().bossMovesAndTime().Time, loss.secondsAfter);
            EXPECT_EQ(game().levelLives().Value,
                      (loss.lives > 0 ? loss.lives : LevelService::GetLivesToRecoverWithCoins()) + 1);
        }
        EXPECT_EQ(game().revivesUsed().Value, 2);
        game().ReplaceBossMovesAndTime(1000, 0.5f);
        ASSERT_NO_FATAL_FAILURE(freeASnake(player));
        EXPECT_TRUE(player.seesWithin(5, "Time is up"));
    });
}

TEST(Calendar, AnOldOrDamagedRecordKeepsItsWins) {
    Profile profile({"SagaMap"});
    play(
        profile,
        [](Player& player) {
            // The record lists five days instead of a whole month, has a last day that no month
            // contains and says nothing of chests paid. Its five wins must still be counted.
            Preferences::setText(
                "MonthlyCalendarData",
                R"({"State": [true, true, true, true, true], "CurrentMonth": 3, "LastFinishedDay": 77})");
            player.wait(0.02);
        },
        EndOfRun::Killed);
    visit(profile, {2026, 3, 31}, [](Player& player) {
        EXPECT_EQ(player.text("TotalWinsLabel"), "5");
        EXPECT_FALSE(player.seesWithin(3, "OpenButton"));
    });
}

TEST(Calendar, TheFirstWinsShowMoreThanTheirShare) {
    // From one win to five the bar runs evenly from 1/12 to 1/6, or 1/48 for each win: four wins
    // give 4/48 + 3/48 = 7/48. At five it meets the true share, 5/30.
    const std::pair<int, float> fills[] = {{0, 0}, {1, 1 / 12.0f}, {4, 7 / 48.0f}, {5, 1 / 6.0f}};
    for (const auto& [wins, fill] : fills)
        EXPECT_FLOAT_EQ(MonthlyCalendarProgressView::RecalculateFill(wins, 30), fill);
}

TEST(Calendar, AChestByHandAndTheSecondClockWorkWhereTheyAreUsed) {
    visit(Profile({"SagaMap"}), {2026, 1, 1}, [](Player& player) {
        auto& chest =
            Assets::Instantiate<MonthlyCalendarChestView>("CalendarChest", player.find("DatePickerContent"));
        // Tapping only raises the event; the picture changes because this handler calls SetOpened.
        chest.OnOpenClicked += [&] { chest.SetOpened(true); };
        chest.SetAvailable(true);
        player.wait(1);
        player.tap("OpenButton");
        EXPECT_EQ(chest.ChestIcon->sprite(), chest.OpenedSprite);

        playDay(player);
        game().ReplaceMonthlyCalendarLevelTime(1);
        // Checks both sides of the limit of one second: still running after 0.9, failed after 1.1.
        player.wait(0.9);
        EXPECT_FALSE(game().isLevelFailed());
        player.wait(0.2);
        EXPECT_TRUE(game().isLevelFailed());
    });
}
