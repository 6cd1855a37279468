/*
 * Plays through what a player does with the objects on the board: crates, stacks, dragging,
 * deletion, dupes, discoveries, the tutorial and the player's level. Most tests enter a bare board
 * where popups and chance are kept quiet, put objects at known cells, act by tap or drag, and read
 * back ids, stack sizes and balances. Several leave and enter again, or start a second run on the
 * same Profile, to check what was stored. The last part plays at random and checks after each step
 * that the total worth of the board still agrees with a count kept in the preferences.
 */
#include "components/input.h"
#include "components/tap_to_build_tutorial.h"
#include "engine/canvas/user_input.h"
#include "framework/helpers/random_service.h"
#include "play/taptobuild/shopper.h"
#include "taptobuild/objects/chances.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/objects/spawn_options.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/tutorial/tutorial_views.h"
#include "taptobuild/ui/context_ui.h"
#include "taptobuild/ui/effects_config.h"
#include "taptobuild/upgrades/upgrades.h"

using namespace building;
using M = TapToBuildMatcher;

// On an empty board, where no discovery, dupe or new level comes between the player and the objects.
static void enterQuietly(Player& player, int level = 1) {
    plainBoard();
    Configs::TapToBuildBoardObject->DisplayedMergeChains.clear();
    settings().DupeConfigs[0].Chance = 0;
    // The thresholds are out of reach for the few points a test earns, so no new level opens a
    // popup. This has to be in place before entering.
    settings().LevelXpThresholds.assign(30, 100000);
    enter(player, level);
}

static int count(const Matcher<TapToBuildEntity>& matcher) { return mode().GetGroup(matcher).count(); }
// An empty cell counts as 0, so a vanished object shows as a wrong number instead of a crash.
static int stackAt(Vector2Int cell) { return at(cell) ? at(cell)->stackSize().Value : 0; }

static void fillBoard() {
    // The 30 cells of the plain board. Occupied ones are left as they are, and the crate row lies
    // below them and stays untouched.
    for (const Vector2Int cell : cellsOf({0, 0, 6, 5})) {
        if (!at(cell)) put("expert_baker", cell);
    }
}

static void putCrate(Vector2Int cell, std::vector<std::string> loot) {
    // The stack size is the number of taps the crate has in it, so it must equal the number of
    // things in the loot.
    TapToBuildEntity& crate = put("crate_wood", cell, int(loot.size()));
    crate.ReplaceLootData(std::make_shared<std::vector<std::string>>(std::move(loot)));
}

// Sends a single pointer event. Unlike a tap, this leaves the finger down until a PointerUp
// follows.
static void pointer(InputEvent::Kind kind, Vector2 pixel) {
    UserInput::put({.kind = kind, .position = pixel});
}

// The spawn button is also the bin for an object that is dragged onto it. Needs an entered board.
static Vector2 binPixel() {
    return pixelOf(mode().GetGroup(M::SpawnButton()).GetSingleEntity()->tapToBuildPosition3().Value);
}

TEST(BuildingTutorial, LeadsToTheFirstEvolutionAndSavesOnlyAtItsEnd) {
    Profile profile;
    const auto fillCrateRow = [](Player& player) {
        enterAsNewcomer(player);
        ASSERT_TRUE(player.sees("TutorialButton"));
        // Six taps fill the crate row, and the coins stay at 500: the tutorial's crates cost
        // nothing.
        for (int i = 0; i < 6; ++i) tapSpawnButton(player);
        EXPECT_TRUE(player.seesWithin(1, "TutorialCrates"));
        EXPECT_EQ(coins(), 500);
    };
    // This run stops in the middle of the tutorial. The next one begins with the same steps, so it
    // fails if anything of this one was stored.
    play(profile, fillCrateRow);
    play(profile, [&](Player& player) {
        fillCrateRow(player);
        // Five taps for each of the six columns: i from 0 to 4 taps column 0, 5 to 9 column 1, and
        // so on. Stops as soon as the next step of the tutorial appears.
        for (int i = 0; i < 30 && !player.sees("TutorialStacks"); ++i) tap(player, {i / 5, CrateRow});
        player.wait(0.5);
        ASSERT_TRUE(player.sees("TutorialStacks"));
        // Follows the hand wherever it points. The limit keeps a hand that never goes away from
        // holding up the test.
        for (int i = 0; i < 5 && player.sees("Hand"); ++i) {
            player.tap(player.find("Hand")->position().xy());
            player.wait(0.5);
        }
        ASSERT_TRUE(player.sees("TutorialFuture"));
        // Waiting alone must not end the last step or store anything; the tap after it does both.
        player.wait(4);
        EXPECT_FALSE(SaveGameService::HasAnyPreexistingSaveData());
        tap(player, {2, 2});
        player.wait(1.2);
        EXPECT_TRUE(SaveGameService::HasAnyPreexistingSaveData());
        EXPECT_FALSE(player.sees("TutorialFuture") || player.sees("TutorialBackground"));
        EXPECT_FALSE(ModalService::Instance().HasAnyModalUi()) << "its discoveries are silent";
        // From here on crates have their price again.
        EXPECT_EQ(player.text("CostLabel"), "10");
    });
    play(profile, [](Player& player) {
        enterAsNewcomer(player);
        EXPECT_FALSE(player.sees("TutorialButton"));
        EXPECT_TRUE(mode().discoveredObjects().Value->contains("wood_2"));
    });
}

