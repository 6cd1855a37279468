// What a player can do on a board, with the figures that one would measure.
#include <fstream>
#include <sstream>

#include "../../tools/level_stage/level_stage.h"
#include "components/coilvane.h"
#include "components/game.h"
#include "components/game_state.h"
#include "device/device.h"
#include "engine/base/random.h"
#include "engine/core/asset_library.h"
#include "engine/engine.h"
#include "engine/render/camera.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/shared/levels/level_reader.h"

namespace {

// Snakes are laid on a board, tapped and given time to move, and the tests then read head
// positions, flags on the entities and the count of moves. lay turns lists of points into a level
// and shows it on the stage, tap and play drive it, and snake and entity look up what came of it.
// One engine without a window serves the whole suite, while every test gets a stage of its own.
// The later tests turn to tubes, boards in space, pauses, revivals and damaged level files.
struct BoardTest : testing::Test {
    static void SetUpTestSuite() {
        EngineOptions options;
        options.hasWindow = false;
        options.dataFolder = testing::TempDir() + "board_test";
        Engine::start(options, Device::phone());
    }
    static void TearDownTestSuite() { Engine::stop(); }

    LevelStage stage;

    // Each snake by its points from the tail to the head.
    void lay(const std::vector<std::vector<Vector3>>& snakes, int iteration = 0) {
        auto level = std::make_shared<LevelConfig>();
        for (const std::vector<Vector3>& points : snakes) {
            SnakeConfig& snake = level->Snakes.emplace_back();
            // IDs count from 1 in the order of the list, since the new entry is already in the
            // size. Tests name snakes by these numbers.
            snake.ID = int(level->Snakes.size());
            snake.SetPoints(points);
        }
        stage.show(level, iteration);
    }
    // The pointer is followed unchecked, so ask only for an ID that is on the board.
    SnakeController& snake(int id) { return *stage.snake(id); }
    CoilvaneEntity& entity(int id) { return *snake(id).SnakeEntity(); }
    int movesUsed() { return stage.contexts.game.movesUsed().Value; }
    // On the level's own board, wherever that stands.
    static Vector3 headOf(const SnakeController& snake) {
        // The parent is moved, and on the other pass turned, to centre the board. In its local
        // space the figures given to lay still hold.
        return snake.object().parent()->toLocal(snake.SnakeHead->object().position());
    }
    // Offsets remain after the shaking, so this also answers for a shake that is over.
    static bool hasWiggled(const SnakeController& snake) { return !snake.splineMesh->offsets.empty(); }
};

MATCHER_P(NearTo, place, "") { return distance(arg, place) < 0.02f; }

// The first looks up at the second, which lies across its way, 20 units ahead.
const std::vector<std::vector<Vector3>> AcrossTheWay = {
    {{0, 0, -20.5f}, {0, 0, -17}, {0, 0, -13.5f}, {0, 0, -10.5f}},
    {{-7, 0, 10.5f}, {-3.5f, 0, 10.5f}, {0, 0, 10.5f}, {3.5f, 0, 10.5f}}};

}  // namespace

TEST_F(BoardTest, ASnakeSlidesUpToAnotherRestsGoesBackAndIsFreeInTheEnd) {
    lay(AcrossTheWay);
    SnakeController& first = snake(1);
    const Vector3 home = headOf(first);

    stage.tap(first);
    EXPECT_GT(headOf(first).z, home.z) << "the answer to a tap begins in its own frame";
    // The way of 17.5 units takes more than 0.25 and at most 0.35 seconds, and the two checks
    // stand on either side of its end.
    stage.play(0.25);
    EXPECT_TRUE(first.IsMoving());
    stage.play(0.1);
    EXPECT_FALSE(first.IsMoving());
    // The head starts at z = -10.5 and ends at 7, which is 3.5 short of the other snake's line at
    // 10.5.
    EXPECT_THAT(headOf(first), NearTo(home + Vector3(0, 0, 17.5f)));

    stage.tap(first);
    stage.play(0.35);
    EXPECT_THAT(headOf(first), NearTo(home));
    // Four points were laid, so nothing that the way added to the body may be left after the
    // return.
    EXPECT_EQ(first.computer->pointCount(), 4u);

    stage.tap(snake(2));
    stage.play(3);
    stage.tap(first);
    EXPECT_TRUE(entity(1).isSnakeLeavingScreen());
    stage.play(4);
    EXPECT_TRUE(entity(1).isSnakeOutOfScreen() && entity(2).isSnakeOutOfScreen());
    // Sliding up, going back and the two departures count one move each.
    EXPECT_EQ(movesUsed(), 4);
    EXPECT_EQ(stage.contexts.game.GetGroup(GameMatcher::Position3()).count(), 2) << "a coin each";
}

