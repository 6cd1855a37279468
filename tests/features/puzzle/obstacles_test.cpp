// What stands in a player's way, and what it does to a level.
#include "../../tools/level_stage/level_stage.h"
#include "components/coilvane.h"
#include "components/game.h"
#include "components/game_state.h"
#include "device/device.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "features/flow/level/game_service.h"
#include "features/puzzle/board/level_container_view.h"
#include "features/puzzle/obstacles/bomb.h"
#include "features/puzzle/obstacles/carnivore_snake.h"
#include "features/puzzle/obstacles/frozen_snake.h"
#include "features/puzzle/obstacles/gem.h"
#include "features/puzzle/obstacles/golden_snake.h"
#include "features/puzzle/obstacles/obstacle_tutorials.h"
#include "features/puzzle/obstacles/propeller.h"
#include "features/puzzle/obstacles/snake_lock.h"
#include "features/puzzle/obstacles/spike_ball.h"
#include "features/puzzle/obstacles/trap.h"
#include "features/shared/levels/level_config.h"
#include "framework/saving/user_data.h"
#include "ui/views/zunder_view.h"

namespace {

// Obstacles are put into a level beside a few snakes, and the tests check whom they hold, kill or
// let go, and how a level is won, lost or revived through them. lie and lieAcross fill the shared
// level, show puts it on the stage, and taps, leave and play then drive it. A change to the level
// counts only from the next show, which starts it afresh. The derived fixtures prepare a level in
// SetUp; some show it there, others leave that to the test so that it can add more first.
struct ObstaclesTest : testing::Test {
    // The derived fixtures inherit this pair, and GoogleTest runs it for each suite, so the engine
    // starts and stops once for every fixture. All of them use the same data folder.
    static void SetUpTestSuite() {
        EngineOptions options;
        options.hasWindow = false;
        options.dataFolder = testing::TempDir() + "obstacles_test";
        Engine::start(options, Device::phone());
    }
    static void TearDownTestSuite() { Engine::stop(); }

    LevelStage stage;
    std::shared_ptr<LevelConfig> level = std::make_shared<LevelConfig>();

    // Each looks up the board from its own column, 7 units from the next; nothing lies ahead of it.
    template <class Snake>
    Snake& lie(std::vector<Snake>& list, int id, float column, float head = 0) {
        // The reference holds only until the next snake is added to the same list, as the vector
        // may then move its entries.
        Snake& snake = list.emplace_back();
        snake.ID = id;
        // Points go from the tail to the head. For column 2 with its head at 0 they are (14, 0,
        // -10.5), (14, 0, -7), (14, 0, -3.5) and (14, 0, 0).
        for (const float back : {10.5f, 7.0f, 3.5f, 0.0f}) {
            std::vector<Vector3> points = snake.GetPoints();
            points.push_back({column * 7, 0, head - back});
            snake.SetPoints(points);
        }
        return snake;
    }
    // Lies across the way of a column.
    SnakeConfig& lieAcross(int id, float column, float z) {
        SnakeConfig& snake = level->Snakes.emplace_back();
        snake.ID = id;
        const float x = column * 7;
        // It looks to the right with its head one column farther on. In column 0 it reaches from x
        // = -3.5 to 7, so it also ends in the way of column 1.
        snake.SetPoints({{x - 3.5f, 0, z}, {x, 0, z}, {x + 3.5f, 0, z}, {x + 7, 0, z}});
        return snake;
    }
    void show() { stage.show(level); }

    SnakeController& snake(int id) { return *stage.snake(id); }
    CoilvaneEntity& entity(int id) { return *snake(id).SnakeEntity(); }
    GameContext& game() { return stage.contexts.game; }
    template <class T>
    std::vector<T*> all() {
        return game().levelContainer().Value->Elements->allBelow<T>();
    }
    void revive() {
        GameService::Revive();
        stage.frame();
    }
    void leave(int id) {
        // This goes round the finger and whatever a tap would check first. After 0.1 seconds the
        // snake has only set out, so tests that use it expect locks, ice and gems to answer to the
        // departure, not to the arrival.
        snake(id).TryMovingForward(true);
        stage.play(0.1);
    }
};

}  // namespace

// --- riders ---

