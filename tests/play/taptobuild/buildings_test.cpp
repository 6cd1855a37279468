/*
 * Plays through what earns or works in the building mode without constant tapping: idle buildings,
 * earnings of an absence, the camp, store upgrades and workers. The tests change the configs,
 * enter the mode, put objects straight onto the board, then move the clock or press buttons and
 * compare balances, labels and entities. Where two runs share one Profile, the second checks what
 * the first has stored, often after the first was ended as killed, without leaving the mode.
 * Configs that the second run depends on are set again before it enters.
 */
#include "device/device.h"
#include "engine/scene/world.h"
#include "framework/config/framework_configs.h"
#include "play/taptobuild/shopper.h"
#include "taptobuild/camps/camps.h"
#include "taptobuild/idle/offline_earnings.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/progress/experts.h"
#include "taptobuild/progress/quests.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/upgrades/upgrade_views.h"
#include "taptobuild/upgrades/upgrades.h"
#include "taptobuild/workers/workers.h"

using namespace building;
using M = TapToBuildMatcher;

// Lays the given JSON over the idle config of wood_6, the building most of these tests use. The
// result of the search is dereferenced at once, so wood_6 has to be among the idle objects. Call
// it before entering.
static void giveLevels(const char* levels) {
    auto& buildings = Configs::TapToBuildBoardObject->IdleObjects;
    read(*std::ranges::find(buildings, "wood_6", &IdleObjectConfig::ObjectId), Json::parse(levels));
}

static void skip(Player& player, double seconds) {
    // The jump alone runs no frames; the wait after it lets the mode notice the new time. So a
    // little more than the given seconds passes in all.
    skipSeconds(seconds);
    player.wait(0.6);
}

TEST(IdleBuildings, PayOnceHoweverLongTheyWereDue) {
    play(Profile(), [](Player& player) {
        giveLevels(R"({"Levels": [{"Interval": 60, "Reward": "10", "Cost": "0"}]})");
        boardMap().Idle.IdleRewardMultiplier = 1.5f;
        enterToShop(player);
        put("wood_6", {2, 2});
        player.wait(0.1);
        // Ten intervals of 60 seconds fit into 600, yet the balance may rise by a single payout,
        // from 500 to 514.
        skip(player, 600);
        EXPECT_EQ(coins(), 514);
        EXPECT_TRUE(player.sees("+14"));
        // With the waits this is still under 60 seconds after the payout, so nothing may be due.
        // The 6 seconds skipped further down carry it over the interval.
        skip(player, 55);
        EXPECT_EQ(coins(), 514);
        // The expected 24 fits bonuses that are added up: 14 x (1 + 0.5 + 0.25) = 24.5, cut to 24.
        // Multiplied with each other they would give 26.25.
        mode().ReplaceSoftCurrencyMultiplier(0.5f);
        mode().ReplaceExpertSoftCurrencyMultiplier(0.25f);
        mode().ReplaceActivateIdleSpeedBoost(TotalSeconds(), TotalSeconds() + 600);
        skip(player, 6);
        EXPECT_EQ(coins(), 514 + 24);
        const IdleTimerComponent& timer = at({2, 2})->idleTimer();
        // While the speed boost runs, the next interval is half of the configured 60 seconds.
        EXPECT_EQ(timer.NextCollectable - timer.Value, 30);
    });
}

