/*
 * Plays the ends of levels through their popups: what a win pays, what going on after a loss
 * costs, and what restarting, quitting, hints and skips do. The tests go to a level, force its
 * state through the game entity, tap like a player, and then compare the purse, the texts on the
 * screen and the reported events. A new profile starts with 100 coins, on which the sums rest.
 * Where something has to survive a closed or killed game, several runs share one profile, and the
 * later ones look at what was saved.
 */
#include "components/audio.h"
#include "components/coilvane.h"
#include "engine/render/camera.h"
#include "engine/scene/template.h"
#include "features/economy/coins/bonus_currency_view.h"
#include "features/economy/coins/level_currency.h"
#include "features/modes/special_levels/special_levels.h"
#include "features/puzzle/snakes/dead_cause.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/level_meta_data.h"
#include "features/shared/settings/level_lives_settings.h"
#include "framework/config/remote_config.h"
#include "framework/saving/user_data.h"
#include "play/map.h"
#include "play/tapping.h"
#include "ui/views/zunder_view.h"

using namespace results;

TEST(WonLevel, IsPaidOnceHoweverOftenThePlayerTaps) {
    play(Profile(), [](Player& player) {
        begin(player);
        goTo(player, 10);
        win(player);
        EXPECT_FALSE(player.sees("X2Button"));
        // Compares places on the screen and not names, as the way on is a different button once a
        // video is offered.
        const auto placeOf = [&](const char* button) {
            return player.find(button)->rect()->screenRect().center();
        };
        const Vector2 place = placeOf("ContinueButton");
        goTo(player, 11);
        win(player);
        EXPECT_LT(length(placeOf("PlainContinueButton") - place), 2)
            << "a video takes the place of the way on";
        EXPECT_EQ(player.text("Prize"), "25");

        // The first video is broken off. The purse must still hold its 100 coins, and the popup
        // must still offer the button for the second try.
        Device::script("rewarded.show", "skip");
        player.tap("X2Button");
        player.wait(8);
        EXPECT_EQ(coins(), 100);

        player.tap("X2Button");
        // Taps the way on whenever it is in sight while the doubled prize is on its way. Only one
        // payment may come of it: 100 coins and twice 25 make 150, with a single report of 50.
        player.waitUntil([&] {
            if (player.sees("PlainContinueButton")) player.tap("PlainContinueButton");
            return LevelService::CompletedLevels() > 10;
        });
        player.wait(5);
        EXPECT_EQ(player.text("Coins"), "150");
        EXPECT_EQ(reported("currency_receive"), "level_end main 50 11");
        EXPECT_TRUE(player.sees("Level 12"));
    });
}

// The game is closed once with the popup untouched and once half a second after its button was
// tapped. Both must end at 125 coins, the 100 of the start and one prize of 25, and with level 10
// completed.
TEST(WonLevel, IsPaidOnceWhenTheGameIsClosedOverItsPopup) {
    for (const bool hasCollected : {false, true}) {
        Profile profile;
        play(profile, [&](Player& player) {
            begin(player);
            goTo(player, 10);
            win(player);
            if (hasCollected) player.tap("ContinueButton");
            player.wait(0.5);
        });
        play(profile, [](Player& player) {
            begin(player);
            EXPECT_EQ(LevelService::CompletedLevels(), 10);
            EXPECT_EQ(coins(), 125);
        });
    }
}

// The store is opened while the popup of the win is due. The back key must close only the store,
// after which the popup is there again and the win isn't lost.
TEST(WonLevel, LeavesTheBackKeyToTheStoreThatHidesItsPopup) {
    play(Profile(), [](Player& player) {
        begin(player);
        goTo(player, 10);
        game().isLevelComplete(true);
        player.tap("Coins");
        player.wait(3);
        ASSERT_TRUE(player.sees("StoreMainScreen"));
        player.pressBack();
        player.wait(1);
        EXPECT_FALSE(player.sees("StoreMainScreen"));
        EXPECT_TRUE(player.sees("Level 10 complete"));
    });
}

