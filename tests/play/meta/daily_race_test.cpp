/*
 * Checks the daily race between the player, who is racer 0, and four rivals whose levels are
 * computed from elapsed time. The clock is moved by hand, and setRules fixes a race of four hours
 * and ten levels. beOffered, enter and seeResult lead to the offer, the running race and its end,
 * and have to be used in that order. Cases that kill a run check that a race or an uncollected
 * prize outlasts it.
 */
#include "engine/base/preferences.h"
#include "engine/platform/phone.h"
#include "features/flow/level/level_progress.h"
#include "features/meta/daily_race/race_bar.h"
#include "features/meta/daily_race/race_service.h"
#include "framework/services/notification_service.h"
#include "play/console.h"
#include "play/map.h"
#include "play/publisher_server.h"
#include "ui/modal/modal_service.h"

using namespace results;
using Race = DailyRaceService;

namespace {

int levelsOf(int racer) { return Race::racer(racer).dailyRaceLevelAmount().Value; }

// Each call puts a new clock in place, in March 2026 and in universal time, so a test can jump
// within a running race.
void setClock(int day, int hour, int minute = 0) {
    Clock::source(
        std::make_shared<SteppedClock>(DateTime(2026, 3, day, hour, minute, 0, 0, DateKind::Universal)));
}

// Four hours, ten levels, and rivals who run evenly.
void setRules() {
    ScriptableDailyRaceConfig& config = *Configs::DailyRace;
    config.DailyRaceUnlockLevel = 6;
    config.DailyRaceDurationMinutes = 240;
    config.DailyRaceGoalLevels = 10;
    config.DailyRaceNpcProgress = {Curve::linear()};
    // Empty entries are dropped and an unreadable one counts as speed 1, so the four rivals run at
    // 2, 1, 1 and 0.5.
    config.DailyRaceNpcSpeed = " 2,, 1 , slow, 0.5";
    config.DailyRaceRewards = "400, 250, 100";
}

void beOffered(Player& player) {
    setRules();
    saga::goHome(player, 6);
    setClock(2, 10);
    saga::playNext(player);
    ASSERT_TRUE(player.sees("DailyRaceStartPopup"));
    player.wait(2);
}

void enter(Player& player) {
    beOffered(player);
    player.tap("FreeButton");
    player.wait(1);
    ASSERT_EQ(Race::status(), DailyRaceStatus::Activated);
}

void seeResult(Player& player) {
    ASSERT_TRUE(player.seesWithin(3, "DailyRaceEndPopup"));
    player.wait(2.2);
}

}  // namespace

TEST(DailyRace, RivalsFollowTheClockAndTheGoalWinsTheFirstPrize) {
    const Profile profile({"DailyRace", "SagaMap"});
    play(
        profile,
        [](Player& player) {
            enter(player);
            EXPECT_EQ(events("daily_race_popup", {"result", "start_method", "timer_goals"}),
                      "accept free 4 hours");
            // 119 of 240 minutes are gone, which is 4.96 of ten levels at speed 1. Cut to whole
            // levels the rivals have 9, 4, 4 and 2, and the player's single win leaves him fifth.
            setClock(2, 11, 59);
            saga::winAndContinue(player);
            EXPECT_EQ((std::vector{levelsOf(0), levelsOf(1), levelsOf(2), levelsOf(3), levelsOf(4)}),
                      (std::vector{1, 9, 4, 4, 2}));
            player.tap("Race");
            player.wait(1);
            EXPECT_EQ(player.find("Fifth")->below("NameLabel")->get<UiLabel>()->Text(), "You");
            setClock(2, 12, 30);
            player.wait(0.1);
            const SceneObject* timer = player.find("DailyRaceDetailPopup")->below("Timer");
            EXPECT_EQ(timer->getBelow<UiLabel>()->Text(), "1h 30m");
            // Moving the clock changes the timer but not the rivals: at 12:30 the pace would give
            // 6.25 levels, yet racer 2 still has 4. Coming back from the background at 13:00
            // recomputes them: 180 / 240 x 10 = 7.5, so 7.
            EXPECT_EQ(levelsOf(2), 4);
            player.minimise(30 * 60);
            player.wait(0.1);
            EXPECT_EQ(levelsOf(2), 7);
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        setRules();
        saga::goHome(player, 7);
        EXPECT_EQ(levelsOf(0), 1) << "a start is no won level";
        setClock(2, 13);
        // One win from 9 reaches the goal of 10 and ends the race an hour early, hence the False
        // for the expired timer.
        Race::racer(0).ReplaceDailyRaceLevelAmount(9);
        saga::playNext(player);
        saga::winAndContinue(player);
        seeResult(player);
        EXPECT_TRUE(player.sees("You came in 1st. Bravo!"));
        EXPECT_EQ(events("daily_race_end", {"final_rank", "timer_expired"}), "1 False");
    });
}