TEST(IdleBuildings, AreUpgradedInTheirBubbleAndKeepTheirLevelWhenMoved) {
    Profile profile;
    const auto begin = [](Player& player) {
        // Each entry holds the price of the step to the next one: 200 leads from the first to the
        // second, 400 to the third. The intervals are long, so that no payout disturbs the coins
        // counted below.
        giveLevels(R"({"Levels": [{"Interval": 600, "Reward": "10", "Cost": "200"},
                                  {"Interval": 500, "Reward": "20", "Cost": "400", "Star": true},
                                  {"Interval": 400, "Reward": "30", "Cost": "0"}]})");
        enterToShop(player);
    };
    play(
        profile,
        [&](Player& player) {
            begin(player);
            put("wood_5", {0, 1});
            put("wood_5", {5, 1});
            // The tapping goes on at the pace of a merge. Taps that come right after the building
            // has appeared must not open its bubble; only the separate taps further down may.
            for (int taps = 0; taps < 6; ++taps) {
                tap(player, {0, 1});
                player.wait(0.3);
            }
            EXPECT_EQ(idAt({0, 1}), "wood_6");
            player.wait(1);
            closeModals(player);
            EXPECT_FALSE(player.sees("UpgradeButton")) << "the finger went on merging";
            // Fixes the gems after the merging, so that the reward for the starred second level is
            // the only difference the check below can see.
            setBalance(Currency::HardCurrency, 10);
            for (int taps = 0; taps < 2; ++taps) {
                tap(player, {0, 1});
                player.wait(0.2);
            }
            player.wait(0.2);
            press(player, "UpgradeButton");
            EXPECT_TRUE(player.sees("Level 2"));
            EXPECT_EQ(gems(), 10 + settings().IdleUpgradeHcReward);
            // 500 coins less 200 leave 300, and the next step costs 400. The press must change
            // nothing.
            press(player, "UpgradeButton");
            EXPECT_EQ(coins(), 300) << "the second one is too dear";
            drag(player, {0, 1}, {4, 0});
            player.wait(1);
            EXPECT_FALSE(player.sees("UpgradeButton"));
        },
        EndOfRun::Killed);
    play(profile, [&](Player& player) {
        begin(player);
        ASSERT_TRUE(at({4, 0}));
        // The stored level counts from 0, so 1 is what the bubble called "Level 2". Finding it at
        // the new cell shows that both the upgrade and the move were stored without leaving the
        // mode.
        EXPECT_EQ(at({4, 0})->idleTimer().Level, 1);
        EXPECT_EQ(coins(), 300);
    });
}

TEST(OfflineEarnings, AreCappedDoubledByAVideoAndPaidOnce) {
    Profile profile;
    const auto begin = [](Player& player) {
        giveLevels(R"({"Levels": [{"Interval": 60, "Reward": "10", "Cost": "0"}]})");
        // The reference building brings 10 coins a minute, which makes the offers below easy to
        // work out. The two caps limit coins and minutes separately.
        Configs::TapToBuildOfflineEarning->ReferenceObjectId = "wood_6";
        Configs::TapToBuildOfflineEarning->GoldCap = 1500;
        Configs::TapToBuildOfflineEarning->MaxOfflinePayoutMinutes = 120;
        enterToShop(player);
    };
    play(
        profile,
        [&](Player& player) {
            begin(player);
            put("wood_4", {0, 0});
            put("tree_6", {1, 0});
            player.wait(0.1);
            // Leaves the mode, lets the time pass and enters again. The absence is either a mere
            // jump of the clock within the session or a stay in the background. Returns the
            // offered amount, or "" if no offer is expected on the screen.
            const auto returnAfter = [&](double minutes, bool inNewSession) {
                leave(player);
                if (inNewSession)
                    player.minimise(minutes * 60);
                else
                    skipSeconds(minutes * 60);
                begin(player);
                return player.text("CurrencyAmount");
            };
            // Time away from the mode doesn't count while the session goes on, and four minutes in
            // the background are too short for an offer. Neither is added to the next absence: 30
            // minutes at 20 coins give exactly 600.
            EXPECT_EQ(returnAfter(30, false), "");
            EXPECT_EQ(returnAfter(4, true), "");
            EXPECT_EQ(returnAfter(30, true), "600");
            press(player, "CollectButton");
            // 100 minutes would bring 2000 coins, so the cap of 1500 applies, while the 120
            // minutes aren't reached yet. The two caps are thus told apart.
            EXPECT_EQ(returnAfter(100, true), "1.5K");
            EXPECT_TRUE(player.sees("100m / 120m"));
            // Taken while the offer is open and unpaid. The video doubles 1500, hence at least
            // 3000 more.
            const std::int64_t before = coins();
            press(player, "DoubleButton");
            EXPECT_TRUE(player.waitUntil([&] { return coins() >= before + 3000; }, 40));
            player.wait(1);
            EXPECT_FALSE(player.sees("CurrencyAmount"));
        },
        EndOfRun::Killed);
    play(profile, [&](Player& player) {
        // The absences of the first run add up to 30 + 4 + 30 + 100 = 164 minutes, so this return
        // comes too soon after the payment for a new offer. One that appeared would be the old
        // one, paid again.
        player.minimise(168 * 60);  // to two minutes after the payment
        begin(player);
        EXPECT_FALSE(player.sees("CurrencyAmount"));
    });
}

