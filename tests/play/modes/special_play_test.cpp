/*
 * Plays the bonus, boss and space levels through the interface, from the offer on the map to the
 * prize, and checks coins, progress and reports. Each session runs inside playOnMap, which first
 * switches off whatever would interrupt it. Tests that hand one profile to several runs check what
 * survives a kill. Map nodes count from one and SagaMapService::CurrentLevel() from zero, so a
 * player standing at node 21 has a current level of 20, and 21 once it is won.
 */
#include "components/coilvane.h"
#include "engine/base/preferences.h"
#include "engine/render/camera.h"
#include "features/economy/coins/level_currency.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/saga/saga_levels.h"
#include "features/modes/special_levels/special_level_tables.h"
#include "features/puzzle/snakes/dead_cause.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/settings/level_settings.h"
#include "features/shared/settings/plexen3d_config.h"
#include "play/map.h"
#include "play/tapping.h"
#include "ui/modal/opening_views.h"

using namespace results;

namespace {

constexpr int BonusNode = 11, BossNode = 21, SpaceNode = 31;

// Nothing else asks for the player, and the button pays instead of the bar.
void playOnMap(const std::function<void(Player&)>& session,
               const Profile& profile = Profile({"SagaMap", "SpecialLevels"}),
               EndOfRun end = EndOfRun::Quit) {
    // The settings are made again at the start of every run, before the session gets the player,
    // so a session can still override them.
    play(
        profile,
        [&](Player& player) {
            Configs::Level->MinLevelForAds = 1000;
            Configs::Coilvane->GoldenSnakeEnabled = false;
            Configs::Coilvane->InteractiveCoinMultiplierChallengeBossEnabled =
                Configs::Coilvane->InteractiveCoinMultiplierChallengeBonusEnabled = false;
            Configs::Plexen3D->InteractiveCoinMultiplierPlexen3DEnabled = false;
            session(player);
        },
        end);
}

// Works for nodes whose next level is announced by an offer, since it needs that offer's
// PlayButton. The last wait lets the level open before a caller counts snakes or changes limits.
void enter(Player& player, int node) {
    saga::goHome(player, node);
    saga::playNext(player);
    player.tap("PlayButton");
    player.wait(2);
}

// Expects a level that has just been won. A failed ASSERT leaves only this function, so callers
// wrap it in ASSERT_NO_FATAL_FAILURE to stop as well.
void takeThePrize(Player& player) {
    ASSERT_TRUE(player.seesWithin(8, "ContinueButton"));
    player.wait(2.5);
    player.tap("ContinueButton");
    ASSERT_TRUE(player.waitUntil(saga::isHome, 2.5)) << "as soon as the coins are there";
    player.wait(0.1);
    const auto place = [&] { return player.find("PlayLevelButton")->rect()->screenRect().center(); };
    // The button's place is taken right after the map appears and compared a second later, so a
    // late layout change would show.
    const Vector2 seen = place();
    player.wait(1);
    EXPECT_EQ(place(), seen) << "nothing slides under the finger";
}

// How it ended, and the number of its level.
std::string lastEnd() {
    const Json facts = lastReport("level_end");
    return format("{0} {1}", facts["result"].asText(), facts["level"].text());
}

// Going on is recognised by the failed flag being cleared, which may take as long as the video,
// hence the 30 seconds.
void watchVideo(Player& player, const char* button) {
    player.tap(button);
    ASSERT_TRUE(player.waitUntil([] { return !game().isLevelFailed(); }, 30));
    player.wait(1);
}

}  // namespace

