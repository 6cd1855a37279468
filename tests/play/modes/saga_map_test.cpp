/*
 * Plays the road map that serves as home from level 5 on, and checks which node the player stands
 * on, how road and menu move, and what remains after a level is won, lost or left. saga::goHome
 * brings a session to the map at a given level, and saga::playNext enters the level from there.
 * Nodes are counted from zero and levels from one, so node 5 is shown as level 6. Bonus and boss
 * nodes are passed without adding to the count of levels, so a node can be ahead of that count.
 * Tests with two sessions share a Profile to see what was stored.
 */
#include "engine/base/preferences.h"
#include "features/flow/saga/saga_levels.h"
#include "features/shared/levels/level_meta_data.h"
#include "play/map.h"
#include "play/tapping.h"
#include "taptobuild/shell/service.h"
#include "ui/screens/game_ui_view.h"

using namespace results;

namespace {

// Read from the scene, so they show where things really stand. The road moves towards negative z
// as the player advances.
float road() { return game().sagaNodeScrollerEntity()->view().Value->object().position().z; }
float meadow() { return game().sagaBackgroundEntity()->view().Value->object().position().z; }

// The node has to be among those built around the player, as the lookup is dereferenced unchecked.
float sizeOfNode(int number) {
    const SceneObject& node = GetEntityWithSagaNodeIndex(game(), number)->view().Value->object();
    return node.below("NodeBody")->localScale().x;
}

void collectAndContinue(Player& player) {
    win(player);
    player.tap("ContinueButton");
    player.wait(4);
}

}  // namespace

TEST(SagaMap, NodesFollowTheTableAndItsLoop) {
    ScriptableSagaLevelsConfig table;
    table.Levels.resize(30);
    table.Levels[4].Type = LevelTypeEnum::Bonus;
    table.Levels[12].Type = LevelTypeEnum::Boss;
    // With the loop at 10 the rows 10 to 29 repeat every 20 nodes, so 32 and 52 fall on row 12.
    // Node 34 falls on row 14, not on the bonus in row 4.
    for (const int node : {12, 32, 52}) EXPECT_EQ(table.typeOf(node, 10), LevelTypeEnum::Boss) << node;
    EXPECT_EQ(table.typeOf(34, 10), LevelTypeEnum::Normal) << "the rows before the loop don't come again";
    // A loop start below zero repeats the whole table, and 34 - 30 = 4 is the bonus row. One at
    // the end of the table leaves nothing to repeat, and the nodes beyond are normal.
    EXPECT_EQ(table.typeOf(34, -3), LevelTypeEnum::Bonus);
    EXPECT_EQ(table.typeOf(42, 30), LevelTypeEnum::Normal);
    // The special nodes 4, 12, 32 and 52 are skipped in the count. Five levels are the nodes 0, 1,
    // 2, 3 and 5, so the next is 6; 25 levels skip two nodes and lead to 27, 55 skip four and lead
    // to 59.
    for (const auto& [completed, node] : {std::pair{0, 0}, {4, 4}, {5, 6}, {25, 27}, {55, 59}})
        EXPECT_EQ(table.nodeAfter(completed, 10), node) << completed;
}

TEST(SagaMap, IsHomeFromLevelFiveOn) {
    Profile profile({"SagaMap"});
    play(profile, [](Player& player) {
        // The first four levels follow one another without the map and without a way back to it.
        for (int level = 1; level < 5; ++level) {
            ASSERT_TRUE(player.seesWithin(10, format("Level {0}", level)));
            EXPECT_FALSE(player.sees("BackButton"));
            collectAndContinue(player);
        }
        ASSERT_TRUE(saga::isHome());
        saga::playNext(player);
        EXPECT_TRUE(player.sees("Level 5"));
        EXPECT_FALSE(player.sees("HintButton")) << "help is for the second try";
        win(player);
    });
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "PlayLevelButton"));
        // The first session ended on the popup, without a tap on it. The win must have been stored
        // by then, with node 5 as the next one.
        EXPECT_EQ(SagaMapService::CurrentLevel(), 5) << "left on the popup of a won level";
        EXPECT_EQ(LevelService::CompletedLevels(), 5);
    });
}

TEST(SagaMap, TheFirstPictureOfALevelShowsItWhole) {
    play(Profile({"SagaMap"}), [](Player& player) {
        saga::goHome(player, 12);
        player.tap("PlayLevelButton");
        // There is no wait after the tap, as the very first picture is judged. Without this check
        // an empty board would pass, since the loop would have nothing to look at.
        ASSERT_GT(snakesLeft(), 0);
        for (CoilvaneEntity& snake : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
            const Vector3 head = snake.snake().SnakeController->HeadTransform().position();
            EXPECT_TRUE(SnakeController::IsVisible(*game().camera().Value, head));
        }
    });
}

