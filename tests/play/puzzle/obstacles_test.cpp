/*
 * Plays puzzle levels by tapping and checks the second tutorial, the deaths a snake can meet and
 * the explanations of new things. A snake is looked up by its ID among the remaining ones, and the
 * tap goes to the place where the camera shows its head. The obstacle tests lay their own boards
 * from a piece of JSON plus one fixed snake, start them in place of a stored level and clear the
 * popups before they play.
 */
#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/base/preferences.h"
#include "engine/render/camera.h"
#include "engine/render/scene_picture.h"
#include "engine/scene/world.h"
#include "features/flow/level/game_service.h"
#include "features/flow/level/level_board.h"
#include "features/flow/level/level_progress.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/level_reader.h"
#include "play/player.h"
#include "ui/modal/modal_service.h"

namespace {

// Searches only the snakes that remain, so one that has already left ends in the exception and not
// in a tap at a stale place.
Vector3 headOf(int id) {
    for (CoilvaneEntity& entity : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
        const SnakeController& snake = *entity.snake().SnakeController;
        if (snake.ID == id) return snake.HeadTransform().position();
    }
    throw std::runtime_error("There is no snake " + std::to_string(id));
}

// The head is projected at the moment of the call, so a level must already be laid out with its
// camera.
void tapSnake(Player& player, int id) { player.tap(game().camera().Value->worldToScreen(headOf(id)).xy()); }

// Snake 1 looks up the middle of the board, and has whatever the text names before it.
void layBeforeSnake(Player& player, const std::string& things) {
    LevelService::StartLevel(1);
    player.wait(0.2);
    // The braces are added here: the text holds only members, such as "Traps": [...].
    const auto level = readLevel("{" + things + "}");
    // Appended after whatever snakes the text lists, so the text must leave ID 1 free.
    SnakeConfig& snake = level->Snakes.emplace_back();
    snake.ID = 1;
    // All four points have x = 0 and lie 3.5 apart, from z = -14 to z = -3.5. Obstacles around x =
    // 0, z = 7 are therefore in its way.
    snake.SetPoints({{0, 0, -14}, {0, 0, -10.5f}, {0, 0, -7}, {0, 0, -3.5f}});
    game().ReplaceLevelType("Normal");
    LevelService::StartLevel(level, 0);
    player.wait(1);
}

void closePopups(Player& player) {
    ModalService::Instance().CloseAllPopups();
    player.wait(1);
}

}  // namespace

TEST(SecondTutorial, LetsOnlyTheMarkedSnakeAnswerAndComesOnce) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "Marker"));
        LevelService::StartLevel(1);
        player.wait(1);
        // Each pair is the snake to tap and how many remain afterwards. Snake 3 gets no answer at
        // first (3 left, 0 moves), snake 1 goes (2 left, 1 move), snake 3 is refused again, then
        // snake 2 goes (1 left, 2 moves). A refused tap must not count as a move.
        for (const auto& [snake, left] : {std::pair(3, 3), {1, 2}, {3, 2}, {2, 1}}) {
            tapSnake(player, snake);
            player.wait(0.1);
            EXPECT_EQ(SnakeService::GetRemainingSnakesGroup().count(), left);
            EXPECT_EQ(game().movesUsed().Value, 3 - left);
        }
        // Two restarts show that the marker stays away and that the stored number doesn't grow
        // with further starts.
        for (int tries = 0; tries < 2; ++tries) {
            LevelService::StartCurrentLevel();
            player.wait(1);
            EXPECT_FALSE(player.sees("Marker"));
            EXPECT_EQ(Preferences::getInt("PastTutorials"), 2);
        }
        // The snake that was refused under the tutorial now makes a move at the first tap.
        tapSnake(player, 3);
        EXPECT_EQ(game().movesUsed().Value, 1);
    });
}