TEST(Purse, CountsToTheLastCoin) {
    play(Profile(), [](Player& player) {
        begin(player);
        // 16,777,217 is the first whole number that a float can't hold. With the 100 coins of the
        // start the sum is odd too, so a display that counted in floats would be off by one.
        CollectCurrencyAt(16'777'217, {540, 960});
        player.wait(2);
        EXPECT_EQ(player.text("Coins"), "16 777 317");
        // Added to a purse that is already full of coins, this would overflow. The balance must
        // stop at the largest 32-bit number instead of turning negative.
        CollectCurrency(std::numeric_limits<std::int32_t>::max());
        player.wait(0.6);
        EXPECT_EQ(player.text("Coins"), "2 147 483 647");
    });
}

// The first coin lands between 0.5 and 0.7 seconds after the start, and the last one a second
// later. If later coins rang again, the source would still be playing after one length of the
// sound.
TEST(Purse, RingsOnceForAllCoinsOfAFlight) {
    play(Profile(), [](Player& player) {
        begin(player);
        const SoundSource& effects = *audio().gameAudioSource().Value;
        CollectCurrencyAt(100, {540, 960});
        player.wait(0.5);
        EXPECT_FALSE(effects.isPlaying()) << "they are on their way";
        player.wait(0.2);
        EXPECT_TRUE(effects.isPlaying());
        player.wait(AssetLibrary::load<SoundAsset>("coins")->length());
        EXPECT_FALSE(effects.isPlaying()) << "the last one comes a second after the first";
    });
}

TEST(LostLevel, GoesOnAtARisingPriceOrLeadsToTheStore) {
    play(Profile(), [](Player& player) {
        begin(player);
        goTo(player, 11);
        // Makes 1000 coins with the 100 of the start. The four revives cost 100, 200, 300 and 300,
        // which leaves exactly 100 for the first revive from a lack of time.
        CurrencyService::AddGoldCurrency(900);
        for (const int price : {100, 200, 300, 300}) {
            const int before = coins();
            game().ReplaceLevelMoves(0);
            lose(player);
            ASSERT_TRUE(player.sees("Out of Moves!"));
            EXPECT_TRUE(player.sees(std::to_string(price)));
            // Tapped twice on purpose: the price may be taken only once.
            player.tap("ReviveButton");
            player.tap("ReviveButton");
            player.wait(1);
            EXPECT_EQ(coins(), before - price);
            EXPECT_EQ(player.text("Moves"), price == 100 ? "8" : "5") << "enough for those that are left";
            // Four snakes stay, so that the later revives have a known board. The 5 moves that
            // they give are enough for these four.
            freeAllBut(player, 4);
        }
        EXPECT_EQ(reported("currency_spend"), "add_moves Normal 300 ");

        // Both limits are at zero, and the popup names the time. The revive then has to give moves
        // as well as the 30 seconds.
        game().ReplaceLevelMoves(0);
        game().ReplaceLevelTime(0);
        lose(player);
        ASSERT_TRUE(player.sees("Time Out!"));
        player.tap("ReviveButton");
        player.wait(1);
        EXPECT_EQ(coins(), 0) << "another reason begins at its own price";
        EXPECT_EQ(game().levelTime().Value, 30);
        EXPECT_EQ(player.text("Moves"), "4") << "or the level would be lost again at once";

        // The purse is empty by now, so the button leads to the store, and the level stays lost
        // beneath it.
        game().ReplaceLevelMoves(0);
        lose(player);
        player.tap("ReviveButton");
        EXPECT_TRUE(player.seesWithin(1, "StoreMainScreen"));
        EXPECT_TRUE(game().isLevelFailed());
    });
}

