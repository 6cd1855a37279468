/*
 * Plays the challenge mode and its lives with real taps, from the home screen to a won or failed
 * board, and checks coins, stored records, reports and labels on the way. playOnMap opens a
 * session with fixed settings; openScreen, start, takeThePrize and awaitScreen then lead to the
 * list, onto a board and back again. To reach an ending quickly, tests write moves, time or states
 * straight into the game entity and let the game react. Where a test has two sessions, both get
 * the same Profile, so the second one sees only what the first had stored before it ended.
 */
#include "app/game_switcher.h"
#include "components/coilvane.h"
#include "engine/base/preferences.h"
#include "engine/core/asset_library.h"
#include "engine/platform/phone.h"
#include "engine/render/camera.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/flow/level/level_progress.h"
#include "features/modes/challenges/challenge_config.h"
#include "features/modes/challenges/challenge_flow.h"
#include "features/modes/challenges/challenge_popups.h"
#include "features/modes/challenges/challenge_screen.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/modes/challenges/lives.h"
#include "features/puzzle/snakes/dead_cause.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/settings/level_settings.h"
#include "framework/services/notification_service.h"
#include "play/console.h"
#include "play/map.h"
#include "play/tapping.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/opening_views.h"

using namespace results;
using enum ChallengeState;
using enum ChallengeDifficulty;

namespace {

// A row is the index into Configs::ChallengeLevels->Levels, the position of the card and the
// number in the stored key, all counted from zero. Labels count from one, and the level ID of row
// 0 is 1001.
constexpr int MovesRow = 0, TimeRow = 1, BothRow = 2;

// Nothing else asks for the player, and the button pays instead of the bar.
void playOnMap(const std::function<void(Player&)>& session, const Profile& profile = Profile({"SagaMap"}),
               EndOfRun end = EndOfRun::Quit) {
    // These settings are made inside the session, before the test's own code, so a test can still
    // override them, as the one about the golden snake does.
    play(
        profile,
        [&](Player& player) {
            Phone::isDebugBuild(true);
            Configs::Level->MinLevelForAds = 1000;
            Configs::Coilvane->GoldenSnakeEnabled = false;
            Configs::Coilvane->InteractiveCoinMultiplierChallengeBossEnabled = false;
            session(player);
        },
        end);
}

// The result of find is dereferenced unchecked, so the challenges have to be loaded and the row
// has to exist.
GameEntity& challenge(int row, ChallengeDifficulty difficulty = Normal) {
    return *ChallengesService::find(row, difficulty);
}
ChallengeState stateOf(int row, ChallengeDifficulty difficulty = Normal) {
    return challenge(row, difficulty).challengeState().Value;
}

// Looked up afresh at each call, so a reference is not carried over from a list that was closed
// and opened again. The cast throws if the view is of another type.
GroupChallengeUiView& screen() {
    return dynamic_cast<GroupChallengeUiView&>(
        *ModalService::Instance().GetScreenEntity<GroupChallengeUiView>()->view().Value);
}
// The children of the grid are the cards in row order, which is why a row can serve as a position.
// The at() in card throws for a row that has not been built yet.
const std::vector<SceneObject*>& cards() { return screen().ChallengeContentGrid->object().children(); }
ChallengeUi& card(int position) { return *cards().at(std::size_t(position))->get<ChallengeUi>(); }

// Taps the middle of one particular button. A name would not do, as the cards share their button
// names. It also reaches a disabled button, which one test relies on to get the tooltip.
void tap(Player& player, const Ref<UiButtonBase>& button) {
    player.tap(button->rect().screenRect().center());
}

void openScreen(Player& player) {
    saga::goHome(player, 20);
    player.wait(2);  // until videos and prices are there
    player.tap("Challenges");
    player.wait(1.5);
}

// The member pointer picks the button, as a card is entered by PlayButton, RetryButton or
// PlayAgainButton depending on its state. Scrolling to 1, the head of the list, brings the first
// rows under the finger. A failed ASSERT leaves only this helper, not the test that called it.
void start(Player& player, int row, Ref<UiButtonBase> ChallengeUi::* button = &ChallengeUi::PlayButton) {
    screen().ScrollElemets->verticalPosition(1);
    tap(player, card(row).*button);
    ASSERT_TRUE(player.waitUntil(ChallengesService::isPlaying, 30));
    passExplanations(player);
}

// The list opens only after the way home, so both are awaited in that order before its name is
// looked for.
void awaitScreen(Player& player) {
    ASSERT_TRUE(player.waitUntil(saga::isHome));
    player.wait(1.5);
    ASSERT_TRUE(player.sees("CoilvaneChallengesScreen"));
}

// For wins only: it expects the completion popup, gives it 2.5 seconds before tapping, and ends on
// the list, where coins and card labels can be read.
void takeThePrize(Player& player) {
    ASSERT_TRUE(player.seesWithin(8, "CoilvaneChallengeCompletePopup"));
    player.wait(2.5);
    player.tap("ContinueButton");
    awaitScreen(player);
}

}  // namespace

