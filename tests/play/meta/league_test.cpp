/*
 * Plays the weekly league through the real game flow: moves improve the rank, reaching the
 * promotion rank leads to a higher league with a reward, and a finished week returns the player to
 * Bronze. Tests mostly join a league first, then write ranks, move counts or start times straight
 * into the game state and let the running systems react during a short wait. The helpers read the
 * results from that state, from the rows on screen, from saved preferences or from reported
 * events. Tests about persistence run several sessions on one profile, some of them killed, and
 * set the configuration anew in each.
 */
#include "engine/base/preferences.h"
#include "engine/canvas/user_input.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/popups/level_complete_popup.h"
#include "features/meta/daily_race/race_service.h"
#include "features/meta/league/league_feature.h"
#include "features/meta/league/league_service.h"
#include "features/meta/league/rank_view.h"
#include "features/modes/adventure/adventure_levels.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/modes/special_levels/special_levels.h"
#include "play/console.h"
#include "play/map.h"
#include "play/meta/wardrobe.h"
#include "play/modes/dates.h"
#include "play/tapping.h"
#include "ui/modal/modal_service.h"

using namespace results;
using League = LeaderboardLeagueType;

namespace {

int rank() { return game().leaderboardCurrentRank().Value; }
League league() { return LeaderboardService::currentLeague(); }
// Returns a reference into the live configuration, so a test that writes through it changes the
// rules for the rest of its run.
LeaderboardLeagueAttributes& settingsOf(League league) {
    return Configs::Leaderboard->LeaderboardLeagueAttributes[std::size_t(league)];
}
void giveSkinIn(League league) {
    settingsOf(league).SpecialReward = settingsOf(League::Diamond).SpecialReward;
}
// Joins the events as "step number" pairs, such as "dozazav_start 1; dozazav_end 1". Events of an
// earlier run on the same profile don't appear.
std::string funnel() { return events("feature_funnel", {"step", "arg1"}); }

void meetLeague(Player& player) {
    // The level is lowered before the game begins, so that the league is open when level 5 starts.
    Configs::Leaderboard->UnlockLevel = 2;
    begin(player);
    LevelService::StartLevel(5);
    player.wait(1.5);
}

void join(Player& player) {
    meetLeague(player);
    player.tap("PlayButton");
    player.wait(1);
}

// Raises the total in one go, so several moves reach the rank rules as a single batch. The wait
// lets the systems run before the caller reads the rank.
void move(Player& player, int moves = 1) {
    game().ReplaceLeaderboardTotalMoveAmount(game().leaderboardTotalMoveAmount().Value + moves);
    player.wait(0.05);
}

void winUntilRankView(Player& player) {
    win(player);
    player.tap("ContinueButton");
    ASSERT_TRUE(player.seesWithin(4, "PlayerRow"));
}

// The rank written on the player's row, which lags behind rank() while the view is still climbing.
int shownRank(Player& player) { return player.find("PlayerRow")->get<LeaderboardRankElementView>()->Rank(); }

// From the top down, without the one that has slid out below.
std::vector<const LeaderboardRankElementView*> rows(Player& player) {
    std::map<float, const LeaderboardRankElementView*, std::greater<>> byHeight;
    for (const auto* row :
         player.find("LeaderboardElementContainer")->allBelow<LeaderboardRankElementView>()) {
        // Sorting by height makes the result independent of the order of the children, which
        // needn't match what is seen.
        if (const float y = row->rect().anchoredPosition().y; y > -350) byHeight[y] = row;
    }
    std::vector<const LeaderboardRankElementView*> rows;
    for (const auto& [y, row] : byHeight) rows.push_back(row);
    return rows;
}

std::vector<int> ladder(Player& player) {
    std::vector<int> ranks;
    for (const auto* row : rows(player)) ranks.push_back(row->Rank());
    return ranks;
}

// Gives each rival as "name flag, " from the top down and leaves the player out. The trailing
// separator matters to callers that cut entries off the end.
std::string rivals(Player& player) {
    std::string names;
    for (const auto* row : rows(player)) {
        if (row->object().name() == "PlayerRow") continue;
        names += row->NameLabel->text() + " " + row->FlagImage->sprite()->name() + ", ";
    }
    return names;
}

// Opens the view as if the player had just climbed by gain places to rank. The wait grows with the
// gain, as a longer climb takes longer to show.
void openRankView(Player& player, int rank, int gain) {
    game().ReplaceLeaderboardCurrentRank(rank);
    game().ReplaceLeaderboardRankIncreaseAmount(gain);
    game().showLeaderboardRank(true);
    LeaderboardService::CreateLeaderboardRankScreenPopup();
    player.wait(gain + 2);
}

// Looks for the button below the named view, because several views have a ContinueButton and more
// than one can be open.
void tapIn(Player& player, std::string_view view, std::string_view button) {
    ASSERT_TRUE(player.sees(view)) << view;
    player.tap(player.find(view)->below(button)->rect()->screenRect().center());
}

void type(Player& player, std::string text) {
    UserInput::put({.kind = InputEvent::Text, .position = {}, .text = std::move(text)});
    player.wait(0.05);
}

void press(Player& player, int key) {
    UserInput::put({.kind = InputEvent::KeyDown, .position = {}, .key = key});
    player.wait(0.05);
}

}  // namespace

