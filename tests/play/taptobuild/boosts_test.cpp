/*
 * Buys and uses boosts, upgrades and special crates through the buttons and taps of a running
 * game, then checks balances, timers and entities. Each test comes in through enterWith, which
 * fixes the board, the level and 100 gems, so later sums start from there. Prices and durations
 * that a test depends on are mostly set in the configuration first. skipSeconds moves the clock
 * without playing the time, and a wait of about a second after it lets the game notice. Leaving
 * and entering again, or a second run with the same profile, shows what was stored.
 */
#include "play/taptobuild/shopper.h"
#include "taptobuild/boosts/generic_boosts.h"
#include "taptobuild/boosts/level_boosts.h"
#include "taptobuild/crates/purchased_crates.h"
#include "taptobuild/progress/quests.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/upgrades/upgrades.h"

using namespace building;
using M = TapToBuildMatcher;

static int count(const Matcher<TapToBuildEntity>& kind) { return mode().GetGroup(kind).count(); }

// Where they have been discovered, so that no popup comes between.
static void enterWith(Player& player, int level, OnCells<BoardObjectData> objects) {
    // The map gets its objects before entering, because the board is built from it. The gems are
    // set last, after the popups, so that rewards for discoveries don't change the 100.
    plainBoard().BoardObjects = std::move(objects);
    enter(player, level);
    player.wait(2);
    closeModals(player);
    setBalance(Currency::HardCurrency, 100);
}

TEST(BuildingBoosts, TheSpeedUpShortensWhatIsUnderWayAndOutlastsAVisit) {
    play(Profile(), [](Player& player) {
        enterWith(player, 8, {{"wood_4", {0, 0}}});
        TapToBuildEntity& house = *at({0, 0});
        // The timer is set with the popup already open and read right after the tap, so that next
        // to no time of its own passes in between. The result is the number of seconds still to go
        // after the purchase.
        const auto buyWithDueIn = [&](int seconds) {
            press(player, "SpeedUpButton");
            house.ReplaceIdleTimer(TotalSeconds(), TotalSeconds() + seconds, 0);
            player.tap("PurchaseButton");
            const std::int64_t due = house.idleTimer().NextCollectable - TotalSeconds();
            player.wait(0.5);
            return due;
        };
        // Each purchase halves what is left at that moment, 100 to 50 and then 50 to 25, even
        // while the first boost is still running.
        EXPECT_NEAR(buyWithDueIn(100), 50, 1);
        EXPECT_NEAR(buyWithDueIn(50), 25, 1);
        EXPECT_EQ(gems(), 70);

        leave(player);
        enter(player);
        ASSERT_TRUE(mode().hasActivateIdleSpeedBoost());
        EXPECT_EQ(mode().activateIdleSpeedBoost().End - mode().activateIdleSpeedBoost().Start, 600);
        skipSeconds(600);
        player.wait(1.1);
        EXPECT_FALSE(mode().hasActivateIdleSpeedBoost());
    });
}

TEST(BuildingBoosts, WorkersAreFreeOnceAndWalkHomeAtTheEnd) {
    play(Profile(), [](Player& player) {
        Configs::TapToBuildRewardedVideos->ActivateWorkersDuration = 600;
        enterWith(player, 7, {{"worker", {0, 0}}, {"worker", {5, 0}}});
        press(player, "WorkersButton");
        EXPECT_FALSE(player.sees("PurchaseButton"));
        press(player, "FreeButton");
        EXPECT_EQ(count(M::ActivatedWorker()), 2);

        press(player, "WorkersButton");
        EXPECT_FALSE(player.sees("FreeButton"));
        press(player, "BoostButton");
        sitThroughVideo(player);
        const auto length = [] {
            return mode().activateWorkersBoost().End - mode().activateWorkersBoost().Start;
        };
        // The free 600 seconds and the 600 of the video add up; the next video can add nothing.
        EXPECT_EQ(length(), 1200);

        press(player, "WorkersButton");
        press(player, "BoostButton");
        sitThroughVideo(player);
        EXPECT_EQ(length(), 1200) << "videos end at the longest time";
        mode().ReplaceBoostDurationMultiplier(1.25f);
        press(player, "PurchaseButton");
        // A purchase isn't held to the limit for videos: 600 * 1.25 = 750 seconds come on top of
        // the 1200.
        EXPECT_EQ(length(), 1950);

        press(player, "WorkersButton");
        skipSeconds(1000);
        player.wait(0.1);
        // Of 1950 seconds 950 are left, which is 15 minutes and 50 seconds. Only the minutes are
        // compared, so the seconds that pass during the test don't matter.
        EXPECT_EQ(player.text("ProgressBarParent").substr(0, 4), " 15m") << "the phone slept meanwhile";
        closeModals(player);
        skipSeconds(950);
        // The time is up, but the workers still have to get home, so their count may take a few
        // seconds to reach 0.
        EXPECT_TRUE(player.waitUntil([] { return count(M::ActivatedWorker()) == 0; }, 4));
        EXPECT_FALSE(storedBoost("Booster.ActivateWorkers"));
    });
}

