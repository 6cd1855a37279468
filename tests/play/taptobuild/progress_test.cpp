// Quests, worlds, traders, events and experts.
#include "play/taptobuild/shopper.h"
#include "taptobuild/boosts/timed_boost.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/progress/experts.h"
#include "taptobuild/progress/quests.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/store_config.h"
#include "taptobuild/upgrades/upgrades.h"

using namespace building;
using testing::ElementsAre;

namespace {

// Marks all configured objects as discovered, moves the bin's unlocking out of reach and drops the
// tutorial's popups. It must run before the game is entered. A test that wants the bin sets its
// level afterwards, or the 99 from here would win.
void keepPopupsAway() {
    ScriptableTapToBuildBoardObjectConfig& objects = *Configs::TapToBuildBoardObject;
    for (const BoardObjectConfig& object : objects.BoardObjects)
        objects.PreDiscoveredObjects.push_back(object.Id);
    settings().ObjectDeletionUnlockLevel = 99;
    settings().TutorialPopups.clear();
}

// Counts the reports that match in both name and progression. The boards of the worlds report as
// "normal" and those of events as "challenge", so a call without the second argument misses the
// latter.
int reports(std::string_view name, std::string_view progression = "normal") {
    return int(std::ranges::count_if(Telemetry::log(), [&](const Report& report) {
        return report.name == name &&
               Json(Json::Members(report.parameters))["progression"].asText() == progression;
    }));
}

// Gives an empty text while no board is loaded, so a check during a change of boards fails with a
// readable value instead of asking for a board that is not there.
std::string boardKey() { return mode().hasLoadedBoard() ? loadedBoard().SaveKey : ""; }
OrderStatus orderStatus() { return orderOfLoadedBoard()->beaconOrder().Status; }

void enterQuestBoard(Player& player) {
    BoardMapData& land = plainBoard();
    land.BoardObjects = {
        {"beacon_meadow_1", {4, 3}}, {"wood_3", {0, 0}}, {"tree_3", {1, 0}}, {"stone_3", {2, 2}}};
    // The same building is asked for twice, but the board above holds just one, so the order
    // begins at 2/3 and can tell whether equal entries are counted apart.
    land.Quest.Order = {"wood_3", "wood_3", "tree_3"};
    keepPopupsAway();
    enter(player);
}

// A reference into the configuration itself: what a test writes through it is what the running
// game reads.
TimedEventConfig& event(int index) {
    return Configs::TapToBuildEvents->TimedEvents[0].Events[std::size_t(index)];
}

void enterWithEvents(Player& player) {
    Configs::TapToBuildEvents->TimedEventsUnlockLevel = 1;
    event(0).Delay = 100;
    event(0).Rewards.resize(3);
    // Thresholds of 10, 25 and 50 points pay 100, 250 and 500 gems, the amounts on which the sums
    // in the tests below rest. Call it again after a restart, or after the event list has been
    // changed, to have the same rewards.
    for (int i = 0; const int points : {10, 25, 50}) {
        TimedEventRewardConfig& reward = event(0).Rewards[std::size_t(i++)];
        reward.Points = points;
        reward.Type = Currency::HardCurrency;
        reward.Amount = std::to_string(points * 10);
    }
    keepPopupsAway();
    enterToShop(player);
}

// Empty slots of a roster stay in the result as empty ids, so a comparison also shows in which
// slot somebody is missing.
std::vector<std::string> idsOf(const Experts& experts) {
    std::vector<std::string> ids;
    for (const auto& expert : experts) ids.push_back(expert->ExpertId);
    return ids;
}

}  // namespace

