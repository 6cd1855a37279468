// Entering and leaving the building mode, its land, and what is stored of it.
#include "components/app.h"
#include "components/game_state.h"
#include "components/tap_to_build_tutorial.h"
#include "device/ad_mediation.h"
#include "engine/render/scene_text.h"
#include "features/puzzle/board/camera_service.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"
#include "play/map.h"
#include "play/taptobuild/shopper.h"
#include "taptobuild/board/board_loading.h"
#include "taptobuild/board/terrain_views.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/shell/ads.h"

using namespace building;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The element is added empty and then filled in place by read, so T needs a default constructor.
// It is called before entering, as the board is built from this data.
template <class T>
void add(std::vector<T>& list, const char* json) {
    read(list.emplace_back(), Json::parse(json));
}

// Changes the map's data and not a loaded board, so it belongs before entering. The cell must
// already have an entry in TileObjects.
void setTile(Vector2Int cell, const char* id) {
    std::ranges::find(boardMap().TileObjects, cell, &TileObjectData::Position)->ObjectId = id;
}

// Lists every configured object as known beforehand, so that no first discovery comes between the
// steps of a test. The callers do it before entering.
void knowAllObjects() {
    ScriptableTapToBuildBoardObjectConfig& objects = *Configs::TapToBuildBoardObject;
    for (const BoardObjectConfig& object : objects.BoardObjects)
        objects.PreDiscoveredObjects.push_back(object.Id);
}

// Sets off one evolution in the cell and leaves it empty again. Two copies there and one at {5, 0}
// make the three that the tap joins, so {5, 0} must be free and must not border on what is being
// measured.
void evolveAt(Player& player, Vector2Int cell) {
    put("wood_1", cell, 2);
    put("wood_1", {5, 0});
    tap(player, cell);
    player.wait(0.6);
    // The flag comes before the position, because at(cell) finds the entity by its position and is
    // asked twice.
    at(cell)->isDestroyed(true);
    at(cell)->RemoveBoardPositionWithMap();
    player.wait(0.1);
}

std::size_t objectsBelow(const SceneObject& object) {
    std::size_t count = 1;
    for (const SceneObject* child : object.children()) count += objectsBelow(*child);
    return count;
}

// Entities and scene objects.
std::vector<std::size_t> census() {
    // One number for each context, then one for each scene. As they are compared one by one, a
    // gain in one place can't hide a loss in another, and a scene left open makes the list longer.
    std::vector<std::size_t> counts;
    for (const IContext* context : Contexts::sharedInstance().allContexts())
        counts.push_back(std::size_t(context->count()));
    for (const auto& scene : World::scenes()) {
        counts.push_back(0);
        for (const SceneObject* root : scene->roots()) counts.back() += objectsBelow(*root);
    }
    return counts;
}

}  // namespace

TEST(BuildingMode, OpensFromTheMapAndGivesEverythingBack) {
    Profile profile({"SagaMap"});
    play(profile, [](Player& player) {
        Window::size({540, 1080});
        saga::goHome(player, 32);
        closeModals(player);
        const Ref<ViewCamera> mapCamera = game().camera().Value;
        storeRecord("PlayerData", SavedPlayerData());
        Configs::TapToBuildBoard->GridSideOffset = 1;  // six columns, and one of water on either side
        press(player, "Build");
        ASSERT_TRUE(mode().hasLoadedBoard());
        EXPECT_TRUE(gameState().isPause());
        EXPECT_FALSE(saga::isHome());
        // Taken as half the height of the view, 40.96 is also its whole width in a window twice as
        // high as wide. That is 5.12 for each of the eight columns, and the middle of columns 0 to
        // 5 lies at 2.5 * 5.12 = 12.8.
        EXPECT_NEAR(mode().camera().Value->orthographicSize, 40.96, 0.001);
        EXPECT_NEAR(mode().camera().Value->object().position().x, 12.8, 0.001);

        tapSpawnButton(player);
        mode().CreateEntity().isRequestBoardLoad(true);  // the crate that comes back is no second one
        player.wait(0.1);
        // Worked out before the first tap, because the second has to land on the same spot even if
        // the button has gone by then. Together they may leave only once.
        const Vector2 exit = player.find("ExitButton")->rect()->screenRect().center();
        player.tap(exit);
        player.tap(exit);
        player.wait(1);
        EXPECT_EQ(mode().count(), 0);
        EXPECT_EQ(game().camera().Value, mapCamera);
        EXPECT_TRUE(mapCamera->isRunning() && saga::isHome() && !gameState().isPause());
        EXPECT_EQ(PlayerPrefs::GetInt("TapToBuildIdle.SeenByPlayer"), 1);
        // The spawn button was pressed once, and the crate restored by the reload must not raise
        // the sum to 2.
        EXPECT_EQ(lastReport("ts_ttb_game_end")["crates_spawned"].asInteger(), 1);

        press(player, "Build");
        EXPECT_THAT(idAt({5, -1}), HasSubstr("crate"));
    });
}