TEST_F(BoardTest, ASnakeGoesOnWhenItsWayHasBecomeFreeMeanwhile) {
    lay(AcrossTheWay);
    stage.tap(snake(1));
    // Snake 2 sets out while the first is still on its way, so the stop that was there at the tap
    // must not be final.
    snake(2).TryMovingForward(true);
    stage.play(4);
    EXPECT_TRUE(entity(1).isSnakeOutOfScreen());
    EXPECT_EQ(movesUsed(), 2);
}

TEST_F(BoardTest, ACoveredSnakeShakesAndThenWhatLiesOnIt) {
    // The second snake crosses at z = -3.5, and its middle point is raised to 3.3 right above the
    // third point of the first. That makes it lie on top instead of in the way.
    lay({{{0, 0, -10.5f}, {0, 0, -7}, {0, 0, -3.5f}, {0, 0, 0}, {0, 0, 3.5f}, {0, 0, 7}},
         {{-7, 0, -3.5f},
          {-3.5f, 0, -3.5f},
          {0, 3.3f, -3.5f},
          {3.5f, 0, -3.5f},
          {7, 0, -3.5f},
          {10.5f, 0, -3.5f}}});
    stage.tap(snake(1));
    stage.play(0.1);
    EXPECT_TRUE(hasWiggled(snake(1)));
    EXPECT_FALSE(hasWiggled(snake(2)));
    // The shake reaches the snake on top later than the tapped one: not yet after 0.1 seconds, but
    // by 0.2.
    stage.play(0.1);
    EXPECT_TRUE(hasWiggled(snake(2)));
    stage.play(2);
    EXPECT_EQ(movesUsed(), 1);
    EXPECT_EQ(stage.remaining().size(), 2u);
}

// The arch slides far off, the other one up to the third and across the arch's way, and the arch comes back.
TEST_F(BoardTest, TwoThatHoldEachOtherComeApartAgain) {
    // Snake 1 arches over snake 2 at the origin and looks left along z = 7, where snake 4 stops it
    // at x = -42. Snake 2 looks up the column x = 0 towards snake 3 at z = 14.
    lay({{{-3.5f, 0, 0}, {0, 3.3f, 0}, {3.5f, 0, 0}, {10.5f, 0, 0}, {10.5f, 0, 7}, {7, 0, 7}, {3.5f, 0, 7}},
         {{0, 0, -21}, {0, 0, -7}, {0, 0, 0}, {0, 0, 3.5f}},
         {{-3.5f, 0, 14}, {0, 0, 14}, {3.5f, 0, 14}},
         {{-42, 0, 3.5f}, {-42, 0, 7}, {-42, 0, 10.5f}}});
    const auto tap = [&](std::initializer_list<int> ids) {
        for (const int id : ids) {
            stage.tap(snake(id));
            // Three seconds let each move end before the next tap, as a tap means something else
            // to a snake on its way.
            stage.play(3);
        }
    };
    tap({1, 2, 1, 3, 4, 1});
    ASSERT_EQ(stage.remaining().size(), 2u);
    // Snake 2 is still away from home and crosses z = 7, so the arch cannot go, while the arch
    // lies over snake 2 again. Sending snake 2 home first breaks the knot.
    ASSERT_GT(snake(2).MoveForwardCount(), 0);
    tap({2, 1, 2});
    EXPECT_TRUE(stage.remaining().empty());
}

TEST_F(BoardTest, ASnakeRightBehindAnotherOnlyShakes) {
    // The gap is 3.5, the distance at which a sliding snake stops anyway, so there is no room for
    // a step. The tap still costs a move.
    lay({{{0, 0, -7}, {0, 0, -3.5f}, {0, 0, 0}}, {{-3.5f, 0, 3.5f}, {0, 0, 3.5f}, {3.5f, 0, 3.5f}}});
    stage.tap(snake(1));
    stage.play(1);
    EXPECT_TRUE(hasWiggled(snake(1)));
    EXPECT_EQ(snake(1).MoveForwardCount(), 0);
    EXPECT_EQ(movesUsed(), 1);
}