// The price is 500, so 499 and 500 coins test both sides of the limit, for the badge on the tab
// and for the button on the card. The purchase has to survive a kill.
TEST(Challenges, OneIsUnlockedWithItsLastCoinAndStaysSoAfterAKill) {
    const Profile profile({"SagaMap"});
    // Called in both sessions, so that the second judges the stored purchase under the same prices
    // and without challenges that are open from the start.
    const auto settle = [] {
        Configs::Coilvane->ChallengeIAPInitialUnlockedLevels = 0;
        Configs::Coilvane->StoreEnabled = false;
        for (ChallengeConfig& row : Configs::ChallengeLevels->Levels) row.Cost = 500;
    };
    playOnMap(
        [&](Player& player) {
            settle();
            // A record in state 1 says that the challenge was already available, so reaching the
            // map must not report its unlocking as news.
            Preferences::setText("Coilvane.CN.0", R"({"State":1,"MetaData":""})");
            saga::goHome(player, 19);
            EXPECT_TRUE(lastReport("challenge_unlock").isNull()) << "it was available before";
            EXPECT_FALSE(player.sees("Challenges"));
            setCoins(499);
            saga::goHome(player, 20);
            const SceneObject& badge = *player.find("Challenges")->below("Bubble");
            EXPECT_FALSE(badge.active());
            player.wait(1);
            setCoins(500);
            EXPECT_TRUE(badge.active());

            // One coin is taken away again to find the button disabled. The tap then brings a
            // tooltip that is gone after 2.1 seconds, and nothing is spent.
            setCoins(499);
            openScreen(player);
            EXPECT_FALSE(card(0).UnlockButton->IsEnabled());
            tap(player, card(0).UnlockButton);
            EXPECT_TRUE(player.sees("Tooltip"));
            player.wait(2.1);
            EXPECT_FALSE(player.sees("Tooltip"));
            player.wait(1);
            setCoins(500);
            tap(player, card(0).UnlockButton);
            ASSERT_TRUE(player.waitUntil([] { return coins() == 0; }));
            EXPECT_EQ(reported("currency_spend"), "unlock_challenge normal_challenge 500 challenge_0");
        },
        profile, EndOfRun::Killed);
    // The first session was killed right after the coins fell to 0. Coins and record are therefore
    // read from storage here, and the record must have moved from state 1 to 2 together with the
    // payment.
    playOnMap(
        [&](Player& player) {
            settle();
            openScreen(player);
            EXPECT_EQ(coins(), 0);
            EXPECT_EQ(Preferences::getText("Coilvane.CN.0"),
                      R"({"RewardClaimed":false,"ScoreMove":0,"ScoreTime":0,"State":2,"MetaData":""})");
            EXPECT_TRUE(card(0).PlayButton->object().active());
            // Unlocking row 0 makes the next row available, while a row far down stays out of
            // reach.
            EXPECT_EQ(stateOf(1), Available);
            EXPECT_EQ(stateOf(39), Unavailable);
        },
        profile);
}