TEST(BuildingTutorial, PointsAtTheStoreAndExplainsALaterBoardOnce) {
    Profile profile;
    play(profile, [](Player& player) {
        // Ties the first popup to the starting board, so the explanation of a later board can be
        // tested without getting there.
        settings().TutorialPopups[0].BoardKey = boardMap().SaveKey;
        enterQuietly(player, settings().ShopMenuUnlockLevel);
        ASSERT_TRUE(player.seesWithin(2, "OrderTutorialPopup"));
        player.wait(0.6);
        press(player, "CloseButton");
        ASSERT_TRUE(player.sees("TutorialShopHand"));
        press(player, "StoreButton");
        // Both the popup and the hand have done their work by now; after a new entry neither may
        // return.
        leave(player);
        enter(player);
        EXPECT_FALSE(player.seesWithin(2, "OrderTutorialPopup"));
        EXPECT_FALSE(player.sees("TutorialShopHand"));
    });
}

TEST(BuildingTutorial, AHintOnAnObjectWaitsForItsLevel) {
    play(Profile(), [](Player& player) {
        enterQuietly(player);
        const TapToBuildEntity& object = put("wood_1", {0, 0});
        player.wait(0.1);
        // Built off the stage, so that the level and the container are set before the hint enters
        // the scene and runs for the first time.
        SceneObject& visual = SceneObject::offstage("Visual");
        auto& hint = visual.add<BoardObjectTapLevelHint>();
        hint.MinLevel = 2;
        hint.Container = &SceneObject::create("LevelHint", &visual);
        visual.enter(&object.view().Value->object());
        EXPECT_FALSE(player.seesWithin(0.1, "LevelHint"));
        mode().ReplacePlayerLevel(2);
        EXPECT_TRUE(player.seesWithin(0.1, "LevelHint"));
    });
}

TEST(SpawnButton, ChargesOnlyForACrateThatComes) {
    play(Profile(), [](Player& player) {
        enterQuietly(player);
        // A crate costs 10, so 9 is the highest balance that must fail, and 10 the lowest that
        // must do.
        setBalance(Currency::SoftCurrency, 9);
        tapSpawnButton(player);
        EXPECT_TRUE(player.sees("Not enough coins"));
        EXPECT_EQ(count(M::ObjectId()), 0);

        setBalance(Currency::SoftCurrency, 10);
        tapSpawnButton(player);
        EXPECT_EQ(idAt({5, CrateRow}), "crate_wood");
        EXPECT_EQ(coins(), 0);

        setBalance(Currency::SoftCurrency, 100);
        // One crate already stands in the row of six. Five more fit, the sixth tap finds no room,
        // and only 5 x 10 coins may be gone.
        for (int i = 0; i < 6; ++i) tapSpawnButton(player);
        EXPECT_TRUE(player.sees("No room left"));
        EXPECT_EQ(coins(), 50);

        // Empties the crate in column 0, so room is there. With the weight at 0 there is no crate
        // to choose, and a tap that brings nothing must cost nothing.
        at({0, CrateRow})->ReplaceStackSize(0);
        boardMap().CrateSpawns.SpawnChestOptions[0].Weights[0].Weight = 0;
        mode().ReplacePlayerLevel(1);
        tapSpawnButton(player);
        EXPECT_FALSE(at({0, CrateRow}));
        EXPECT_EQ(coins(), 50);
    });
}