TEST(BuildingQuests, LeadFromTheBeaconToTheNextBoard) {
    Profile profile;
    play(
        profile,
        [](Player& player) {
            enterQuestBoard(player);
            // Before the beacon has been opened its order cannot be completed, and the attempt is
            // answered with an exception.
            EXPECT_THROW(pull("CompleteCurrentBeaconOrder"), std::logic_error);
            ASSERT_TRUE(player.seesWithin(2, "BoardWonderDiscoveredPopup"));
            player.wait(0.7);
            press(player, "OpenButton");
            player.wait(1.5);
            // The board was laid out with the beacon at {4, 3} and a stone at {2, 2}; once opened,
            // the beacon stands in the stone's cell.
            EXPECT_EQ(idAt({2, 2}), "beacon_meadow_1");
            EXPECT_TRUE(player.sees("2/3"));

            // The order follows what stands on the board now. Without the tree one entry is left,
            // and the second wood_3 then fills the other entry of that name instead of being
            // ignored.
            at({1, 0})->isDestroyed(true);
            player.wait(0.1);
            EXPECT_THAT(*orderOfLoadedBoard()->beaconOrder().CompletedIds, ElementsAre("wood_3"));
            put("wood_3", {5, 0});
            player.wait(0.1);
            EXPECT_THAT(*orderOfLoadedBoard()->beaconOrder().CompletedIds, ElementsAre("wood_3", "wood_3"));
            tap(player, {5, 1});
            player.wait(0.3);
            put("tree_3", {4, 0});
            player.wait(0.5);
            // The run is killed right after this, so the next one must find the collected order in
            // what was stored by then.
            press(player, "Next level");
            EXPECT_EQ(orderStatus(), OrderStatus::Collected);
            EXPECT_EQ(reports("level_end"), 1);
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        enterQuestBoard(player);
        ASSERT_TRUE(player.seesWithin(2, "WorldMainScreen"));
        // The end of the level was reported in the first run and must not be reported again when
        // the map opens after the restart.
        EXPECT_EQ(reports("level_end"), 0);
        EXPECT_EQ(coins(), 800);
        player.wait(0.7);
        player.pressBack();
        player.tap("TapToPlayButton");
        // The clouds need time to close, so after 2.1 seconds the old board is still loaded and
        // 0.3 seconds later the next one is.
        player.wait(2.1);
        EXPECT_EQ(boardKey(), "Meadow1");
        player.wait(0.3);
        EXPECT_EQ(boardKey(), "Meadow2");

        player.wait(2);
        press(player, "WorldMapButton");
        // Pressing the finished first board or the third, not yet reached, leaves the map open.
        // The second is loaded already, so pressing it just shuts the map without a loading
        // screen.
        for (const char* closed : {"Board1", "Board3"}) press(player, closed);
        EXPECT_TRUE(player.sees("WorldMainScreen"));
        press(player, "Board2");
        EXPECT_FALSE(player.sees("WorldMainScreen") || player.sees("BoardLoadingScreen"));
    });
}

TEST(BuildingQuests, WithoutExpertsTheBeaconBecomesACamp) {
    Profile profile;
    play(profile, [](Player& player) {
        Configs::TapToBuildExperts->ExpertsEnabled = false;
        // Written before the board is entered, which is when it is read. The stored status alone
        // makes the order ready, though its list of completed entries is empty.
        PlayerPrefs::SetString("Meadow1.QuestOrder", R"({"Status":2,"Completed":[]})");
        enterQuestBoard(player);
        tap(player, {4, 3});
        player.wait(0.5);
        press(player, "Next level");
        player.wait(0.6);
        // The beacon's cell is free again: the camp is an entity of its own, found by its key, and
        // not an object on the grid.
        EXPECT_EQ(idAt({4, 3}), "");
        EXPECT_TRUE(GetEntityWithTapToBuildCampObject(mode(), "Meadow1.CampLevel"));
    });
}