TEST(Challenges, TheLastMoveWinsOrLosesAndAReplayCostsALifeAndPaysHalf) {
    playOnMap([](Player& player) {
        Configs::ChallengeLevels->Levels[MovesRow].Reward = 25;
        openScreen(player);
        const int before = coins();
        start(player, MovesRow);
        EXPECT_EQ(player.text("TitleLabel"), "Challenge 1");
        EXPECT_EQ(player.text("Moves"), "13");
        EXPECT_EQ(lastReport("level_start")["challenge_type"].asText(), "normal");
        // Two snakes remain when the counter is set to 1. Freeing one uses the last move and
        // leaves a snake over, which is a loss.
        freeAllBut(player, 2);
        game().ReplaceChallengeRemainingMoves(1);
        freeAllBut(player, 1);
        ASSERT_TRUE(player.seesWithin(5, "ChallengeFailPopup"));
        EXPECT_EQ(stateOf(MovesRow), Failed);
        // The tap after 3.6 seconds is still too early for ContinueButton and must change nothing.
        // It is a blind tap because the button may not be there to be found.
        player.wait(3.6);
        player.tapBlindly("ContinueButton");
        player.wait(0.5);
        EXPECT_TRUE(player.sees("No moves left")) << "giving up has to be waited for";
        player.tap("RetryButton");
        // The retry is given after a wait of up to 30 seconds and brings one move for the one
        // snake left. Freeing it wins with the counter at 0.
        ASSERT_TRUE(player.waitUntil([] { return !game().isLevelFailed(); }, 30));
        player.wait(1);
        EXPECT_EQ(player.text("Moves"), "1");
        freeAllBut(player, 0);
        takeThePrize(player);
        EXPECT_EQ(coins(), before + 25);
        // The report names the 13 moves of the level, not the one added by the retry. Lives are
        // still at 5, as neither the first attempt nor its retry costs one.
        EXPECT_EQ(lastReport("level_end")["moves_allowed"].asText(), "13");
        EXPECT_EQ(Lives::count(), 5);

        game().isCoinMultiplierEnabled(true);
        Configs::Coilvane->InteractiveCoinMultiplierChallengeBossEnabled = true;
        screen().ScrollElemets->verticalPosition(1);
        // Three taps in a row: the first starts the replay, the other two must not start a second
        // one, take a second life or change the difficulty.
        tap(player, card(MovesRow).PlayAgainButton);
        player.tapBlindly(card(MovesRow).PlayAgainButton->rect().screenRect().center());
        player.tapBlindly("HardTab");
        passExplanations(player);
        EXPECT_EQ(Lives::count(), 4) << "a second tap comes to nothing";
        EXPECT_EQ(LevelService::CurrentLevelID(), 1001) << "nor does the other tab";
        win(player);
        player.wait(3);
        player.tap("CancelButton");
        awaitScreen(player);
        // The replay pays 24 on top of the first 25, the same amount that the card names as its
        // replay reward.
        EXPECT_EQ(coins(), before + 25 + 24);
        EXPECT_EQ(card(MovesRow).ReplayRewardAmountLabel->text(), "24");
        // The first win ended with no moves left. This one is declared by win without touching the
        // counter, so all 13 remain and become the new best.
        EXPECT_EQ(card(MovesRow).ScoreLabel->text(), "Moves left: 13");
    });
}

TEST(Challenges, TheClockRestsUnderAPopupAndEndsWithItsLevel) {
    playOnMap([](Player& player) {
        openScreen(player);
        start(player, TimeRow);
        // The popup covers the board for 2 seconds and the clock must stand meanwhile. After it is
        // gone 0.3 seconds pass, so 75.9 becomes about 75.6 and is shown as 01:15. A clock that
        // had kept running would show 01:13.
        GameEntity& popup = CreateGamePopup(game(), "LifeStorePopupView");
        game().ReplaceChallengeRemainingTime(75.9f);
        player.wait(2);
        popup.isDestroyed(true);
        player.wait(0.3);
        EXPECT_EQ(player.text("Time"), "01:15");

        game().ReplaceChallengeRemainingTime(0.5f);
        ASSERT_TRUE(player.seesWithin(5, "Time is up"));
        // Long enough for the button that gives up to react; the same button was still deaf after
        // 3.6 seconds in the test above.
        player.wait(4.2);
        player.tap("ContinueButton");
        awaitScreen(player);
        EXPECT_EQ(lastReport("level_end")["result"].asText(), "fail");
        EXPECT_FALSE(game().hasChallengeRemainingTime());

        // Tapped directly instead of through start, which would also pass the explanations and so
        // miss the first moments. The clock has to hold for 0.3 seconds and to have begun by 0.6.
        tap(player, card(TimeRow).RetryButton);
        ASSERT_TRUE(player.waitUntil(ChallengesService::isPlaying));
        const float all = game().challengeRemainingTime().Value;
        player.wait(0.3);
        EXPECT_EQ(game().challengeRemainingTime().Value, all) << "the board is still covered";
        player.wait(0.3);
        EXPECT_LT(game().challengeRemainingTime().Value, all);
        // Scores drop the fraction, so 12.9 seconds left are kept as 00:12.
        game().ReplaceChallengeRemainingTime(12.9f);
        win(player);
        takeThePrize(player);
        EXPECT_EQ(card(TimeRow).ScoreLabel->text(), "00:12 left");

        start(player, TimeRow, &ChallengeUi::PlayAgainButton);
        // One second is left when the replay is abandoned, and 2 seconds are waited on the list.
        // Were the clock still running, it would fail a level that nobody plays.
        game().ReplaceChallengeRemainingTime(1);
        player.tap("CancelButton");
        awaitScreen(player);
        player.wait(2);
        EXPECT_FALSE(game().isLevelFailed());
        // Giving up a replay does not undo the earlier win. Of the 5 lives one went to the retry
        // and one to the replay, which leaves 3.
        EXPECT_EQ(stateOf(TimeRow), Completed);
        EXPECT_EQ(Lives::count(), 3);
    });
}