TEST_F(BoardTest, TheOtherPassShowsTheBoardFromItsOtherSideInOtherColours) {
    lay({{{0, 0, 0}, {5, 0, 10}, {10, 0, 20}}}, 1);
    // The reference is used again after the second lay, so this relies on both levels being shown
    // under the same object.
    SceneObject& elements = *snake(1).object().parent();
    EXPECT_EQ(snake(1).colorEnum, ColorEnum::Turquoise);
    // The middle of the points is (5, 0, 10). Turned by half a circle, a point p lands at (5, 0,
    // 10) - p, so the middle comes to the origin. Unturned, the shift has to be the negative one.
    EXPECT_THAT(elements.localPosition(), NearTo(Vector3(5, 0, 10)));
    EXPECT_THAT(elements.forward(), NearTo(-Forward));
    lay({{{0, 0, 0}, {5, 0, 10}, {10, 0, 20}}});
    EXPECT_THAT(elements.localPosition(), NearTo(Vector3(-5, 0, -10)));
}

// Snake 1 looks into a tube that leads it back down the board.
static std::shared_ptr<LevelConfig> withTube() {
    auto level = std::make_shared<LevelConfig>();
    SnakeConfig& snake = level->Snakes.emplace_back();
    snake.ID = 1;
    snake.SetPoints({{0, 0, -14}, {0, 0, -10.5f}, {0, 0, -7}});
    TubeConfig& tube = level->Tubes.emplace_back();
    // The last leg runs from z = 0 to -3.5 at x = 7, so whoever comes out goes on down that
    // column.
    tube.SetPoints({{0, 0, 3.5f}, {0, 0, 7}, {7, 0, 7}, {7, 0, 0}, {7, 0, -3.5f}});
    return level;
}

TEST_F(BoardTest, ASnakeCanLeaveWhenNobodyLiesBehindItsTube) {
    const auto level = withTube();
    stage.show(level);
    EXPECT_TRUE(snake(1).canLeave());
    SnakeConfig& across = level->Snakes.emplace_back();
    across.ID = 2;
    // This one crosses x = 7 at z = -21, below the tube's far end. Straight ahead of snake 1
    // nothing has changed, so the check has to follow the tube.
    across.SetPoints({{3.5f, 0, -21}, {7, 0, -21}, {10.5f, 0, -21}});
    stage.show(level);
    EXPECT_FALSE(snake(1).canLeave());
    EXPECT_TRUE(snake(2).canLeave());
}

TEST_F(BoardTest, ASnakeComesOutAtTheOtherEndOfATube) {
    stage.show(withTube());
    stage.tap(*stage.snake(1));
    EXPECT_GT(stage.snake(1)->headCollider->object().localPosition().x, 6.5f)
        << "for the rules it is there at once";
    EXPECT_LT(headOf(*stage.snake(1)).z, 0) << "the eye sees it set out";
    stage.play(0.3);
    EXPECT_GT(headOf(*stage.snake(1)).x, 5);
    stage.play(4);
    EXPECT_TRUE(entity(1).isSnakeOutOfScreen());
}

TEST_F(BoardTest, InSpaceNobodyLiesOnAnybodyAndWhoHasLeftIsGone) {
    // Set before lay, because lay shows the level at once.
    stage.type = "Plexen3D";
    // The second passes 3.5 above the first, which on a flat board would be lying on it.
    lay({{{0, 0, -7}, {0, 0, 0}, {0, 0, 7}}, {{-7, 3.5f, 0}, {0, 3.5f, 0}, {7, 3.5f, 0}}});
    RayHit ahead;
    EXPECT_FALSE(snake(1).CheckBlockedSnake(ahead));
    snake(1).TryMovingForward(true);
    stage.play(3);
    ASSERT_TRUE(entity(1).isSnakeOutOfScreen());
    EXPECT_FALSE(snake(1).SnakeHead->object().active() || snake(1).colliderContainer->active());
}

// Bends are drawn rounder than what rays hit.
TEST_F(BoardTest, InSpaceAFingerTapsTheSnakeThatItSees) {
    stage.type = "Plexen3D";
    const std::vector<Vector3> bent = {{-14, 0, 0}, {-7, 0, 0}, {0, 0, 0}, {0, 0, 7}, {0, 0, 14}};
    // Just outside the corner at the origin: a ray still hits the collider there, but the drawn
    // curve cuts the corner and leaves the place empty.
    const Vector3 besideTheBend = {0.6f, 0, -0.6f};
    lay({bent});
    // The first lay serves only to read where the camera looks. The second snake is then put 9
    // units farther along that line, behind the empty place.
    const Vector3 behind = besideTheBend + stage.contexts.game.camera().Value->object().forward() * 9;
    lay({bent, {behind - Vector3(7, 0, 0), behind, behind + Vector3(7, 0, 0)}});
    // The matrix is read at each tap, since a new level may centre the board elsewhere.
    const auto tapBeside = [&] { stage.tap(snake(1).object().parent()->matrix().point(besideTheBend)); };
    tapBeside();
    EXPECT_TRUE(snake(2).IsMoving());
    EXPECT_FALSE(snake(1).IsMoving());
    stage.play(3);
    tapBeside();
    EXPECT_TRUE(snake(1).IsMoving()) << "nothing lies nearer to the finger";
}