TEST(League, ASnakeThatLeavesClimbsTheLadderAndTheNextLevelStartsOnce) {
    play(Profile({"League"}), [](Player& player) {
        join(player);
        // With 50 moves to cover the 898 places from 998 to 100, one move is worth 17.96, rounded
        // to 18, which gives 980.
        settingsOf(League::Bronze).MinMaxMoveToLeagueUp = {50, 50};
        game().ReplaceLeaderboardCurrentRank(998);
        freeASnake(player);
        player.wait(1);
        EXPECT_EQ(rank(), 980);
        const int levels = game().totalLevels().Value;
        winUntilRankView(player);
        // The rank is already 980, but the view starts at the old one and then climbs until 980 is
        // in the middle of seven rows.
        EXPECT_EQ(shownRank(player), 998);
        player.wait(4.5);
        EXPECT_EQ(ladder(player), (std::vector{977, 978, 979, 980, 981, 982, 983}));
        // The level count must stand still while the view is open and rise by exactly one after it
        // is closed.
        EXPECT_EQ(game().totalLevels().Value, levels);
        tapIn(player, "LeaderboardRankView", "ContinueButton");
        player.wait(3);
        EXPECT_EQ(LevelService::CompletedLevels(), 6);
        EXPECT_EQ(game().totalLevels().Value, levels + 1);
        EXPECT_EQ(game().leaderboardRankIncreaseAmount().Value, 0);
    });
}

TEST(League, ARewardThatItHasCoveredDoesNotComeBack) {
    play(Profile({"League", "SpecialLevels"}), [](Player& player) {
        join(player);
        Configs::Coilvane->InteractiveCoinMultiplierChallengeBossEnabled = false;
        LevelService::StartBossLevel();
        passExplanations(player);
        winUntilRankView(player);
        player.wait(1);
        tapIn(player, "LeaderboardRankView", "ContinueButton");
        // Watches for the whole second, so a prize that shows up just briefly is caught too.
        EXPECT_FALSE(player.waitUntil([&] { return player.sees("Prize"); }, 1));
        EXPECT_EQ(LevelService::CurrentLevelType(), LevelKind::Normal) << "the next level has begun";
    });
}

TEST(League, TheLevelFlowGoesOnWithoutARankView) {
    play(Profile({"League"}), [](Player& player) {
        int continued = 0;
        // Counts how often the flow is told to go on. It has to happen once for each call: zero
        // would leave the player stuck, two would start two levels.
        const auto goOn = [&] { LevelCompleteHelper::ShowRank([&] { ++continued; }); };
        join(player);
        Configs::DozAzav->ShowOnLevelComplete = false;
        // With the view switched off the callback runs within the call, so no wait is needed
        // before the check.
        goOn();
        EXPECT_EQ(continued, 1);

        Configs::DozAzav->ShowOnLevelComplete = true;
        Configs::Leaderboard->LeagueSpecifications.clear();  // the view can't be built
        goOn();
        EXPECT_TRUE(DozAzavService::IsAnyLeaderBoardActive());
        player.wait(1);
        EXPECT_EQ(continued, 2);
        EXPECT_FALSE(player.sees("LeaderboardRankView"));
    });
}