TEST(BuildingWorlds, PrestigeBeginsTheNextOneEvenWhenTheGameEndsInTheClouds) {
    Profile profile;
    play(
        profile,
        [](Player& player) {
            keepPopupsAway();
            // All three boards get one locked area from its own position up to the top edge. In a
            // Height of 10, for example, a Position.y of 4 gives a Size.y of 6.
            for (int index = 0; index < 3; ++index) boardMap(index).LockedAreas.resize(1);
            for (int index = 0; index < 3; ++index) {
                boardMap(index).LockedAreas[0].UnlockLevel = 2;
                boardMap(index).LockedAreas[0].Size.y =
                    boardMap(index).Height - boardMap(index).LockedAreas[0].Position.y;
            }
            enter(player);
            for (int step = 0; step < 2; ++step) {
                pull("LoadNext");
                player.wait(0.2);
            }
            // Two upgrades at the same level, of which one is lost with the world and the other is
            // kept, as the second run shows.
            setUpgradeLevel(UpgradeType::Bank, 2);
            setUpgradeLevel(UpgradeType::CityHall, 2);
            setOrderStatus(*orderOfLoadedBoard(), OrderStatus::Collected);
            ASSERT_TRUE(player.seesWithin(4, "WorldMainScreen"));
            player.wait(0.6);
            press(player, "TapToPlayButton");
            // Shutting the popup only puts the decision off: after the return to the board, the
            // map brings it up again.
            ASSERT_TRUE(player.sees("WorldCompletedPopup")) << "before a second has passed";
            player.pressBack();
            player.wait(0.7);
            press(player, "TapToPlayButton");
            press(player, "WorldMapButton");
            ASSERT_TRUE(player.seesWithin(2, "WorldCompletedPopup")) << "for whom it has put it off";
            player.wait(0.7);
            player.tap("PrestigeButton");
            skipSeconds(30);  // the old board's buildings are due
            player.wait(1.5);
            // The old board is still loaded when the run is killed, so the new world has to come
            // from what was stored before the change was seen. The coins are gone already, and the
            // 30 seconds skipped must not have earned new ones for the next world.
            EXPECT_EQ(boardKey(), "Meadow3");
            EXPECT_EQ(coins(), 0);
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        keepPopupsAway();
        enter(player);
        EXPECT_EQ(boardKey(), "Winter1");
        EXPECT_EQ(mode().playerLevel().Value, 1);
        EXPECT_EQ(coins(), 0);
        // The boards of the first world are locked again, the Bank has fallen back to 0 and
        // CityHall has kept its 2.
        for (int index = 0; index < 3; ++index) EXPECT_FALSE(boardMap(index).IsBoardUnlocked());
        EXPECT_EQ(GetEntityWithUpgradeType(mode(), UpgradeType::Bank)->upgradeLevel().Value, 0);
        EXPECT_EQ(GetEntityWithUpgradeType(mode(), UpgradeType::CityHall)->upgradeLevel().Value, 2);

        mode().CreateEntity().isRequestPrestige(true);  // there is no world after the last
        player.wait(0.1);
        // The request must change nothing: had it begun a world anew, the current board would have
        // lost its unlocked state.
        EXPECT_TRUE(boardMap(0, 1).IsBoardUnlocked());
        for (int step = 0; step < 2; ++step) {
            pull("LoadNext");
            player.wait(0.2);
        }
        setOrderStatus(*orderOfLoadedBoard(), OrderStatus::Collected);
        EXPECT_TRUE(player.seesWithin(4, "LastBoardCompletedPopup"));
        for (const char* event : {"level_start", "level_end"})
            EXPECT_EQ(lastReport(event)["level"].asInteger(), 6) << event;
    });
}

TEST(BuildingTraders, TakeEachItemOnceAndLeaveForGood) {
    Profile profile;
    // Sets up the same market for all three runs, as only the profile passes from one to the next.
    // The high thresholds keep the reward from raising the level, so that the points can be read
    // as they were earned.
    const auto enterMarket = [](Player& player) {
        BoardMapData& land = plainBoard();
        read(land.Traders.emplace_back(),
             Json::parse(R"({"Position": [3, 1], "Trades": [{"ObjectId": "wood_2", "Amount": 3}]})"));
        land.BoardObjects = {{"wood_2", {0, 0}}};
        settings().LevelXpThresholds = {1000, 1000};
        keepPopupsAway();
        enter(player);
    };
    play(
        profile,
        [&](Player& player) {
            enterMarket(player);
            at({0, 0})->ReplaceStackSize(2);
            // The run is killed without a wait after the tap, so the gift must be stored both as
            // taken from the board and as received by the trader. Of the stack of 2 one is left,
            // and of the 3 wanted the trader still wants 2.
            player.tap("GiveButton");
        },
        EndOfRun::Killed);
    play(
        profile,
        [&](Player& player) {
            enterMarket(player);
            EXPECT_EQ(at({0, 0})->stackSize().Value, 1);
            EXPECT_TRUE(player.sees("x2"));
            player.tap("GiveButton");
        },
        EndOfRun::Killed);
    play(profile, [&](Player& player) {
        enterMarket(player);
        EXPECT_EQ(idAt({0, 0}), "");
        // With no fitting building on the board the button does nothing, and the trader still
        // wants one.
        press(player, "GiveButton");
        EXPECT_TRUE(player.sees("x1"));
        put("wood_2", {5, 0});
        player.wait(0.1);
        press(player, "GiveButton");
        EXPECT_EQ(mode().playerXp().Value, 3 * 3 + settings().BaseTradeXpReward);
        // Joined, the two ids are empty only if both cells are: the last gift and the trader have
        // both gone.
        EXPECT_EQ(idAt({5, 0}) + idAt({3, 1}), "");
        player.wait(1);
        EXPECT_FALSE(player.sees("Trader"));
        // A fresh start lays out the board's traders again, and this one must not be among them.
        leave(player);
        enter(player);
        EXPECT_EQ(idAt({3, 1}), "");
    });
}