TEST(Challenges, BothLimitsCountFromTheFirstMoveAndAWinOutlastsAKill) {
    const Profile profile({"SagaMap"});
    playOnMap(
        [](Player& player) {
            // The stored scores of 7 moves and 15 seconds are the ones to beat. The win at the end
            // has fewer moves but more time, so the two must be compared separately.
            Preferences::setText("Coilvane.CN.2", R"({"ScoreMove":7,"ScoreTime":15,"State":2})");
            openScreen(player);
            setCoins(100);
            start(player, BothRow);
            EXPECT_EQ(player.text("Time"), "00:50");
            // With one move and plenty of time, freeing a single snake can only fail by moves.
            game().ReplaceChallengeRemainingMovesAndTime(1, 50);
            freeAllBut(player, snakesLeft() - 1);
            ASSERT_TRUE(player.seesWithin(5, "No moves left"));
            player.wait(2.2);
            player.tap("RetryCoinsButton");
            player.wait(1);
            EXPECT_EQ(reported("currency_spend"), "add_moves Challenge 100 ");
            EXPECT_EQ(player.text("Moves"), std::to_string(snakesLeft())) << "enough for all of them";

            // Half a second on the clock and a full second of waiting: the level survives, because
            // after a retry the clock stands until the next move. Freeing a snake starts it, and
            // then the time runs out although moves are left.
            game().ReplaceChallengeRemainingMovesAndTime(3, 0.5f);
            player.wait(1);
            EXPECT_FALSE(game().isLevelFailed()) << "the clock waits for a move again";
            freeAllBut(player, snakesLeft() - 1);
            ASSERT_TRUE(player.seesWithin(5, "Time is up"));
            player.wait(2.2);
            player.tap("RetryButton");
            ASSERT_TRUE(player.waitUntil([] { return !game().isLevelFailed(); }, 30));

            player.wait(1);
            setCoins(500);
            // The kill by the propeller ends the attempt while a move is still on the counter. The
            // retry must again raise the moves to the number of snakes, not add to what was there.
            game().ReplaceChallengeRemainingMovesAndTime(1, 20);
            SnakeService::GetRemainingSnakesGroup().GetEntities().front().snake().SnakeController->KillSnake(
                DeadCause::Propeller);
            ASSERT_TRUE(player.seesWithin(5, "RetryCoinsButton"));
            player.wait(2.2);
            player.tap("RetryCoinsButton");
            player.wait(1);
            EXPECT_EQ(player.text("Moves"), std::to_string(snakesLeft())) << "also where some were left";
            // Emptied so that the coins found in the next session are the reward alone.
            setCoins(0);
            game().ReplaceChallengeRemainingMovesAndTime(5, 20.5f);
            game().isLevelComplete(true);
            // Just long enough for the win to be noticed and stored. The kill comes before the
            // completion popup could be tapped, so the reward must not depend on that tap.
            player.wait(0.02);
        },
        profile, EndOfRun::Killed);
    playOnMap(
        [](Player& player) {
            openScreen(player);
            EXPECT_EQ(coins(), 50);
            // The older 7 beats the 5 moves of this win, while 20.5 seconds beat the stored 15 and
            // are shown as 00:20. The replay reward of 25 is half of the 50 just paid.
            EXPECT_EQ(card(BothRow).ScoreLabel->text(), "Moves left: 7");
            EXPECT_EQ(card(BothRow).HardScoreLabel->text(), "00:20 left");
            EXPECT_EQ(card(BothRow).ReplayRewardAmountLabel->text(), "25");
        },
        profile);
}

TEST(Challenges, AGoldenSnakeLiesAmongThemAndAVideoPaysWhereThereAreNoLives) {
    playOnMap([](Player& player) {
        // Set after playOnMap has switched the golden snake off, and before the list is opened.
        Configs::Coilvane->GoldenSnakeEnabled = true;
        Configs::Coilvane->DefaultGoldenSnakeHitCount = 0;
        Configs::Challenge->LivesEnabled = false;
        Preferences::setText("Coilvane.CN.0", R"({"State":3})");
        openScreen(player);
        EXPECT_FALSE(player.sees("LifeContainer"));
        // The first video is skipped, and even after 10 seconds no challenge may have begun. The
        // next tap on the same button plays one through, and the lives stay at 5.
        Device::script("rewarded.show", "skip");
        tap(player, card(0).RetryButton);
        player.wait(10);
        EXPECT_FALSE(ChallengesService::isPlaying());
        start(player, 0, &ChallengeUi::RetryButton);
        EXPECT_EQ(Lives::count(), 5);
        // Frees one snake at a time, since it is not known which is the golden one, and looks for
        // its message after each. A fatal failure inside freeAllBut has to end the test here, or
        // the number of snakes would never fall and the loop would not end.
        while (snakesLeft() > 0 && !player.seesWithin(1, "CoilvaneGoldenSnakeCollected"))
            ASSERT_NO_FATAL_FAILURE(freeAllBut(player, snakesLeft() - 1));
        EXPECT_TRUE(player.seesWithin(5, "CoilvaneGoldenSnakeCollected"));
    });
}