TEST(League, ThePlainFeatureCountsRequestedMovesAndPromotesAtAWin) {
    play(Profile({"League"}), [](Player& player) {
        join(player);
        // One move covers the whole distance, so a single requested move brings the rank to 100.
        settingsOf(League::Bronze).MinMaxMoveToLeagueUp = {1, 1};
        LeaderboardFeature plain;
        plain.addSystems();
        plain.CommitChanges();
        game().isLeaderboardFakeMove(true);
        plain.Execute();
        EXPECT_EQ(rank(), 100);
        // This feature set doesn't promote at rank 100 alone; the completed level has to come as
        // well. In the full game the move itself is enough, as the last case of the next test
        // shows.
        EXPECT_FALSE(game().isLeaderboardReadyToLeagueUp());
        game().isLevelComplete(true);
        plain.Execute();
        EXPECT_TRUE(game().isLeaderboardReadyToLeagueUp());
    });
}

TEST(League, TheRankFollowsTheMoves) {
    play(Profile({"League"}), [](Player& player) {
        // Start values first, then the settings, then the results. The gain per move is the
        // distance to 100 divided by the moves left to the target.
        struct Case {
            int rank, previous, moves, target, frequency;
            int newRank, increase, decrease;
            bool promotes;
        };
        const Case cases[] = {
            {998, 4, 1, 50, 5, 978, 22, 2, false},  // overtaken
            {998, 2, 3, 50, 5, 942, 62, 6, false},  // a batch is overtaken as a whole
            {105, 0, 1, 2, 0, 103, 2, 0, false},    // 2.5 is 2
            {107, 0, 1, 2, 0, 103, 4, 0, false},    // 3.5 is 4
            {640, 60, 1, 50, 0, 100, 540, 0, true},
        };
        join(player);
        LeaderboardLeagueAttributes& bronze = settingsOf(League::Bronze);
        bronze.MinMaxFakeDecreaseAmountPerMove = {2, 3};
        for (const Case& each : cases) {
            SCOPED_TRACE(each.newRank);
            bronze.MinMaxMoveToLeagueUp = {each.target, each.target};
            bronze.FakeDecreaseFrequency = each.frequency;
            game().ReplaceLeaderboardCurrentRank(each.rank);
            game().ReplaceLeaderboardRankIncreaseAmount(0);
            game().ReplaceLeaderboardRankDecreaseAmount(0);
            // Previous and total are set to the same number, so no moves are pending until move
            // adds the ones under test.
            game().ReplaceLeaderboardPreviousMoveAmount(each.previous);
            game().ReplaceLeaderboardTotalMoveAmount(each.previous);
            move(player, each.moves);
            EXPECT_EQ(rank(), each.newRank);
            EXPECT_EQ(game().leaderboardRankIncreaseAmount().Value, each.increase);
            EXPECT_EQ(game().leaderboardRankDecreaseAmount().Value, each.decrease);
            EXPECT_EQ(game().isLeaderboardReadyToLeagueUp(), each.promotes);
        }
    });
}

TEST(League, TheEndlessLeagueGoesByStepsAndShowsNoRankBelowOne) {
    play(Profile({"League"}), [](Player& player) {
        join(player);
        TrevandEndlessLeagueAttribute& steps = Configs::Leaderboard->LeaderboardEndlessLeagueAttribute;
        steps.MinMaxRankIncreasePerMove = {2, 2};
        steps.MinMaxRankDecreasePerLevelFail = {7, 7};
        // Diamond has no league above it, so rank 90 is not a promotion: three moves at 2 places
        // give 84, and a lost level adds 7.
        game().ReplaceLeaderboardCurrentLeague(League::Diamond);
        game().ReplaceLeaderboardCurrentRank(90);
        move(player, 3);
        EXPECT_EQ(rank(), 84);
        EXPECT_FALSE(game().isLeaderboardReadyToLeagueUp());
        lose(player);
        EXPECT_EQ(rank(), 91);

        openRankView(player, 2, 1);
        // Rank 2 would normally have three rows above it. Ranks 0 and -1 are left out, so five
        // rows remain of seven.
        EXPECT_EQ(ladder(player), (std::vector{1, 2, 3, 4, 5}));
    });
}

