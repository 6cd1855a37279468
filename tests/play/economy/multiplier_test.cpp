/*
 * Wins levels and catches golden snakes, and counts the coins that come out when a multiplier
 * takes part: the moving bar on the result screen, the doubling that is bought for good, and its
 * upgrade. A test usually begins on a new profile with 100 coins, changes the settings it needs,
 * goes to a level, wins it and taps its way on. The coins are then read from the game, the screen
 * or the saved data, and some tests also read the report of the payment. Runs that end killed
 * check that the reward was saved before the player had left its screen.
 */
#include "components/coilvane.h"
#include "engine/platform/phone.h"
#include "engine/render/camera.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/economy/coin_multiplier/multiplier_offers.h"
#include "features/economy/coins/level_currency.h"
#include "features/flow/level/level_progress.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "framework/saving/user_data.h"
#include "play/kept.h"

using namespace results;
using testing::ElementsAreArray;

// Makes the least and the greatest pay the same, so that the sums in the tests are exact. It also
// switches the limits off.
static void payForLevels(int coins) {
    switchLimitsOff();
    Configs::LevelCurrency->CurrencyFromLevelCompleteMin =
        Configs::LevelCurrency->CurrencyFromLevelCompleteMax = coins;
}

static void stopAt(Player& player, const std::string& caption) {
    // Waits for the caption to go away before waiting for it to come, so the tap falls at the
    // beginning of its turn. If it were already showing, it might change just before the tap.
    ASSERT_TRUE(player.waitUntil([&] { return player.text("RvButton") != caption; }));
    ASSERT_TRUE(player.seesWithin(3, caption));
    player.tap("RvButton");
}