TEST(SpecialPlay, EachKindIsWonByTappingAndPaysWhatItOffered) {
    Profile profile({"SagaMap", "SpecialLevels"});
    playOnMap(
        [](Player& player) {
            // Only the second rows are changed. The first boss and the first level in space must
            // pay from row 0, so a prize of 999 would mean the wrong row was read.
            Configs::BossLevels->Levels[1].Reward = Configs::Plexen3DLevels->Levels[1].Reward = 999;
            for (const int node : {BonusNode, BossNode, SpaceNode}) {
                SCOPED_TRACE(node);
                enter(player, node);
                const int before = coins();
                // The bonus prize is 5 coins for each snake, so the snakes have to be counted
                // before they are freed.
                const int prize = node == BonusNode ? 5 * snakesLeft() : node == BossNode ? 100 : 60;
                ASSERT_NO_FATAL_FAILURE(freeAllBut(player, 0));
                ASSERT_NO_FATAL_FAILURE(takeThePrize(player));
                EXPECT_EQ(coins(), before + prize);
                EXPECT_EQ(SagaMapService::CurrentLevel(), node);
                EXPECT_TRUE(player.sees("PlayLevelButton"));
            }
        },
        profile, EndOfRun::Killed);
    // The first run was killed and not quit, so the second one sees only what had been stored by
    // then. Each kind was won once, and the map stands behind the last of them.
    playOnMap(
        [](Player& player) {
            ASSERT_TRUE(player.seesWithin(10, "PlayLevelButton"));
            EXPECT_EQ(SagaMapService::CurrentLevel(), SpaceNode);
            EXPECT_EQ(LevelService::BonusPlayedLevels(), 1);
            EXPECT_EQ(LevelService::BossPlayedLevels(), 1);
            EXPECT_EQ(LevelService::Plexen3DPlayedLevels(), 1);
        },
        profile);
}

// Five runs share one profile, and each begins with the coins and progress the one before it left.
// The balance goes from 100 to 200 for the boss, to 100 for going on, back to 200, and to 50 after
// a revival for 150.
TEST(SpecialPlay, AKillKeepsAWinAndItsCoinsButPaysNothingForALoss) {
    Profile profile({"SagaMap", "SpecialLevels"});
    playOnMap(
        [](Player& player) {
            enter(player, BossNode);
            // The level is marked as won directly and the run is killed 0.05 s later, long before
            // the prize could be collected by hand.
            game().isLevelComplete(true);
            player.wait(0.05);
        },
        profile, EndOfRun::Killed);
    playOnMap(
        [](Player& player) {
            ASSERT_TRUE(player.seesWithin(10, "PlayLevelButton"));
            EXPECT_EQ(SagaMapService::CurrentLevel(), BossNode);
            EXPECT_EQ(LevelService::BossPlayedLevels(), 1);
            EXPECT_EQ(coins(), 200);
            enter(player, BonusNode);
            // One freed snake would be worth 5 coins in a win; after the loss the next run must
            // still find 200.
            freeASnake(player);
            lose(player);
        },
        profile, EndOfRun::Killed);
    playOnMap(
        [](Player& player) {
            ASSERT_TRUE(player.seesWithin(10, "PlayLevelButton"));
            EXPECT_EQ(SagaMapService::CurrentLevel() + 1, BonusNode);
            EXPECT_EQ(coins(), 200);
            enter(player, BossNode);
            lose(player);
            player.tap("RetryCoinsButton");
            // The price of 100 is already taken when the run is killed, which is the state the
            // next run has to repair.
            player.wait(0.5);
            EXPECT_EQ(coins(), 100);
        },
        profile, EndOfRun::Killed);
    playOnMap(
        [](Player& player) {
            ASSERT_TRUE(player.seesWithin(10, "PlayLevelButton"));
            EXPECT_EQ(coins(), 200) << "going on was cut short, so it is paid back";
            // The node after the boss is an ordinary level without an offer, so enter() can't be
            // used here.
            saga::goHome(player, BossNode + 1);
            saga::playNext(player);
            game().ReplaceSnakeDeadLost(DeadCause::Trap);
            lose(player);
            player.tap("ReviveButton");
            player.wait(1);
            EXPECT_EQ(coins(), 50);
            // Going home ends the level by choice. That settles the 150 coins, and the next run
            // must not pay them back.
            saga::goHome(player, BossNode + 1);
        },
        profile);
    playOnMap(
        [](Player& player) {
            ASSERT_TRUE(player.seesWithin(10, "PlayLevelButton"));
            EXPECT_EQ(coins(), 50) << "the player has left that level himself";
        },
        profile);
}