TEST(League, APromotionOutlastsARestartPaysOnceAndClosesAllItsViews) {
    const Profile profile({"League"});
    const auto killedAfter = [&](const std::function<void(Player&)>& session) {
        play(profile, session, EndOfRun::Killed);
    };
    killedAfter([](Player& player) {
        join(player);
        // One move is enough for the promotion, and the run is killed before it has been shown or
        // paid.
        settingsOf(League::Bronze).MinMaxMoveToLeagueUp = {1, 1};
        move(player);
    });
    killedAfter([](Player& player) {
        Configs::Leaderboard->UnlockLevel = 2;
        begin(player);
        const int levels = game().totalLevels().Value;
        winUntilRankView(player);
        // Read after the win, so coins from the level itself don't count towards the reward.
        const int before = coins();
        ASSERT_TRUE(player.seesWithin(8, "LeaderboardLeagueUpScreen"));
        ASSERT_TRUE(player.seesWithin(3, "LeaderboardLeaguesScreen"));
        ASSERT_TRUE(player.seesWithin(3, "LeaderboardRewardPopup"));
        EXPECT_EQ(game().leaderboardWeeklyClaimStatus().ClaimedRewards->CoinAmount, 0) << "not paid yet";
        player.wait(3);
        tapIn(player, "LeaderboardRewardPopup", "ContinueButton");
        player.wait(3);
        // The amount is that of the league entered, Silver, while the report names the one left,
        // Bronze.
        EXPECT_EQ(coins() - before, settingsOf(League::Silver).CoinRewardAmount);
        EXPECT_EQ(reported("currency_receive"), "dozazav_bronze  60 coins");
        EXPECT_EQ(league(), League::Silver);
        EXPECT_TRUE(rank() >= 997 && rank() <= 1000);
        EXPECT_FALSE(ModalService::Instance().HasAnyModalUi());
        EXPECT_EQ(game().totalLevels().Value, levels + 1);

        // The run ends when the rules have just answered the next payment.
        giveSkinIn(League::Gold);
        game().ReplaceLeaderboardCurrentRank(100);
        game().isShowLeaderboardRewardPopup(true);
        // Kept in the preferences so that the next run can compare its coins with the amount
        // before the payment.
        Preferences::setInt("Test.Coins", coins());
        ASSERT_TRUE(player.waitUntil([] { return game().isLeaderboardLeagueUpped(); }));
        // About one frame at 60 a second, so the kill comes right after the promotion and before
        // the reward popup has been confirmed.
        player.wait(1.0 / 60);
    });
    play(profile, [](Player& player) {
        Configs::Leaderboard->UnlockLevel = 2;
        begin(player);
        EXPECT_EQ(league(), League::Gold);
        EXPECT_FALSE(game().isLeaderboardReadyToLeagueUp());
        // The reward must be there exactly once: neither lost with the killed run nor paid again
        // at the next start.
        EXPECT_EQ(coins() - Preferences::getInt("Test.Coins"), settingsOf(League::Gold).CoinRewardAmount);
        EXPECT_TRUE(wardrobe::owns(game().leaderboardWeeklyClaimStatus().ClaimedRewards->SkinId));
    });
}

TEST(League, ItsPeopleStayForAWeek) {
    const Profile profile({"League"});
    play(profile, [](Player& player) {
        join(player);
        openRankView(player, 500, 0);
        // Saved in the profile, because the second run has to find the same names and flags.
        Preferences::setText("Test.Rivals", rivals(player));
    });
    play(profile, [](Player& player) {
        const std::string before = Preferences::getText("Test.Rivals");
        Configs::Leaderboard->UnlockLevel = 2;
        begin(player);
        openRankView(player, 500, 0);
        EXPECT_EQ(rivals(player), before);
        tapIn(player, "LeaderboardRankView", "ContinueButton");
        player.wait(1);

        openRankView(player, 498, 2);
        EXPECT_EQ(ladder(player), (std::vector{495, 496, 497, 498, 499, 500, 501}));
        const std::string passed = rivals(player);
        // Drops the last two rivals. The search starts at size - 3 to skip the final separator,
        // finds the one before the last entry, then the one before that, and keeps up to there.
        const std::string stillThere =
            before.substr(0, before.rfind(", ", before.rfind(", ", before.size() - 3) - 1) + 2);
        // Climbing from 500 to 498 brings in two rivals at the top and pushes two out at the
        // bottom. The two overtaken move down a place each, so the others keep their order at the
        // end of the list.
        EXPECT_TRUE(passed.ends_with(stillThere)) << before << "\n" << passed;
        tapIn(player, "LeaderboardRankView", "ContinueButton");
        player.wait(1);

        // Nothing but the start of the week changes, and the people must change with it.
        game().ReplaceLeaderboardStartTime(game().leaderboardStartTime().Value.addDays(7));
        openRankView(player, 498, 0);
        EXPECT_NE(rivals(player), passed);
    });
}