TEST(SpawnButton, RepeatsWhileItIsHeldAndNotOnRelease) {
    play(Profile(), [](Player& player) {
        enterQuietly(player);
        Configs::TapToBuildEffects->InitialTapAndHoldDelay = 0.5f;
        Configs::TapToBuildEffects->TapAndHoldInterval = 0.2f;
        // Divides the interval, not the first delay: after 0.5 seconds crates come every 0.2 / 2 =
        // 0.1.
        mode().ReplaceTapFrequencyDivider(2);
        pointer(InputEvent::PointerDown, binPixel());
        // Just before the first delay ends. The checks then fall at 0.46, 0.56 and 0.66 seconds
        // and must find 0, 1 and 2 crates; the third comes before 0.76.
        player.wait(0.46);
        for (int crates = 0; crates < 3; ++crates) {
            EXPECT_EQ(count(M::ObjectId()), crates);
            player.wait(0.1);
        }
        // A release after repeats must not count as a tap, which would make a fourth crate.
        pointer(InputEvent::PointerUp, binPixel());
        player.wait(0.5);
        EXPECT_EQ(count(M::ObjectId()), 3);
    });
}

TEST(Crates, HandOutTheirLootInOrderAndPayEvenOnAFullBoard) {
    play(Profile(), [](Player& player) {
        enterQuietly(player);
        putCrate({2, CrateRow}, {"wood_1", "wood_1", "tree_1", "HardCurrency:5"});
        putCrate({5, CrateRow}, {"wood_1"});
        for (int i = 0; i < 3; ++i) tap(player, {2, CrateRow});
        // Joining the ids checks the order of the loot and the cells it falls on at once.
        EXPECT_EQ(idAt({2, 0}) + idAt({1, 0}) + idAt({2, 1}), "wood_1wood_1tree_1");
        // With no cell free, a crate holding an object must keep it, stack size included. The
        // other one has only gems left; they need no cell, so it pays 10 + 5 and goes.
        fillBoard();
        tap(player, {5, CrateRow});
        EXPECT_TRUE(player.sees("No room left"));
        EXPECT_EQ(stackAt({5, CrateRow}), 1);
        tap(player, {2, CrateRow});
        EXPECT_EQ(gems(), 15);
        EXPECT_FALSE(at({2, CrateRow}));
    });
}

TEST(Stacks, PullInTheSmallestAndAmongThoseTheFurthest) {
    play(Profile(), [](Player& player) {
        enterQuietly(player);
        put("wood_1", {0, 0});
        put("wood_1", {5, 0}, 2);
        put("wood_1", {2, 0});
        put("wood_1", {4, 0});
        // The stack of two at column 5 is the furthest but not the smallest. Of the two single
        // ones, column 4 is further away than column 2, so it is the one pulled in.
        tap(player, {0, 0});
        player.wait(0.4);
        EXPECT_EQ(stackAt({0, 0}), 2);
        EXPECT_FALSE(at({4, 0}));
        EXPECT_TRUE(player.sees("2 / 3"));

        // Takes the single one at column 2, which completes three. The evolution mustn't wait for
        // the flight, as the check comes without a wait between. What remains is the new wood_2
        // and the stack of two.
        tap(player, {0, 0});
        EXPECT_EQ(idAt({0, 0}), "wood_2") << "in the frame of the tap";
        EXPECT_EQ(mode().playerXp().Value, 1);
        player.wait(2);
        EXPECT_EQ(player.text("Track"), "1/100000");
        EXPECT_EQ(count(M::ObjectId()), 2);
    });
}

TEST(Stacks, KeepTheirRemainderAlsoWhenTheGameEndsInMidFlight) {
    Profile profile;
    play(profile, [](Player& player) {
        enterQuietly(player);
        put("wood_1", {0, 0}, 2);
        put("wood_1", {4, 2}, 2);
        put("tree_1", {0, 1});
        put("tree_1", {5, 1});
        // The tapped stack has two of three and needs just one from the other two, so one must
        // remain. The single trees only join to a stack of two.
        tap(player, {0, 0});
        tap(player, {0, 1});
        // Leaves without waiting, while the things are still flying. Where they were going is what
        // has to be stored, with neither side losing or doubling anything.
        leave(player);
        enter(player);
        EXPECT_EQ(idAt({0, 0}), "wood_2");
        EXPECT_EQ(stackAt({4, 2}), 1);
        EXPECT_EQ(stackAt({0, 1}), 2);
        EXPECT_EQ(count(M::ObjectId()), 3);
    });
}