TEST(BuildingEvents, TellWhatWasWonAlsoIfTheNextIsOverByThen) {
    play(Profile(), [](Player& player) {
        enterWithEvents(player);
        mode().ReplacePlayerEventPoints(10);
        ASSERT_TRUE(player.seesWithin(3, "TimedEventsRewardPopup"));  // nothing else can be told meanwhile
        // Both events pass while the reward popup is open, the second after its own delay and
        // duration, so the first recap is still waiting when the second event ends.
        for (const int ended : {0, 1}) {
            skipSeconds(double(event(ended).Delay + event(ended).Duration));
            player.wait(3);
        }
        closeModals(player);
        // Ten points reach one of the three thresholds, and 1 / 3 is shown as 33%. It is the share
        // of rewards, not of points, which would be 10 / 50.
        EXPECT_TRUE(player.seesWithin(3, "33%"));
    });
}

TEST(BuildingEvents, PayAtTheirThresholdsAndMakeWayForTheNext) {
    Profile profile;
    play(
        profile,
        [](Player& player) {
            // Set for the home board alone. The store on the event's board must still reckon with
            // it, or coins would be offered at another rate there.
            boardMap().Idle.IdleCostMultiplier = 3;
            enterWithEvents(player);
            press(player, "EventButton");
            // The event begins after its Delay of 100 seconds, and until then there is no way in.
            EXPECT_FALSE(player.sees("EnterButton"));
            skipSeconds(100);
            player.wait(0.1);
            press(player, "EnterButton");
            player.wait(4);
            EXPECT_EQ(boardKey(), "SweetsFair");
            EXPECT_EQ(reports("level_start", "challenge"), 1);
            tapSpawnButton(player);
            EXPECT_EQ(stamina(), 49);
            press(player, "Gems");
            EXPECT_TRUE(player.sees("x3K")) << "as many coins as at home";
            closeModals(player);

            // Thirty points pass the thresholds 10 and 25 at once, and both pay: 100 + 250 on top
            // of the 10 gems he had. The kill follows almost at once.
            mode().ReplacePlayerEventPoints(30);
            player.wait(0.01);
            EXPECT_EQ(gems(), 10 + 100 + 250);
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        skipSeconds(200);
        enterWithEvents(player);
        EXPECT_EQ(boardKey(), "Meadow1");
        // The points are read again after the restart, but thresholds already paid must not pay a
        // second time.
        EXPECT_EQ(gems(), 360);
        press(player, "EventButton");
        press(player, "EnterButton");
        player.wait(4);
        tap(player, {2, 3});
        EXPECT_FALSE(GridService::IsBoardPositionLocked({2, 3}));
        const std::string traderKey = event(0).Board->traderKey(event(0).Board->Traders[0].Position);
        // Stores a trader's progress by hand, so that the end of the event has something to clear
        // besides the board itself.
        PlayerPrefs::SetString(traderKey, "{}");
        setBalance(Currency::Stamina, 70);

        press(player, "Gems");  // its end can't be told over the store, and he leaves
        skipSeconds(double(event(0).Duration));
        player.wait(3);
        EXPECT_EQ(boardKey(), "Meadow1");
        EXPECT_EQ(stamina(), 70);
        EXPECT_EQ(mode().playerEventPoints().Value, 0);
        EXPECT_EQ(mode().timedEvent().Value, "SeasideDays");
        // The next event counts from the moment the first was wound up. The tolerance of 4 covers
        // the three seconds waited since.
        EXPECT_NEAR(double(mode().timedEvent().TriggerTime), double(TotalSeconds()), 4);
        EXPECT_FALSE(PlayerPrefs::HasKey("SweetsFair") || PlayerPrefs::HasKey(traderKey));

        // The running event is taken from the list: the first begins anew, without the other's points.
        mode().ReplacePlayerEventPoints(15);
        leave(player);
        Configs::TapToBuildEvents->TimedEvents[0].Events.pop_back();
        enterWithEvents(player);
        // This is still the recap of the first event: 30 points reached two of its three
        // thresholds, and 2 / 3 is shown as 67%. The 15 points set above belong to the other event
        // and have no part in it.
        EXPECT_TRUE(player.sees("67%"));
        closeModals(player);
        EXPECT_EQ(mode().timedEvent().Value, "SweetsFair");
        EXPECT_EQ(mode().playerEventPoints().Value, 0);
        EXPECT_EQ(gems(), 360);

        Configs::TapToBuildEvents->TimedEventsUnlockLevel = 2;  // as after a new world has begun
        // The event passes while the player is below the level it asks for, so nothing may be
        // claimed or told.
        skipSeconds(double(event(0).Delay + event(0).Duration));
        player.wait(1);
        EXPECT_EQ(mode().timedEvent().PointsClaimed, 0);
        EXPECT_FALSE(player.sees("TimedEventsRecapPopup"));
    });
}