// The window changes while the mode is open, and both cameras have to cope: the board's keeps its
// depth, and the map's, once the player is back, stands where the camera service puts it for the
// new shape.
TEST(BuildingMode, ANewWindowShapeLeavesTheBoardInSightAndFitsTheSnakesAfterwards) {
    play(Profile(), [](Player& player) {
        enterToShop(player);
        const SceneObject& camera = mode().camera().Value->object();
        const float depth = camera.position().z;
        Window::size({400, 1200});
        player.wait(0.2);
        EXPECT_EQ(camera.position().z, depth);

        leave(player);
        player.wait(0.2);
        EXPECT_EQ(game().camera().Value->object().position().y,
                  CameraService::CalculateDynamicCameraPosition().y);
    });
}

// Ten visits come first, so that what is kept for reuse is already there when census() counts. One
// object left behind by each of the next forty would show as 40 more.
TEST(BuildingMode, FiftyVisitsLeaveNothingBehind) {
    Profile profile;
    play(profile, [](Player& player) {
        int complaints = 0;
        // The remainders shift what is open and how far it has come when the player leaves. Visit
        // 0 leaves right after its crate; visit 1 waits 0.1 seconds, opens journal and popup,
        // loads the board again and leaves 0.02 seconds later.
        const auto visit = [&](int number) {
            TapToBuildService::Instance().Start();
            player.wait(0.05 + 0.05 * (number % 4));
            tapSpawnButton(player);
            if (number % 2 == 1) pull("OpenJournal");
            if (number % 3 == 1) pull("BoardCompletedPopup");
            if (number % 5 == 1) BoardService::LoadSelectedBoardWithClouds();
            player.wait(0.02 * (number % 7));
            leave(player);
        };
        enter(player);
        leave(player);
        const int sink =
            addLogSink([&](LogLevel level, auto, auto) { complaints += level >= LogLevel::Warning; });
        for (int number = 0; number < 10; ++number) visit(number);
        player.wait(3);
        const auto before = census();
        for (int number = 0; number < 40; ++number) visit(number);
        player.wait(3);
        EXPECT_EQ(census(), before);
        EXPECT_EQ(complaints, 0);
        // The sink refers to a local variable, so it has to go before this function ends.
        removeLogSink(sink);

        results::win(player);
        EXPECT_TRUE(ModalService::Instance().HasAnyModalUi());
        TapToBuildService::requestOpen();
        player.wait(0.1);
        EXPECT_FALSE(TapToBuildService::Instance().isOpen()) << "Not over a level that is ending";
    });
}

// Version 1 has a price of 5 and the other currency; 0 and the unknown 99 and -1 give 10. The
// order matters: 0 after 1 shows that the changes of a visit are taken back, and the second 1 that
// they can be made again.
TEST(BuildingMode, TakesTheBalancingVersionOfEachVisit) {
    Profile profile;
    play(profile, [](Player& player) {
        for (const auto& [version, price] : {std::pair{1, 5}, {0, 10}, {1, 5}, {99, 10}, {-1, 10}}) {
            Configs::TapToBuildBalancingTest->Version = version;
            enter(player);
            EXPECT_EQ(Configs::TapToBuild->SoftCurrencyPerSpawn, price) << version;
            EXPECT_EQ(mode().isTapToBuildUsingOskCurrency(), version == 1);
            leave(player);
        }
    });
}