TEST(OfflineEarnings, WaitForAPlayerWhoLeavesTheGameUntilHeTakesThem) {
    Profile profile;
    const auto begin = [](Player& player) {
        giveLevels(R"({"Levels": [{"Interval": 60, "Reward": "10", "Cost": "0"}]})");
        Configs::TapToBuildOfflineEarning->ReferenceObjectId = "wood_6";
        enterToShop(player);
    };
    // Here the player puts the game into the background from within the mode, without leaving it
    // first. The short wait gives the offer time to appear.
    const auto offerAfter = [](Player& player, int minutes) {
        player.minimise(minutes * 60);
        player.wait(0.7);
        return player.text("CurrencyAmount");
    };
    play(
        profile,
        [&](Player& player) {
            begin(player);
            put("wood_4", {0, 0});
            player.wait(0.1);
            EXPECT_EQ(offerAfter(player, 4), "");
            EXPECT_EQ(offerAfter(player, 30), "300");
            // The offer of 300 wasn't taken, so the ten further minutes join the thirty: 40 x 10 =
            // 400.
            EXPECT_EQ(offerAfter(player, 10), "400") << "of the whole absence";
            // Ends the run with the offer still untaken, so the next run has to find the whole
            // absence in what was stored.
            player.minimise(60);
        },
        EndOfRun::Killed);
    play(profile, [&](Player& player) {
        player.minimise(90 * 60);
        begin(player);
        // Read before the button is pressed. std::stoi stops at the first character that isn't a
        // digit, so the amount has to be short enough to be shown in full: "1.5K" would count as
        // 1.
        const std::int64_t before = coins(), earned = before + std::stoi(player.text("CurrencyAmount"));
        EXPECT_GT(earned, before + 400);
        press(player, "CollectButton");
        EXPECT_EQ(coins(), earned);
        // The balance is paid at once, but the label follows only when the flying coins land. The
        // two must not be compared as if they were one.
        EXPECT_EQ(player.text("Coins"), std::to_string(before)) << "they are still in flight";
        // Taking the offer starts the count anew; otherwise these four minutes would have been
        // added to the earlier ones and brought up an offer.
        EXPECT_EQ(offerAfter(player, 4), "");

        // Without the ad-free time at the start, the return below meets an advertisement first.
        // The offer of 20 x 10 = 200 and the regained stamina must still be there after it.
        Configs::Service->AppOpenAdsInitialAdFreeSeconds = 0;
        setBalance(Currency::Stamina, 10);
        player.wait(3);
        player.minimise(20 * 60);
        EXPECT_TRUE(AdMediation::onScreen()) << "an advertisement greets him";
        sitThroughVideo(player);
        EXPECT_EQ(player.text("CurrencyAmount"), "200");
        EXPECT_EQ(stamina(), 10 + 20 * 60 / settings().SecondsPerStamina);
    });
}

// No config is set, so only the offer's presence is checked and not its amount. The first run ends
// without leave(), which means that the start of the absence can't depend on a proper goodbye.
TEST(OfflineEarnings, FollowAlsoAFirstVisitThatACrashHasEnded) {
    Profile profile;
    play(
        profile,
        [](Player& player) {
            enterToShop(player);
            put("wood_4", {0, 0});
            player.wait(0.1);
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        player.minimise(60 * 60);
        enterToShop(player);
        EXPECT_TRUE(player.sees("CurrencyAmount"));
    });
}