TEST(BuildingEvents, SellNoCrateThatHasGoneWithTheirBoard) {
    // Plays through an event with one crate and lets the event end while the crate's window is
    // open. The crate goes with the board, so its buy button must go too, or something could be
    // bought that is no longer there.
    const auto endsWith = [](const std::function<void()>& putCrate, const char* buyButton) {
        play(Profile(), [&](Player& player) {
            enterWithEvents(player);
            skipSeconds(100);
            player.wait(0.1);
            press(player, "EventButton");
            press(player, "EnterButton");
            player.wait(4);
            setBalance(Currency::Ticket, 2);
            putCrate();
            player.wait(0.1);
            tap(player, {5, CrateRow});
            player.wait(0.7);
            EXPECT_TRUE(player.sees(buyButton));
            skipSeconds(double(event(0).Duration));
            player.wait(1.5);
            EXPECT_FALSE(player.sees(buyButton));
        });
    };
    const Vector2Int cell{5, CrateRow};
    // The time is read inside the lambda, when the crate is put down. Worked out here, it would
    // come from before the 100 seconds that the run skips.
    endsWith([=] { put("crate_video_sweets", cell).AddPremiumCrate(TotalSeconds() + 60); }, "TicketButton");
    endsWith([=] { put("crate_premium_sweets", cell).AddIapCrate(TotalSeconds() + 60); }, "BuyButton");
}

TEST(BuildingExperts, WorkFromTheRosterWhenTheirCompanyIsThere) {
    Profile profile;
    // One kind of skill worth 0.25, two slots, and a condition that asks for exactly two of a
    // company. This leaves nothing to chance, so income can be compared exactly.
    const auto enterWithOneSkill = [](Player& player) {
        ScriptableTapToBuildExpertsConfig& config = *Configs::TapToBuildExperts;
        config.SkillDatas.resize(1);
        config.SkillDatas[0].Chance = 0.25f;
        config.MaxSlots = config.MinEquipConditionAmount = config.MaxEquipConditionAmount = 2;
        enterToShop(player);
    };
    const auto income = [] { return mode().expertSoftCurrencyMultiplier().Value; };
    play(
        profile,
        [&](Player& player) {
            enterWithOneSkill(player);
            EXPECT_FALSE(player.find("ExpertsButton")->child("Content")->active());
            ExpertService::Create(2, "expert_baker", "expert_baker");
            ExpertService::Create(1, "expert_miner");
            ExpertService::Create(1, "expert_baker");
            // The first baker gives 0.25 and the miner 0.25. The baker's other skill needs two
            // bakers, and the second one waits in the collection because both slots are taken.
            EXPECT_EQ(income(), 0.5f);
            player.wait(0.1);
            press(player, "ExpertsButton");
            EXPECT_TRUE(player.sees("2/2") && player.sees("Equip 2 × Bun the Baker"));
            setBalance(Currency::HardCurrency, 1000);
            // With 1000 gems at hand the shop's marker shows, but it must go out when experts are
            // not for sale.
            for (const bool areSold : {true, false}) {
                Configs::TapToBuildExperts->ExpertsEnabled = areSold;
                player.wait(0.1);
                EXPECT_EQ(player.find("ShopButton")->below("Marker")->child("Content")->active(), areSold);
            }
            const SceneObject& second = *player.find("ElementParent")->children().back();
            player.tap(second.below("SwapExpertButton")->rect()->screenRect().center());
            player.wait(0.7);
            press(player, "AssignButton");
            // Two bakers now fill the slots: 0.25 from each and 0.25 from the skill whose
            // condition is met.
            EXPECT_EQ(income(), 0.75f);
        },
        EndOfRun::Killed);
    play(profile, [&](Player& player) {
        enterWithOneSkill(player);
        EXPECT_EQ(income(), 0.75f);
        EXPECT_THAT(idsOf(*mode().expertCollection().Value), ElementsAre("expert_miner"));
        ExpertService::UnassignExpertFromRoaster(1);
        // The slot stays in the roster with an empty id. The baker who is left has lost his
        // company, and with it 0.25 of his 0.5.
        EXPECT_THAT(idsOf(*mode().expertRoaster().Value), ElementsAre("expert_baker", ""));
        EXPECT_EQ(income(), 0.25f);
    });
}