TEST_F(ObstaclesTest, HeldSnakesAreFreeWithTheLastPadlock) {
    for (int id = 1; id <= 4; ++id) lie(level->Snakes, id, float(id));
    SnakeLockConfig& lock = level->SnakeLocks.emplace_back();
    lock.SetPoints({{5, 2, 0}, {9, 2, 0}});
    lock.LockSnakesIds = {1};
    lock.KeySnakeId = 3;
    // With the main one that makes four padlocks, of which those with keys 3 and 2 remain. One for
    // a missing snake would hold snake 1 for good.
    lock.ExtraLocks.resize(3);
    lock.ExtraLocks[0].KeySnakeId = 2;
    lock.ExtraLocks[1].KeySnakeId = 99;  // nobody
    lock.ExtraLocks[2].KeySnakeId = 2;   // has one already
    show();
    ASSERT_EQ(all<SnakeLock>()[0]->Locks.size(), 2u) << "what can never open is left out";

    stage.tap(snake(1));
    EXPECT_FALSE(entity(1).isSnakeLeavingScreen());
    // A tap on a locked snake costs a move although it stays where it is.
    EXPECT_EQ(game().movesUsed().Value, 1);
    leave(2);
    EXPECT_TRUE(entity(1).hasLockAttached());
    leave(3);
    EXPECT_FALSE(entity(1).hasLockAttached());
    stage.tap(snake(1));
    EXPECT_TRUE(entity(1).isSnakeLeavingScreen());
}

TEST_F(ObstaclesTest, PadlocksOpenWhenTheLastHeldSnakeIsCarriedOff) {
    for (int id = 1; id <= 3; ++id) lie(level->Snakes, id, float(id));
    SnakeLockConfig& lock = level->SnakeLocks.emplace_back();
    // The bar spans x = 5 to 16 and so covers both held snakes, at 7 and 14. The key, snake 3,
    // stays on the board throughout.
    lock.SetPoints({{5, 2, 0}, {16, 2, 0}});
    lock.LockSnakesIds = {1, 2};
    lock.KeySnakeId = 3;
    show();
    for (const int id : {1, 2}) {
        EXPECT_FALSE(all<SnakeLock>()[0]->Locks[0]->isOpen());
        // Being unstoppable lets a snake go in spite of its lock. The padlock must stay shut after
        // the first has gone, because the second is still held.
        entity(id).isSnakeUnstoppable(true);
        leave(id);
    }
    EXPECT_TRUE(all<SnakeLock>()[0]->Locks[0]->isOpen());
}

TEST_F(ObstaclesTest, ALockWithoutAnyKeyHoldsNobody) {
    lie(level->Snakes, 1, 0);
    SnakeLockConfig& lock = level->SnakeLocks.emplace_back();
    lock.SetPoints({{-2, 2, 0}, {2, 2, 0}});
    // No key is named, so nothing could ever open this lock. Holding the snake would make the
    // level impossible to finish.
    lock.LockSnakesIds = {1};
    show();
    EXPECT_FALSE(entity(1).hasLockAttached());
}

// Snake 1 carries the bomb and runs into snake 2, which lies across at z = 12. The radius of 16
// takes in the column of snake 3, which is 14 units to the side, but not that of snake 4 at 42.
// The level is shown at once.
struct BombTest : ObstaclesTest {
    void SetUp() override {
        lie(level->Snakes, 1, 0);
        lieAcross(2, 0, 12);
        lie(level->Snakes, 3, 2);
        lie(level->Snakes, 4, 6);
        BombConfig& bomb = level->Bombs.emplace_back();
        bomb.BombSnakeId = 1;
        bomb.Percent = 0.5f;
        bomb.NumberOfTicks = 2;
        bomb.ExplosionRadius = 16;
        // The push may move the entries, so bomb must not be used after it.
        level->Bombs.push_back(bomb);  // there is room for one
        show();
    }
    void bump() {
        stage.tap(snake(1));
        // Long enough for either direction, so bumps in a row take turns: up to the other snake,
        // back home, up again.
        stage.play(0.8);
    }
};

TEST_F(BombTest, EachBumpBurnsATickAndTheLastOneTakesTheNeighboursAlong) {
    ASSERT_EQ(all<Bomb>().size(), 1u);
    bump();
    EXPECT_EQ(all<Bomb>()[0]->Ticks, 1);
    bump();  // back home
    // Two ticks therefore take three taps, since the way home burns none.
    bump();
    EXPECT_TRUE(entity(1).isSnakeDead());
    EXPECT_TRUE(entity(3).isSnakeDead());
    EXPECT_FALSE(entity(4).isSnakeDead());
    EXPECT_EQ(game().snakeDeadLost().Cause, DeadCause::Bomb);
    stage.play(2);
    // The loss follows the death with a delay, which is why the next test can get in between.
    EXPECT_TRUE(game().isLevelFailed());

    revive();
    EXPECT_TRUE(all<Bomb>().empty());
    stage.tap(snake(3));
    EXPECT_TRUE(entity(3).isSnakeLeavingScreen());
}