TEST(League, CoinsStandInForASkinWhenNoneIsLeft) {
    play(Profile({"League"}), [](Player& player) {
        join(player);
        // With each league skin owned, the promotion to Diamond has none left to give and pays
        // 1000 coins on top of the usual amount.
        for (const auto& skin : SkinService::GetLockedSkins(SkinUnlockType::Leaderboard))
            SkinService::unlock(*SkinService::find(skin->Id));
        game().ReplaceLeaderboardCurrentLeague(League::Ruby);
        const int before = coins();
        game().isShowLeaderboardRewardPopup(true);
        player.wait(3);
        EXPECT_EQ(coins() - before, settingsOf(League::Diamond).CoinRewardAmount + 1000);
    });
}

TEST(League, AWeekEndsOnSaturdayAndTheNextBeginsInBronze) {
    play(Profile({"League"}), [](Player& player) {
        // Starting a level is what makes the game look at the week here, so the clock is set
        // first.
        const auto startLevelAt = [&](DateTime time) {
            Clock::source(std::make_shared<SteppedClock>(time));
            LevelService::StartCurrentLevel();
            player.wait(1);
        };
        join(player);
        LeaderboardService::CreateLeaderboardLeagueScreenPopup();
        player.wait(1);
        EXPECT_TRUE(player.sees("4d 17h"));
        player.minimise(24 * 3600);
        player.wait(0.1);
        EXPECT_TRUE(player.sees("3d 17h")) << "the page was open while the phone slept";
        player.pressBack();
        player.wait(1);
        game().ReplaceLeaderboardCurrentLeague(League::Gold);
        game().isLeaderboardReadyToLeagueUp(true);
        // A week ends on Saturday at 3:00 UTC. One minute earlier nothing may happen, even with a
        // promotion marked as due.
        startLevelAt(DateTime(2026, 3, 7, 2, 59, 0, 0, DateKind::Universal));
        EXPECT_FALSE(player.sees("LeaderboardWeekEndPopup"));
        LeaderboardService::CreateLeaderboardLeagueScreenPopup();
        startLevelAt(DateTime(2026, 3, 7, 3, 0, 0, 0, DateKind::Universal));
        EXPECT_FALSE(player.sees("LeaderboardWeekEndPopup")) << "something else has opened";
        ModalService::Instance().CloseAllPopups();
        player.wait(1);
        startLevelAt(DateTime(2026, 3, 7, 3, 0, 0, 0, DateKind::Universal));
        EXPECT_TRUE(player.sees("GOLD"));
        EXPECT_FALSE(player.sees("RewardsCaption"));
        // The popup wasn't confirmed, so it returns much later. The new week then begins on the
        // latest Saturday, 21 March, and not on the one after the old week.
        startLevelAt(DateTime(2026, 3, 25, 12, 0, 0, 0, DateKind::Universal));
        tapIn(player, "LeaderboardWeekEndPopup", "ContinueButton");
        player.wait(1);
        EXPECT_FALSE(player.sees("LeaderboardWeekEndPopup"));
        EXPECT_EQ(league(), League::Bronze);
        EXPECT_FALSE(game().isLeaderboardReadyToLeagueUp());
        EXPECT_EQ(Preferences::getText("Leaderboard.StartDateTime"), "2026-03-21 03:00:00");
        // The end is reported once although the popup came twice, and the weeks skipped in between
        // get no number.
        EXPECT_EQ(funnel(), "dozazav_start 1; dozazav_end 1; dozazav_start 2");
    });
}