// Follows a request through what can become of it: dropped on leaving, held back until a window
// closes, refused during the break after an ad, and overtaken by one from another place.
TEST(BuildingAds, TheCrateAfterTheThresholdAsksForOneUnlessTheModeHasClosed) {
    Profile profile;
    play(profile, [](Player& player) {
        // With a single item left, each crate is emptied by one tap and the next can take its
        // cell.
        const auto emptyCrates = [&](int count) {
            for (int crate = 0; crate < count; ++crate) {
                put("crate_wood", {5, -1}, 1);
                tap(player, {5, -1});
                player.wait(0.1);
            }
        };
        const auto comesAnAd = [&] { return player.waitUntil([] { return AdMediation::onScreen(); }, 2.5); };
        // An ad that comes straight away, in the middle of play, gives false. Opening and closing
        // the store makes the pause it should wait for.
        const auto comesAtPause = [&] {
            if (comesAnAd()) return false;
            pull("OpenStore");
            player.wait(0.7);
            closeModals(player);
            return comesAnAd();
        };
        const auto visit = [&] {
            ScriptableTapToBuildAdsConfig& ads = *Configs::TapToBuildAds;
            ads.AdUnlockLevel = 1;
            ads.AdCrateDepletionThreshold = 5;
            enterToShop(player);
            game().ReplaceCompletedLevels(40);  // beginners at the snakes are spared
            skipSeconds(1000);
        };
        knowAllObjects();
        visit();
        emptyCrates(6);
        leave(player);
        EXPECT_FALSE(comesAnAd());

        visit();
        emptyCrates(5);
        EXPECT_FALSE(comesAtPause());
        emptyCrates(1);
        ASSERT_TRUE(comesAtPause());
        player.waitUntil([] { return !lastReport("ts_ttb_player_state").isNull(); }, 40);
        EXPECT_EQ(lastReport("ts_ttb_player_state")["trigger"].asText(), "interstitials");
        player.wait(3);
        closeModals(player);
        emptyCrates(6);
        EXPECT_FALSE(comesAtPause()) << "It is the break after the first one";

        skipSeconds(1000);
        // The crates ask first, but no window closes to let their ad in. Then the grid unlock
        // asks, and the revenue must be entered under its placement.
        emptyCrates(6);
        player.wait(1);
        TapToBuildAdService::ShowGridUnlockInterstitial();
        ASSERT_TRUE(comesAnAd());
        sitThroughVideo(player);
        EXPECT_EQ(lastReport("ad_revenue")["placement"].asText(), "ttb_grid_unlock");
    });
}

// One is due when a window closes. It comes only if he has neither paid nor asked for anything there. Another
// is due half a minute later, and money or a video has bought him a longer pause.
TEST(BuildingAds, GiveWayToWhatThePlayerAsksFor) {
    // entry opens a window, button is pressed in it, and question and answer script the device for
    // that press. interstitials and later are running totals, taken after this window and after
    // another one half a minute on, so 1 and 1 means that no second ad came.
    struct Case {
        const char *entry, *button, *question, *answer;
        int stamina = 0, interstitials = 0, later = 1;
    };
    for (const Case& each : {
             // The video watched to its end is the one case that still holds back the later ad. In
             // the others the total has reached 1 by then, even where stamina was bought.
             Case{"Stamina", "RewardedVideoButton", "rewarded.show", "watch", 15, 0, 0},
             Case{"Stamina", "RewardedVideoButton", "rewarded.show", "skip"},
             Case{"Stamina", "PurchaseButton", "", "", 15},
             Case{"SpeedUpButton", "BoostButton", "rewarded.load", "silence"},
             Case{"PermanentWorkerButton", "BuyButton", "store.buy", "cancel"},
             Case{"PermanentWorkerButton", "BuyButton", "store.buy", "PaymentDeclined"},
             Case{"Stamina", "", "", "", 0, 1},
         }) {
        SCOPED_TRACE(std::string(each.button) + " " + each.answer);
        play(Profile(), [&](Player& player) {
            Device::script(each.question, each.answer);
            plainBoard().BoardObjects = {{"wood_4", {0, 0}}};
            enter(player, 17);
            player.wait(2);
            closeModals(player);
            mode().isTicketPopupFirstTimeSeen(true);
            game().ReplaceCompletedLevels(40);
            setBalance(Currency::HardCurrency, 100);
            setBalance(Currency::Stamina, 0);
            skipSeconds(1000);

            press(player, each.entry);
            // Asked while the window is open, so it has to wait for the closing. The next request
            // comes just before the player presses his button.
            TapToBuildAdService::ShowCrateDepletionInterstitial();
            player.wait(1.2);
            TapToBuildAdService::ShowGridUnlockInterstitial();
            if (*each.button) press(player, each.button);
            sitThroughVideo(player);
            TapToBuildAdService::ShowCrateDepletionInterstitial();  // his workers go on
            if (player.sees("OkButton")) press(player, "OkButton");
            player.wait(1.2);
            closeModals(player);
            sitThroughVideo(player);
            EXPECT_EQ(stamina(), each.stamina);
            const AdService& ads = *OskelnService::Instance().AdService;
            EXPECT_EQ(ads.TotalInterstitials(), each.interstitials);

            player.wait(30);
            closeModals(player);
            press(player, "Stamina");
            TapToBuildAdService::ShowCrateDepletionInterstitial();
            player.wait(1.2);
            closeModals(player);
            sitThroughVideo(player);
            EXPECT_EQ(ads.TotalInterstitials(), each.later);
        });
    }
}