TEST_F(BombTest, ALevelIsNotLostToTheBombOfTheLastTry) {
    for (int i = 0; i < 3; ++i) bump();
    // The revival comes while the loss is still pending and has to cancel it, not just wake the
    // snakes.
    revive();
    stage.play(3);
    EXPECT_FALSE(game().isLevelFailed());
    show();
    for (int i = 0; i < 3; ++i) bump();
    // The same wait, now cut short by a new start of the level. The second round works because
    // show builds the bomb anew from the level.
    show();
    stage.play(3);
    EXPECT_FALSE(game().isLevelFailed());
}

TEST_F(BombTest, ItsNumberStandsUprightOnATurnedBoard) {
    stage.show(level, 1);
    // Iteration 1 turns the board by half a circle, so the bomb has to turn against it to keep its
    // forward along z.
    EXPECT_GT(all<Bomb>()[0]->object().forward().z, 0.99f);
}

TEST_F(BombTest, ItCanBeDisarmedWhileItSwells) {
    for (int i = 0; i < 2; ++i) bump();
    stage.tap(snake(1));
    Bomb& bomb = *all<Bomb>()[0];
    // hasExploded already holds when the swelling begins, before anybody dies. The limit of 60
    // frames makes a bomb that never gets there fail the test instead of hanging it.
    for (int frames = 0; frames < 60 && !bomb.hasExploded(); ++frames) stage.frame();
    ASSERT_TRUE(bomb.hasExploded());
    stage.play(0.2);
    // Disarming has to call off the deaths as well as the loss of the level.
    bomb.DismantleBombSnake();
    stage.play(3);
    EXPECT_FALSE(entity(1).isSnakeDead() || game().hasSnakeDeadLost());
}

// Three gems count: sapphires on snakes 1 and 2 and a ruby on snake 3. The amber is a second gem
// on snake 3 and is dropped, as a snake carries only one. Snake 4 has none and is there to be left
// over.
struct GemTest : ObstaclesTest {
    void SetUp() override {
        for (int id = 1; id <= 4; ++id) lie(level->Snakes, id, float(id));
        const std::pair<int, GemType> gems[] = {
            {1, GemType::Sapphire}, {2, GemType::Sapphire}, {3, GemType::Ruby}, {3, GemType::Amber}};
        for (const auto& [snake, type] : gems) {
            GemConfig& gem = level->Gems.emplace_back();
            gem.GemSnakeId = snake;
            gem.GemType = type;
        }
        show();
    }
};

TEST_F(GemTest, TheLastGemWinsTheLevelWhoeverStillLiesThere) {
    const std::map<GemType, std::int32_t> all{{GemType::Sapphire, 2}, {GemType::Ruby, 1}};
    EXPECT_EQ(*game().gemsToCollect().Value, all);
    for (int id = 1; id <= 3; ++id) leave(id);
    EXPECT_EQ(*game().gemsCollected().CurrentCollected, all);
    EXPECT_FALSE(game().isLevelComplete());
    // The gems are counted when the snakes set out, but the victory waits for their flight and the
    // delay after it. The 0.1 seconds played by the last leave give a little to spare.
    stage.play(Configs::Gems->flightTime() + Configs::Gems->EndLevelDelay);
    EXPECT_TRUE(game().isLevelComplete());
    // Nothing lies ahead of snake 4, so only the end of the level can keep it there.
    stage.tap(snake(4));
    EXPECT_FALSE(entity(4).isSnakeLeavingScreen()) << "the game is over";
}

TEST_F(GemTest, ADeathPutsTheVictoryOffUntilTheRevival) {
    for (int id = 1; id <= 3; ++id) leave(id);
    // Snake 3 dies after its gem was counted and before the victory is declared. The victory is
    // held back, not dropped, and comes once the revival has cleared the death.
    snake(3).TrapSnake();
    stage.play(3);
    EXPECT_FALSE(game().isLevelComplete());
    revive();
    stage.play(2);
    EXPECT_TRUE(game().isLevelComplete());
}

TEST_F(GemTest, AVictoryDoesNotComeToTheNextLevel) {
    for (int id = 1; id <= 3; ++id) leave(id);
    // The level starts again while the victory is pending. Neither that nor the collected gems may
    // be carried over, and the goal is counted afresh.
    show();
    stage.play(3);
    EXPECT_FALSE(game().isLevelComplete());
    EXPECT_FALSE(game().hasGemsCollected());
    EXPECT_EQ(game().gemsToCollect().Value->at(GemType::Ruby), 1);
}

// --- hazards ---