TEST(Luck, OfBoostsUpgradesAndExpertsReachesTheBoard) {
    play(Profile(), [](Player& player) {
        enterQuietly(player);
        // The loot says wood_1. The spawn chance turns it into stone_1 and the luck for higher
        // levels then into stone_3, so both must act, one upon the other.
        mode().CreateEntity().AddSpawnChance("crate_wood", "stone_1", 1);
        mode().ReplaceHigherLevelSpawnChance(1, 3, "crate");
        putCrate({0, CrateRow}, {"wood_1"});
        tap(player, {0, CrateRow});
        EXPECT_EQ(idAt({0, 0}), "stone_3");
        EXPECT_TRUE(player.seesWithin(0.3, "TapToBuild SparkleAreaWhite"));
        player.wait(0.4);
        // The sparkle belongs to the fresh find and has to go once the object is tapped.
        tap(player, {0, 0});
        player.wait(0.1);
        EXPECT_FALSE(player.sees("TapToBuild SparkleAreaWhite"));

        mode().CreateEntity().AddDoubleStackChance("tree_2", 1);
        mode().CreateEntity().AddFreeDupeChance("tree_2", 1);
        mode().ReplaceEvolutionXpMultiplier(1, 2);
        mode().ReplaceExpertEvolutionXpMultiplier(1);
        // Two objects where a stack needs three: the doubled one makes up the difference, and the
        // free dupe puts a second tree_3 beside the first.
        put("tree_2", {3, 3});
        put("tree_2", {5, 0});
        tap(player, {3, 3});
        EXPECT_EQ(idAt({3, 3}) + idAt({2, 3}), "tree_3tree_3");
        EXPECT_EQ(mode().playerXp().Value, 3 * 2 + 2 * 3);

        // Four wool_1 in two stacks. Three make the next object, and the fourth has to be left
        // where it was even though stacking is instant.
        mode().ReplaceExpertChanceToInstantStackItems(1);
        put("wool_1", {0, 4}, 2);
        put("wool_1", {5, 4}, 2);
        tap(player, {0, 4});
        player.wait(0.8);
        EXPECT_EQ(stackAt({5, 4}), 1) << "luck takes nothing away";
    });
}

TEST(Dragging, SwapsOrFindsTheNearestFreeCellAndLosesNothing) {
    play(Profile(), [](Player& player) {
        plainBoard();
        enterQuietly(player);
        const auto drop = [&](Vector2Int from, Vector2Int to) {
            drag(player, from, to);
            player.wait(0.4);
        };
        put("wood_1", {0, 0});
        put("wood_1", {3, 1});
        // A trader doesn't give way. What is dropped on him lands on the free cell next to him.
        put("trader", {3, 3});
        drop({0, 0}, {3, 1});
        EXPECT_EQ(stackAt({3, 1}) + stackAt({2, 1}), 2) << "a drop never merges";
        drop({3, 1}, {3, 3});
        EXPECT_EQ(idAt({2, 3}), "wood_1");
        // The crate row takes no ordinary objects, so the piece goes to the nearest cell of the
        // board above it.
        drop({2, 3}, {5, CrateRow});
        EXPECT_EQ(idAt({5, 0}), "wood_1");
        // The exact position is compared, to show that the object has come to rest on its cell.
        EXPECT_EQ(at({5, 0})->tapToBuildPosition3().Value, GridService::GridToWorld(Vector2Int{5, 0}));

        put("tree_1", {0, 4});
        // Clouds are added over a cell that is already occupied. The object under them must
        // neither swap nor move, so the dropped one lands beside it.
        mode().lockedAreaMap().Value->insert({0, 4});
        drop({5, 0}, {0, 4});
        EXPECT_EQ(idAt({0, 4}) + idAt({0, 3}), "tree_1wood_1") << "what is under clouds stays there";

        fillBoard();
        put("crate_wood", {1, CrateRow});
        // On a full board a crate can't come up, because the object in its way would have to go
        // down into the crate row. Both stay.
        drop({1, CrateRow}, {2, 1});
        EXPECT_EQ(idAt({1, CrateRow}) + idAt({2, 1}), "crate_woodwood_1") << "there is no room to make";
        // Two ordinary objects can simply trade places, even without a free cell.
        drop({2, 1}, {0, 0});
        EXPECT_EQ(idAt({0, 0}) + idAt({2, 1}), "wood_1expert_baker");
    });
}