// Three strips of cloud cover rows 2 to 4, for levels 3, 5 and 9. Two badges are shown at a time,
// so opening the first strip moves them from 3 and 5 to 5 and 9.
TEST(BuildingLand, CloudsTellTheNextLevelsAndHideWhatLiesBeneath) {
    Profile profile;
    play(profile, [](Player& player) {
        BoardMapData& land = plainBoard();
        // The areas aren't added in the order of their levels, so the badges can't simply go by
        // the list.
        add(land.LockedAreas,
            R"({"UnlockLevel": 5, "Position": [0, 3], "Size": [6, 1], "ObjectId": "Clouds"})");
        add(land.LockedAreas,
            R"({"UnlockLevel": 3, "Position": [0, 2], "Size": [6, 1], "ObjectId": "Clouds"})");
        add(land.LockedAreas,
            R"({"UnlockLevel": 9, "Position": [0, 4], "Size": [6, 1], "ObjectId": "Clouds"})");
        add(land.VineAreas, R"({"AssetPath": "Vine", "Position": [0, 2], "HitPoint": 2})");
        land.BoardObjects = {{"stone_3", {1, 2}}, {"stone_3", {2, 2}}};
        settings().ObjectDeletionUnlockLevel = 99;
        const auto badges = [] {
            std::set<std::string> levels;
            for (const LockedAreaLevelNode* badge : World::findAll<LockedAreaLevelNode>())
                levels.insert(badge->Label->Text());
            return levels;
        };
        enter(player);
        EXPECT_THAT(badges(), ElementsAre("3", "5"));
        EXPECT_FALSE(at({1, 2})->hasView());
        // This evolution borders on the vine at {0, 2}, which under the clouds can't be hit and
        // keeps both points.
        evolveAt(player, {0, 1});
        EXPECT_EQ(GetEntityWithVineArea(mode(), {0, 2})->vineArea().Hit, 2);
        closeModals(player);
        tap(player, {4, 2});
        EXPECT_TRUE(GridService::IsBoardPositionLocked({4, 2}));

        mode().ReplacePlayerLevel(3);
        const std::int64_t gemsBefore = gems();
        tap(player, {4, 2});
        player.wait(0.2);
        EXPECT_THAT(badges(), ElementsAre("5", "9"));
        EXPECT_TRUE(at({1, 2})->hasView() && GetEntityWithVineArea(mode(), {0, 2})->hasView());
        // Two of these stones come to light, but the discovery is rewarded once.
        EXPECT_EQ(gems() - gemsBefore, findObject("stone_3")->DiscoveryReward);
        EXPECT_FLOAT_EQ(land.GetProgress(), 1.0f / 3);

        Window::size({540, 720});
        player.wait(0.2);
        EXPECT_LT(player.find("9")->rect()->screenRect().max().y,
                  player.find("OfferEntries")->rect()->screenRect().y);
    });
}