TEST_F(ObstaclesTest, ATrapSnapsOnlyWhileItRests) {
    lie(level->Snakes, 1, 0);
    TrapConfig& trap = level->Traps.emplace_back();
    trap.SetPoints({{30, 0, 14}, {0, 0, 14}});
    trap.NodeCount = 2;
    trap.Speed = 5;
    // The way is 30 units long and ends in the snake's column at z = 14. There the trap rests for
    // 60 seconds, far longer than the test lasts.
    trap.Delays = {0, 60};
    show();
    Trap& jaws = *all<Trap>()[0];
    stage.play(0.5);
    // The follower runs at 20 although the level says 5. After half a second it has come 10 units
    // and needs one more second to arrive.
    EXPECT_EQ(jaws.Follower->speed(), 20);
    stage.contexts.gameState.isPause(true);
    stage.play(3);
    EXPECT_EQ(jaws.Follower->speed(), 0) << "a pause may hold somebody right there";
    stage.contexts.gameState.isPause(false);
    // The pause took nothing off the way, so the missing second has to be played now.
    stage.play(1.5);
    EXPECT_EQ(jaws.Follower->speed(), 0) << "rests in the snake's way";
    stage.tap(snake(1));
    stage.play(1);
    EXPECT_TRUE(entity(1).isSnakeDead());
    EXPECT_EQ(game().snakeDeadLost().Cause, DeadCause::Trap);
    EXPECT_TRUE(jaws.entity()->isTrapFired());
    revive();
    EXPECT_TRUE(all<Trap>().empty());
    stage.tap(snake(1));
    // The level still lists the trap, but the revival took it off the board, so the same way is
    // free.
    stage.play(4);
    EXPECT_TRUE(entity(1).isSnakeOutOfScreen());
}

TEST_F(ObstaclesTest, ATrapStaysAwayFromRestingSnakesAndWithoutNodesStandsStill) {
    lie(level->Snakes, 1, 0);
    for (const int nodes : {2, 0}) {
        TrapConfig& trap = level->Traps.emplace_back();
        // The way ends right at the head of the resting snake. The trap with two nodes must not
        // set out towards it, and the one without nodes has nowhere to go.
        trap.SetPoints({{20, 0, 0}, {0, 0, 0}});
        trap.NodeCount = nodes;
    }
    show();
    stage.play(3);
    for (const Trap* trap : all<Trap>()) EXPECT_EQ(trap->Follower->fraction(), 0);
    EXPECT_FALSE(entity(1).isSnakeDead());
}

TEST_F(ObstaclesTest, APropellerWaitsForThoseAtRestAndHitsThoseWhoMove) {
    lie(level->Snakes, 1, 0, -20);
    PropellerConfig& propeller = level->Propellers.emplace_back();
    propeller.Position = Vector3(6, 0, 6);
    propeller.ArmSize = 2;
    propeller.RotateClockwise = false;
    propeller.RotationTime = 60;
    // Column 1.2 puts this snake at x = 8.4, from z = 9 to 19.5, close enough to the blades to
    // keep them from turning.
    lie(level->Snakes, 2, 1.2f, 19.5f);
    show();
    const Propeller& blades = *all<Propeller>()[0];
    EXPECT_FALSE(blades.CheckMovePossible());
    leave(2);
    EXPECT_TRUE(blades.CheckMovePossible());

    // Takes out snake 2, the last one added, so that nothing holds the rotor in the next start.
    level->Snakes.pop_back();
    show();
    const SceneObject& rotor = *all<Propeller>()[0]->Rotor;
    for (const bool isPaused : {true, false}) {
        stage.contexts.gameState.isPause(isPaused);
        stage.play(2);
        // The rotor's right side points along x at first. A quarter turn against the clock brings
        // its z to 1, and under a pause it has to stay at 0.
        EXPECT_NEAR(rotor.right().z, isPaused ? 0 : 1, 0.01);
    }

    level->Propellers[0].InitialRotationOffset = 180;  // across the way
    // The changed offset takes effect only with this new start.
    show();
    stage.tap(snake(1));
    stage.play(1.5);
    EXPECT_TRUE(entity(1).isSnakeDead());
    EXPECT_EQ(game().snakeDeadLost().Cause, DeadCause::Propeller);
    revive();
    EXPECT_TRUE(all<Propeller>().empty());
}