TEST(SagaMap, ALevelThatIsAsGoodAsWonCantBeGivenUp) {
    play(Profile({"SagaMap"}), [](Player& player) {
        saga::goHome(player, 8);
        saga::playNext(player);
        freeAllBut(player, 0);
        // All snakes are free but the completion hasn't appeared yet. None of the three buttons
        // may lead away in that gap.
        for (const char* wayOut : {"Pause", "Restart", "BackButton"}) player.tap(wayOut);
        EXPECT_TRUE(player.seesWithin(5, "Level 8 complete"));
    });
}

TEST(SagaMap, ALevelThatIsLeftWithASnakeIsntWon) {
    play(Profile({"SagaMap"}), [](Player& player) {
        saga::goHome(player, 8);
        saga::playNext(player);
        // One snake is already out of the screen while others remain. Going to the menu then must
        // not be taken for a finished board.
        SnakeService::GetRemainingSnakesGroup().GetEntities().front().isSnakeOutOfScreen(true);
        SagaMapService::GoToMainMenu();
        player.wait(0.1);
        EXPECT_FALSE(game().isLevelComplete());
    });
}

TEST(SagaMap, TheRoadSlidesAfterAWinAndRestsAfterGivingUp) {
    Profile profile({"SagaMap"});
    play(profile, [](Player& player) {
        ScriptableSagaMapConfig& config = *Configs::SagaMap;
        // Set before the map is built. At a distance of 10 level 2 stands at -10, and each win
        // moves the road by another 10.
        config.NodesDistance = 10;
        config.NodesRange = 5;
        config.SagaMainMenuMinLevel = 1;
        saga::goHome(player, 2);
        EXPECT_FLOAT_EQ(road(), -10);
        saga::playNext(player);
        saga::winAndContinue(player);
        EXPECT_FLOAT_EQ(road(), -20);
        EXPECT_FLOAT_EQ(sizeOfNode(3), sizeOfNode(2) + 0.2f);

        saga::playNext(player);
        player.tap("BackButton");
        player.wait(0.1);
        EXPECT_FLOAT_EQ(road(), -20);
        EXPECT_EQ(game().GetGroup(GameMatcher::SagaMapNode()).count(), 7);
        saga::playNext(player);
        // Leaving by BackButton is reported as quit exactly once, and entering the level again
        // doesn't add a second report.
        EXPECT_EQ(std::ranges::count_if(
                      Telemetry::log(),
                      [](const Report& report) {
                          return Json(Json::Members(report.parameters))["result"].asText() == "quit";
                      }),
                  1);

        lose(player);
        for (int step = 0; step < 3; ++step) {
            player.tap("CloseButton");
            player.wait(1);
        }
        ASSERT_TRUE(saga::isHome());
        // More pulling than the road allows, so it has to stop at its end, at -50, three nodes
        // beyond the player at -20.
        for (int pull = 0; pull < 3; ++pull) player.drag({540, 1500}, {540, 700});
        player.wait(1);
        EXPECT_NEAR(road(), -50, 0.01) << "as far as the last node";
    });
}

TEST(SagaMap, ALevelKeepsItsSurroundings) {
    Profile profile({"SagaMap"});
    play(profile, [](Player& player) {
        for (const int level : {9, 20}) saga::goHome(player, level);
        // The two sessions share nothing but the profile, so the position travels to the second
        // one as a preference.
        Preferences::setFloat("Meadow", meadow());
    });
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "PlayLevelButton"));
        EXPECT_NEAR(meadow(), Preferences::getFloat("Meadow"), 0.01);
    });
}

TEST(SagaMap, FindsThePlayersNodeWhateverWasStored) {
    struct Case {
        const char* completedKey;
        int completed;
        std::optional<int> stored;
        int node;
    };
    const char* key = LevelService::CompletedLevelsKey;
    // With 25 levels completed the matching node is 28. A stored node ahead of that is kept, one
    // behind the completed count is replaced, and a negative one gives the plain count. The last
    // case has the count under another key and no node stored.
    for (const Case& each : {Case{key, 25, 40, 40},
                             {key, 25, 20, 28},
                             {key, 25, -5, 25},
                             {"Game.CompletedLevels", 25, {}, 28}}) {
        // A new Profile for each case, so that one doesn't find what another has stored.
        play(Profile({"SagaMap"}), [&](Player& player) {
            Preferences::setInt(each.completedKey, each.completed);
            if (each.stored) Preferences::setInt(SagaMapService::CurrentLevelKey, *each.stored);
            ASSERT_TRUE(player.seesWithin(10, "PlayLevelButton"));
            EXPECT_EQ(SagaMapService::CurrentLevel(), each.node)
                << each.completedKey << " " << each.stored.value_or(0);
        });
    }
}