TEST(BuildingBoosts, WorkersOfferThemselvesAfterEvolutionsWithTheFirstTickets) {
    play(Profile(), [](Player& player) {
        Configs::TapToBuildRewardedVideos->ActivateWorkerOfferInitialFrequency = 2;
        enterWith(player, 8, {{"worker", {0, 0}}});
        settings().TicketFeatureUnlockLevel = 8;
        // The flag makes each of these count as an evolution, and two are what the frequency above
        // asks for.
        for (const Vector2Int cell : {Vector2Int{1, 1}, {3, 1}}) put("wood_2", cell).isEvolved(true);
        player.wait(1);
        press(player, "ConfirmButton");
        ASSERT_TRUE(player.sees("ActivateWorkersPopup"));
        // Without free activations left the popup has to offer the ticket; the wait lets it change
        // while it is open.
        mode().ReplaceFreeWorkerActivations(0);
        player.wait(1.1);
        press(player, "TicketButton");
        EXPECT_EQ(tickets(), 2);
        EXPECT_TRUE(mode().hasActivateWorkersBoost());
    });
}

TEST(BuildingBoosts, TheCoinBoostOffersItselfToThePoorAndPaysOnce) {
    play(Profile(), [](Player& player) {
        IGenericBoostConfig& coinRain = *Configs::TapToBuildGenericBoosters->Boosters[0];
        coinRain.DurationSeconds = 600;
        coinRain.TriggerCountForOfferInitial = 3;
        enterWith(player, 6, {});
        EXPECT_FALSE(isEntryShown(player, "GenericBoostButton"));
        // Three times the balance drops to a low value, and three triggers are needed. The check
        // at the start of each turn shows that the first two didn't bring the offer.
        for (const int coinsLeft : {50, 40, 30}) {
            EXPECT_FALSE(player.sees("Coin rain"));
            setBalance(Currency::SoftCurrency, coinsLeft);
            player.wait(1.1);
        }
        ASSERT_TRUE(player.sees("Coin rain"));
        player.tap("PurchaseButton");
        leave(player);
        enter(player);
        EXPECT_EQ(count(M::TapToBuildGenericBoostActive()), 1);
        // The 600 coins are added to the 30 that were left, once, although the player went out
        // right after the purchase and came back.
        EXPECT_EQ(coins(), 630);
        EXPECT_EQ(gems(), 90);
    });
}

