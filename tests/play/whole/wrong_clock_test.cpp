// A phone's clock may be wrong for a while. What that takes away comes back with the right time, and what was
// given isn't given again.
#include "components/coilvane.h"
#include "features/meta/daily_race/race_service.h"
#include "features/meta/league/league_service.h"
#include "features/modes/adventure/adventure_levels.h"
#include "features/modes/adventure/adventure_service.h"
#include "features/modes/calendar/calendar_data.h"
#include "framework/saving/user_data.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"
#include "monetization/no_ads_period.h"
#include "play/map.h"
#include "play/modes/dates.h"
#include "play/taptobuild/builder.h"
#include "taptobuild/boosts/timed_boost.h"
#include "taptobuild/progress/event_views.h"

// The true time of the first session, from which the days in the tests are counted. As it is noon,
// 0.1 days later, or 2.4 hours, is still the same day.
static const DateTime Bought(2026, 3, 12, 12);

static MonthlyCalendarData& calendar() { return MonthlyCalendarData::instance(); }

// Starts the game once more on the same profile, so it finds what earlier sessions left. The clock
// is set before the wait for the game to come up, and the session sees what the start made of that
// time.
static void startAfter(const Profile& profile, double days, const std::function<void(Player&)>& session) {
    play(profile, [&](Player& player) {
        setClock(Bought.addDays(days));
        ASSERT_TRUE(player.waitUntil([] { return saga::isHome() || LevelService::IsPlayingLevel(); }));
        player.wait(1);
        session(player);
    });
}

// Puts everything into one line, so that one comparison covers it and a failure shows the whole
// state.
static std::string state() {
    const bool hasAds = !OskelnService::Instance().AdService->AdsDisabled();
    return format("{0}, {1} days won, ", hasAds ? "ads" : "no ads", calendar().TotalWins()) +
           format("{0} chests, adventure {1}, ", calendar().ChestsPaid(),
                  LevelService::CurrentAdventureIndex()) +
           (board().isInitializedOnNewDay() ? "a new day" : "the same day");
}

// An adventure that has expired was paid, so the next one stays.
TEST(WrongClock, CostsNothingOnceItIsRightAgain) {
    for (const int lie : {-60, -10, 10, 60}) {
        SCOPED_TRACE(lie);
        const Profile profile({"SagaMap", "Adventure"});
        startAfter(profile, 0, [](Player& player) {
            saga::goHome(player, 38);
            NoAdsPeriod::begin(3);
            MonthlyCalendarData::Days days(31);
            std::fill_n(days.begin(), 12, true);
            calendar().State(days);
            calendar().ChestsPaid(2);
            player.wait(0.1);
        });
        // The session does nothing: starting under the wrong clock is all that happens to the
        // profile here.
        startAfter(profile, lie, [](Player&) {});
        // With a clock 10 or 60 days ahead the first adventure runs out, and the next one stays
        // when the time is right again. A clock that is behind leaves it at 0.
        const int adventure = lie > 5 ? 1 : 0;
        const std::string kept = format("no ads, 12 days won, 2 chests, adventure {0}, ", adventure);
        startAfter(profile, 0.1, [&](Player&) {
            EXPECT_EQ(state(), kept + "the same day");
            AdventureModeService::forgetEnding();
        });
        // A day later the days without ads still run. After seven they are over and the adventure
        // has moved on by one: to 2 after a clock that was ahead, to 1 after one that was behind.
        startAfter(profile, 1, [&](Player&) { EXPECT_EQ(state(), kept + "a new day"); });
        startAfter(profile, 7, [&](Player&) {
            EXPECT_EQ(state(), format("ads, 12 days won, 2 chests, adventure {0}, a new day", adventure + 1));
        });
    }
}

// What runs for a week, a day, some days and some hours. In the building mode he earns points and buys three
// hours more at each visit.
static std::string contests(Player& player) {
    using TapToBuild::mode;
    Configs::TapToBuildEvents->TimedEventsUnlockLevel = 1;
    building::enter(player);
    mode().ReplacePlayerEventPoints(mode().playerEventPoints().Value + 100);
    const double boostSeconds =
        double(TapToBuild::prolongBoost("Booster.SpeedUpIdle", 3 * 3600).secondsLeft());
    // The points claimed are read after a few frames and before leaving, while the mode is still
    // open.
    player.wait(0.1);
    const std::int32_t points = mode().timedEvent().PointsClaimed;
    building::leave(player);
    const bool isRacing =
        DailyRaceService::status() == DailyRaceStatus::Activated && !DailyRaceService::isTimeUp();
    // Rounded to the nearest hour, so the seconds that pass during a visit don't matter.
    return format("{0} league, {1}, ", LeaderboardService::IsEnd() ? "no" : "a",
                  isRacing ? "a race" : "no race") +
           format("{0} points, boosts for {1} hours", points, std::int32_t(std::lround(boostSeconds / 3600)));
}