TEST_F(ObstaclesTest, ASpikeBallRollsRoundUntilItHitsSomebody) {
    lie(level->Snakes, 1, 0);
    SpikeBallConfig& ball = level->SpikeBalls.emplace_back();
    // The ball passes the snake's column at z = 20, ahead of the head, and at z = -5, where the
    // body lies.
    ball.SetPoints({{-6, 0, 20}, {6, 0, 20}, {6, 0, -5}, {-6, 0, -5}});
    ball.SpeedOverride = 30;
    ball.MoveForward = true;
    show();
    SpikeBall& rolling = *all<SpikeBall>()[0];
    EXPECT_EQ(rolling.Follower->speed(), 30);
    stage.contexts.gameState.isPause(true);
    stage.play(2);
    EXPECT_FALSE(entity(1).isSnakeDead()) << "not while the player is away";
    stage.contexts.gameState.isPause(false);
    // From the first point to the body it is 12 + 25 + 6 = 43 units, about 1.4 seconds at a speed
    // of 30, so two seconds are enough.
    stage.play(2);
    EXPECT_EQ(rolling.Follower->speed(), 0);
    EXPECT_EQ(game().snakeDeadLost().Cause, DeadCause::SpikeBall);
    revive();
    EXPECT_TRUE(all<SpikeBall>().empty());
    EXPECT_FALSE(entity(1).isSnakeDead());
}

TEST_F(ObstaclesTest, BonusLevelsHaveNoDangers) {
    lie(level->Snakes, 1, 0);
    // This trap lies right ahead of the snake and the bomb sits on it, so either would matter if
    // the type of the level did not keep them out.
    level->Traps.emplace_back().SetPoints({{0, 0, 5}, {5, 0, 5}});
    level->Bombs.emplace_back().BombSnakeId = 1;
    stage.type = "Bonus";
    show();
    EXPECT_TRUE(all<Trap>().empty());
    EXPECT_TRUE(all<Bomb>().empty());
}

// --- special snakes ---

TEST_F(ObstaclesTest, AFrozenSnakeThawsAsOthersLeave) {
    lie(level->Snakes, 1, 0);
    lie(level->Snakes, 2, 1);
    lie(level->FrozenSnakes, 3, 2).IceCount = 2;
    show();
    auto& frozen = static_cast<FrozenSnakeController&>(snake(3));
    stage.tap(frozen);
    // Unlike a locked snake, a frozen one costs no move when it is tapped.
    EXPECT_EQ(game().movesUsed().Value, 0);
    leave(1);
    // Each departure takes one off the ice, so a count of 2 needs both of the others.
    EXPECT_EQ(frozen.IceAmount(), 1);
    EXPECT_TRUE(entity(3).isFrozenSnake());
    leave(2);
    EXPECT_FALSE(entity(3).isFrozenSnake());
    stage.tap(frozen);
    EXPECT_TRUE(entity(3).isSnakeLeavingScreen());
}

// The carnivore is snake 1 and has snake 2 ahead of it at z = 12. Its departure is also awaited by
// others: it is the key to the lock on snake 3 and the last thaw for snake 4, and it carries a
// gem. The gem on snake 4 keeps the level from being won when the first is collected. The
// parameter chooses the way in which the victim dies.
struct CarnivoreTest : ObstaclesTest, testing::WithParamInterface<DeathOption> {
    void SetUp() override {
        lie(level->Carnivores, 1, 0);
        lieAcross(2, 0, 12);
        lie(level->Snakes, 3, 3);
        SnakeLockConfig& lock = level->SnakeLocks.emplace_back();
        lock.SetPoints({{19, 2, 0}, {23, 2, 0}});
        lock.LockSnakesIds = {3};
        lock.KeySnakeId = 1;
        lie(level->FrozenSnakes, 4, -3).IceCount = 1;
        level->Gems.emplace_back().GemSnakeId = 1;
        level->Gems.emplace_back().GemSnakeId = 4;
        show();
    }
};

TEST_P(CarnivoreTest, ItEatsWhoeverLiesAheadAndARevivalUndoesIt) {
    auto& carnivore = static_cast<CarnivoreSnakeController&>(snake(1));
    carnivore.death = GetParam();
    // Taken before the bite, because the victim has to get its full length back.
    const double length = snake(2).computer->length();
    stage.tap(carnivore);
    // Taps are refused from the moment the carnivore sets out, so nobody can change the board
    // during the meal.
    EXPECT_FALSE(stage.contexts.coilvane.isInputEnabled());
    stage.play(5);
    EXPECT_TRUE(game().isLevelFailed());
    EXPECT_TRUE(game().hasSnakeDeadLost()) << "or nobody would offer a revival";

    revive();
    // The revival removes the carnivore for good, and that counts like a departure: the lock
    // opens, the ice melts and the gem is collected.
    EXPECT_EQ(stage.snake(1), nullptr);
    EXPECT_FALSE(entity(3).hasLockAttached()) << "its key is gone, so the lock is open";
    EXPECT_FALSE(entity(4).isFrozenSnake());
    EXPECT_EQ(game().gemsCollected().CurrentCollected->at(GemType::Sapphire), 1);
    EXPECT_TRUE(snake(2).splineMesh->get<MeshView>()->enabled());
    // Some deaths change the thickness of the body. An empty list means that no such change is
    // left.
    EXPECT_TRUE(snake(2).splineMesh->sizes.empty());
    EXPECT_NEAR(snake(2).computer->length(), length, 0.01);
    stage.tap(snake(2));
    EXPECT_TRUE(entity(2).isSnakeLeavingScreen());
}