TEST(League, AWeekThatIsOverIsToldOnTheMapAfterTheRacesResultOrElseAsALevelStarts) {
    play(Profile({"DailyRace", "League", "SagaMap"}), [](Player& player) {
        saga::goHome(player, 16);
        saga::playNext(player);
        player.tap("PlayButton");
        player.wait(1);
        DailyRaceService::accept();
        saga::goHome(player, 16);
        // Eight days end both the race and the league week, so the two popups compete for the same
        // moment.
        player.minimise(8 * 24 * 3600);
        ASSERT_TRUE(player.seesWithin(2, "DailyRaceEndPopup"));
        EXPECT_FALSE(player.sees("LeaderboardWeekEndPopup"));
        player.wait(2);
        player.tap("ContinueButton");
        EXPECT_TRUE(player.seesWithin(3, "LeaderboardWeekEndPopup"));

        player.wait(1);
        // Closes the popup without confirming it. The week therefore stays over, and the next
        // level start has to show it again.
        ModalService::Instance().CloseAllPopups();
        player.wait(0.5);
        player.tap("PlayLevelButton");
        player.wait(0.5);
        tapIn(player, "LeaderboardWeekEndPopup", "ContinueButton");
        player.wait(1);
        saga::goHome(player, 16);
        player.wait(1);
        player.tap("League");
        EXPECT_TRUE(player.seesWithin(1, "LeaderboardLeaguesScreen"));
    });
}

// Their own maps and lists lie over the one on which he would be told.
TEST(League, NobodyClimbsThroughAdventuresOrChallengesInAWeekThatIsOver) {
    play(Profile({"League", "SagaMap"}), [](Player& player) {
        saga::goHome(player, 16);
        saga::playNext(player);
        player.tap("PlayButton");
        player.wait(1);
        const std::function<void()> starts[] = {
            LevelService::StartCurrentAdventureLevel,
            [] { game().CreateEntity().AddStartChallenge(0, ChallengeDifficulty::Normal); }};
        for (const auto& start : starts) {
            // Confirming the popup begins a new week, so it has to be made old again before each
            // start.
            game().ReplaceLeaderboardStartTime(Clock::now().addDays(-7));
            start();
            ASSERT_TRUE(player.seesWithin(1, "LeaderboardWeekEndPopup"));
            player.wait(1);
            tapIn(player, "LeaderboardWeekEndPopup", "ContinueButton");
            player.wait(1);
            EXPECT_FALSE(player.sees("LeaderboardWeekEndPopup"));
        }
    });
}

TEST(League, TheWeeksEndIsReportedOnceAlsoIfTheGameEndsBeforeItIsConfirmed) {
    const Profile profile({"League"});
    for (const bool isFirstRun : {true, false}) {
        play(
            profile,
            [&](Player& player) {
                Configs::Leaderboard->UnlockLevel = 2;
                if (isFirstRun) {
                    join(player);
                    game().ReplaceLeaderboardStartTime(Clock::now().addDays(-7));
                }
                ASSERT_TRUE(player.seesWithin(10, "LeaderboardWeekEndPopup"));
                player.wait(0.1);
                // The second run shows the popup again, as it was never confirmed, but must not
                // report the end a second time.
                EXPECT_EQ(funnel(), isFirstRun ? "dozazav_start 1; dozazav_end 1" : "");
            },
            EndOfRun::Killed);
    }
}

TEST(League, APromotionThatIsDueIsPaidBeforeItsWeekEnds) {
    play(Profile({"League", "SagaMap"}), [](Player& player) {
        saga::goHome(player, 16);
        saga::playNext(player);
        player.tap("PlayButton");
        player.wait(1);
        // Makes a promotion due before the phone sleeps past the end of the week. The week's end
        // would reset the league, so the reward has to come first.
        game().ReplaceLeaderboardCurrentRank(LeaderboardService::PromotionRank);
        saga::goHome(player, 16);
        const int before = coins();
        player.minimise(8 * 24 * 3600);
        player.wait(12);
        tapIn(player, "LeaderboardRewardPopup", "ContinueButton");
        ASSERT_TRUE(player.seesWithin(3, "LeaderboardWeekEndPopup"));
        EXPECT_EQ(league(), League::Silver);
        EXPECT_EQ(coins(), before + settingsOf(League::Silver).CoinRewardAmount);
    });
}