TEST(BuildingBoosts, ChanceBoostsTakeTurnsAndRaiseTheirOwnChance) {
    play(Profile(), [](Player& player) {
        settings().TicketFeatureEnabled = false;
        enterWith(player, 17, {});
        EXPECT_FALSE(isEntryShown(player, "GenericBoostButton")) << "there is no chance to raise yet";
        // These two upgrades provide the chances that the boosts can raise, so from here on there
        // is something to offer.
        for (const UpgradeType type : {UpgradeType::CityHall, UpgradeType::Warehouse})
            setUpgradeLevel(type, 1);
        std::set<std::string> shown;
        // Three turns for two boosts: the set keeps each name once, so it shows that both have had
        // a turn and that no third one joins them.
        for (int turn = 0; turn < 3; ++turn) {
            skipSeconds(120);
            player.wait(1.1);
            shown.insert(player.find("GenericBoostButton")->below("Icon")->get<Picture>()->sprite()->name());
        }
        EXPECT_THAT(shown, testing::ElementsAre("boost_higher_spawn", "boost_xp"));

        pull("OfferXpBooster");
        player.wait(0.7);
        press(player, "PurchaseButton");
        EXPECT_TRUE(player.sees("Boost active!"));
        const IGenericBoostConfig& xpBoost = *Configs::TapToBuildGenericBoosters->Boosters[1];
        EXPECT_TRUE(xpBoost.Available());
        mode().ReplacePlayerLevel(int(Configs::TapToBuild->LevelXpThresholds.size()));
        EXPECT_FALSE(xpBoost.Available()) << "where no experience is earned";
        // The experience boost doubles its own chance and leaves the other as it was. After 300
        // seconds it is back at 0.1.
        EXPECT_FLOAT_EQ(boostedXpMultiplierChance(0.1f), 0.2f);
        EXPECT_FLOAT_EQ(boostedHigherLevelSpawnChance(0.1f), 0.1f);
        skipSeconds(300);
        player.wait(1.1);
        EXPECT_FLOAT_EQ(boostedXpMultiplierChance(0.1f), 0.1f);
    });
}

TEST(BuildingBoosts, ThoseOfABoardAreBoughtOnceAndCountAtEachVisit) {
    Profile profile;
    const auto chance = [] {
        return GetEntityWithDoubleStackChance(mode(), "wood_1")->doubleStackChance().Chance;
    };
    play(
        profile,
        [&](Player& player) {
            enterWith(player, 4, {});
            // The first boost costs 300 and leaves 1499, one less than the 1500 of the second.
            setBalance(Currency::SoftCurrency, 1799);
            press(player, "StoreButton");
            pressIn(player, "Meadow1.DoubleStack", "BuyButton");
            EXPECT_FALSE(player.sees("Meadow1.DoubleStack"));
            EXPECT_FLOAT_EQ(chance(), 0.2f);
            pressIn(player, "Meadow1.Coins", "BuyButton");
            EXPECT_EQ(coins(), 1499) << "one coin short";
            setBalance(Currency::SoftCurrency, 1500);
            player.wait(0.1);
            pressIn(player, "Meadow1.Coins", "BuyButton");

            press(player, "OffersTab");
            EXPECT_TRUE(player.sees("GemPacks"));
            EXPECT_FALSE(player.sees("TapToBuildBoostsPage"));
        },
        EndOfRun::Killed);
    play(profile, [&](Player& player) {
        enterWith(player, 4, {});
        EXPECT_EQ(coins(), 0);
        EXPECT_FLOAT_EQ(chance(), 0.2f);
        EXPECT_FLOAT_EQ(mode().softCurrencyMultiplier().Value, 0.5f);

        leave(player);
        // Forgetting the purchase puts the boost back among those not yet bought, so it is the
        // version and not an earlier purchase that keeps it from being affordable with 10000
        // coins.
        PlayerPrefs::DeleteKey("Boosts.Meadow1.Coins");
        Configs::TapToBuildBalancingTest->Version = 1;  // which doesn't sell it
        enter(player);
        setBalance(Currency::SoftCurrency, 10000);
        player.wait(0.1);
        EXPECT_FALSE(GetEntityWithTemporaryUpgrade(mode(), "Meadow1.Coins")->isAffordable());
        ResetTemporaryUpgrades();
        EXPECT_EQ(count(M::DoubleStackChance()), 0);
        EXPECT_EQ(mode().softCurrencyMultiplier().Value, 0);
    });
}