TEST_P(CarnivoreTest, NoOtherWayOnLeavesABoardThatTakesNoTaps) {
    static_cast<CarnivoreSnakeController&>(snake(1)).death = GetParam();
    stage.tap(snake(1));
    // Set by hand while the carnivore is still on its way, so the level already counts as failed
    // when the meal ends.
    game().isLevelFailed(true);  // the last life
    stage.play(5);
    game().isLevelFailed(false);  // one more
    // One frame after the flag is taken back, the level has to fail again. The board still refuses
    // taps, so without that the player would be stuck, and only a revival gets him out.
    stage.frame();
    EXPECT_TRUE(game().isLevelFailed());
    revive();
    stage.play(1);
    EXPECT_FALSE(game().isLevelFailed());
}
// Both tests above run once for each death, which makes six runs.
INSTANTIATE_TEST_SUITE_P(Deaths, CarnivoreTest,
                         testing::Values(DeathOption::SuperBite, DeathOption::Particles,
                                         DeathOption::Eating));

TEST_F(ObstaclesTest, WhomACarnivoreGoesForDoesNotSlideAway) {
    lie(level->Carnivores, 1, 0, -20);
    lieAcross(2, 0, 12);
    // Snake 3 stands across z = 12 at x = 28, so snake 2 could slide from x = 7 to about 24.5 and
    // take its tail out of the carnivore's column.
    lie(level->Snakes, 3, 4, 17);
    show();
    stage.tap(snake(2));
    // The victim is already moving at this tap and has to be held, or the bite would close on an
    // empty place.
    stage.tap(snake(1));
    stage.play(3);
    EXPECT_TRUE(entity(2).isSnakeDead());
    EXPECT_LT(distance(snake(1).HeadTransform().position(), snake(2).TailPointPosition()), 5);
}

TEST_F(ObstaclesTest, AnotherSkinMayBeChosenWhenACarnivoreHasLeft) {
    lie(level->Carnivores, 1, 0);
    show();
    stage.tap(snake(1));
    stage.play(5);
    ASSERT_TRUE(entity(1).isSnakeOutOfScreen());
    // A snake that has left the screen can still be found by its ID, unlike one removed by a
    // revival, so a change of skin still reaches it.
    EXPECT_NO_THROW(snake(1).SetSkin(SkinEnum::Skin2, false));
}

// The carnivore lies across column 0, with its third point at (0, 0, 12), right in the way of
// snake 1. The level is not shown yet, so that a test can add more.
struct GulpTest : ObstaclesTest {
    void SetUp() override {
        lie(level->Snakes, 1, 0);
        CarnivoreConfig& carnivore = level->Carnivores.emplace_back();
        carnivore.ID = 2;
        carnivore.SetPoints({{-7, 0, 12}, {-3.5f, 0, 12}, {0, 0, 12}, {3.5f, 0, 12}});
    }
};

TEST_F(GulpTest, WhoeverRunsIntoACarnivoreIsSwallowed) {
    show();
    stage.tap(snake(1));
    stage.play(1.2);
    EXPECT_EQ(game().snakeDeadLost().Cause, DeadCause::Carnivore);
    EXPECT_TRUE(game().isLevelFailed());
    revive();
    // The way is free now, so the revival must have taken away the carnivore that blocked it.
    stage.tap(snake(1));
    EXPECT_TRUE(entity(1).isSnakeLeavingScreen());
}

TEST_F(GulpTest, AlsoWhenItsGluedPartnerIsStoppedMeanwhile) {
    lie(level->Snakes, 3, 2);
    // Snake 4 stops the partner at z = 18, farther on than the carnivore at 12. The stop therefore
    // comes when snake 1 is already being swallowed, and it must not break that off.
    lieAcross(4, 2, 18);
    GlueConfig& glue = level->Glues.emplace_back();
    glue.SnakeIdRight = 3;
    glue.SnakeIdLeft = 1;
    show();
    stage.tap(snake(1));
    stage.play(2);
    EXPECT_TRUE(game().isLevelFailed());
}