TEST(Camps, EarnByTheHourBetweenCooldownAndDuration) {
    play(Profile(), [](Player& player) {
        read(
            boardMap().Quest,
            Json::parse(
                R"({"CampLevels": [{"Reward": "600", "Cost": "4"}, {"Reward": "900", "RewardCap": "1000"}]})"));
        enterToShop(player);
        // The unlocking is asked for by a request entity, which the mode handles in a later frame;
        // hence the wait before the first amount is read.
        mode().CreateEntity().AddTapToBuildRequestCampObjectUnlock(boardMap().CampLevelSaveKey());
        player.wait(0.1);
        // Moves the last collection into the past instead of the clock forward. The setting stays
        // after the call, and the steps below rely on that.
        const auto after = [](int minutes) {
            mode().ReplaceTapToBuildCampLastCollected(std::int32_t(TotalSeconds()) - minutes * 60);
            return CampService::GetCurrentCollectableAmount().asInteger();
        };
        // At 600 an hour, 9 minutes still fall into the cooldown and give 0, an hour gives 600,
        // and ten hours stop at 2400, the worth of four.
        for (const auto& [minutes, amount] : {std::pair{9, 0}, {30, 299}, {60, 600}, {600, 2400}})
            EXPECT_EQ(after(minutes), amount) << minutes;

        EXPECT_FALSE(player.find("CampButton")->below("Content")->active()) << "the experts have its place";
        Configs::TapToBuildExperts->ExpertsEnabled = false;
        player.wait(0.1);
        press(player, "CampButton");
        // The loop's last call left the collection ten hours back, so the camp is full with 2400
        // coins. Doubled, that makes the 4800 awaited below.
        EXPECT_TRUE(player.sees("9/min") && player.sees("FullTag"));
        press(player, "CollectDoubleButton");
        EXPECT_TRUE(player.waitUntil([] { return coins() == 500 + 4800; }, 40));
        player.wait(1);
        // Right after the doubled collection the cooldown runs, so this press must pay nothing and
        // the label names the time left.
        press(player, "CollectButton");
        EXPECT_EQ(coins(), 5300);
        EXPECT_THAT(player.text("CollectAmountLabel"),
                    testing::HasSubstr("Next collection available in: 9m"));

        press(player, "PictureAnchor");
        press(player, "UpgradeButton");
        EXPECT_TRUE(player.sees("Level 2 / 2") && player.sees("MaxLevelReachedNode"));
        // The step to the second level costs 4 of the 10 gems.
        EXPECT_EQ(gems(), 6);
        leave(player);
        enter(player);
        EXPECT_FALSE(CampService::IsCampCollectionAvailable());
        // At 900 an hour four hours would bring 3600; the second level's own cap cuts that to
        // 1000.
        EXPECT_EQ(after(600), 1000) << "its cap";
    });
}

TEST(TierUpgrades, AreBoughtInTheStoreAndEndAtTheirLastLevel) {
    play(Profile(), [](Player& player) {
        // A stored level far beyond the last one, set before entering so that it is read on the
        // way in. The Bank is asked for an upgrade near the end of the test.
        PlayerPrefs::SetInt("Upgrade.Bank", 99);
        enterToShop(player);
        pull("OpenUpgrades");
        player.wait(0.8);
        const auto isMarked = [] {
            return World::findAll<TierUpgradeAvailableView>().at(0)->Content->active();
        };
        EXPECT_TRUE(isMarked());
        pressIn(player, "StoreTierCell", "BuyButton");
        // The first step costs 200 of the 500 coins. The next costs 600, so the second press
        // leaves 300 and the mark of an affordable upgrade goes out.
        EXPECT_EQ(coins(), 300);
        EXPECT_TRUE(player.sees("Automation - Lvl. 2"));
        EXPECT_THAT(player.text("DescriptionLabel"), testing::HasSubstr("taps 40% faster")) << "what is next";
        pressIn(player, "StoreTierCell", "BuyButton");
        EXPECT_EQ(coins(), 300);
        EXPECT_FALSE(isMarked());

        setBalance(Currency::SoftCurrency, 3000);
        player.wait(0.6);
        // The place is taken once and tapped twice, half a second apart, so the second purchase
        // can't wait for the cell to be looked up again. 3000 - 600 - 1800 leaves 600.
        const Vector2 button =
            player.find("StoreTierCell")->below("BuyButton")->rect()->screenRect().center();
        for (int taps = 0; taps < 2; ++taps) {
            player.tapBlindly(button);
            player.wait(0.5);
        }
        EXPECT_EQ(coins(), 3000 - 600 - 1800) << "two taps a second buy two levels";

        setBalance(Currency::SoftCurrency, 1000000);
        GetEntityWithUpgradeType(mode(), UpgradeType::Bank)->isRequestUpgrade(true);
        player.wait(0.1);
        EXPECT_EQ(coins(), 1000000) << "a stored level beyond the last is the last";
        leave(player);
        enter(player);
        // Read after leaving and entering again, so the bought levels must have been stored and
        // applied anew.
        EXPECT_FLOAT_EQ(mode().tapFrequencyDivider().Value, 1.6f);

        mode().ReplaceEvolutionCurrencyDrop(1, 0, 40, 1);
        // Three wood_1 are a full stack, which evolves without a tap. That one evolution drops the
        // 40 coins.
        put("wood_1", {0, 0}, 3);
        player.wait(0.05);
        EXPECT_EQ(coins(), 1000040);
    });
}

static int workersIn(WorkerState state) {
    int count = 0;
    // The comparison gives 0 or 1, so the sum is the number of activated workers in that state.
    for (const TapToBuildEntity& worker : mode().GetEntities(M::ActivatedWorker()))
        count += worker.activatedWorker().State == state;
    return count;
}