TEST(BuildingExperts, ComeFromChestsOfWhichOneADayIsFree) {
    Profile profile;
    play(profile, [](Player& player) {
        // Experts are in the roster or in the collection, and the roster also lists its empty
        // slots, which are taken off here.
        const auto owned = [] {
            const auto roster = idsOf(*mode().expertRoaster().Value);
            return roster.size() - std::size_t(std::ranges::count(roster, "")) +
                   mode().expertCollection().Value->size();
        };
        const auto openChests = [&] {
            openStore(StoreUiTab::Experts);
            player.wait(0.8);
        };
        // Accepts one popup after another and tells how many there were. The bound of nine ends
        // the loop if a popup refuses to shut.
        const auto welcomeAll = [&] {
            std::size_t welcomed = 0;
            for (; player.sees("ExpertDiscoveryPopup") && welcomed < 9; ++welcomed)
                press(player, "AcceptButton");
            return welcomed;
        };
        // A chest whose loot is not known must not be sold. Below, the epic one leaves all 200
        // gems in place, while the rare one takes 40.
        Configs::TapToBuildStore->ExpertShopOptions[2]->LootId = "unknown";
        enterToShop(player);
        openChests();
        // He cannot pay for this chest yet, so nobody may join him.
        pressIn(player, "RareExpertChestCell");
        EXPECT_EQ(owned(), 0u);

        setBalance(Currency::HardCurrency, 200);
        openChests();
        pressIn(player, "EpicExpertChestCell");
        EXPECT_EQ(gems(), 200);
        pressIn(player, "RareExpertChestCell");
        EXPECT_EQ(gems(), 160);
        EXPECT_EQ(mode().expertRoaster().Value->front()->ExpertSkillData.size(), 2u);
        put(mode().expertRoaster().Value->front()->ExpertId, {0, 0});
        // The number welcomed must equal the number owned: nobody is left out and nobody is
        // announced twice.
        EXPECT_EQ(welcomeAll(), owned());
        EXPECT_EQ(idAt({0, 0}), "") << "with his welcome he leaves the board";

        const std::size_t before = owned();
        setBalance(Currency::Ticket, 2);
        pressIn(player, "FreeExpertChestCell");
        press(player, "TicketButton");
        EXPECT_EQ(tickets(), 1);
        EXPECT_GT(owned(), before);
        // The skips add up, so the three visits are 1 hour after the claim, 29 before it and 19
        // after it. Setting the clock back must not free the chest, yet 48 hours after that visit
        // it is free again.
        for (const auto& [hours, isClaimed] : {std::pair{1, true}, {-30, true}, {48, false}}) {
            leave(player);
            skipSeconds(hours * 3600);
            enter(player);
            EXPECT_EQ(mode().isRewardedVideoExpertsOfferClaimed(), isClaimed) << hours;
        }
    });
}

TEST(BuildingDeadEnds, ALostLevelIsReadFromTheCloudsThatHaveGone) {
    play(Profile(), [](Player& player) {
        keepPopupsAway();
        enter(player, 4);
        // Opens the locked ground at the two rows. That is what the level is worked out from
        // later, when its own record is of no use.
        for (const int row : {2, 3}) {
            tap(player, {2, row});
            player.wait(1);
        }
        // Three kinds of damage: text that breaks off, a valid object without the fields, and a
        // level out of range. All must lead to the level that the opened ground proves.
        for (const char* damaged : {"{\"Lev", "{}", R"({"Level":-4,"Xp":0})"}) {
            leave(player);
            PlayerPrefs::SetString("PlayerData", damaged);
            enter(player);
            EXPECT_EQ(mode().playerLevel().Value, 3) << damaged;
        }
    });
}