static void beginContests(Player& player) {
    saga::goHome(player, 20);
    game().isLeaderboardStartNewWeek(true);
    game().ReplaceDailyRaceStartTime(Clock::now());
    DailyRaceService::accept();
    // This look is itself the first visit and earns the first 100 points and three hours, on which
    // the tests go on counting.
    EXPECT_EQ(contests(player), "a league, a race, 100 points, boosts for 3 hours");
}

TEST(WrongClock, OneThatIsBehindEndsNothingThatRuns) {
    for (const int lie : {-60, -2}) {
        SCOPED_TRACE(lie);
        const Profile profile({"SagaMap", "League", "DailyRace"});
        startAfter(profile, 0, beginContests);
        // The clock went back, yet the boost has 6 hours and not 3 hours and some days: what was
        // left is kept, and three hours are added.
        startAfter(profile, lie, [](Player& player) {
            EXPECT_EQ(contests(player), "a league, a race, 200 points, boosts for 6 hours");
        });
        startAfter(profile, lie, [](Player& player) {
            building::enter(player);
            // The clock is put right during the visit, one hour after the start. Of the 6 hours
            // one is used up and three are added, which makes 8.
            setClock(Bought.addDays(1 / 24.0));
            player.wait(1.5);
            building::leave(player);
            EXPECT_EQ(contests(player), "a league, a race, 300 points, boosts for 8 hours");
        });
        // Two hours after the start, so one more has passed: 8 less 1 and 3 more are 10.
        startAfter(profile, 1 / 12.0, [](Player& player) {
            EXPECT_EQ(contests(player), "a league, a race, 400 points, boosts for 10 hours");
        });
    }
}

TEST(WrongClock, OneThatWasAheadGivesABoostOnce) {
    startAfter(Profile({"SagaMap"}), 2, [](Player&) {
        TapToBuild::prolongBoost("Booster.SpeedUpIdle", 3 * 3600);
        // Bought while the clock was two days ahead, the boost runs for three hours of the right
        // time: still at 2.4 hours, no longer at 4.8. At 2.1 days the wrong clock's own three
        // hours would still be running, but they have been used already. The looks must stay in
        // this order, as each builds on the one before.
        for (const auto& [day, runs] : {std::pair{0.0, true}, {0.1, true}, {0.2, false}, {2.1, false}}) {
            setClock(Bought.addDays(day));
            EXPECT_EQ(TapToBuild::storedBoost("Booster.SpeedUpIdle").has_value(), runs) << day;
        }
    });
}

// He buys a boost for three hours, and the clock is set while he builds. The last look is at his next visit.
TEST(WrongClock, IsNoticedByABoostThatRuns) {
    using TapToBuild::mode;
    using Looks = std::vector<std::pair<double, bool>>;
    // The second case goes the other way: a clock a day ahead takes the boost away for a while,
    // and at 2.4 hours of the right time it is back.
    const std::pair<double, Looks> cases[] = {{2, {{0, true}, {0.1, true}, {0.2, false}, {2.1, false}}},
                                              {0, {{1, false}, {0.1, true}}}};
    for (const auto& [boughtOn, looks] : cases) {
        SCOPED_TRACE(boughtOn);
        startAfter(Profile({"SagaMap"}), boughtOn, [&](Player& player) {
            building::enter(player);
            const auto boost = TapToBuild::prolongBoost("Booster.ActivateWorkers", 3 * 3600);
            mode().ReplaceActivateWorkersBoost(boost.Start, boost.End);
            for (const auto& [day, runs] : looks) {
                // The last look is known by its day, so that day mustn't occur earlier in the same
                // list.
                const bool isNextVisit = day == looks.back().first;
                // Leaving before the clock is set and entering after it puts the change between
                // two visits. In the other looks it happens while the mode runs, which then has
                // 1.5 seconds to notice.
                if (isNextVisit) building::leave(player);
                setClock(Bought.addDays(day));
                if (isNextVisit) building::enter(player);
                player.wait(1.5);
                EXPECT_EQ(mode().hasActivateWorkersBoost(), runs) << day;
            }
        });
    }
}

TEST(WrongClock, OneThatWasAheadLengthensNothing) {
    const Profile profile({"SagaMap", "League", "DailyRace"});
    startAfter(profile, 60, beginContests);
    startAfter(profile, 0, [](Player& player) {
        EXPECT_EQ(contests(player), "a league, a race, 200 points, boosts for 6 hours");
    });
    // After eight days the week of the league and the day of the race are over, and points and
    // boost begin anew. Had the ends stayed where the clock 60 days ahead put them, they would
    // still run.
    startAfter(profile, 8, [](Player& player) {
        EXPECT_EQ(contests(player), "no league, no race, 100 points, boosts for 3 hours");
    });
}