TEST(Workers, ShareTheStacksAndGoWithTheirOwners) {
    play(Profile(), [](Player& player) {
        // Keeps discoveries of new objects from coming between the test and the workers.
        Configs::TapToBuildBoardObject->DisplayedMergeChains.clear();
        enterToShop(player);
        for (int x = 0; x < 3; ++x) put("worker", {x, 4});
        put("wood_1", {0, 0});
        put("wood_1", {5, 0});
        put("tree_1", {3, 0});
        put("crate_wood", {0, CrateRow}).AddPremiumCrate(TotalSeconds() + 600);
        player.wait(0.1);
        for (int x = 0; x < 3; ++x) CreateActivatedWorker(*at({x, 4}));
        player.wait(0.1);
        // Three workers stand ready, but only the two wood_1 give work: tree_1 has no partner and
        // the premium crate has 600 seconds to go. The others must not set out for the same stack.
        EXPECT_EQ(workersIn(WorkerState::Walking), 1);
        player.wait(3);
        EXPECT_EQ(workersIn(WorkerState::Idle), 3);
        EXPECT_EQ(at({5, 0})->stackSize().Value, 2);

        // Four single stones make two pairs, so two workers walk and the third stays. The wait is
        // kept short to catch them on their way.
        for (int x = 0; x < 4; ++x) put("stone_2", {x, 2});
        player.wait(0.05);
        EXPECT_EQ(workersIn(WorkerState::Walking), 2);
        // The worker on the board owns the figure that walks about; deleting the one must take the
        // other along.
        at({0, 4})->isRequestedBoardObjectDeletion(true);
        player.wait(0.1);
        EXPECT_EQ(mode().GetGroup(M::ActivatedWorker()).count(), 2);
    });
}

TEST(Workers, LeaveStandingWhatTheBoardsOrderAsksFor) {
    play(Profile(), [](Player& player) {
        boardMap().Quest.Order = {"wool_5", "wool_5", "stone_5"};
        enterToShop(player);
        setOrderStatus(*orderOfLoadedBoard(), OrderStatus::Active);
        put("worker", {0, 4});
        // Two of this level merge into one of the next. From three, a merge would leave one, fewer
        // than the two ordered, so the worker has to stay idle.
        for (int x = 0; x < 3; ++x) put("wool_5", {x, 0});
        player.wait(0.1);
        CreateActivatedWorker(*at({0, 4}));
        player.wait(0.1);
        EXPECT_EQ(workersIn(WorkerState::Idle), 1);

        // With a fourth, a merge leaves exactly the two ordered. The long wait afterwards shows
        // that he doesn't go on and take those as well.
        put("wool_5", {3, 0});
        EXPECT_TRUE(player.waitUntil([] { return GetEntitiesWithObjectId(mode(), "wool_6").size() > 0; }, 9));
        player.wait(5);
        EXPECT_EQ(GetEntitiesWithObjectId(mode(), "wool_5").size(), 2);
    });
}

// As after a merge by hand, which leaves them less than they came for.
TEST(Workers, TapAKindOneAfterTheOther) {
    play(Profile(), [](Player& player) {
        boardMap().Quest.Order = {"wool_5", "stone_5"};
        enterToShop(player);
        setOrderStatus(*orderOfLoadedBoard(), OrderStatus::Active);
        for (const int x : {0, 2, 3, 5}) put("wool_5", {x, 0});
        for (const int x : {2, 3}) put("worker", {x, 4});
        player.wait(0.1);
        for (const int x : {2, 3})
            CreateActivatedWorker(*at({x, 4})).ModifyActivatedWorker({x, 0}, WorkerState::Activating);
        player.wait(3);
        EXPECT_EQ(GetEntitiesWithObjectId(mode(), "wool_5").size(), 2);
    });
}