TEST(Challenges, WithoutTheMapTheMenuLeadsThereAndTheNormalLevelWaits) {
    playOnMap(
        [](Player& player) {
            // Without SagaMap in the profile there is no home with tabs, so the list is reached
            // from the pause menu of a normal level, which has to be waiting there afterwards.
            begin(player);
            goTo(player, 20);
            setCoins(100);
            player.tap("Pause");
            player.wait(1);
            player.tap("Challenges");
            player.wait(1.5);
            start(player, MovesRow);
            EXPECT_FALSE(player.sees("Level 20"));
            // The cause is set before the loss so that the popup speaks of the trap. A retry after
            // that brings back the snake and leaves the counter at 13, unlike a retry after the
            // moves ran out.
            game().ReplaceSnakeDeadLost(DeadCause::Trap);
            lose(player);
            EXPECT_TRUE(player.sees("Trapped!"));
            player.tap("RetryCoinsButton");
            player.wait(1);
            EXPECT_EQ(player.text("Moves"), "13") << "a snake that comes back brings no moves";

            player.tap("CancelButton");
            ASSERT_TRUE(player.seesWithin(2, "CoilvaneChallengesScreen"));
            EXPECT_EQ(lastReport("level_end")["challenge_type"].asText(), "normal");
            player.wait(1);
            // Back from the list returns to Level 20, and the move limit must be gone from the
            // game entity, or it would apply to the normal level too.
            player.pressBack();
            EXPECT_TRUE(player.seesWithin(2, "Level 20"));
            EXPECT_FALSE(game().hasChallengeRemainingMoves());
        },
        Profile());
}

TEST(Challenges, TheTownThatIsPresentedAfterOneTakesThePlaceOfTheList) {
    playOnMap(
        [](Player& player) {
            openScreen(player);
            start(player, MovesRow);
            // The win is declared directly, as only what follows it matters. The list does come
            // back first, and the town replaces it only after the tap.
            game().isLevelComplete(true);
            takeThePrize(player);
            player.tap("Start building");
            player.wait(1);
            EXPECT_TRUE(player.sees("CityView_0"));
            EXPECT_FALSE(player.sees("CoilvaneChallengesScreen"));
        },
        Profile({"SagaMap", "City"}));
}

TEST(Challenges, TheListIsBuiltInTwoFramesGlidesAndOpensItsHardTab) {
    playOnMap([](Player& player) {
        // Has to happen before the list is built. With 25 rows the first 20 cards exist as soon as
        // the screen does, and the other 5 follow.
        Configs::ChallengeLevels->Levels.resize(25);
        saga::goHome(player, 20);
        player.wait(3);  // until the banner has taken its room
        pull("ChallengesCompleted", "9");
        pull("AllChallengesAvailable");
        pull("OpenChallenges");
        ASSERT_TRUE(
            player.waitUntil([] { return ModalService::Instance().HasScreen<GroupChallengeUiView>(); }));
        EXPECT_EQ(cards().size(), 20u);
        player.wait(1.5);
        EXPECT_EQ(cards().size(), 25u);
        // Nine finished rows of 25 give 1 - 0.36 + 0.01 = 0.65, so the list has glided down to the
        // first unfinished row. The start of the list is 1.
        EXPECT_NEAR(screen().ScrollElemets->verticalPosition(), 1 - 9 / 25.0 + 0.01, 0.005);

        player.tap("HardTab");
        // The hard tab opens after ten completed normal challenges. With nine it shows the count
        // and no cards, and offers nothing for sale.
        player.wait(0.1);
        EXPECT_TRUE(cards().empty());
        EXPECT_TRUE(player.sees("9/10"));
        EXPECT_FALSE(player.sees("ChallengeIAPContainer"));
        pull("UnlockHardChallenges");
        player.tap("HardTab");
        player.wait(0.1);
        // Shortening the normal levels to 25 leaves the hard ones at 40.
        EXPECT_EQ(cards().size(), 40u);
        EXPECT_EQ(player.text("BuyButton"), "$3.99");

        // With the hard challenges switched off and the normal ones all completed nothing is left
        // to afford, whatever state a hard row is in.
        Configs::Challenge->HardChallengesEnabled = false;
        challenge(3, Hard).ReplaceChallengeState(Completed);
        pull("ChallengesCompleted", "25");
        EXPECT_FALSE(ChallengesService::AnyChallengeAffordable()) << "nobody sees the hard ones";
        player.pressBack();
        pull("PlayNormalChallengeLevel");
        passExplanations(player);
        win(player);
        EXPECT_EQ(lastReport("progression_funnel")["All_Challenge_Levels_Completed"].asText(),
                  "end_of_content");
    });
}