TEST(Dragging, ALargeObjectPushesAllAsideAndTheBoardScrollsUnderAnEmptyHand) {
    play(Profile(), [](Player& player) {
        auto& objects = Configs::TapToBuildBoardObject->BoardObjects;
        // Changed before entering, so the object is made with its four cells. The board is cleared
        // by hand instead of by plainBoard(), which would make it too low to scroll.
        std::ranges::find(objects, "wood_3", &BoardObjectConfig::Id)->Size = {2, 2};
        boardMap().LockedAreas.clear();
        boardMap().BoardObjects.clear();
        boardMap().VineAreas.clear();
        enter(player);
        put("wood_3", {0, 0});
        put("tree_1", {3, 1});
        put("tree_2", {4, 2});
        // The new place covers columns 3 and 4 in rows 1 and 2, with a tree in each of two
        // opposite corners. Both have to move to different free cells.
        drag(player, {0, 0}, {3, 1});
        player.wait(0.4);
        for (const Vector2Int cell : cellsOf({3, 1, 2, 2})) EXPECT_EQ(idAt(cell), "wood_3");
        EXPECT_EQ(idAt({2, 1}) + idAt({4, 3}), "tree_1tree_2");
        EXPECT_FALSE(at({1, 1}));

        // The drag starts on an empty cell, so it takes hold of the board and moves it by the two
        // rows between the cells.
        drag(player, {0, 3}, {0, 1});
        EXPECT_NEAR(mode().cameraScroll().Value, 2 * CellSize, 1);

        // Whoever may throw things away reaches the bin from anywhere.
        mode().ReplacePlayerLevel(settings().ObjectDeletionUnlockLevel + 1);
        player.wait(0.1);
        // The same gesture with an object in the hand goes to the lower left corner of the screen.
        // It is slow enough for the board to scroll back, by more than the tolerance of the check
        // above.
        player.drag(pixelOf(Vector2Int{2, 1}), {50, 20}, 1.5);
        EXPECT_LT(mode().cameraScroll().Value, 2 * CellSize - 2);
    });
}

TEST(Deletion, IsExplainedOnceAndAsksFirst) {
    play(Profile(), [](Player& player) {
        enterQuietly(player, settings().ObjectDeletionUnlockLevel - 1);
        // Drops the object on the bin and tells whether the question came up. The wait is shorter
        // than the half second in which the popup ignores its button.
        const auto throwAway = [&](Vector2Int cell) {
            player.drag(pixelOf(cell), binPixel());
            player.wait(0.4);
            return player.sees("ConfirmButton");
        };
        put("wood_1", {2, 3});
        put("worker", {4, 4});
        EXPECT_FALSE(throwAway({2, 3}));
        // Below the level for deletion the bin is no target. The piece comes to lie on the board's
        // cell nearest to where it was dropped.
        ASSERT_EQ(idAt({2, 0}), "wood_1");

        mode().ReplacePlayerLevel(settings().ObjectDeletionUnlockLevel);
        player.wait(0.7);
        // The new level brings up the explanation once. It has to be closed before anything can be
        // dragged.
        press(player, "CloseButton");
        EXPECT_FALSE(throwAway({4, 4})) << "a worker can't be thrown away";
        ASSERT_TRUE(throwAway({2, 0}));
        // Pressed too early, the confirmation must do nothing. The popup is still open, so it can
        // be cancelled, and the object is still there.
        player.tapBlindly("ConfirmButton");
        press(player, "CancelButton");
        ASSERT_TRUE(at({2, 0})) << "the first half second doesn't count";
        ASSERT_TRUE(throwAway({2, 0}));
        // Together with the wait in throwAway this makes 0.7 seconds, past the time in which the
        // button is dead.
        player.wait(0.3);
        press(player, "ConfirmButton");
        leave(player);
        enter(player);
        // Only the worker is left, and the explanation doesn't come a second time.
        EXPECT_EQ(count(M::ObjectId()), 1);
        EXPECT_FALSE(ModalService::Instance().HasAnyModalUi());
    });
}