TEST(Workers, WalkHomeWhenTheBoostEndsAndStayIfItIsBoughtAgain) {
    play(Profile(), [](Player& player) {
        enterToShop(player);
        put("worker", {0, 4});
        // Gives him a pair to walk to, starts the boost and ends it while he is under way, so he
        // must be found on his way home. It leaves the test in that state, without a boost.
        const auto boostUntilHeIsOut = [&](const char* goods, int row) {
            put(goods, {4, row});
            put(goods, {5, row});
            mode().ReplaceActivateWorkersBoost(TotalSeconds(), TotalSeconds() + 600);
            player.wait(0.6);
            mode().RemoveActivateWorkersBoost();
            player.wait(0.1);
            EXPECT_EQ(workersIn(WorkerState::Resetting), 1);
        };
        boostUntilHeIsOut("wood_1", 0);
        // Bought again before he is home, the boost must keep him: he ends idle, not put away.
        mode().ReplaceActivateWorkersBoost(TotalSeconds(), TotalSeconds() + 600);
        player.wait(5);
        EXPECT_EQ(workersIn(WorkerState::Idle), 1);

        boostUntilHeIsOut("tree_1", 1);
        // His owner is moved while he walks home. He must still arrive and be put away, with the
        // figure on the board visible again.
        drag(player, {0, 4}, {2, 4});
        player.wait(3);
        EXPECT_EQ(mode().GetGroup(M::ActivatedWorker()).count(), 0);
        EXPECT_TRUE(player.sees("Figure"));
    });
}

TEST(PermanentWorker, IsOfferedOnceAndWorksOnEveryBoardFromThenOn) {
    Profile profile;
    play(profile, [](Player& player) {
        enterToShop(player, Configs::TapToBuildOffer->PermanentWorkerUnlockLevel);
        ASSERT_TRUE(player.sees("PermanentWorkerPopup"));
        // The second visit shows that the popup doesn't open by itself again. The button has to
        // lead to the same offer, and the purchase goes through it.
        leave(player);
        enterToShop(player);
        ASSERT_FALSE(player.sees("PermanentWorkerPopup"));
        closeModals(player);
        press(player, "PermanentWorkerButton");
        press(player, "BuyButton");
        EXPECT_TRUE(player.waitUntil([] { return workersIn(WorkerState::Idle) == 1; }));
    });
    play(profile, [](Player& player) {
        Configs::TapToBuildBoardObject->DisplayedMergeChains.clear();
        enterToShop(player);
        EXPECT_FALSE(isEntryShown(player, "PermanentWorkerButton"));
        EXPECT_FALSE(isEntryShown(player, "WorkersButton")) << "there is nobody else to wake";
        // Nothing is tapped by the test. A wood_2 can come up only if the worker opens the crate
        // and merges what falls out.
        put("crate_wood", {3, CrateRow});
        EXPECT_TRUE(
            player.waitUntil([] { return GetEntitiesWithObjectId(mode(), "wood_2").size() > 0; }, 20));
        // The board is chosen first and loaded by the request after it. Exactly one worker
        // afterwards means that he was neither left behind nor made twice.
        mode().ReplaceSelectedBoard(boardMap(1).SaveKey, BoardType::World);
        mode().CreateEntity().isRequestBoardLoad(true);
        player.wait(1);
        EXPECT_EQ(mode().GetGroup(M::ActivatedWorker()).count(), 1);
    });
}

TEST(PermanentWorker, DoesntOfferHimselfToWhoeverHasJustLooked) {
    play(Profile(), [](Player& player) {
        const int level = Configs::TapToBuildOffer->PermanentWorkerUnlockLevel;
        // Starts one level too early, so that the offer falls due within the visit, when the level
        // is raised below.
        enterToShop(player, level - 1);
        pull("PlayLevelCompleteAnimation");  // his offer waits for its end
        player.wait(0.1);
        mode().ReplacePlayerLevel(level);
        player.wait(0.1);
        // The player opens the offer himself while it is still waiting to open on its own. Once
        // closed, it must not come up again.
        press(player, "PermanentWorkerButton");
        ASSERT_TRUE(player.sees("PermanentWorkerPopup"));
        closeModals(player);
        EXPECT_FALSE(player.seesWithin(4, "PermanentWorkerPopup"));
    });
}

TEST(IdleBuildings, KeepTheirBubbleStillThroughAPayout) {
    play(Profile(), [](Player& player) {
        giveLevels(
            R"({"Levels": [{"Interval": 2, "Reward": "1", "Cost": "200"}, {"Interval": 2, "Reward": "2", "Cost": "0"}]})");
        enterToShop(player);
        put("wood_6", {2, 4});
        player.wait(0.6);
        tap(player, {2, 4});
        player.wait(0.5);
        const Ref<SceneObject> button = player.find("UpgradeButton");
        const Vector3 place = button->position();
        const std::int64_t before = coins();
        // Steps frame by frame until two more coins have come in and compares the exact position
        // each time, so a jump of a single frame is caught too.
        while (coins() < before + 2) {
            player.wait(1.0 / 60);
            ASSERT_EQ(button->position(), place);
        }
    });
}