TEST(DailyRace, APrizeWaitsUntilItIsCollectedAndIsPaidOnce) {
    const Profile profile({"DailyRace", "SagaMap"});
    play(
        profile,
        [](Player& player) {
            enter(player);
            Race::racer(0).ReplaceDailyRaceLevelAmount(5);
            // Over the full time the rivals make 5, 5, 7 and 5 levels. The player also has 5 and
            // comes second, so a tie goes in his favour.
            Configs::DailyRace->DailyRaceNpcSpeed = "0.5, 0.5, 0.7, 0.5";
            setClock(2, 15);  // the rivals went on while nothing was won
            saga::goHome(player, 6);
            seeResult(player);
            // Closing the popup is not collecting: it has to come back, without a second end
            // event, and once more after the kill.
            ModalService::Instance().CloseAllPopups();
            player.wait(0.7);
            seeResult(player);
            EXPECT_EQ(events("daily_race_end", {"final_rank", "timer_expired", "previous_rank"}), "2 True 0");
        },
        EndOfRun::Killed);
    play(
        profile,
        [](Player& player) {
            setRules();
            saga::goHome(player, 6);
            seeResult(player);
            // The balance is kept in the profile, because the next run needs it to prove that two
            // taps and a kill paid 250 once.
            Preferences::setInt("Test.Coins", coins());
            player.tap("CollectButton");
            player.tap("CollectButton");
            EXPECT_EQ(reported("currency_receive"), "daily_race  250 rank_2");
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        saga::goHome(player, 6);
        EXPECT_FALSE(player.seesWithin(2, "DailyRaceEndPopup"));
        EXPECT_EQ(coins() - Preferences::getInt("Test.Coins"), 250);
    });
}

TEST(DailyRace, ALostRacePaysNothingAndTheNextWaitsForTomorrowAndSomeWins) {
    play(Profile({"DailyRace", "SagaMap"}), [](Player& player) {
        enter(player);
        Configs::DailyRace->DailyRaceIntervalLevel = 1;
        setClock(2, 15);
        saga::winAndContinue(player);
        const int before = coins();
        seeResult(player);
        EXPECT_FALSE(player.sees("CollectButton"));
        player.tap("ContinueButton");
        player.wait(1);
        EXPECT_EQ(coins(), before);
        EXPECT_EQ(game().dailyRacePreviousRank().Value, 5);

        setClock(3, 9);
        saga::playNext(player);
        EXPECT_FALSE(player.sees("DailyRaceStartPopup")) << "nothing was won since";
        saga::winAndContinue(player);
        saga::playNext(player);
        player.wait(2);
        player.tap("CancelButton");
        player.wait(1);
        // A refused offer still uses up the day, which is stored as a date with the time at
        // midnight.
        EXPECT_EQ(Preferences::getText("DailyRace.StartTime"), "2026-03-03,00:00:00");
        saga::winAndContinue(player);
        saga::playNext(player);
        EXPECT_FALSE(player.sees("DailyRaceStartPopup")) << "once a day";
    });
}

TEST(DailyRace, OnlyAVideoWatchedToItsEndEntersTheRace) {
    play(Profile({"DailyRace", "SagaMap"}), [](Player& player) {
        Configs::DailyRace->EnableDailyRaceEntryRv = true;
        beOffered(player);
        EXPECT_FALSE(player.sees("FreeButton"));
        // The script covers one showing: the skipped video leaves the player outside, and the
        // second, watched through, lets him in.
        Device::script("rewarded.show", "skip");
        for (const DailyRaceStatus after : {DailyRaceStatus::None, DailyRaceStatus::Activated}) {
            player.tap("RewardVideoButton");
            player.wait(8);
            EXPECT_EQ(Race::status(), after);
        }
    });
}

TEST(DailyRace, ItsTimeBeginsWhenThePlayerJoinsAndEndsAlsoWhileHeRestsOnTheMap) {
    play(Profile({"DailyRace", "SagaMap"}), [](Player& player) {
        beOffered(player);
        // The offer was made at 10:00. Had the time run since then, the race would be over by now;
        // instead nearly the full four hours are still shown.
        setClock(2, 15);
        player.wait(0.1);
        EXPECT_TRUE(player.sees("3h 59m")) << "the offer lay open for five hours";
        player.tap("FreeButton");
        player.wait(1);
        saga::goHome(player, 6);
        player.tap("Race");
        player.wait(2);
        ASSERT_TRUE(player.sees("DailyRaceDetailPopup"));
        setClock(2, 19);
        // The race is over at 19:00, but the result waits while the details are open and comes
        // once they are closed.
        EXPECT_FALSE(player.seesWithin(2, "DailyRaceEndPopup"));
        player.tap("ContinueButton");
        seeResult(player);
    });
}