// What the kill has cut short is paid already. A revival has no use on a new board.
TEST(LostLevel, KeepsWhatWasPaidForGoingOnWhenTheGameIsKilled) {
    // For moves the purchase is carried over: level 11 has 12 moves, and the 8 that were bought
    // make 20. For a revival after a dead snake the price of 150 comes back instead, and the level
    // begins with its usual 12.
    const struct {
        const char* what;
        void (*lack)();
        const char* moves;
        int coins;
        const char* report;
    } cases[] = {
        {"moves", [] { game().ReplaceLevelMoves(0); }, "20", 0, ""},
        {"a revival", [] { game().ReplaceSnakeDeadLost(DeadCause::Trap); }, "12", 150, "refund  150 "}};
    for (const auto& loss : cases) {
        SCOPED_TRACE(loss.what);
        Profile profile;
        play(
            profile,
            [&](Player& player) {
                begin(player);
                goTo(player, 11);
                // Empties the purse and puts in just the price, so that a balance of 0 proves the
                // payment before the kill.
                CurrencyService::TryTakeGoldCurrency(coins());
                CurrencyService::AddGoldCurrency(loss.coins > 0 ? loss.coins : 100);
                loss.lack();
                lose(player);
                player.tap("ReviveButton");
                player.wait(1);
                EXPECT_EQ(coins(), 0);
            },
            EndOfRun::Killed);
        // The first start after the kill settles what was paid. The second must find nothing more
        // to settle: no report, and the usual 12 moves.
        for (const bool isAnew : {true, false}) {
            play(profile, [&](Player& player) {
                begin(player);
                EXPECT_EQ(coins(), loss.coins);
                EXPECT_EQ(reported("currency_receive"), isAnew ? loss.report : "");
                EXPECT_EQ(player.text("Moves"), isAnew ? loss.moves : "12");
                goTo(player, 11);
                EXPECT_EQ(player.text("Moves"), "12") << "that try is over";
            });
        }
    }
}

// Two payments are cut short in turn, one in a level of the map and one for a boss. The third run
// finds the 100 coins of the boss returned, while the moves bought on the map still wait for their
// level.
TEST(LostLevel, WhatWasPaidForWaitsWhateverIsPaidForInAnotherMode) {
    const Profile profile({"SagaMap"});
    const auto loseAndPay = [](Player& player, const char* button) {
        lose(player);
        player.tap(button);
        player.wait(1);
    };
    play(
        profile,
        [&](Player& player) {
            saga::goHome(player, 12);
            saga::playNext(player);
            game().ReplaceLevelMoves(0);
            loseAndPay(player, "ReviveButton");
            EXPECT_EQ(coins(), 0);
        },
        EndOfRun::Killed);
    play(
        profile,
        [&](Player& player) {
            ASSERT_TRUE(player.waitUntil(saga::isHome));
            // The first payment has emptied the purse. Exactly 100 is put in, so that the refund
            // in the last run can be told from anything else.
            setCoins(100);
            LevelService::StartBossLevel();
            player.wait(2);
            loseAndPay(player, "RetryCoinsButton");
            EXPECT_EQ(coins(), 0);
        },
        EndOfRun::Killed);
    play(profile, [&](Player& player) {
        ASSERT_TRUE(player.waitUntil(saga::isHome));
        player.wait(1);
        EXPECT_EQ(coins(), 100);
        saga::playNext(player);
        // The first start of level 12 includes the bought moves. The second start gives the plain
        // number, which must be smaller, so the test needs neither number.
        const std::int32_t withMore = game().levelMoves().Value;
        saga::goHome(player, 12);
        saga::playNext(player);
        EXPECT_GT(withMore, game().levelMoves().Value);
    });
}

TEST(LostLevel, APlainPopupSellsWhatRanOut) {
    play(Profile(), [](Player& player) {
        begin(player);
        // The popup's settings have to be in place before the level starts, as the number of lives
        // is read right after it.
        switchLimitsOff();
        Configs::LevelLives->LevelLivesEnabled = true;
        goTo(player, 11);
        const int lives = game().levelLives().Value;

        game().ReplaceLevelLives(0);
        lose(player);
        ASSERT_TRUE(player.sees("No lives left"));
        player.tap("CoinsButton");
        player.tap("CoinsButton");
        player.wait(1);
        // The purchase restores three lives, but no more than the level began with.
        EXPECT_EQ(game().levelLives().Value, std::min(lives, 3));
        EXPECT_EQ(reported("currency_spend"), "lives Normal 100 ");

        game().ReplaceLevelMoves(0);
        lose(player);
        ASSERT_TRUE(player.sees("No moves left"));
        // The lives were the first purchase, at 100, so the moves are offered at the second price
        // although something else has run out.
        EXPECT_TRUE(player.sees("200"));
        player.tap("+1 move");
        ASSERT_TRUE(player.waitUntil([] { return !game().isLevelFailed(); }));
        EXPECT_EQ(game().levelMoves().Value, 1);

        player.wait(1);
        // This loss comes without a dead snake, and starting again from it must count as a new try
        // and not as a revive.
        lose(player);
        EXPECT_FALSE(player.sees("RvButton")) << "no snake has died";
        player.tap("Try again");
        EXPECT_TRUE(player.waitUntil([] { return !game().isLevelFailed(); }));
        EXPECT_EQ(game().revivesUsed().Value, 0);
    });
}