TEST(BuildingBoosts, ThoseThatCantHelpAnyMoreAreNotSoldButKept) {
    play(Profile(), [](Player& player) {
        enterWith(player, 5, {});
        setBalance(Currency::SoftCurrency, 10000);
        // Gives the keys of the boosts on sale without the board's name in front, in alphabetical
        // order. It opens and closes the store itself, so no window may be open when it is called.
        const auto sold = [&] {
            std::set<std::string> keys;
            press(player, "StoreButton");
            press(player, "BoostsTab");
            for (const auto& boost : boardMap().Boosts) {
                if (player.sees(boost->SaveKey))
                    keys.insert(boost->SaveKey.substr(boardMap().SaveKey.size()));
            }
            closeModals(player);
            return keys;
        };
        EXPECT_THAT(sold(), testing::ElementsAre(".Coins", ".DoubleStack", ".Finds", ".FreeCopy", ".Xp"));
        press(player, "StoreButton");
        pressIn(player, "Meadow1.DoubleStack", "BuyButton");
        closeModals(player);

        mode().ReplacePlayerLevel(6);  // from which no crate holds single logs
        player.wait(0.5);
        EXPECT_THAT(sold(), testing::ElementsAre(".Coins", ".FreeCopy", ".Xp"));
        EXPECT_FALSE(GetEntityWithTemporaryUpgrade(mode(), "Meadow1.Finds")->isAffordable());
        // The double stack is no longer of use at this level, but what has been paid for stays in
        // force.
        EXPECT_TRUE(GetEntityWithDoubleStackChance(mode(), "wood_1"));

        setOrderStatus(*orderOfLoadedBoard(), OrderStatus::Active);
        player.wait(0.5);
        EXPECT_THAT(sold(), testing::ElementsAre(".Coins", ".FreeCopy")) << "no more experience is earned";
    });
}

// The next boost moves up, an upgrade goes on with its next level, and a pack stays there for more.
TEST(BuildingBoosts, AFingerThatGoesOnTappingInTheStoreBuysOneThing) {
    play(Profile(), [](Player& player) {
        enterWith(player, 4, {});
        press(player, "StoreButton");
        struct Case {
            const char *tab, *cell, *button;
            std::int64_t coins, gems;  // that are spent
        };
        // Each case starts from 10000 coins and 100 gems. The pack is paid for with 20 gems and
        // brings 1000 coins, hence the minus sign.
        for (const Case& each : {Case{"BoostsTab", "Meadow1.DoubleStack", "BuyButton", 300, 0},
                                 Case{"UpgradesTab", "StoreTierCell", "BuyButton", 200, 0},
                                 Case{"UpgradesTab", "Marketing - Lvl. 1", "BuyButton", 0, 10},
                                 Case{"OffersTab", "coins_small", "Button", -1000, 20}}) {
            SCOPED_TRACE(each.tab);
            setBalance(Currency::SoftCurrency, 10000);
            setBalance(Currency::HardCurrency, 100);
            press(player, each.tab);
            // The name may belong to something inside the cell, so the loop climbs until it
            // reaches an object that also contains the button.
            const SceneObject* cell = player.find(each.cell);
            while (!cell->below(each.button)) cell = cell->parent();
            cell->getAbove<ScrollArea>()->show(*cell->rect());
            // The spot is fixed before the purchase. Nine more taps at 0.3 seconds hit whatever
            // has moved there since, and none of them may buy.
            const Vector2 finger = cell->below(each.button)->rect()->screenRect().center();
            player.tap(finger);
            for (int taps = 0; taps < 9; ++taps) {
                player.wait(0.3);
                player.tapBlindly(finger);
            }
            EXPECT_EQ(10000 - coins(), each.coins);
            EXPECT_EQ(100 - gems(), each.gems);
        }
    });
}