TEST(SagaMap, TheAlternativeViewHasNoRoadButNamesTheLevel) {
    play(Profile({"SagaMap"}), [](Player& player) {
        Configs::SagaMap->SagaMapAlternativeView = true;
        saga::goHome(player, 11);
        EXPECT_EQ(SagaMapService::GetLevelType(10), "Normal") << "bonus levels are switched off";
        EXPECT_EQ(player.text("LevelContainer"), "11");
        saga::playNext(player);
        saga::winAndContinue(player);
        EXPECT_EQ(player.text("LevelContainer"), "12");
        EXPECT_FALSE(game().isSagaMapBuilt());
    });
}

TEST(SagaMap, TheMenuSlidesAwayForTheCityAndComesBack) {
    play(Profile({"SagaMap"}), [](Player& player) {
        saga::goHome(player, 6);
        // The button is looked up at each call, so this can only be asked while it can be found.
        // That is why its absence is checked with sees.
        const auto height = [&] { return player.find("PlayLevelButton")->rect()->screenRect().center().y; };
        const float rest = height();
        blockDefaultGameUi(game(), SagaMapService::CityUIBlocker());
        player.wait(0.1);
        EXPECT_LT(height(), rest);
        player.wait(0.5);
        EXPECT_FALSE(player.sees("PlayLevelButton"));
        blockDefaultGameUi(game(), SagaMapService::CityUIBlocker(), false);
        player.wait(0.6);
        EXPECT_FLOAT_EQ(height(), rest);
    });
}

TEST(SagaMap, RemindsOfTheBuildingModeUntilThePlayerHasBeenThere) {
    const auto isRemindedAt = [](Player& player, int level) {
        Configs::Coilvane->TapToBuildIdleUnlockLevel = Configs::Coilvane->TapToBuildFirstReminder = 10;
        Configs::Coilvane->TapToBuildIdleReminderFrequency = 5;
        saga::goHome(player, level + 1);
        // Being home at level + 1 means that the given level has just been completed, which is
        // what the reminder goes by.
        return player.sees("TapToBuildPopup");
    };
    Profile profile({"SagaMap", "BuildReminder"});
    play(profile, [&](Player& player) {
        for (const int level : {9, 10, 11, 15, 16}) {
            const bool isReminded = isRemindedAt(player, level);
            EXPECT_EQ(isReminded, level == 10 || level == 15) << level;
            if (isReminded) player.pressBack();  // "Later"
            player.wait(1);
            EXPECT_FALSE(player.sees("TapToBuildPopup"));
            EXPECT_EQ(player.sees("Build"), level >= 10) << level;
        }
        // 31 isn't on a step of five from 10, but the last reminder was at 15, so the one that is
        // due comes late. After StartButton there are no more, not even in the next session.
        ASSERT_TRUE(isRemindedAt(player, 31));
        player.tap("StartButton");
        player.wait(1);
        EXPECT_TRUE(TapToBuild::TapToBuildService::Instance().isOpen());
    });
    play(profile, [&](Player& player) { EXPECT_FALSE(isRemindedAt(player, 47)); });
}

TEST(SagaMap, QuittingFromThePauseLeavesNothingOfTheLevel) {
    play(Profile({"SagaMap"}), [](Player& player) {
        saga::goHome(player, 18);
        // The camera's place on the map is noted before the level moves it, and must be the same
        // after quitting.
        const Vector3 camera = game().camera().Value->object().position();
        saga::playNext(player);
        ASSERT_TRUE(player.sees("GemUiElement"));
        for (const char* button : {"Pause", "Quit", "QuitButton"}) {
            player.tap(button);
            player.wait(1.5);
        }
        EXPECT_TRUE(player.sees("PlayLevelButton"));
        EXPECT_FALSE(player.sees("GemUiElement"));
        EXPECT_EQ(game().camera().Value->object().position(), camera);
        // The level's time must not go on counting on the map, not even when a screen is opened
        // and closed there.
        const float duration = game().currentLevelMetaData().Data->Duration;
        player.tap("Store");
        player.wait(1);
        player.pressBack();
        player.wait(1);
        EXPECT_TRUE(player.sees("PlayLevelButton"));
        EXPECT_EQ(game().currentLevelMetaData().Data->Duration, duration) << "nobody plays on the map";
    });
}

// Who played without the map gets a node beyond his count of levels, as the special nodes are passed too.
TEST(SagaMap, TheFirstWinOnItNamesTheLevelThatWasPlayed) {
    Profile profile({"SagaMap"});
    play(profile, [](Player& player) {
        saga::goHome(player, 40);
        // Node 45 is set on its own, without the levels that would lead to it. The title and the
        // completion popup must both name level 46, the one after it in counting from one.
        game().ReplaceSagaCurrentLevel(45);
        saga::playNext(player);
        EXPECT_TRUE(player.sees("Level 46"));
        results::win(player);
        EXPECT_TRUE(player.sees("Level 46 complete"));
    });
}