TEST(SpecialPlay, NoWayOutOfAnOfferOrALevelLeavesThePlayerWithoutTheMap) {
    playOnMap([](Player& player) {
        // The 1.5 seconds let popups and the change of screen finish before the map is judged.
        const auto isHomeAt = [&](int node) {
            player.wait(1.5);
            return saga::isHome() && player.sees("PlayLevelButton") &&
                   SagaMapService::CurrentLevel() + 1 == node;
        };
        for (const int node : {BonusNode, BossNode, SpaceNode}) {
            SCOPED_TRACE(node);
            enter(player, node);
            // Cancelling a level in progress keeps the node, while skipping its offer moves the
            // map on by one. Both are tried for each kind.
            player.tap("CancelButton");
            EXPECT_TRUE(isHomeAt(node));
            EXPECT_EQ(lastEnd(), "quit 1");
            saga::playNext(player);
            player.tap("SkipButton");
            EXPECT_TRUE(isHomeAt(node + 1));
        }
        EXPECT_FALSE(board().isPlexen3DEnabled());

        Configs::Coilvane->BossWithRewarded = true;
        // The video is scripted to fail, so PlayButton in enter() leads to a message instead of
        // the level, and OkButton must bring back the map at the same node.
        Device::script("rewarded.show", "fail");
        enter(player, BossNode);
        player.tap("OkButton");
        EXPECT_TRUE(isHomeAt(BossNode)) << "a video that can't be shown";

        Configs::Coilvane->BossWithRewarded = false;
        Configs::SagaMap->SagaMapContinuePlaying = true;
        // Index 21 is node 22, the one after the boss. Winning the boss leads straight to that
        // bonus offer, and skipping it leaves the player at node 23, which is BossNode + 2.
        Configs::SagaLevels->Levels[BossNode].Type = LevelTypeEnum::Bonus;
        enter(player, BossNode);
        saga::winAndContinue(player);
        player.tap("SkipButton");
        EXPECT_TRUE(isHomeAt(BossNode + 2)) << "declined right after a boss";

        Configs::Plexen3DLevels->Levels[0].LevelName = "99999";
        enter(player, SpaceNode);
        EXPECT_TRUE(isHomeAt(SpaceNode + 1)) << "a level without a file";
    });
}

TEST(SpecialPlay, ABossIsWonWithTheLastMoveOrLostByIt) {
    playOnMap([](Player& player) {
        enter(player, BossNode);
        // Two moves are fewer than the snakes on the board, so freeing two must lose the level.
        // Had the clock run during the wait, it would show 01:14.
        game().ReplaceBossMovesAndTime(2, 75.4f);
        player.wait(1);
        EXPECT_EQ(player.text("Time"), "01:15") << "the clock waits for the first move";
        freeASnake(player);
        freeASnake(player);
        EXPECT_TRUE(game().isLevelFailed());
        ASSERT_TRUE(player.seesWithin(3, "No moves left"));
        player.wait(3.5);
        // ContinueButton is tapped first to show that it is still ignored; if it answered, there
        // would be no coins button left to tap.
        player.tapBlindly("ContinueButton");
        player.tap("RetryCoinsButton");
        player.wait(1);
        EXPECT_EQ(reported("currency_spend"), "add_moves Boss 100 ") << "giving up doesn't answer yet";
        EXPECT_EQ(player.text("Moves"), toText(snakesLeft())) << "enough for all of them";

        // There are exactly as many moves as snakes. Once all are on their way, both limits are
        // cut to almost nothing, and the level must still end as won.
        game().ReplaceBossMovesAndTime(snakesLeft(), 500);
        freeAllBut(player, 0);
        game().ReplaceBossMovesAndTime(0, 0.01f);
        EXPECT_TRUE(player.waitUntil([] { return game().isLevelComplete(); }))
            << "the last snake is waited for";
        EXPECT_EQ(paidLevelNumber(), "1");
    });
}