TEST(BuildingCrates, AVideoCrateIsFreeAndItsTimeStandsStillWhileThePlayerDecides) {
    play(Profile(), [](Player& player) {
        enterWith(player, 5, {});
        mode().ReplacePremiumCrateCounter(1);
        for (int presses = 0; presses < 3; ++presses) {
            tapSpawnButton(player);
            player.wait(0.3);
        }
        const Vector2Int cell{4, CrateRow};
        ASSERT_EQ(idAt(cell), "crate_video_meadow");
        EXPECT_EQ(coins(), 480);
        const auto secondsLeft = [&] { return at(cell)->premiumCrate().ExpirationTime - TotalSeconds(); };
        // Taps that follow each other after 0.3 seconds don't start the video. Once the finger has
        // rested for 0.6 seconds, the next one does.
        for (int taps = 0; taps < 3; ++taps) {
            tap(player, cell);
            player.wait(0.3);
        }
        EXPECT_FALSE(AdMediation::onScreen()) << "the finger goes on tapping crates";
        player.wait(0.3);

        at(cell)->ReplacePremiumCrate(TotalSeconds() + 20);
        Device::script("rewarded.show", "skip", 1);
        tap(player, cell);
        player.wait(0.5);
        // Longer than the 20 seconds that the crate has left. It survives because its time stands
        // still during the video, even though that is skipped and earns nothing.
        skipSeconds(30);
        sitThroughVideo(player);
        ASSERT_TRUE(at(cell));
        EXPECT_NEAR(secondsLeft(), 19, 1);

        setBalance(Currency::Ticket, 2);
        tap(player, cell);
        player.wait(0.7);
        skipSeconds(100);
        player.wait(1.1);
        player.pressBack();
        player.wait(0.7);
        ASSERT_TRUE(at(cell));
        EXPECT_NEAR(secondsLeft(), 18, 2);

        tap(player, cell);
        player.wait(0.7);
        press(player, "TicketButton");
        EXPECT_EQ(tickets(), 1);
        EXPECT_FALSE(at(cell)->hasPremiumCrate());
        EXPECT_FALSE(player.sees("PremiumCrateUi"));
        const int items = int(at(cell)->lootData().Value->size());
        EXPECT_EQ(at(cell)->stackSize().Value, items - 1) << "the first one jumps out";
        closeModals(player);
        tap(player, cell);
        EXPECT_EQ(at(cell)->stackSize().Value, items - 2);
    });
}

TEST(BuildingCrates, APurchasedCrateWaitsForItsPopupAndOpensForGems) {
    play(Profile(), [](Player& player) {
        enterWith(player, 11, {{"crate_wood", {0, 0}}});
        const auto bringOne = [&]() -> TapToBuildEntity* {
            // The special crate is due next, so one of the two taps brings it and takes no item.
            // The stack therefore shrinks by one and not by two.
            mode().ReplaceSpawnsUntilIapCrate(1);
            const int items = at({0, 0})->stackSize().Value;
            for (int taps = 0; taps < 2; ++taps) {
                tap(player, {0, 0});
                player.wait(1.5);
                closeModals(player);
            }
            EXPECT_EQ(at({0, 0})->stackSize().Value, items - 1);
            return mode().GetGroup(M::IapCrate()).GetSingleEntity();
        };
        ASSERT_TRUE(bringOne());
        const auto cellOfCrate = [] {
            return mode().GetGroup(M::IapCrate()).GetSingleEntity()->boardPosition().Value;
        };
        tap(player, cellOfCrate());
        player.wait(0.7);
        // As long as the popup is open the crate stays, however late it gets. It goes when the
        // player closes the popup without buying.
        skipSeconds(200);
        player.wait(1.1);
        EXPECT_EQ(count(M::IapCrate()), 1);
        player.pressBack();
        player.wait(0.5);
        EXPECT_EQ(count(M::IapCrate()), 0);

        ASSERT_TRUE(bringOne());
        // Remembered before the purchase, because afterwards the crate is no longer an IapCrate
        // and couldn't be found as one.
        const Vector2Int cell = cellOfCrate();
        // The price is 15: with 14 gems the button leads to the gem packs, which the next turn
        // closes first, and with 15 it buys and leaves 0.
        for (const int gemsInHand : {14, 15}) {
            closeModals(player);
            setBalance(Currency::HardCurrency, gemsInHand);
            tap(player, cell);
            player.wait(0.7);
            press(player, "BuyButton");
            EXPECT_EQ(player.sees("GemPacks"), gemsInHand == 14);
        }
        EXPECT_EQ(gems(), 0);
        leave(player);
        enter(player);
        EXPECT_EQ(idAt(cell), "crate_premium_meadow");
        EXPECT_EQ(count(M::IapCrate()), 0);
    });
}