TEST(UndecidedLevel, IsBegunAnewOrLeft) {
    play(Profile(), [](Player& player) {
        // The result is a copy, read anew at each call, so a check sees the counts of that moment
        // and not those of an earlier level.
        const auto tries = [] { return *game().currentLevelMetaData().Data; };
        const auto choose = [&](const char* inMenu, const char* inPopup) {
            // With a single move left, a higher number afterwards proves that a new board was set
            // up, and that the tap didn't just close a menu.
            game().ReplaceLevelMoves(1);
            for (const char* button : {"Pause", inMenu, inPopup}) {
                player.tap(button);
                player.wait(1);
            }
            EXPECT_GT(game().levelMoves().Value, 1);
        };
        begin(player);
        goTo(player, 11);
        // The button beside the board restarts without a popup and counts as a retry, just like
        // the way through the menu below. Leaving for the menu counts as a fail instead.
        player.tap("Restart");
        player.wait(3);
        EXPECT_EQ(tries().Retries, 1);

        choose("Retry", "TryAgainButton");
        EXPECT_EQ(tries().Retries, 2);
        EXPECT_FALSE(player.sees("PlayButton"));

        choose("Quit", "QuitButton");
        EXPECT_EQ(tries().Fails, 1);
        EXPECT_TRUE(player.sees("PlayButton"));

        player.tap("Quit");
        player.wait(1);
        player.tap("QuitButton");
        EXPECT_EQ(tries().Fails, 1) << "behind the menu none has begun";
    });
}

TEST(UndecidedLevel, StaysWonWhenItsLastSnakeLeavesBeforeItsRestart) {
    play(Profile(), [](Player& player) {
        // Both delays are lowered to 1 before the game begins, so that an advertisement can be due
        // as early as this restart.
        RemoteConfig::GetInstance().Init(
            R"({"data": {"keys": ["oskeln_ads_first_interstitial_delay",
            "oskeln_ads_interstitial_display_interval"], "values": ["1", "1"]}})");
        begin(player);
        goTo(player, 12);
        player.tap("Restart");
        // The win comes right after the tap on the restart. The popup must still appear, and five
        // seconds later no late restart may have taken the win away.
        game().isLevelComplete(true);
        EXPECT_TRUE(player.seesWithin(15, "Level 12 complete"));
        player.wait(5);
        EXPECT_TRUE(game().isLevelComplete());
    });
}

// The hint outlives a closed game: in the second run its button is there but doesn't respond, as
// the hint is already on. A broken-off video skips nothing. The finished one completes the level,
// clears a loss that came in between, and the saved hint goes once level 7 has begun.
TEST(Help, AHintLastsUntilTheLevelIsSkipped) {
    Profile profile;
    play(profile, [](Player& player) {
        begin(player);
        goTo(player, 6);
        EXPECT_FALSE(player.sees("HintButton")) << "not on the first try";
        // Going to the same level again makes this the second try, on which the button appears.
        goTo(player, 6);
        player.tap("HintButton");
        EXPECT_TRUE(player.waitUntil([] { return game().hasLevelHint(); }));
        player.wait(1);
    });
    play(profile, [](Player& player) {
        begin(player);
        ASSERT_TRUE(player.sees("HintButton"));
        EXPECT_FALSE(player.find("HintButton")->get<UiButtonBase>()->RespondsToInteraction());
        player.tap("SkipButton");
        player.wait(1);
        Device::script("rewarded.show", "skip");
        player.tap("Skip");
        player.wait(8);
        EXPECT_FALSE(game().isLevelComplete());

        game().isLevelFailed(true);  // by a snake that was still on its way
        player.tap("Skip");
        ASSERT_TRUE(player.seesWithin(10, "Level 6 complete"));
        EXPECT_FALSE(game().isLevelFailed());
        EXPECT_EQ(game().levelEndResult().Value, "skip");
        player.wait(1.5);
        player.tap("ContinueButton");
        ASSERT_TRUE(player.seesWithin(10, "Level 7"));
        player.wait(0.1);
        EXPECT_FALSE(UserData::Instance().HasKey("Game.Level.Hint"));
    });
}