TEST_F(GulpTest, ARevivalInTheMiddleOfItIsNotLostAtOnce) {
    show();
    stage.tap(snake(1));
    // Half a second is in the middle of the swallowing. What is left of it must not fail the level
    // after the revival.
    stage.play(0.5);
    revive();
    stage.play(2);
    EXPECT_FALSE(game().isLevelFailed());
    stage.tap(snake(1));
    EXPECT_TRUE(entity(1).isSnakeLeavingScreen());
}

// Snakes 1 and 2 stand side by side in columns 0 and 1 and are glued. What happens to one is
// expected to happen to the other. The tests show the level themselves, after adding what stands
// in the way.
struct GlueTest : ObstaclesTest {
    void SetUp() override {
        lie(level->Snakes, 1, 0);
        lie(level->Snakes, 2, 1);
        GlueConfig& glue = level->Glues.emplace_back();
        glue.SnakeIdRight = 2;
        glue.SnakeIdLeft = 1;
    }
};

TEST_F(GlueTest, APairLeavesTogether) {
    show();
    stage.tap(snake(1));
    EXPECT_TRUE(entity(1).isSnakeLeavingScreen() && entity(2).isSnakeLeavingScreen());
    // One tap, but a pair costs a move for each of the two.
    EXPECT_EQ(game().movesUsed().Value, 2);
}

TEST_F(GlueTest, OneThatIsBlockedHoldsTheOther) {
    // Only 3.5 units ahead of snake 2, which leaves it no room for a step, while the way of snake
    // 1 is free. A pair that cannot set out costs no move, whereas a single blocked snake costs
    // one.
    lieAcross(3, 1, 3.5f);
    show();
    stage.tap(snake(1));
    stage.play(1);
    EXPECT_FALSE(entity(1).isSnakeLeavingScreen());
    EXPECT_EQ(game().movesUsed().Value, 0);
}

TEST_F(GlueTest, OneThatIsLockedOrFrozenHoldsTheOther) {
    SnakeLockConfig& lock = level->SnakeLocks.emplace_back();
    lock.SetPoints({{5, 2, 0}, {9, 2, 0}});
    lock.LockSnakesIds = {2};
    // The key, snake 3, is never sent off, so the lock stays shut for the whole test.
    lock.KeySnakeId = lie(level->Snakes, 3, 2).ID;
    GlueConfig& glue = level->Glues.emplace_back();
    glue.SnakeIdRight = lie(level->Snakes, 4, 3).ID;
    glue.SnakeIdLeft = lie(level->FrozenSnakes, 5, 4).ID;
    show();
    // Both sides of each pair are tapped, because the check has to look at the partner as well as
    // at the tapped snake.
    for (const int tapped : {1, 2, 4, 5}) {
        stage.tap(snake(tapped));
        stage.play(1);
        for (const int id : {1, 2, 4, 5}) EXPECT_FALSE(entity(id).isSnakeLeavingScreen()) << id;
    }
}

TEST_F(GlueTest, OneThatIsStoppedStopsTheOtherWhoseGemAndCoinCountOnce) {
    // Snake 2 can go from 0 to 10.5, which is 3.5 short of z = 14. Snake 1 has nothing ahead and
    // would leave if it were alone.
    lieAcross(3, 1, 14);
    level->Gems.emplace_back().GemSnakeId = 1;
    level->Gems.emplace_back();  // nobody's, or the level would be won
    show();
    const Vector3 home = snake(1).HeadTransform().position();
    const auto coins = [&] { return game().GetGroup(GameMatcher::Position3()).count(); };
    stage.tap(snake(1));
    stage.play(1);
    const Vector3 stopped = snake(1).HeadTransform().position();
    EXPECT_FALSE(snake(1).IsMoving() || entity(1).isSnakeLeavingScreen());
    EXPECT_NEAR(distance(home, stopped), 10.5f, 1.6f) << "as far as the other one came";
    // Snake 1 already got its coin when it set out, as it seemed to be leaving.
    EXPECT_EQ(coins(), 1);

    leave(3);
    stage.play(3);
    stage.tap(snake(1));
    stage.play(4);
    EXPECT_TRUE(entity(1).isSnakeOutOfScreen() && entity(2).isSnakeOutOfScreen());
    EXPECT_EQ(game().gemsCollected().CurrentCollected->at(GemType::Sapphire), 1);
    // One for each of the three snakes: setting out a second time brings snake 1 neither another
    // coin nor another gem.
    EXPECT_EQ(coins(), 3);
}