// The four hit points are used up by evolutions in the four cells that share a side with the vine.
// One at a corner, such as {1, 1}, takes nothing from them.
TEST(BuildingLand, AVineIsCutBackByEvolutionsAtItsSides) {
    Profile profile;
    play(profile, [](Player& player) {
        add(plainBoard().VineAreas, R"({"AssetPath": "Vine", "Position": [2, 2], "HitPoint": 4})");
        knowAllObjects();
        enter(player);
        // The index of the first stage that is switched on, or the number of stages if none is. It
        // needs the vine's view, so it can't be asked after the last hit.
        const auto stage = [] {
            const auto& stages = World::find<VineAreaObjectView>()->Stages;
            return std::ranges::find_if(stages, [](const auto& each) { return each->active(); }) -
                   stages.begin();
        };
        evolveAt(player, {1, 1});
        EXPECT_EQ(World::find<VineAreaObjectView>()->Label->text(), "4");
        tap(player, {2, 2});
        player.wait(0.1);
        EXPECT_TRUE(player.sees("VineNeighbor"));
        // With 3, 2 and 1 points left the view is at stages 0, 1 and 2, and the tile stays
        // occupied.
        for (const auto& [cell, expected] : {std::pair{Vector2Int{1, 2}, 0}, {{3, 2}, 1}, {{2, 1}, 2}}) {
            evolveAt(player, cell);
            EXPECT_EQ(stage(), expected);
        }
        EXPECT_FALSE(GridService::IsTileEmpty({2, 2}));
        evolveAt(player, {2, 3});
        EXPECT_TRUE(GridService::IsTileEmpty({2, 2}));
        EXPECT_FALSE(World::find<VineAreaObjectView>());
    });
}

// The jetty costs coins and lets the pond tile beside it be built on next; the raft costs nothing
// and passes nothing on. The first run is killed, so the second finds what was stored without
// leaving.
TEST(BuildingLand, AJettyIsPaidForSpreadsAndStays) {
    Profile profile;
    // Each run sets the map up again, as these changes are made to the configuration and aren't
    // part of the profile.
    const auto enterPond = [](Player& player) {
        BoardMapData& land = plainBoard();
        setTile({2, 1}, "pond_jetty");
        setTile({3, 1}, "pond");
        setTile({0, 1}, "pond_raft");
        setTile({0, 2}, "pond");
        add(land.Platforms, R"({"Position": [2, 1], "Cost": {"Price": "1000"}})");
        add(land.ElevatedTiles, R"({"Id": "hill", "Position": [5, 3]})");
        land.BoardObjects = {{"wood_1", {5, 3}}};
        land.Idle.IdleCostMultiplier = 1.5f;
        enter(player);
    };
    const auto offers = [](Vector2Int cell) {
        return GetEntityWithTilePosition(mode(), cell)->hasContextUi();
    };
    // The bubble needs this moment: a finger that arrives 0.1 seconds after the tap, as tried
    // below, buys nothing.
    const auto build = [](Player& player, Vector2Int cell) {
        tap(player, cell);
        player.wait(0.4);
        press(player, "BuyButton");
    };
    play(
        profile,
        [&](Player& player) {
            enterPond(player);
            EXPECT_FLOAT_EQ(at({5, 3})->tapToBuildPosition3().Value.y, 3 * CellSize + 0.8f);
            EXPECT_FALSE(offers({3, 1}));
            drag(player, {2, 1}, {2, 4});
            player.wait(0.4);
            EXPECT_FALSE(player.sees("BuyButton")) << "the finger was scrolling";
            build(player, {2, 1});
            EXPECT_TRUE(GridService::IsTileWater({2, 1}));

            setBalance(Currency::SoftCurrency, 1500);
            tap(player, {4, 0});  // which shuts the bubble
            player.wait(0.5);
            tap(player, {2, 1});
            player.wait(0.1);
            player.tapBlindly("BuyButton");
            player.wait(0.7);
            EXPECT_EQ(coins(), 1500) << "the finger was on its way to the tile above";
            build(player, {2, 1});
            EXPECT_EQ(coins(), 1);
            EXPECT_TRUE(offers({3, 1}));
            build(player, {0, 1});  // it has no price
            EXPECT_FALSE(offers({0, 2}));
        },
        EndOfRun::Killed);
    play(profile, [&](Player& player) {
        enterPond(player);
        EXPECT_TRUE(GridService::IsTileEmpty({0, 1}) && offers({3, 1}));
        // The object moves from the hill onto the jetty, which therefore has to count as land.
        drag(player, {5, 3}, {2, 1});
        player.wait(0.4);
        EXPECT_EQ(idAt({2, 1}), "wood_1");
    });
}