// Once the last snake has been freed the level is as good as won. Taps on hint and skip in that
// moment must open nothing, and the win must come by itself.
TEST(Help, IsNoWayOutOfALevelWhoseLastSnakeIsLeaving) {
    play(Profile(), [](Player& player) {
        begin(player);
        goTo(player, 14);
        // The second visit brings the help buttons, as in the test before.
        goTo(player, 14);
        ASSERT_NO_FATAL_FAILURE(freeAllBut(player, 0));
        for (const char* button : {"HintButton", "SkipButton"}) player.tap(button);
        EXPECT_FALSE(player.sees("LevelHintPopup") || player.sees("SkipLevelPopup"));
        EXPECT_TRUE(player.seesWithin(10, "Level 14 complete"));
    });
}

TEST(Help, AHintLeadsThroughALevelWithoutAWastedMove) {
    play(Profile(), [](Player& player) {
        begin(player);
        goTo(player, 14);
        goTo(player, 14);
        board().areSnakeWingsReady(true);  // they cost no move
        // One snake is gone when the hint is asked for, so the popup has to say that the level
        // begins anew. The snakes are counted after that restart, which is why the whole board is
        // in the sum.
        ASSERT_NO_FATAL_FAILURE(freeASnake(player));
        player.tap("HintButton");
        player.wait(1);
        EXPECT_THAT(player.text("Text"), testing::HasSubstr("begins anew"));
        player.tap("Hint");
        ASSERT_TRUE(player.waitUntil([] { return game().hasLevelHint(); }));
        player.wait(2);
        // The group follows the hints as they change, so one reference serves for the whole loop.
        // After a tap, the count returns to 1 when the next snake is marked.
        const auto& hinted = board().GetGroup(CoilvaneMatcher::SnakeHintOn());
        const std::size_t snakes = SnakeService::GetRemainingSnakesGroup().count();
        for (std::size_t i = 0; i < snakes; ++i) {
            ASSERT_TRUE(player.waitUntil([&] { return hinted.count() == 1; })) << "after " << i;
            // The head's place in the world is turned into a point on the screen, so this is a
            // real tap on the snake. One move per snake means that no hint pointed at a blocked
            // one.
            const Vector3 head =
                hinted.GetSingleEntity()->snake().SnakeController->HeadTransform().position();
            player.tap(game().camera().Value->worldToScreen(head).xy());
        }
        EXPECT_TRUE(player.seesWithin(10, "Level 14 complete"));
        EXPECT_EQ(game().movesUsed().Value, std::int32_t(snakes));
    });
}

// With 20 coins from the level, the claimed bonus pays 60 and the untouched panel pays the plain
// 20 by itself. Neither may pay both.
TEST(BonusPanel, PaysTheBonusOrElseTheLevelsCoins) {
    play(Profile(), [](Player& player) {
        begin(player);
        goTo(player, 5);
        for (const bool isClaimed : {false, true}) {
            game().ReplaceLevelEndCurrency(20);
            const int before = coins();
            // Built from its template in every round, set up before it is shown and destroyed
            // afterwards. The purse is compared after that, so a payment made at the very end is
            // counted too.
            BonusCurrencyView& panel =
                TemplateOf<BonusCurrencyView>(AssetLibrary::load<Template>("BonusCurrencyPanel"))
                    .instantiate(&game().gameCanvasEntity()->view().Value->object());
            panel.Setup();
            panel.ShowAnimation();
            player.wait(1);
            if (isClaimed) player.tap("BonusButton");
            player.wait(8);
            panel.object().destroy();
            player.wait(0.1);
            EXPECT_EQ(coins() - before, isClaimed ? 60 : 20);
        }
    });
}