// Also when the last snake dies on its way out.
TEST(EveryDeath, LosesTheLevelWhichCanBeWonAfterARevival) {
    // Lies from x = -7 to x = 7 at z = 7, across the path of snake 1. It serves once as a
    // carnivore and once as an ordinary snake.
    const std::string across = R"([{"ID": 2, "Points": ["-7,0,7", "0,0,7", "7,0,7"]}])";
    const std::pair<DeadCause, std::string> deaths[] = {
        {DeadCause::Trap, R"("Traps": [{"Points": ["0,0,7", "7,0,7"]}])"},
        {DeadCause::Propeller, R"("Propellers": [{"Position": {"x": 0, "z": 7}, "Layout": "TripleT"}])"},
        {DeadCause::SpikeBall, R"("SpikeBalls": [{"Points": ["-1,0,7", "0,0,8", "1,0,7"]}])"},
        {DeadCause::Carnivore, R"("Carnivores": )" + across},
        {DeadCause::Bomb, R"("Bombs": [{"BombSnakeId": 1, "NumberOfTicks": 1}], "Snakes": )" + across}};
    Profile profile;
    play(profile, [&](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "Level 1"));
        for (const auto& [cause, things] : deaths) {
            SCOPED_TRACE(things);
            layBeforeSnake(player, things);
            // The wait below ends at any popup, so one still open from the start of the level
            // would pass for the announcement of the death.
            closePopups(player);
            const Vector3 home = headOf(1);
            tapSnake(player, 1);
            ASSERT_TRUE(player.waitUntil([] { return ModalService::Instance().HasAnyModalUi(); }));
            ASSERT_TRUE(game().isLevelFailed());
            EXPECT_EQ(game().snakeDeadLost().Cause, cause);

            GameService::Revive();
            closePopups(player);
            EXPECT_LT(distance(headOf(1), home), 0.01f);
            // Here the thing lying across is a snake of the level itself: it has to leave first,
            // both to clear the way and to let the level be completed.
            if (cause == DeadCause::Bomb) tapSnake(player, 2);
            tapSnake(player, 1);
            ASSERT_TRUE(player.waitUntil([] { return game().isLevelComplete(); }));
        }
    });
}

TEST(NewThings, AreActedOutOneAfterTheOther) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "Level 1"));
        layBeforeSnake(player, R"("Gems": [{"GemSnakeId": 1}], "Bombs": [{"BombSnakeId": 1}],
                                  "Tubes": [{"Points": ["7,0,0", "7,0,7"]}])");
        for (const std::string lesson : {"TubeLesson", "BombLesson", "GemsLesson"}) {
            std::vector<ScenePicture*> playing = World::findAll<ScenePicture>();
            // Only running pictures count; exactly one may play at a time.
            std::erase_if(playing, [](const ScenePicture* each) { return !each->isRunning(); });
            ASSERT_EQ(playing.size(), 1u);
            EXPECT_EQ(playing[0]->scene.get()->name(), lesson);
            // The button is sought from the playing picture's own panel, so the tap can't reach
            // that of another lesson.
            const SceneObject& panel = *playing[0]->object().parent()->parent();
            player.tap(panel.below("AcceptButton")->rect()->screenRect().center());
            player.wait(1);
        }
        EXPECT_FALSE(ModalService::Instance().HasAnyModalUi());
    });
}

// The first level with something new explains it; a counter tells how many gems are left.
TEST(NewThings, AreExplainedOnce) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "Level 1"));
        LevelService::StartLevel(12);
        ASSERT_TRUE(player.seesWithin(5, "Lock and key"));
        player.wait(1);
        player.tap("Got it");
        player.wait(1);
        EXPECT_FALSE(player.sees("Lock and key"));

        LevelService::StartLevel(17);
        ASSERT_TRUE(player.seesWithin(5, "Let's go"));
        player.wait(1);
        player.tap("Let's go");
        player.wait(1);
        EXPECT_TRUE(player.sees("GemUiElement"));
        // Back in the level without gems the counter must go, and the lock, already explained,
        // must not be explained again.
        LevelService::StartLevel(12);
        player.wait(1);
        EXPECT_FALSE(player.sees("GemUiElement"));
        EXPECT_FALSE(player.sees("Lock and key"));
    });
}