TEST(Dupes, AreBoughtForGoodOrExpireAndAreNeverSaved) {
    play(Profile(), [](Player& player) {
        enterQuietly(player);
        Configs::TapToBuild->DupeConfigs[0].Chance = 1;
        // Three full stacks evolve on their own. With a chance of 1 each would bring a dupe, but
        // no more than two may stand at once.
        for (const int x : {0, 2, 5}) put("wood_3", {x, 0}, 3);
        player.wait(0.5);
        ASSERT_EQ(count(M::Dupe()), 2) << "the limit";
        EXPECT_TRUE(player.sees("01:30") || player.sees("01:29"));
        press(player, "BuyButton");
        EXPECT_EQ(gems(), 10) << "it opened by itself, over somebody else's tile";
        const auto tapDupe = [&] {
            // Takes whichever dupe comes first, since their cells aren't known beforehand.
            tap(player, (*mode().GetEntities(M::Dupe()).begin()).boardPosition().Value);
            player.wait(0.6);
        };
        tapDupe();
        press(player, "BuyButton");
        // The dupe costs 8 of the 10 gems and becomes an ordinary object. The 2 gems left aren't
        // enough for the other one, so the next purchase leads to the offers.
        EXPECT_EQ(gems(), 2);
        EXPECT_EQ(count(M::Dupe()), 1);
        for (const TapToBuildEntity& building : mode().GetEntities(M::IdleTimer().NoneOf(M::Dupe())))
            EXPECT_TRUE(showsContextUi(building, "IdleUi"));

        tapDupe();
        press(player, "BuyButton");
        EXPECT_TRUE(player.sees("TapToBuildOffersPage"));
        closeModals(player);
        // The full time of a dupe. The three evolved objects and the bought one remain.
        skipSeconds(90);
        player.wait(0.1);
        EXPECT_EQ(count(M::ObjectId()), 4);

        put("wood_3", {3, 3}, 3);
        player.wait(0.1);
        EXPECT_EQ(count(M::Dupe()), 1);
        // There are five lasting objects and one dupe now. After entering again just the five may
        // be there.
        leave(player);
        enter(player);
        EXPECT_EQ(count(M::ObjectId()), 5);
    });
}

TEST(Discovery, PaysOnceAndLeadsToItsPageOfTheJournal) {
    play(Profile(), [](Player& player) {
        enterToShop(player);
        put("stone_1", {0, 0}, 3);
        put("stone_1", {3, 0}, 3);
        player.wait(1.5);
        EXPECT_EQ(gems(), 11);
        // The balance has risen by 1, though two stacks became the same stone_2: a discovery pays
        // once. The label catches up when the gem lands.
        EXPECT_EQ(player.text("Gems"), "10") << "the gem is still flying";
        player.wait(2);
        EXPECT_EQ(player.text("Gems"), "11");
        press(player, "DetailsButton");
        EXPECT_EQ(player.text("TitleLabel"), "Stone");
        EXPECT_TRUE(player.sees("1 / 6"));
        const Rect strip = player.find("Strip")->rect()->screenRect();
        // A fifth of the strip to the left of its middle lies the neighbouring chapter.
        player.tap(strip.center() - Vector2{strip.width / 5, 0});
        player.wait(0.5);
        EXPECT_EQ(player.text("TitleLabel"), "Trees");
        leave(player);
        enter(player);
        // The same object again after a new entry, which shows that the discovery itself was
        // stored and not just its payment.
        put("stone_1", {5, 0}, 3);
        EXPECT_FALSE(player.seesWithin(1.5, "DiscoveryPopup"));
        EXPECT_EQ(gems(), 11);
    });
}

TEST(Discovery, IsPaidAlsoWhenTheVisitEndsWithItsFrame) {
    for (const EndOfRun end : {EndOfRun::Quit, EndOfRun::Killed}) {
        // A fresh profile for each kind of ending, or the second would find wood_4 already
        // discovered.
        Profile profile;
        play(
            profile,
            [&](Player& player) {
                plainBoard();
                enter(player);
                put("wood_3", {0, 0}, 2);
                put("wood_3", {3, 3});
                // The run ends right after this tap, with no frame in between to wait for. Object,
                // discovery and reward must already be in what is stored.
                tap(player, {0, 0});
                if (end == EndOfRun::Quit) leave(player);
            },
            end);
        play(profile, [](Player& player) {
            enter(player);
            EXPECT_EQ(idAt({0, 0}), "wood_4");
            EXPECT_TRUE(mode().discoveredObjects().Value->contains("wood_4"));
            EXPECT_EQ(gems(), 10 + findObject("wood_4")->DiscoveryReward);
        });
    }
}