TEST(BuildingSaves, ABoardIsFoundAsItWasLeftAndDamageCostsThatBoardAlone) {
    Profile profile;
    play(
        profile,
        [](Player& player) {
            knowAllObjects();
            enter(player, 2);
            tap(player, {3, 2});
            put("wood_1", {0, 0}, 2);
            put("crate_wood", {1, 0});
            player.wait(0.1);
            tap(player, {1, 0});
            GetEntityWithVineArea(mode(), {2, 4})->ReplaceVineArea({2, 4}, 2, 1);
            player.wait(0.1);
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        // The old key becomes the fallback and the new one takes its place. Loading must find the
        // board under the old key and then remove that entry.
        boardMap().FallbackSaveKey = std::exchange(boardMap().SaveKey, "Renamed");
        enter(player);
        EXPECT_FALSE(PlayerPrefs::HasKey("Meadow1"));
        EXPECT_EQ(at({0, 0})->stackSize().Value, 2);
        EXPECT_EQ(at({1, 0})->lootIndex().Value, 1);
        // One item has been taken out, so the stack is one smaller than the loot and the index
        // stands at the second item.
        EXPECT_EQ(at({1, 0})->stackSize().Value + 1, int(at({1, 0})->lootData().Value->size()));
        EXPECT_FALSE(GridService::IsBoardPositionLocked({3, 2}));
        EXPECT_TRUE(GridService::IsBoardPositionLocked({3, 3}));
        EXPECT_EQ(GetEntityWithVineArea(mode(), {2, 4})->vineArea().Hit, 1);

        const std::string dump = CheatSaveService::GetAllPrefs();
        leave(player);
        // The text breaks off in the middle and the world index is out of range. The board then
        // starts afresh, the player's level stays, and the unreadable text is kept under a key of
        // its own.
        PlayerPrefs::SetString("Renamed", "{\"BoardObjects\": [{");
        PlayerPrefs::SetInt("WorldIndex", -3);
        enter(player);
        EXPECT_EQ(idAt({0, 0}), "");
        EXPECT_EQ(mode().playerLevel().Value, 2);
        EXPECT_EQ(PlayerPrefs::GetString("Renamed.Damaged"), "{\"BoardObjects\": [{");

        leave(player);
        PlayerPrefs::SetInt("LastBoardIndex", 7);
        CheatSaveService::SetAllPrefs(dump);
        // The 7 must give way to what the dump holds. The default of -1 tells a stored 0 from a
        // missing key.
        EXPECT_EQ(PlayerPrefs::GetInt("LastBoardIndex", -1), 0);
        enter(player);
        EXPECT_EQ(idAt({0, 0}), "wood_1");
    });
}

TEST(BuildingSaves, RequestsDuringALoadBuildOneBoardTheLatest) {
    Profile profile;
    play(profile, [](Player& player) {
        enter(player);
        // The second request follows after 0.01 seconds, while the first board is still being
        // loaded.
        for (const char* key : {"Meadow2", "Meadow3"}) {
            mode().ReplaceSelectedBoard(key, BoardType::World);
            mode().CreateEntity().isRequestBoardLoad(true);
            player.wait(0.01);
        }
        player.wait(0.2);
        EXPECT_EQ(loadedBoard().SaveKey, "Meadow3");
        // A higher count would mean that tiles of another board had been built as well.
        EXPECT_EQ(mode().GetGroup(TapToBuildMatcher::Tile()).count(), int(boardMap(2).TileObjects.size()));
        EXPECT_FALSE(boardMap(1).IsBoardUnlocked());
        EXPECT_EQ(BoardService::GetCompletedBoardCount(), 2);
    });
}

TEST(BuildingContent, TheCheckNamesWhatWouldLeaveAPlayerStuck) {
    Profile profile;
    play(profile, [](Player&) {
        boardMap().Quest.Order.push_back("ice_4");
        boardMap().Quest.Reward = "1e3";
        boardMap().BoardObjects.push_back({"wood_9", {0, 0}});
        boardMap().LockedAreas.erase(boardMap().LockedAreas.begin());
        // Exactly these three, in this order: the objects, what the quest asks for, its reward.
        // The erased area is no fault in this board's own list, so a fourth entry would fail here.
        EXPECT_THAT(boardMap().faults(),
                    ElementsAre(HasSubstr("wood_9"), HasSubstr("ice_4"), HasSubstr("1e3")));
        boardMap(0, 1).BoardObjects.clear();
        const auto faults = Configs::TapToBuildWorld->faults();
        EXPECT_THAT(faults, Contains(HasSubstr("rows 0 and 1")));
        EXPECT_THAT(faults, Contains(HasSubstr("Winter1 begins without")));
    });
}