TEST(BuildingDeadEnds, ABoardThatIsStoredWithoutItsBeaconGetsItBack) {
    play(Profile(), [](Player& player) {
        const std::pair<const char*, const char*> cases[] = {
            {"{}", ""},
            {R"({"BoardObjects":[{"ObjectId":"wood_3","Position":[0,0],"StackSize":1}]})", "wood_3"}};
        // A stored board without its beacon could never be finished. The second case also shows
        // that the building already there keeps its place when the beacon is added.
        for (const auto& [stored, inTheCorner] : cases) {
            PlayerPrefs::SetString("Meadow1", stored);
            enter(player);
            EXPECT_TRUE(findBeacon()) << stored;
            EXPECT_EQ(idAt({0, 0}), inTheCorner);
            leave(player);
        }
    });
}

TEST(BuildingDeadEnds, NeitherTheBinNorATraderTakesTheLastBuilding) {
    play(Profile(), [](Player& player) {
        BoardMapData& land = plainBoard();
        read(land.Traders.emplace_back(),
             Json::parse(R"({"Position": [3, 2], "Trades": [{"ObjectId": "wood_4", "Amount": 2}]})"));
        land.BoardObjects = {{"wood_4", {0, 0}}, {"wood_4", {5, 0}}};
        keepPopupsAway();
        // Has to follow keepPopupsAway, which puts this level at 99.
        settings().ObjectDeletionUnlockLevel = 0;
        enter(player);
        // The trader wants two and the board holds just two. The first gift is taken, the second
        // is refused with a message, because it would leave the board empty.
        for (int gift = 0; gift < 2; ++gift) press(player, "GiveButton");
        EXPECT_TRUE(player.sees("Your last building must stay!"));
        // Joined, the ids give "wood_4" once only if exactly one of the cells is still filled. The
        // drag below needs that one building.
        ASSERT_EQ(idAt({0, 0}) + idAt({5, 0}), "wood_4");

        const TapToBuildEntity& bin = *mode().GetGroup(TapToBuildMatcher::SpawnButton()).GetSingleEntity();
        const auto asksToThrowAway = [&] {
            // Starts from whichever of the two cells the trader has left filled, and ends on the
            // spawn button, which serves as the bin.
            player.drag(pixelOf(Vector2Int{at({0, 0}) ? 0 : 5, 0}), pixelOf(bin.tapToBuildPosition3().Value));
            player.wait(0.7);
            return player.sees("ObjectDeletionConfirmationPopupView");
        };
        EXPECT_FALSE(asksToThrowAway());
        // With a second building on the board the first is no longer the last, so the same drag
        // now asks for confirmation.
        put("tree_4", {1, 1});
        player.wait(0.1);
        EXPECT_TRUE(asksToThrowAway());
    });
}

TEST(BuildingDeadEnds, AClockThatWasYearsAheadLocksNothingBeyondTomorrow) {
    play(Profile(), [](Player& player) {
        constexpr double Day = 24 * 3600;
        // The clock moves while the game is shut, so the game meets the new time on entering, as
        // it would after a real absence. The skips add up, and a negative one sets the clock back.
        const auto comeBackAfter = [&](double seconds) {
            leave(player);
            skipSeconds(seconds);
            enter(player);
        };
        enterToShop(player);
        comeBackAfter(1000 * Day);
        // Everything that locks for a while is used at a date 1000 days ahead: the free chest, the
        // rewarded offer, the camps and a boost of 300 seconds. Their stored times then lie far in
        // the future.
        ExpertService::claimFreeChest();
        mode().CreateEntity().isRequestStoreRewardedOfferClaim(true);
        mode().CreateEntity().AddTapToBuildRequestCampCollection(false, {});
        PlayerPrefs::SetString("Booster.SpeedUpIdle",
                               write(BoostTime(TotalSeconds(), TotalSeconds() + 300)).text());
        // Lets the two requests above be handled before the game is left.
        player.wait(0.1);
        comeBackAfter(-1000 * Day);
        // The visit at the true date comes first, then one a day later. By then all must be open
        // again, and the boost must be over instead of running for 1000 days.
        comeBackAfter(Day);
        EXPECT_FALSE(mode().isRewardedVideoExpertsOfferClaimed());
        EXPECT_EQ(mode().rewardedVideoHardCurrencyClaimedOffer().Value, 3);
        EXPECT_TRUE(mode().areTapToBuildCampsFull());
        EXPECT_FALSE(mode().hasActivateIdleSpeedBoost());
    });
}