TEST(DailyRace, TheBarStandsOnTheMapAndKeepsEqualRacersApart) {
    play(Profile({"DailyRace", "SagaMap"}), [](Player& player) {
        enter(player);
        DailyRaceBarView& view = *player.find("DailyRaceInGameBar")->get<DailyRaceBarView>();
        DailyRaceBar& bar = *view.DailyRaceBar;
        EXPECT_EQ(view.CanvasGroup->alpha(), 0);
        Configs::DailyRace->DailyRaceGoalLevels = 20;
        bar.BarLength = {0, 400};
        bar.RankOffset = 6;
        // 10 of 20 levels is half of the bar from 0 to 400, so 200. Equal racers are pushed on by
        // 6 each, and the player comes last, at 224.
        for (int racer = 0; racer < 5; ++racer) Race::racer(racer).ReplaceDailyRaceLevelAmount(10);
        saga::goHome(player, 6);
        std::vector<float> places;
        for (const auto& marker : bar.OtherPlayersNode) places.push_back(marker->anchoredPosition().x);
        places.push_back(bar.PlayerNode->anchoredPosition().x);
        EXPECT_EQ(places, (std::vector<float>{200, 206, 212, 218, 224}));
        player.tap(bar.rect().screenRect().center());
        EXPECT_TRUE(player.seesWithin(1, "DailyRaceDetailPopup"));
        EXPECT_EQ(Race::FormatTime(TimeSpan::ofMinutes(24 * 60 + 5)), "24h 5m");

        Configs::DailyRace->RaceInSaga = false;
        ModalService::Instance().CloseAllPopups();
        player.wait(1);
        saga::playNext(player);
        EXPECT_FALSE(bar.object().activeInHierarchy()) << "it would lie over the board";
        player.tap("ButtonInLevel");
        EXPECT_TRUE(player.seesWithin(1, "DailyRaceDetailPopup"));
    });
}

TEST(DailyRace, RemindsTwoHoursBeforeTheEndAndNotAfterIt) {
    play(Profile({"DailyRace", "SagaMap"}), [](Player& player) {
        Phone::isDebugBuild(true);
        NotificationService& phone = NotificationService::Instance();
        const auto startLevelAt = [&](int hour, int minute) {
            setClock(2, hour, minute);
            LevelService::StartCurrentLevel();
            player.wait(0.5);
        };
        std::vector<std::string> due;
        phone.LocalNotificationExpired += [&](const NotificationData& reminder) {
            due.push_back(format("{0} {1:HH:mm}", *reminder.Id, *reminder.DeliveryTime));
        };
        enter(player);
        EXPECT_TRUE(phone.IsEventScheduled(1552)) << "he may leave without starting another level";
        Race::racer(0).ReplaceDailyRaceLevelAmount(8);
        startLevelAt(10, 30);
        saga::winAndContinue(player);
        setClock(2, 13);
        player.wait(2);
        // 1551 comes two hours before the end at 14:00. 1552, planned at joining, was withdrawn by
        // the win that made nine levels.
        EXPECT_EQ(due, std::vector<std::string>{"1551 12:00"}) << "with his last win nobody is ahead of him";

        // The race that began at 10:00 now lasts until 20:00, so at 13:00 both reminders lie ahead
        // again, and with 0 levels the player is behind.
        Configs::DailyRace->DailyRaceDurationMinutes = 600;
        Race::racer(0).ReplaceDailyRaceLevelAmount(0);
        startLevelAt(13, 0);
        EXPECT_TRUE(phone.IsEventScheduled(1551) && phone.IsEventScheduled(1552));
        Race::racer(0).ReplaceDailyRaceLevelAmount(9);
        win(player);
        EXPECT_FALSE(phone.IsEventScheduled(1551) || phone.IsEventScheduled(1552));

        Race::planReminders();
        pull("ResetDailyRaceStatus");
        EXPECT_FALSE(phone.IsEventScheduled(1551) || phone.IsEventScheduled(1552));
        // The handler refers to the local list due, which ends with this function while the
        // service lives on.
        phone.LocalNotificationExpired.clear();
    });
}

TEST(DailyRace, SenselessSettingsAndDamagedValuesCostOnlyThemselves) {
    const Profile profile({"DailyRace", "SagaMap"});
    play(profile, [](Player& player) {
        enter(player);
        const std::pair<const char*, const char*> offered[] = {
            {"GoalLevels", "12"}, {"GoalLevels", "0"}, {"DurationMinutes", "-5"}, {"Rewards", "5, 4"}};
        for (const auto& [name, value] : offered) {
            setRemote(format("DailyRace_DailyRace{0}", name), value);
            ConfigCatalog::UpdateRemoteConfigs();
        }
        EXPECT_EQ(Configs::DailyRace->DailyRaceGoalLevels, 12);
        EXPECT_EQ(Configs::DailyRace->DailyRaceDurationMinutes, 240);
        EXPECT_EQ(Configs::DailyRace->rewardOf(2), 100);
        // The start time is stored with a comma between date and time, so this text with a space
        // is not accepted and the next start finds no race.
        Preferences::setText("DailyRace.StartTime", "2026-03-02 10:00:00");
        // 70 lies outside the list of progress curves, and the next start must bring it back into
        // range, since it serves as an index there.
        Preferences::setInt("DailyRace.NpcIndex.2", 70);
    });
    play(profile, [](Player& player) {
        saga::goHome(player, 6);
        EXPECT_EQ(Race::status(), DailyRaceStatus::None);
        EXPECT_LT(Race::racer(2).dailyRaceNpcIndex().Value,
                  std::ssize(Configs::DailyRace->DailyRaceNpcProgress));
    });
}