TEST(PlayerLevel, RisesOnceForEachGainAndLiftsTheClouds) {
    play(Profile(), [](Player& player) {
        settings().LevelXpThresholds = {10, 20, 30};
        enter(player);
        // Taps the clouds and tells whether the cell is still locked, so the same step serves
        // before and after the new level.
        const auto tapClouds = [&] {
            tap(player, {0, 2});
            return GridService::IsBoardPositionLocked({0, 2});
        };
        EXPECT_TRUE(tapClouds());
        // 35 points pay the 10 of the first level and leave 25. That would do for the next 20 as
        // well, but a single gain lifts the level only once.
        mode().ReplacePlayerXp(35);
        player.wait(3.5);
        EXPECT_EQ(player.text("LevelNode"), "2");
        EXPECT_EQ(player.text("Track"), "25/20");
        EXPECT_FALSE(tapClouds());
        // One more point makes 26, which now pays the 20 for level 3 and leaves 6. The evolution
        // after it must add nothing.
        pull("GetOneXp");
        player.wait(0.1);
        put("wood_1", {0, 0}, 3);
        player.wait(0.1);
        EXPECT_EQ(mode().playerLevel().Value, 3);
        EXPECT_EQ(mode().playerXp().Value, 6) << "the highest level gains nothing";
    });
}

TEST(Discovery, OfTheBeaconPaysOnlyThroughItsButton) {
    play(Profile(), [](Player& player) {
        enterQuietly(player);
        CreateGamePopup("BoardWonderDiscoveredPopup");
        player.wait(0.7);
        // Going back must not close this popup, or its reward would be lost; the button has to be
        // there still.
        player.pressBack();
        press(player, "OpenButton");
        EXPECT_EQ(coins(), 500 + boardMap().Quest.GetReward().asInteger());
        EXPECT_FALSE(player.sees("BoardWonderDiscoveredPopup"));
    });
}

TEST(Luck, OfEachStepOfTheWarehouseBringsBetterThingsOnEveryIsland) {
    play(Profile(), [](Player& player) {
        enterQuietly(player);
        const auto findsBetter = [](const SpawnChestOption& crates) {
            // Chance decides, so up to 1000 crates are opened, and a single better find is enough.
            for (int i = 0; i < 1000; ++i) {
                const BoardObjectConfig& crate = *findObject(crates.GetRandomObjectId());
                for (const std::string& id : findLoot(findResourceNode(crate.Id)->LootId)->GetLoot()) {
                    const BoardObjectConfig* better = tryHigherLevelSpawn(crate, *findObject(id));
                    // No luck gives a null pointer. A find counts only if its level is really
                    // higher than that of the thing it replaces.
                    if (better && better->Level > findObject(id)->Level) return true;
                }
            }
            return false;
        };
        const int steps = GetEntityWithUpgradeType(mode(), UpgradeType::Warehouse)->maxLevel().Value;
        // Goes through the steps, worlds, boards and crate options in turn, and names the
        // combination in the message, as a config entry is the likely culprit.
        for (int step = 1; step <= steps; ++step) {
            setUpgradeLevel(UpgradeType::Warehouse, step);
            for (const auto& world : Configs::TapToBuildWorld->Worlds) {
                for (const auto& board : world->Sequence) {
                    for (const SpawnChestOptionConfig& option : board->CrateSpawns.SpawnChestOptions)
                        EXPECT_TRUE(findsBetter({option.Weights}))
                            << "step " << step << ", " << board->SaveKey << " from level " << option.Level;
                }
            }
        }
    });
}

// In things of level 1, also those still in their crates; what flies into a stack is counted there.
static int worthOfBoard() {
    const auto worthOf = [](const std::string& id) {
        // Three of a kind make the next level up to level 4, then two do: 9 x 3 = 27, but 27 x 2 =
        // 54. Merging thus leaves the sum unchanged. The table ends at level 6.
        constexpr int Worth[] = {1, 3, 9, 27, 54, 108};
        return Worth[findObject(id)->Level - 1];
    };
    int worth = 0;
    for (const TapToBuildEntity& object : mode().GetEntities(M::ObjectId().NoneOf(M::UnsavedObject()))) {
        // The object must also be the one its cell knows, which catches two objects on one cell or
        // an entry left behind.
        EXPECT_EQ(at(object.boardPosition().Value), &object);
        if (!object.hasLootData()) {
            worth += object.stackSize().Value * worthOf(object.objectId().Value);
            continue;
        }
        // What has been taken from the crate lies before the index and is counted on the board;
        // adding it here would count it twice.
        for (const std::string& item : std::span(*object.lootData().Value).subspan(object.lootIndex().Value))
            worth += worthOf(item);
    }
    return worth;
}