TEST_F(BoardTest, APauseHoldsWhoGoesForwardAndNobodyElse) {
    lay(AcrossTheWay);
    SnakeController& first = snake(1);
    stage.tap(first);
    // At 0.2 seconds the snake is surely still under way, as it needs more than 0.25 to reach the
    // other.
    stage.play(0.2);
    stage.contexts.gameState.isPause(true);
    const Vector3 held = headOf(first);
    stage.play(0.3);
    EXPECT_THAT(headOf(first), NearTo(held));
    stage.tap(first);
    ASSERT_FALSE(stage.contexts.gameState.isPause()) << "there may be no other snake to tap";
    stage.play(0.6);
    // By now it rests in front of the other snake, so this tap sends it home, and a way home goes
    // on through a pause.
    stage.tap(first);
    stage.contexts.gameState.isPause(true);
    stage.play(0.7);
    EXPECT_FALSE(first.IsMoving());
}

TEST_F(BoardTest, ARevivedSnakeLiesWhereTheLevelPutIt) {
    lay(AcrossTheWay);
    SnakeController& first = snake(1);
    const Vector3 home = headOf(first);
    stage.tap(first);
    stage.play(0.3);
    first.TrapSnake();
    EXPECT_TRUE(entity(1).isSnakeDead());
    EXPECT_FALSE(first.IsMoving());
    first.ReviveSnake();
    stage.play(0.1);
    EXPECT_FALSE(entity(1).isSnakeDead());
    EXPECT_THAT(headOf(first), NearTo(home));
    // Going forward again shows that the revival also reset the state of the move. Otherwise this
    // tap would be taken as the way back.
    stage.tap(first);
    stage.play(0.7);
    EXPECT_THAT(headOf(first), NearTo(home + Vector3(0, 0, 17.5f)));
}

// Files that were damaged at random are refused with a reason, or give a board that can be played. With
// --gtest_shuffle and --gtest_repeat each round damages them differently.
TEST_F(BoardTest, NoDamagedFileStopsTheGame) {
    std::stringstream text;
    text << std::ifstream(AssetLibrary::file("levels/35.json")).rdbuf();
    const std::string whole = text.str();
    ASSERT_FALSE(whole.empty());
    // GoogleTest gives 0 as its seed unless it shuffles, so plain runs repeat the same damage.
    Random random(std::uint64_t(testing::UnitTest::GetInstance()->random_seed()));
    int refused = 0, shown = 0;
    for (int i = 0; i < 1000; ++i) {
        std::string damaged = whole;
        for (int hits = random.integer(1, 5); hits > 0; --hits) {
            static constexpr std::string_view Digits = "0123456789-.", Signs = ",:[]{}\"eE \\nulltrue";
            // Nine hits in ten put a digit, a minus or a point in place of another, which mostly
            // gives readable files with odd values. The rest can break the structure itself.
            const std::string_view letters = random.chance(0.1f) ? Signs : Digits;
            std::size_t place = std::size_t(random.integer(0, int(damaged.size())));
            // If no digit follows, find_first_of gives npos, and min brings it back to the last
            // character.
            if (letters == Digits) place = std::min(damaged.find_first_of(Digits, place), damaged.size() - 1);
            damaged[place] = letters[std::size_t(random.integer(0, int(letters.size())))];
            if (random.chance(0.05f)) damaged.erase(place, std::size_t(random.integer(1, 400)));
        }
        try {
            const auto level = readLevel(damaged);
            // Every level that can be read is counted, but only each fifth is played, so more than
            // 100 read means at least 20 played.
            if (++shown % 5 != 0) continue;
            stage.show(level);
            for (SnakeController* each : stage.remaining()) each->TryMovingForward(true);
            stage.play(0.1);
        } catch (const JsonError&) {
            // Only a JsonError counts as a refusal. An exception of another kind leaves the loop
            // and fails the test.
            ++refused;
        }
    }
    // The two floors keep the damage useful: neither so mild that nothing is refused, nor so hard
    // that nothing gets to be played.
    EXPECT_GT(refused, 300);
    EXPECT_GT(shown, 100);
}