TEST(Multipliers, RoundUpToWholeCoins) {
    // 25 times 1.5 is 37.5 and becomes 38.
    EXPECT_EQ(multipliedCoins(25, 1.5f), 38);
    // 1.1f is slightly more than 1.1, so rounding up the exact product would give 12; the tiny
    // excess must not cost a coin.
    EXPECT_EQ(multipliedCoins(10, 1.1f), 11);
    // Four thousand million don't fit into 32 bits, so the result stops at the greatest number
    // that does.
    EXPECT_EQ(multipliedCoins(2'000'000'000, 2), std::numeric_limits<std::int32_t>::max());
}

TEST(Multipliers, ThatMakeNoSenseGiveWayToTheGamesOwn) {
    play(Profile(), [](Player& player) {
        begin(player);
        // A pointer to the member, so that the same setting can be both read through multipliersOf
        // and overwritten in the loop.
        constexpr auto Setting = &ScriptableCoilvaneConfig::CoinMultiplierUpgradedValues;
        // Copied before the loop overwrites the setting, to have the game's own numbers to compare
        // with.
        const std::vector<float> own = *multipliersOf(Setting, 4);
        // Commas and semicolons both separate, and empty parts are skipped. A wrong count, a part
        // that is no number or a negative one rejects the whole list, not just that part.
        const std::pair<const char*, std::vector<float>> cases[] = {{"1,2;3,,5", {1, 2, 3, 5}},
                                                                    {"1.5, 2;;3,4", {1.5f, 2, 3, 4}},
                                                                    {"2,3,4", own},
                                                                    {"2,x,4,5", own},
                                                                    {"2,-3,4,5", own},
                                                                    {"", own}};
        for (const auto& [text, numbers] : cases) {
            *Configs::Coilvane.*Setting = text;
            EXPECT_THAT(*multipliersOf(Setting, 4), ElementsAreArray(numbers)) << text;
        }
    });
}

TEST(MultiplierBar, PaysThePieceOnWhichItWasStopped) {
    play(Profile(), [](Player& player) {
        begin(player);
        payForLevels(25);
        game().ReplaceInteractiveCoinMultiplierMultipliers(
            std::make_shared<std::vector<float>>(std::vector{1.5f, 2.f, 3.f, 5.f}));
        goTo(player, 8);
        win(player);
        EXPECT_FALSE(player.sees("Bar")) << "too early in the game";
        player.tap("ContinueButton");
        ASSERT_TRUE(player.seesWithin(10, "Level 9"));
        // The 100 of the start and the plain 25 of level 8.
        EXPECT_EQ(coins(), 125);

        win(player);
        EXPECT_FALSE(player.sees("ContinueButton"));
        // Seeing x5 and then x1 catches the moment when the bar starts over. A quarter of a second
        // more leads to the middle of a piece, and as each lasts half a second, every check in the
        // loop falls in the middle too.
        ASSERT_TRUE(player.seesWithin(3, "Get x5"));
        ASSERT_TRUE(player.seesWithin(3, "Get x1"));
        player.wait(0.25);
        // After the last piece the bar jumps back to the first instead of running backwards. The
        // first one multiplies by 1.5, though its caption says x1.
        for (const char* caption : {"Get x1", "Get x2", "Get x3", "Get x5", "Get x1"}) {
            EXPECT_EQ(player.text("RvButton"), caption);
            player.wait(0.5);
        }
        Device::script("rewarded.show", "skip");
        stopAt(player, "Get x5");
        player.wait(8);
        // A skipped video pays nothing, not even the plain reward, and the bar can be stopped
        // again.
        EXPECT_EQ(coins(), 125);

        stopAt(player, "Get x1");
        player.tap("CancelButton");
        ASSERT_TRUE(player.seesWithin(15, "Level 10"));
        // 25 times 1.5 makes 38, on top of the 125.
        EXPECT_EQ(player.text("Coins"), "163");
        EXPECT_EQ(reported("currency_receive"), "level_end_multiplier main 38 9");

        win(player);
        player.tap("CancelButton");
        player.tap("CancelButton");
        ASSERT_TRUE(player.seesWithin(15, "Level 11"));
        // Without a video level 10 pays its plain 25: 163 + 25 = 188.
        EXPECT_EQ(player.text("Coins"), "188");
        EXPECT_EQ(reported("currency_receive"), "level_end main 25 10");
        // Both stops on level 9 count, also the one whose video was skipped; declining on level 10
        // doesn't.
        EXPECT_EQ(UserData::Instance().GetInt("InteractiveCoinMultiplier.InteractionCount"), 2);
    });
}

TEST(CoinMultiplier, IsOfferedWhenTheRewardIsPaidAndDoublesTheNext) {
    play(Profile(), [](Player& player) {
        // Offline from the start, so the store has no price to offer.
        Phone::network(PhoneNetwork::None);
        begin(player);
        Configs::Coilvane->CoinMultiplierLevelOffer = 12;
        goTo(player, 13);
        win(player);
        player.tap("PlainContinueButton");
        ASSERT_TRUE(player.seesWithin(15, "Level 14")) << "nothing is offered that can't be paid";
        Phone::network(PhoneNetwork::Local);
        // Time for the store to open by itself after the network is back.
        player.wait(3.2);
        // Back to 100, since the win without a network has been paid already.
        setCoins(100);
        goTo(player, 13);
        win(player);
        EXPECT_FALSE(player.seesWithin(6, "CoinMultiplierOfferPopup")) << "nothing covers a reward";
        player.tap("PlainContinueButton");
        ASSERT_TRUE(player.seesWithin(4, "DOUBLE the coins from every level, forever!"));
        // The reward of this level is paid before the offer appears, so buying now can only double
        // later ones.
        EXPECT_EQ(coins(), 125);
        player.wait(1);
        Device::script("store.buy", "cancel");
        player.tap("$3.99");
        player.wait(2);
        EXPECT_FALSE(game().isCoinMultiplierEnabled());
        // A cancelled purchase leaves the offer open, and the same button can be tapped again.
        player.tap("$3.99");
        ASSERT_TRUE(player.seesWithin(15, "Level 14"));
        win(player);
        EXPECT_EQ(player.text("Prize"), "80") << "twice the 40 of a hard level";
    });
}

TEST(CoinMultiplier, DeliveredOverAResultDoublesThatVeryReward) {
    for (const bool hasBar : {true, false}) {
        Profile profile;
        const auto buy = [&](Player& player) {
            begin(player);
            // The pay is 25 in both rounds; what makes the difference is that payForLevels also
            // switches the limits off, and with that the bar appears.
            if (hasBar) payForLevels(25);
            goTo(player, 12);
            win(player);
            // Grants directly, without the store, while the result is on the screen. The prize
            // there has to change from 25 to 50.
            Configs::Coilvane->CoinMultiplayerProduct->Grant();
            player.wait(0.5);
            EXPECT_EQ(player.text("Prize"), hasBar ? "+50" : "50");
            player.tap(hasBar ? "CancelButton" : "PlainContinueButton");
            player.wait(0.1);
            EXPECT_EQ(coins(), 150);
        };
        // Killed right after the payment; the next run must still know that the doubling was
        // bought.
        play(profile, buy, EndOfRun::Killed);
        play(profile, [](Player& player) {
            begin(player);
            EXPECT_EQ(CoinMultiplier::Apply(25), 50);
        });
    }
}

TEST(CoinMultiplier, IsOfferedAgainAndNeverTogetherWithItsUpgrade) {
    play(Profile(), [](Player& player) {
        begin(player);
        ScriptableCoilvaneConfig& config = *Configs::Coilvane;
        config.CoinMultiplierLevelOffer = 3;
        config.LevelsForRecurrentOffer = 2;
        config.RecurrentOfferTimesLimit = 2;
        config.CoinMultiplierUpgradeMinLevel = 2;
        config.CoinMultiplierUpgradeInteractionsRequired = 0;
        std::string offers;
        for (int level = 2; level <= 11; ++level) {
            goTo(player, level);
            win(player);
            player.tap(player.sees("PlainContinueButton") ? "PlainContinueButton" : "ContinueButton");
            player.wait(3);
            // One letter for each level from 2 to 11, with the upgrade looked for first.
            offers += player.sees("CoinMultiplierUpgradePopup") ? 'U'
                      : player.sees("CoinMultiplierOfferPopup") ? 'M'
                                                                : '-';
            // Closes the offer without buying, as a purchase would end the series.
            if (player.sees("PurchaseButton")) player.pressBack();
        }
        // Level 3 goes to the upgrade, so the multiplier has its first turn on level 4. It comes
        // back on levels 7 and 9, which uses up the two repeats allowed, and stays away after
        // that.
        EXPECT_EQ(offers, "-UM--M-M--");
    });
}

TEST(CoinMultiplier, IsNotOfferedAfterAnotherLevel) {
    play(Profile(), [](Player& player) {
        begin(player);
        Configs::Coilvane->CoinMultiplierLevelOffer = 12;
        goTo(player, 12);
        game().isLevelComplete(true);
        player.wait(0.1);
        // Leaves level 12 before its result was dealt with. The offer it had earned must not turn
        // up after the next win.
        LevelService::StartNextLevel();
        player.wait(1);
        win(player);
        player.tap("PlainContinueButton");
        EXPECT_FALSE(player.seesWithin(6, "CoinMultiplierOfferPopup"));
    });
}

TEST(CoinMultiplier, ItsOfferRunsOutAlsoWhileTheGameIsClosed) {
    // Of 2.5 days left, one day away leaves 1.5, shown as "1d"; three days leave nothing, and the
    // label is empty. The -1 stands for a leaving time that can't be read, which takes nothing
    // off: "2d".
    const std::pair<double, const char*> cases[] = {{1, "1d"}, {3, ""}, {-1, "2d"}};
    for (const auto& each : cases) {
        Profile profile;
        play(profile, [daysAway = each.first](Player& player) {
            begin(player);
            goTo(player, 30);
            game().isCoinPopUpOffered(true);
            // Dates the leaving back instead of letting the time pass.
            const DateTime then = Clock::now() - TimeSpan::ofSeconds(daysAway * offerDay());
            UserData::Instance().SetFloat("CoinMultiplierOfferTimeOut", 2.5f * offerDay());
            UserData::Instance().SetString("DateTimeWhenLeaveApp",
                                           daysAway < 0 ? "unreadable" : toText(then, "MM/dd/yyyy HH:mm:ss"));
            Configs::Coilvane->CanCoinMultiplierOfferExpire = false;  // or it would save its own
        });
        play(profile, [left = each.second](Player& player) {
            begin(player);
            player.tap("Pause");
            player.wait(1);
            EXPECT_EQ(player.text("TimeOutLabel").substr(0, 2), left);
        });
    }
}

TEST(CoinMultiplier, NeverMakesARewardAPrice) {
    play(Profile(), [](Player& player) {
        begin(player);
        // A negative reward becomes 0, so no coins are taken away.
        EXPECT_EQ(CoinMultiplier::Apply(-25), 0);
        game().isCoinMultiplierEnabled(true);
        // Factors of 0 and below are ignored and the plain 25 is paid.
        for (const auto& [factor, coins] : {std::pair(3, 75), std::pair(0, 25), std::pair(-2, 25)}) {
            Configs::Coilvane->CoinMultiplierFactor = factor;
            EXPECT_EQ(CoinMultiplier::Apply(25), coins) << factor;
        }
    });
}

TEST(MultiplierUpgrade, RaisesTheNumbersOfTheBarThatIsOpen) {
    play(Profile(), [](Player& player) {
        // Set before the game begins. The first piece is higher than that of the upgrade and the
        // other three are lower.
        Configs::Coilvane->InteractiveCoinMultiplierMultipliers = "7,3,4,5";
        begin(player);
        payForLevels(25);
        goTo(player, 12);
        win(player);
        Configs::Coilvane->CoinMultiplayerUpgradeProduct->Grant();
        // Each piece keeps the higher of its two numbers: 7,3,4,5 with the upgrade's 3,5,6,10
        // makes 7,5,6,10.
        ASSERT_TRUE(player.seesWithin(3, "Get x6"));
        EXPECT_TRUE(player.seesWithin(3, "Get x7")) << "the upgrade has a 3 there";
        stopAt(player, "Get x10");
        // 25 times 10 on top of the 100.
        EXPECT_TRUE(player.waitUntil([] { return coins() == 350; }));
    });
}

TEST(MultiplierUpgrade, IsNotSoldWhereItBringsNothing) {
    // One piece that gains is enough for a sale: of 4,5,6,7 only the last would rise, to 10. The
    // second list equals the upgrade, and the other two don't have four numbers.
    for (const auto& [usual, isForSale] :
         {std::pair("4,5,6,7", true), {"3,5,6,10", false}, {"2,3,4", false}, {"12", false}}) {
        play(Profile(), [&](Player& player) {
            Configs::Coilvane->InteractiveCoinMultiplierMultipliers = usual;
            begin(player);
            EXPECT_EQ(CoinMultiplierUpgradeService::isForSale(), isForSale) << usual;
            Configs::Coilvane->CoinMultiplayerUpgradeProduct->Grant();  // again, as his progress was lost
            EXPECT_FALSE(CoinMultiplierUpgradeService::isForSale());
        });
    }
}

TEST(GoldenSnake, IsPaidForWhileTheLevelWaits) {
    play(Profile(), [](Player& player) {
        begin(player);
        goTo(player, 12);
        board().isGoldenSnakeCollected(true);
        ASSERT_TRUE(player.seesWithin(1, "You caught the golden snake!"));
        player.wait(2);
        // The 50 for the snake are saved as soon as it is caught, before the player has chosen
        // anything.
        EXPECT_EQ(Kept().coins(), "150");
        stopAt(player, "Get x3");
        ASSERT_TRUE(player.seesWithin(15, "Level 12"));
        // Three times 50 is 150, of which 50 were paid already, so 100 are added. The report below
        // names the whole 150.
        EXPECT_EQ(Kept().coins(), "250");
        EXPECT_EQ(reported("currency_receive"), "golden_snake_multiplier  150 12");

        player.wait(1);
        board().isGoldenSnakeCollected(true);
        player.wait(2.5);
        player.tap("CancelButton");
        ASSERT_TRUE(player.seesWithin(15, "Level 12"));
        // Declining adds nothing to the 50 paid at the catch: 250 + 50 = 300.
        EXPECT_EQ(player.text("Coins"), "300");
    });
}

TEST(GoldenSnake, IsPaidAndReportedAtTheNextStartIfTheGameIsKilledOverIt) {
    const Profile profile;
    const auto catchIt = [](Player& player) {
        begin(player);
        board().isGoldenSnakeCollected(true);
        player.wait(2);
    };
    // Killed while the choice is still open: the coins are saved by then, and the report is made
    // up for by the next run.
    play(profile, catchIt, EndOfRun::Killed);
    play(profile, [](Player& player) {
        begin(player);
        EXPECT_EQ(coins(), 150);
        EXPECT_EQ(reported("currency_receive"), "golden_snake  50 ");
    });
}

TEST(GoldenSnake, AsTheLastOneIsWorthItsLevel) {
    play(Profile(), [](Player& player) {
        begin(player);
        goTo(player, 2);
        // An amount unlike the other payment of this level, so the sum at the end shows that each
        // of them was paid once.
        Configs::LevelCurrency->CurrencyFromLevelCompleteMin =
            Configs::LevelCurrency->CurrencyFromLevelCompleteMax = 7;
        const auto tapAFreeOne = [&] {
            const auto snakes = SnakeService::GetRemainingSnakesGroup().GetEntities();
            for (CoilvaneEntity& entity : snakes) {
                SnakeController& snake = *entity.snake().SnakeController;
                // Tapping a snake whose way is blocked wouldn't bring the level nearer to its end.
                if (!snake.canLeave()) continue;
                // Only the last snake on the board turns golden, so catching it also completes the
                // level.
                if (snakes.size() == 1) snake.turnGolden();
                return player.tap(
                    game().camera().Value->worldToScreen(snake.HeadTransform().position()).xy());
            }
        };
        // Four seconds after each tap let the snake leave before the next is chosen. The limit of
        // 20 ends the loop if the level never completes.
        for (int taps = 0; taps < 20 && !game().isLevelComplete(); ++taps, player.wait(4)) tapAFreeOne();
        ASSERT_TRUE(player.seesWithin(10, "You caught the golden snake!"));
        EXPECT_FALSE(player.sees("ContinueButton")) << "the win waits";
        player.wait(2.5);
        // The result of the level appears only after the golden snake's own question is closed.
        player.tap("CancelButton");
        ASSERT_TRUE(player.seesWithin(10, "ContinueButton"));
        player.wait(2);
        player.tap("ContinueButton");
        ASSERT_TRUE(player.seesWithin(15, "Level 3"));
        EXPECT_EQ(coins(), 100 + 25 + 7);
    });
}