TEST(Challenges, GroupsAndTheButtonOfTheNextOneFollowTheirChallenges) {
    playOnMap([](Player& player) {
        openScreen(player);
        pull("ShowChallengeGroups");
        player.wait(0.1);
        EXPECT_TRUE(player.sees("0 / 3"));
        pull("ChallengesCompleted", "5");
        // Of the five completed rows one is turned into a failed one, so the group counts 4. The
        // button still goes on to row 5, shown as No. 6, rather than back to the failed row.
        challenge(1).ReplaceChallengeState(Failed);
        setCoins(1000);
        pull("ShowChallengeGroups");
        player.wait(0.1);
        EXPECT_TRUE(player.sees("4/10"));
        EXPECT_EQ(player.text("LevelLabel"), "No. 6");
        player.tap("ChallengeGroupButton");
        player.wait(0.1);
        EXPECT_EQ(stateOf(5), Unlocked);

        ChallengeUiViewCell& cell =
            TemplateOf<ChallengeUiViewCell>(AssetLibrary::load<Template>("ChallengeCell"))
                .instantiate(&screen().object());
        // One cell is set up three times, as a list does that reuses its cells. Only the last
        // challenge may remain in it, row 3 with the label 4.
        for (const int row : {MovesRow, TimeRow, MovesRow + 3})
            cell.Setup(Contexts::sharedInstance(), challenge(row));
        EXPECT_EQ(cell.object().children().size(), 2u);
        ASSERT_EQ(cell.object().allBelow<ChallengeUi>().size(), 1u);
        EXPECT_EQ(cell.object().getBelow<ChallengeUi>()->ChallengeLevelLabel->text(), "4");
        // The cell hangs below the open screen, so it has to go before PlayButton is tapped by
        // name.
        cell.object().destroy();

        player.tap("PlayButton");
        passExplanations(player);
        // Row 5 has the level ID 1006, five after the 1001 of row 0.
        EXPECT_EQ(LevelService::CurrentLevelID(), 1006);
    });
}

TEST(Challenges, TheyAreOfferedOnceAtEachStepOfTheCadence) {
    play(Profile({"ChallengeOffer"}), [](Player& player) {
        Configs::Coilvane->ChallengePopupStart = 10;
        Configs::Coilvane->ChallengePopupCadence = 15;
        begin(player);
        // Each question starts clean: popups closed, the previous level marked as completed, and
        // the level begun by its index, which is one less than its number.
        const auto isOfferedAt = [&](int level) {
            ModalService::Instance().CloseAllPopups();
            game().isLastLevelCompleted(true);
            LevelService::StartLevel(level - 1);
            player.wait(0.1);
            return ModalService::Instance().HasPopup<ChallengeOfferPopupView>();
        };
        // Start 10 and cadence 15 give the steps 10, 25 and 40. The second 10 must stay silent
        // because that step was already used, and 14 lies between two steps.
        for (const auto& [level, isOffered] : {std::pair(10, true), {10, false}, {14, false}, {40, true}}) {
            EXPECT_EQ(isOfferedAt(level), isOffered) << level;
            ModalService::Instance().CloseAllPopups();
            player.wait(1);
        }
        // Level 25 is asked for after 40 and still brings the offer, and 25 is then stored as the
        // last one. So the level of the latest offer is remembered, not the highest.
        ASSERT_TRUE(isOfferedAt(25));
        // Hard is chosen beforehand to show that accepting the offer leads to the normal list.
        game().ReplaceCurrentChallengeDifficulty(Hard);
        passExplanations(player);
        player.wait(1.2);
        player.tap("Show me");
        ASSERT_TRUE(player.seesWithin(2, "CoilvaneChallengesScreen"));
        EXPECT_EQ(ChallengesService::currentDifficulty(), Normal);
        EXPECT_EQ(lastReport("challenge_offer_popup")["accepted"].asText(), "True");
        EXPECT_EQ(Preferences::getInt("Coilvane.Challenge.Offer.Last"), 25);
    });
}