TEST(SpecialPlay, GoingOnRevivesAndFillsUpWhateverWasLacking) {
    playOnMap([](Player& player) {
        // Kills a snake directly, without needing a propeller on the board, and then waits until
        // the buttons of the fail popup answer.
        const auto killASnake = [&] {
            SnakeService::GetRemainingSnakesGroup().GetEntities().front().snake().SnakeController->KillSnake(
                DeadCause::Propeller);
            ASSERT_TRUE(player.seesWithin(5, "RetryButton"));
            player.wait(2.5);
        };
        enter(player, BossNode);
        // Both limits are set low before the snake dies: 9 moves for 18 snakes, and almost no
        // time.
        game().ReplaceBossMovesAndTime(9, 0.05f);
        killASnake();
        EXPECT_EQ(player.text("Subtitle"), "Moves left: only 9 for 18 snakes.");
        watchVideo(player, "RetryButton");
        // The 9 moves stay as they were, while the 0.05 seconds have become 20.
        EXPECT_EQ(player.text("Moves") + " " + player.text("Time"), "9 00:20");
        EXPECT_EQ(SnakeService::GetDeadSnakes().count(), 0);
        // Freeing a snake shows that the board can really be played again after the revival.
        ASSERT_NO_FATAL_FAILURE(freeASnake(player));

        enter(player, SpaceNode);
        lose(player);
        watchVideo(player, "RetryButton");
        ASSERT_NO_FATAL_FAILURE(freeASnake(player));
        killASnake();
        player.wait(2);
        player.tap("ContinueButton");
        EXPECT_TRUE(player.waitUntil(saga::isHome));
        EXPECT_EQ(SagaMapService::CurrentLevel() + 1, SpaceNode);
        EXPECT_EQ(lastEnd(), "fail 1");
    });
}

TEST(SpecialPlay, ABonusLevelPaysOnceForWhatWasFreedInTime) {
    playOnMap([](Player& player) {
        enter(player, BonusNode);
        freeASnake(player);
        player.tap("CancelButton");
        // The multiplier bar that playOnMap turned off is wanted for this second try.
        Configs::Coilvane->InteractiveCoinMultiplierChallengeBonusEnabled = true;
        enter(player, BonusNode);
        EXPECT_EQ(player.text("Time") + " " + player.text("Coins"), "00:30 x0") << "nothing of the last try";

        // A snake is freed first because the clock waits for a move; without it the half second
        // would never run out.
        const auto runOut = [&] {
            freeASnake(player);
            game().ReplaceBonusTime(0.5f);
            ASSERT_TRUE(player.seesWithin(5, "+15 seconds"));
            player.wait(4);
        };
        freeASnake(player);
        runOut();
        watchVideo(player, "RetryButton");
        player.wait(2);
        EXPECT_EQ(player.text("Time"), "00:15") << "the clock waits for the next move";
        runOut();
        player.tap("CancelButton");
        player.tap("RetryButton");
        ASSERT_TRUE(player.waitUntil(saga::isHome, 5));
        // Three snakes were freed in this try, one before the first runOut and one in each, so 3 *
        // 5 = 15 coins join the 100 at the start. The snake of the cancelled try pays nothing.
        EXPECT_EQ(coins(), 115);
        EXPECT_EQ(SagaMapService::CurrentLevel(), BonusNode);
        EXPECT_EQ(LevelService::BonusPlayedLevels(), 0) << "the same one comes again";
    });
}