TEST(League, AWeekThatBeganByAWrongClockEndsOnceAlsoOnASaturdayNight) {
    play(Profile({"League"}), [](Player& player) {
        join(player);
        game().ReplaceLeaderboardStartTime(Clock::now().addDays(365));
        EXPECT_FALSE(LeaderboardService::isWeekOver());
        // A Saturday at 1:00 is before the hour at which weeks change. A new week started now must
        // not count as over straight away.
        setClock(DateTime(2026, 3, 14, 1));
        EXPECT_TRUE(LeaderboardService::isWeekOver());
        game().isLeaderboardStartNewWeek(true);
        player.wait(0.1);
        EXPECT_FALSE(LeaderboardService::isWeekOver());
    });
}

TEST(League, DamagedValuesCostOnlyThemselves) {
    const Profile profile({"League"});
    play(profile, [](Player& player) {
        join(player);
        move(player, 40);
        // Written after the moves, so that these damaged values are what the next run finds. The
        // move count is left intact.
        Preferences::setInt("Leaderboard.League", 17);
        Preferences::setText("Leaderboard.Rank", "first");
        Preferences::setText("Leaderboard.StartDateTime", "2.3.2026");
    });
    play(profile, [](Player& player) {
        Phone::isDebugBuild(true);
        begin(player);
        // Each damaged value falls back by itself: 17 becomes the highest league, the unreadable
        // rank 998 and the unreadable date the start of the current week. The 40 moves survive.
        EXPECT_EQ(league(), League::Diamond);
        EXPECT_EQ(rank(), 998);
        EXPECT_EQ(game().leaderboardStartTime().Value, DateTime(2026, 2, 28, 3));
        EXPECT_EQ(game().leaderboardPreviousMoveAmount().Value, 40);
        // One below the largest 32-bit integer, which has to be cut to 99,999.
        pull("Rank", "2147483646");
        EXPECT_EQ(rank(), 99'999) << "the ladder scrolls through every place";
    });
}

TEST(League, ThePlayerChoosesANameAndAFlag) {
    play(Profile({"League", "SagaMap"}), [](Player& player) {
        const auto name = [] { return Preferences::getText("Leaderboard.Name"); };
        saga::goHome(player, 14);
        saga::playNext(player);
        saga::winAndContinue(player);
        EXPECT_FALSE(player.sees("League"));
        saga::playNext(player);
        player.tap("RenameButton");
        type(player, "Zoë<ヘビ45678");
        type(player, "9012");
        // The angle bracket is dropped, and the input stops after the 9, at eleven characters.
        EXPECT_EQ(name(), "Zoëヘビ456789");
        EXPECT_EQ(player.text("InputField"), name());
        // Seven of the eleven characters go and four remain. A key press removes a whole
        // character, even one that takes several bytes.
        for (int i = 0; i < 7; ++i) press(player, Key::Backspace);
        EXPECT_EQ(name(), "Zoëヘ");
        // One press more than there are characters. It does no harm, and an empty name is replaced
        // by "Player".
        for (int i = 0; i < 5; ++i) press(player, Key::Backspace);
        EXPECT_EQ(name(), "Player");
        player.tap("PlayButton");
        passExplanations(player);

        saga::winAndContinue(player);
        player.tap("League");
        player.wait(1);
        EXPECT_TRUE(player.sees("4d 17h"));
        player.tap("ProfileButton");
        player.wait(1);
        player.tap("InputField");
        type(player, "A name of any length");
        press(player, Key::Enter);
        // Enter has ended the input, so this character must not reach the name.
        type(player, "!");
        EXPECT_EQ(name(), "A name of any length");
        player.tap("Flag jp");
        player.pressBack();
        player.wait(1);
        EXPECT_EQ(player.find("PlayerFlag")->get<Picture>()->sprite()->name(), "jp");
        EXPECT_EQ(Preferences::getText("COILVANE_LEADERBOARD_FLAG_ID"), "jp");
    });
}