TEST(Challenges, OlderRecordsAreTakenOverAndDamagedOnesCostThemselves) {
    playOnMap([](Player& player) {
        Configs::Coilvane->ChallengeIAPEnabled = false;
        Configs::Challenge->RechargeSeconds = 0;
        // Row 2 has its score and state under separate keys, and row 5 keeps both difficulties in
        // one text. Each must end up in the form with one record per row and difficulty.
        Preferences::setInt("Coilvane.Challenge.2.Score", 7);
        Preferences::setInt("Coilvane.Challenge.2.State", 4);
        Preferences::setText(
            "Coilvane.C.5",
            R"({"state":4,"score":2,"hardState":3,"hardMoveScore":5,"hardTimeScore":40,"rewardClaimed":1})");
        // One record can't be parsed and the other has a state that doesn't exist. Both fall back
        // to state 1 with zero scores, and the rows around them keep theirs.
        Preferences::setText("Coilvane.CN.0", "{broken");
        Preferences::setText("Coilvane.CN.1", R"({"State":77})");
        Preferences::setInt(Lives::LifeKey, 2);
        // There is no month 31, so the time away can't be worked out. The 2 lives are kept and the
        // timer starts at about 1800 seconds, although RechargeSeconds is 0.
        Preferences::setText(Lives::LifeLastPlayDateKey, "31/31/2026 00:00:00");
        saga::goHome(player, 20);
        const std::pair<const char*, const char*> records[] = {
            {"CN.0", R"({"RewardClaimed":false,"ScoreMove":0,"ScoreTime":0,"State":1,"MetaData":null})"},
            {"CN.1", R"({"RewardClaimed":false,"ScoreMove":0,"ScoreTime":0,"State":1,"MetaData":null})"},
            {"CN.2", R"({"RewardClaimed":false,"ScoreMove":7,"ScoreTime":0,"State":4,"MetaData":""})"},
            {"CN.5", R"({"RewardClaimed":true,"ScoreMove":2,"ScoreTime":0,"State":4,"MetaData":null})"},
            {"CH.5", R"({"RewardClaimed":true,"ScoreMove":5,"ScoreTime":40,"State":3,"MetaData":null})"},
            {"C.5", ""}};
        for (const auto& [key, record] : records)
            EXPECT_EQ(Preferences::getText(std::string("Coilvane.") + key), record) << key;
        EXPECT_EQ(Lives::count(), 2);
        EXPECT_NEAR(game().lifeTimer().Value, 1800, 10);
    });
}

TEST(Challenges, WhatIsBoughtIsGivenAlsoBeforeTheyAreLoaded) {
    const Profile profile({"SagaMap"});
    playOnMap(
        [](Player& player) {
            Configs::Coilvane->ChallengeIAPAll = false;
            // Granted before the map and the challenges are loaded, as when the store delivers
            // right at the start. The purchases have to be kept until there is something to apply
            // them to.
            Configs::Coilvane->Unlock10NormalChallenges->Grant();
            Configs::Coilvane->LifeProduct->Grant();
            saga::goHome(player, 20);
            player.minimise(3 * 24 * 60 * 60);
            openScreen(player);
            // The five lives bought go on top of the 5 that count as full. Rows 14 and 15 mark the
            // edge of what is open.
            EXPECT_EQ(Lives::count(), 10);
            EXPECT_EQ(stateOf(14), Unlocked);
            EXPECT_EQ(stateOf(15), Unavailable);
            EXPECT_EQ(player.text("UnlockText"), "Unlock 10 normal challenges");

            Configs::Coilvane->ChallengeIAPAll = true;
            Device::script("store.buy", "buy");
            player.tap("BuyButton");
            ASSERT_TRUE(player.waitUntil([] { return ChallengesService::ownsAll(Normal); }));
        },
        profile, EndOfRun::Killed);
    playOnMap(
        [](Player& player) {
            openScreen(player);
            // Owning all normal challenges is stored at once, so it survives the kill. It opens
            // none of the hard ones, which keep an offer of their own until the four days away
            // have ended it.
            EXPECT_EQ(stateOf(39), Unlocked);
            EXPECT_EQ(stateOf(0, Hard), Unavailable);
            EXPECT_FALSE(player.sees("ChallengeIAPContainer"));
            EXPECT_TRUE(ChallengesService::IsChallengeIAPAvailable(Hard));
            player.minimise(4 * 24 * 60 * 60);
            EXPECT_FALSE(ChallengesService::IsChallengeIAPAvailable(Hard));
            // Every normal challenge is owned, so only a hard one could still be bought, and those
            // count only once their tab is unlocked.
            pull("AllChallengesAvailable");
            EXPECT_FALSE(ChallengesService::AnyChallengeAffordable()) << "the hard ones are locked";
            pull("UnlockHardChallenges");
            EXPECT_TRUE(ChallengesService::AnyChallengeAffordable());
        },
        profile);
}

TEST(Challenges, AllThatAreDeliveredBeforeTheyAreLoadedAreOpenInThatVeryRun) {
    playOnMap([](Player& player) {
        // Unlike in the test above there is no second start: the grant has to show in the session
        // in which it arrives, and only for the hard challenges.
        Configs::Coilvane->UnlockAllHardChallenges->Grant();
        openScreen(player);
        EXPECT_EQ(stateOf(0, Hard), Unlocked);
        EXPECT_EQ(stateOf(39), Unavailable);
    });
}