TEST(SpecialPlay, TheClockRestsUnderAPopupAndABonusLevelCanBeGivenUpThere) {
    playOnMap([](Player& player) {
        enter(player, BonusNode);
        freeASnake(player);
        CreateGamePopup(game(), "CoilvaneBonusLevelFailPopup");
        // The popup gets a moment to open before the time is read; from then on the value must not
        // change at all, so it is compared exactly.
        player.wait(0.1);
        const float seconds = game().bonusTime().Value;
        player.wait(4.5);
        EXPECT_EQ(game().bonusTime().Value, seconds);
        player.tap("ContinueButton");
        EXPECT_TRUE(player.seesWithin(2, "Level 11"));
        EXPECT_FALSE(game().hasBonusTime());
    });
}

TEST(SpecialPlay, TheFirstLevelInSpaceShowsHowToTurnIt) {
    playOnMap([](Player& player) {
        enter(player, SpaceNode);
        // A drag of 40 pixels is too short to count as turning the level, so the hint stays; the
        // 200 pixels below dismiss it.
        player.drag({400, 900}, {440, 900});
        player.wait(1);
        EXPECT_TRUE(player.sees("MovementTutorial"));
        player.drag({400, 900}, {600, 900});
        player.wait(1);
        EXPECT_FALSE(player.sees("MovementTutorial"));
    });
}

TEST(SpecialPlay, WithoutAMapTheyAreOfferedOnceBeforeTheirLevels) {
    playOnMap(
        [](Player& player) {
            // Starting at 3 with a step of 2, the offers come before levels 3 and 5. That is why
            // the test wins levels 2 and 4.
            Configs::Coilvane->BonusStartLevel = 3;
            Configs::Coilvane->BonusLevelCadence = 2;
            begin(player);
            goTo(player, 2);
            saga::winAndContinue(player);
            ASSERT_TRUE(player.sees("Bonus level!"));
            player.wait(1);
            player.tap("SkipButton");
            ASSERT_TRUE(player.seesWithin(2, "Level 3"));
            // Level 3 is started a second time after a loss, and its offer must not come back.
            lose(player);
            LevelService::StartCurrentLevel();
            player.wait(1);
            EXPECT_FALSE(player.sees("Bonus level!"));

            goTo(player, 4);
            win(player);
            LevelService::StartNextLevel();
            player.wait(1.2);
            // This tap comes while the offer is still too new to answer. If it counted, the offer
            // would be gone when it is looked for below.
            player.tapBlindly("PlayButton");
            player.wait(0.8);
            EXPECT_TRUE(player.sees("Bonus level!")) << "its buttons don't answer at once";
            player.tap("PlayButton");
            ASSERT_TRUE(player.seesWithin(2, "Bonus level 0"));
            EXPECT_EQ(lastReport("level_start")["previous_result"].asText(), "complete");
            player.wait(1);
            player.tap("CancelButton");
            EXPECT_TRUE(player.seesWithin(2, "Level 5"));
        },
        Profile({"SpecialLevels"}));
}

TEST(SpecialPlay, AStartMayLeadStraightIntoOne) {
    playOnMap([](Player& player) {
        // All of this has to be set before the first level opens, so it stands ahead of the first
        // wait.
        Configs::SagaMap->SagaMapContinueIgnorePopup = Configs::SagaMap->SagaMapContinuePlaying = true;
        Configs::SagaMap->SagaMainMenuMinLevel = 1;
        // Indices 0 and 2 are levels 1 and 3: the game starts in a boss, and winning the ordinary
        // level 2 leads into the next one without the map.
        Configs::SagaLevels->Levels[0].Type = Configs::SagaLevels->Levels[2].Type = LevelTypeEnum::Boss;
        Preferences::setInt("Coilvane.Boss.PlayedLevels", -7);
        ASSERT_TRUE(player.seesWithin(10, "Boss level"));
        saga::winAndContinue(player);
        ASSERT_TRUE(saga::isHome()) << "the first sight of the map";
        saga::playNext(player);
        saga::winAndContinue(player);
        EXPECT_EQ(LevelService::CurrentLevelType(), LevelKind::Boss);
        // One boss has been won by now, so 1 means that counting began at 0 and not at the planted
        // -7.
        EXPECT_EQ(LevelService::CurrentLevel(), 1);
    });
}