// What has been put onto the board is counted in the preferences, so the count outlives a kill with the
// board.
static void playAtRandom(Player& player, int seed) {
    enterQuietly(player);
    pull("GivePermanentWorker");
    // The seed fixes the choices, and the message of a failed check names it, so a failure can be
    // played again.
    Random random(seed);
    const auto anyCell = [&] { return randomBetween(random, Vector2Int{0, CrateRow}, Vector2Int{6, 5}); };
    for (int step = 1; step <= 300; ++step) {
        ASSERT_EQ(worthOfBoard(), PlayerPrefs::GetInt("Worth")) << "seed " << seed << ", step " << step;
        const Vector2Int cell = anyCell();
        // Twenty-five of the 300 steps may add a crate, if its cell is free. The loot has five
        // things of level 1 and one of level 2: 5 + 3 = 8, the number added to the count.
        if (step % 12 == 1 && !at({cell.x, CrateRow})) {
            putCrate({cell.x, CrateRow}, {"wood_1", "wood_1", "tree_1", "tree_1", "wood_2", "tree_1"});
            PlayerPrefs::SetInt("Worth", PlayerPrefs::GetInt("Worth") + 8);
        } else if (random.chance(0.2f)) {
            player.drag(pixelOf(cell), pixelOf(anyCell()), 0.05);
        } else {
            // Four taps in ten go to the crate row, which random cells alone would seldom hit.
            tap(player, random.chance(0.4f) ? Vector2Int{cell.x, CrateRow} : cell);
        }
        if (step == 150) {
            leave(player);
            // Half way through, the board is stored and loaded again. The check at the top of the
            // next step compares it with the count.
            enterQuietly(player);
        }
    }
}

TEST(BoardObjects, ASenselessStoredEntryBlocksNoCell) {
    play(Profile(), [](Player& player) {
        PlayerPrefs::SetString("Meadow1", R"({
            "BoardObjects": [
                {"ObjectId": "beacon_meadow_1", "Position": [2, 9]},
                {"ObjectId": "wood_1", "Position": [9, 99], "StackSize": 1},
                {"ObjectId": "crate_wood", "Position": [0, -1], "StackSize": 3, "LootIndex": 9, "Loot": ["wood_1"]},
                {"ObjectId": "crate_wood", "Position": [1, -1], "StackSize": 2, "Loot": ["retired", "wood_1"]},
                {"ObjectId": "crate_wood", "Position": [2, -1], "StackSize": 50}],
            "LockedAreas": [
                {"UnlockLevel": 7, "Position": [0, 8], "Size": [60000, 60000], "ObjectId": "Clouds"},
                {"UnlockLevel": 2, "Position": [1, 0], "Size": [1, 1], "ObjectId": "Retired"}],
            "VineAreas": [{"AssetPath": "Retired", "Position": [0, 0], "HitPoint": 1, "CurrentHitPoint": 1}]})");
        enter(player);
        EXPECT_EQ(idAt({2, 9}), "beacon_meadow_1");
        EXPECT_FALSE(GetEntityWithBoardPosition(mode(), {9, 99}));
        EXPECT_FALSE(at({0, CrateRow}));
        // The huge area is cut to the board: 6 columns in the rows 8 and 9 make 12 cells. The area
        // with an unknown object adds none.
        EXPECT_EQ(mode().lockedAreaMap().Value->size(), 12u);
        EXPECT_EQ(count(M::VineArea()), 0);
        // A stack size of 50 is brought down to the number of things in the crate, or the last
        // taps would find nothing.
        EXPECT_EQ(stackAt({2, CrateRow}), int(at({2, CrateRow})->lootData().Value->size()));
        // The unknown id in this loot is passed over, so a single tap brings wood_1 and uses up
        // the crate.
        tap(player, {1, CrateRow});
        EXPECT_EQ(idAt({1, 0}), "wood_1");
        EXPECT_FALSE(at({1, CrateRow}));
    });
}

TEST(BoardObjects, AreNeitherLostNorDoubledByRandomPlayLeavingAndKills) {
    Profile profile;
    // The three runs build on one another, as profile and count are shared. Each ends killed, so
    // the next one starts from whatever had been stored.
    for (const int seed : {1, 2, 3})
        play(profile, [&](Player& player) { playAtRandom(player, seed); }, EndOfRun::Killed);
    play(profile, [](Player& player) {
        playAtRandom(player, 4);
        // Guards against a count that agrees only because hardly anything was put down. One run
        // can add at most 25 x 8 = 200.
        EXPECT_GT(worthOfBoard(), 200);
        // Lets go of whatever the last drag may still hold; after a second no object may be left
        // in flight.
        input().ReplaceTapToBuildInputState(InputState::None);
        player.wait(1);
        EXPECT_EQ(count(M::Flying()), 0);
    });
}