TEST(Challenges, ADoubleTapOnTheirTabBuysNothing) {
    playOnMap([](Player& player) {
        saga::goHome(player, 20);
        player.wait(2);
        // The place is taken before the first tap, as the later ones are meant to land there on
        // whatever has opened in the meantime.
        const Vector2 tab = player.find("Challenges")->rect()->screenRect().center();
        for (int taps = 0; taps < 3; ++taps) {
            player.tap(tab);
            player.wait(0.1);
        }
        player.wait(2);
        EXPECT_FALSE(ChallengesService::ownsAll(Normal));
    });
}

// As when the advertisement of the button that gives up ends just then.
TEST(Challenges, OneThatIsLeftAsItsPopupOpensTakesThatAlong) {
    playOnMap([](Player& player) {
        openScreen(player);
        start(player, MovesRow);
        game().isLevelFailed(true);
        // Waits only until the popup exists as an entity and leaves in that moment, before it has
        // been shown. It must not appear over the list afterwards.
        ASSERT_TRUE(player.waitUntil([] { return game().GetGroup(GameMatcher::Modal()).count() > 0; }));
        ChallengeFlow::leave();
        awaitScreen(player);
        EXPECT_FALSE(player.sees("ChallengeFailPopup"));
    });
}

TEST(Lives, TimeAwayBecomesLives) {
    playOnMap([](Player& player) {
        saga::goHome(player, 20);
        // Minutes away, then the lives and the seconds on the timer that are expected on return.
        struct Case {
            int minutes, lives;
            float timer;
        };
        // Each case starts with 2 lives and 600 seconds to the next, and a further life takes
        // 1800. After 15 minutes, 900 seconds, one life has come and the timer starts again at
        // 1800 without counting the 300 left over. 41 minutes cover 600 + 1800 = 2400 seconds and
        // bring two, 71 cover 4200 and bring three. At 5 lives there is no timer, however long the
        // absence.
        for (const Case& each :
             {Case{5, 2, 300}, {15, 3, 1800}, {41, 4, 1800}, {71, 5, 0}, {100'000, 5, 0}}) {
            Lives::set(2);
            game().ReplaceLifeTimer(600);
            player.minimise(each.minutes * 60);
            player.wait(0.1);
            EXPECT_EQ(Lives::count(), each.lives) << each.minutes;
            EXPECT_NEAR(game().hasLifeTimer() ? game().lifeTimer().Value : 0, each.timer, 2) << each.minutes;
            EXPECT_EQ(NotificationService::Instance().IsEventScheduled(145), each.lives < 5);
            EXPECT_EQ(NotificationService::Instance().IsEventScheduled(140), each.lives < 4);
        }
        Lives::set(2);
        // The timer isn't shortened to 600 here, so the 2460 seconds hold one full 1800 and bring
        // one life, not two.
        player.closeLid(41 * 60);
        EXPECT_EQ(Lives::count(), 3) << "a laptop slept";
    });
}

TEST(Lives, TheyComeBackByVideoByPurchaseAndWhileTheGameIsClosed) {
    const Profile profile({"SagaMap"});
    playOnMap(
        [](Player& player) {
            Preferences::setText("Coilvane.CN.0", R"({"State":3})");
            Preferences::setInt(Lives::LifeKey, 0);
            openScreen(player);
            // Without a life the retry leads to the life store instead of the board. The video
            // gives one life, and the purchase adds five to it, beyond the usual 5.
            tap(player, card(0).RetryButton);
            player.wait(1);
            player.tap("GetButton");
            ASSERT_TRUE(player.waitUntil([] { return Lives::count() == 1; }, 30));
            player.wait(1);
            EXPECT_EQ(player.text("LifeLabel"), "1");
            Device::script("store.buy", "buy");
            player.tap("FillButton");
            ASSERT_TRUE(player.waitUntil([] { return Lives::count() == 6; }));
            player.wait(1);
            EXPECT_TRUE(player.sees("FullLabel"));
            EXPECT_FALSE(game().hasLifeTimer());
            // The short wait lets the timer start and be stored before the kill, as the next
            // session counts from it.
            Lives::set(1);
            player.wait(0.1);
        },
        profile, EndOfRun::Killed);
    playOnMap(
        [](Player& player) {
            // The clock is moved before the map loads. 65 minutes are 3900 seconds, which hold two
            // lives of 1800, so 1 becomes 3.
            Clock::source(std::make_shared<SteppedClock>(Clock::utcNow() + TimeSpan::ofMinutes(65)));
            saga::goHome(player, 20);
            EXPECT_EQ(Lives::count(), 3);

            GameSwitcherService::Instance().SwitchGame("");
            player.wait(2);
            // 31 minutes are just over one recharge and bring the fourth life, though the time
            // passed while Coilvane wasn't the active game.
            player.minimise(31 * 60);
            GameSwitcherService::Instance().SwitchGame("Coilvane");
            player.wait(3);
            EXPECT_EQ(Lives::count(), 4) << "and while another game is played";
            EXPECT_EQ(stateOf(0), Failed);
        },
        profile);
}