TEST_F(GlueTest, OneThatIsStoppedWhileItSwingsOutFindsHomeAgain) {
    // The tube takes snake 2 up its column and out to the right at z = 8, where snake 3 stops it
    // at x = 28. Snake 1 has no tube and swings aside to keep up.
    level->Tubes.emplace_back().SetPoints({{7, 0, 5}, {7, 0, 8}, {10, 0, 8}, {13, 0, 8}});
    lie(level->Snakes, 3, 4, 12);
    show();
    const Vector3 home = snake(1).HeadTransform().position();
    // The first tap sends the pair out and the second brings it back. The points that the swing
    // added to snake 1 have to go again, which leaves the four it was laid with.
    for (int taps = 0; taps < 2; ++taps) {
        stage.tap(snake(2));
        stage.play(2);
    }
    EXPECT_EQ(snake(1).computer->pointCount(), 4u);
    EXPECT_LT(distance(snake(1).HeadTransform().position(), home), 0.01f);
}

TEST_F(GlueTest, TheyDieTogether) {
    show();
    snake(2).TrapSnake();
    stage.play(0.1);
    EXPECT_TRUE(entity(1).isSnakeDead());
}

// --- the golden snake ---

TEST_F(ObstaclesTest, AWellBuriedSnakeTurnsGoldenAndAlwaysTheSame) {
    lie(level->Snakes, 1, 0);
    lieAcross(2, 0, 7);  // looks to the right, at the next one
    lie(level->Snakes, 3, 2, 10.5f);
    // Snake 1 is blocked by 2, and 2 by 3, which is free. The depth is the least number of snakes
    // that must leave first: 0 for snake 3, 1 for snake 2 and 2 for snake 1.
    const auto candidates = [&](int depth) {
        std::vector<int> ids;
        for (const SnakeController* snake :
             GoldenSnakeService::GetAllPossibleGoldenSnakes({&snake(1), &snake(2), &snake(3)}, depth))
            ids.push_back(snake->ID);
        return ids;
    };
    show();
    EXPECT_THAT(candidates(0), testing::ElementsAre(1, 2, 3));
    EXPECT_THAT(candidates(1), testing::ElementsAre(1, 2));
    EXPECT_THAT(candidates(2), testing::ElementsAre(1));
    EXPECT_THAT(candidates(3), testing::IsEmpty());
    // A negative depth gives nobody, although every snake would pass a plain comparison with it.
    EXPECT_THAT(candidates(-1), testing::IsEmpty());

    stage.type = "Challenge";
    // Ten completed levels are not enough, and the eleventh makes the difference. Snake 1 is the
    // one looked at because it is buried deepest.
    for (const int won : {10, 11}) {
        game().ReplaceCompletedLevels(won);
        show();
        stage.play(0.3);
        EXPECT_EQ(entity(1).isGoldenSnake(), won == 11);
    }

    // Saved data may outlast a run, and a boss already marked as paid would spoil the first check.
    UserData::Instance().DeleteKey("GoldenSnake.PaidBoss");
    stage.type = "Boss";
    const auto isGolden = [&](int boss) {
        level->ID = boss;
        show();
        stage.play(0.3);
        return entity(1).isGoldenSnake();
    };
    EXPECT_TRUE(isGolden(1201));
    GoldenSnakeService::notePaid();
    EXPECT_FALSE(isGolden(1201)) << "paid twice to whoever leaves and comes back";
    // The mark belongs to one boss, so the next one has a golden snake again.
    EXPECT_TRUE(isGolden(1202));
}

// --- tutorials ---

TEST_F(ObstaclesTest, SomethingNewIsExplainedOnce) {
    // The popup is remembered in the saved data, so a mark left by an earlier run has to go first.
    UserData::Instance().DeleteKey("Tube.TutorialPopupShown");
    GameEntity& canvas = game().CreateEntity();
    canvas.isGameCanvas(true);
    canvas.AddView(Ref<IView>(&SceneObject::create("Canvas").add<ZunderView>()));
    const auto popups = [&] { return game().GetGroup(GameMatcher::Modal()).count(); };
    const auto playWith = [&](ObstacleTutorialPopupSystem& tutorials) {
        show();
        static_cast<IExecuteSystem&>(tutorials).Execute();
        return popups();
    };
    ObstacleTutorialPopupSystem tutorials;
    tutorials.Initialize();
    lie(level->Snakes, 1, 0);
    EXPECT_EQ(playWith(tutorials), 0);
    level->Tubes.emplace_back().SetPoints({{30, 0, 0}, {30, 0, 10}});
    EXPECT_EQ(playWith(tutorials), 1);
    // The count takes in every popup so far, so staying at 1 means that the second showing brought
    // no other.
    EXPECT_EQ(playWith(tutorials), 1);

    // A new system knows nothing of the first one, so only the saved mark can keep it from
    // explaining tubes again.
    ObstacleTutorialPopupSystem afterRestart;
    afterRestart.Initialize();
    EXPECT_EQ(playWith(afterRestart), 1);
}
