// Moves, time and lives in the running game, on boards that the tests lay out themselves.
#include "components/coilvane.h"
#include "components/game.h"
#include "components/game_state.h"
#include "ecs/contexts.h"
#include "engine/render/camera.h"
#include "features/flow/level/game_service.h"
#include "features/flow/level/level_board.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/level/level_provider.h"
#include "features/flow/level/level_tables.h"
#include "features/flow/limits/limit_views.h"
#include "features/flow/limits/lives_recovery.h"
#include "features/puzzle/obstacles/carnivore_snake.h"
#include "features/puzzle/obstacles/gem.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/tutorial/tutorial_manager.h"
#include "features/shared/levels/level_config.h"
#include "features/shared/levels/level_reader.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/level_lives_settings.h"
#include "play/player.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/opening_views.h"

namespace {

// A value of -1 leaves that limit out, since begin turns a limit on only when its value is above
// 0. A test names the limits it is about, and the others stay off.
struct Limits {
    std::int32_t moves = -1, seconds = -1, lives = -1;
};

// Snakes 1 to 3 look up the board, where the first runs into snake 4, which lies across its way.
std::shared_ptr<LevelConfig> fourSnakes() {
    auto level = std::make_shared<LevelConfig>();
    const auto lie = [&](Vector3 head, Vector3 step) {
        // The ID is the size of the list after the snake is added, so the snakes are numbered from
        // 1 in the order of the lines below. The points run from tail to head: snake 1 reaches
        // from z = -14.5 up to -4.
        SnakeConfig& snake = level->Snakes.emplace_back();
        snake.ID = std::int32_t(level->Snakes.size());
        snake.SetPoints({head - step * 3, head - step * 2, head - step, head});
    };
    for (const float x : {-7.0f, 7.0f, 14.0f}) lie({x, 0, -4}, {0, 0, 3.5f});
    // Snake 4 lies at z = 14 from x = -3.5 to its head at -14. That crosses the way of snake 1 at
    // x = -7 but not those at 7 and 14, and its own way out to the left is free. Tests that clear
    // the board therefore tap 4 before 1.
    lie({-14, 0, 14}, {-3.5f, 0, 0});
    return level;
}

// Can be called several times in one session. The limits have to be in the tables before
// StartLevel(1) starts the row they belong to, and the board of the test comes after that. The
// default board is made anew for each call, whereas a level that is passed in is shared with the
// caller and can be used for a second round.
void begin(Player& player, Limits limits, std::shared_ptr<LevelConfig> level = fourSnakes()) {
    ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    config.LevelMovesEnabled = limits.moves > 0;
    config.LevelTimesEnabled = limits.seconds > 0;
    Configs::LevelLives->LevelLivesEnabled = limits.lives > 0;
    // Index 1 is level 2 for the player, the first one for which the limits hold here.
    config.LevelMovesMinimumLevel = config.LevelTimesMinimumLevel =
        Configs::LevelLives->LevelLivesMinimumLevel = 2;
    Configs::LevelMoves->LevelMovesConfigs.at(1).Moves = limits.moves;
    Configs::LevelTimes->LevelTimeConfigs.at(1).Time = limits.seconds;
    Configs::LevelLivesCount->Lives.at(1) = limits.lives;
    ASSERT_TRUE(player.waitUntil([] { return LevelService::IsPlayingLevel(); }));
    LevelService::StartLevel(1);
    player.wait(0.1);
    // A tutorial would get in the way of the taps, so the open one is closed and the others count
    // as shown.
    board().tutorialManager().Value->TryCloseTutorial();
    board().isGemTutorialShown(true);
    board().isTrapTutorialShown(true);
    board().isCarnivoreSnakeTutorialShown(true);
    // Looks straight down on a square from -15 to 15. The heads of the four snakes lie within it,
    // so tap can find them on the screen.
    board().ReplaceDynamicCameraBounds(Quaternion::euler({90, 0, 0}), {-15, 0, -15}, {15, 0, 15});
    LevelService::StartLevel(std::move(level), 0);
    game().ReplaceLevelType("Normal");  // its gems are counted then
    player.wait(1.5);
}

SnakeController& snake(std::int32_t id) {
    // Searches the board on each call, because begin replaces the snakes and a reference from an
    // earlier round would no longer fit. An unknown number throws and so ends the test with a
    // message.
    for (CoilvaneEntity& entity : board().GetEntities(CoilvaneMatcher::Snake())) {
        if (entity.snake().SnakeController->ID == id) return *entity.snake().SnakeController;
    }
    throw std::out_of_range("There is no snake " + std::to_string(id));
}

void tap(Player& player, std::int32_t id) {
    // Aims at where the head is now, so a snake that has moved or has bumped into another can be
    // tapped again.
    player.tap(game().camera().Value->worldToScreen(snake(id).HeadTransform().position()).xy());
}

// Snake 1 rests where it has bumped, so it is sent back first.
void bump(Player& player, bool isFirst) {
    if (!isFirst) {
        tap(player, 1);
        player.wait(1);
    }
    // Read after the snake has gone back, so that the wait below sees the loss of exactly one life
    // through this bump.
    const std::int32_t lives = game().levelLives().Value;
    tap(player, 1);
    ASSERT_TRUE(player.waitUntil([&] { return game().levelLives().Value == lives - 1; }, 1));
}

int fullHearts() {
    return int(std::ranges::count_if(World::findAll<LiveElement>(), [](const LiveElement* heart) {
        // A heart that is spent shrinks, and it stops counting as soon as it has visibly begun to.
        // The margin below 1 allows for rounding.
        return heart->HeartImage->object().localScale().x > 0.99f;
    }));
}

// A trap that waits for snake 2.
std::shared_ptr<LevelConfig> withTrap(std::shared_ptr<LevelConfig> level) {
    // Begins at x = 7 in front of snake 2 and runs on up the board, so the other snakes pass it
    // by. The level that was handed in is changed itself, not a copy.
    TrapConfig& trap = level->Traps.emplace_back();
    trap.SetPoints({{7, 0, 14}, {7, 0, 30}});
    return level;
}

// Snake 4 bites whoever runs into it, snake 1 would bite snake 4.
std::shared_ptr<LevelConfig> withCarnivore(std::shared_ptr<LevelConfig> level, std::size_t id = 4) {
    // The snake is copied before it is erased, and it keeps its ID, so the tests can go on calling
    // it by its number. Finding it at id - 1 works only while no other snake has been taken out of
    // the list.
    static_cast<SnakeConfig&>(level->Carnivores.emplace_back()) = level->Snakes.at(id - 1);
    level->Snakes.erase(level->Snakes.begin() + std::ptrdiff_t(id - 1));
    return level;
}

void alone(const std::function<void(Player&)>& session) {
    // A new profile for each call, so no test finds levels, coins or lives that another one has
    // left.
    Profile profile;
    play(profile, session, EndOfRun::Killed);
}

}  // namespace

// The tables are kept by hand and the boards are made from recipes. A mistake costs two moves, there and
// back.
TEST(LevelLimits, EveryRowOfTheTablesLeavesRoomForItsBoard) {
    constexpr std::int32_t SpareMoves = 2, SecondsAMove = 3;
    alone([](Player& player) {
        ASSERT_TRUE(player.waitUntil([] { return LevelService::IsPlayingLevel(); }));
        const std::vector<std::string>& names = Configs::BaseLevels->LevelNames;
        // The loop below reads the tables by the row of the level name, so a table of another
        // length must stop the test here.
        ASSERT_EQ(Configs::LevelMoves->LevelMovesConfigs.size(), names.size());
        ASSERT_EQ(Configs::LevelTimes->LevelTimeConfigs.size(), names.size());
        ASSERT_EQ(Configs::LevelLivesCount->Lives.size(), names.size());
        // -1 means that the row has no such limit, and it passes. A board with 10 snakes otherwise
        // needs at least 10 + 2 = 12 moves and 12 * 3 = 36 seconds.
        const auto allows = [](std::int32_t least) { return testing::AnyOf(-1, testing::Ge(least)); };
        for (std::size_t row = 0; row < names.size(); ++row) {
            SCOPED_TRACE("Level " + names[row]);
            const std::shared_ptr<LevelConfig> level = loadLevel(names[row]);
            ASSERT_TRUE(level);
            // Carnivores and frozen snakes are kept in lists of their own, but they take moves
            // like the others.
            const std::size_t snakes =
                level->Snakes.size() + level->Carnivores.size() + level->FrozenSnakes.size();
            const std::int32_t moves = std::int32_t(snakes) + SpareMoves;
            EXPECT_THAT(Configs::LevelMoves->LevelMovesConfigs[row].Moves, allows(moves));
            EXPECT_THAT(Configs::LevelTimes->LevelTimeConfigs[row].Time, allows(moves * SecondsAMove));
        }
    });
}

TEST(LevelLimits, TheLastMoveLosesAtOnceUnlessAnotherSnakeSlides) {
    alone([](Player& player) {
        // The only move goes to snake 1, which can't get out, and the level is lost in the same
        // moment.
        begin(player, {.moves = 1});
        tap(player, 1);
        EXPECT_TRUE(game().isLevelFailed());

        // Now snake 1 is still under way when snake 2 takes the last move. The counter is at 0,
        // but the loss has to wait until the board has come to rest.
        begin(player, {.moves = 2});
        tap(player, 1);
        tap(player, 2);
        EXPECT_EQ(player.text("Moves"), "0");
        EXPECT_FALSE(game().isLevelFailed());
        EXPECT_TRUE(player.waitUntil([] { return game().isLevelFailed(); }, 1));
    });
}

TEST(LevelLimits, TheLastMoveMayFreeTheLastSnakeOrTheLastGem) {
    alone([](Player& player) {
        begin(player, {.moves = 4});
        const TextBox& counter = *player.find("Moves")->getBelow<TextBox>();
        const Color calm = counter.color();
        // Snake 4 goes first to clear the way for snake 1. The four taps use up the four moves, so
        // the counter stands at 0 while the last snakes are leaving, and that must still end as a
        // win.
        for (const std::int32_t id : {4, 1, 2, 3}) {
            tap(player, id);
            EXPECT_NE(counter.color(), calm) << "the last three warn";
        }
        EXPECT_TRUE(player.waitUntil([] { return game().isLevelComplete(); }));
        EXPECT_FALSE(game().isLevelFailed());

        const auto level = fourSnakes();
        // With a gem on the board, freeing the snake that holds it wins the level, although three
        // snakes are left and the only move is spent.
        level->Gems.emplace_back().GemSnakeId = 2;
        begin(player, {.moves = 1}, level);
        tap(player, 2);
        EXPECT_TRUE(player.waitUntil([] { return game().isLevelComplete(); }));
        EXPECT_FALSE(game().isLevelFailed());

        // Begins without limits, so that the one move and the 60 seconds set for the boss are the
        // only ones that could lose the level.
        begin(player, {}, level);
        game().ReplaceLevelType(LevelKind::Boss);
        game().ReplaceBossMovesAndTime(1, 60);
        player.wait(0.1);
        tap(player, 2);
        EXPECT_TRUE(player.waitUntil([] { return game().isLevelComplete(); }));
        EXPECT_FALSE(game().isLevelFailed());
    });
}

TEST(LevelLimits, ALostLevelTellsWhatWouldHaveWonIt) {
    alone([](Player& player) {
        begin(player, {.moves = 1});
        // Snake 4 gets out with the only move, and the message counts the other three.
        tap(player, 4);
        EXPECT_TRUE(player.seesWithin(6, "3 snakes are left."));

        const auto level = fourSnakes();
        level->Gems.emplace_back().GemSnakeId = 2;
        begin(player, {.moves = 1}, level);
        tap(player, 4);
        EXPECT_TRUE(player.seesWithin(6, "Only one gem is left!"));

        // The level still has its gem from above and now gets the trap as well. With 6 moves the
        // loss can come only from the trap, which catches snake 2 together with the gem.
        begin(player, {.moves = 6}, withTrap(level));
        tap(player, 2);
        EXPECT_TRUE(player.seesWithin(6, "You were nearly there.")) << "caught with the last gem";
    });
}

TEST(LevelLimits, TimeRunsFromTheFirstMoveWhileTheBoardIsSeen) {
    alone([](Player& player) {
        begin(player, {.seconds = 65});
        EXPECT_EQ(player.text("Time"), "01:05");
        tap(player, 2);
        player.wait(2.5);
        // After 2.5 of the 65 seconds 62.5 are left, and the clock shows whole seconds, rounded
        // down. Had it run before the first tap, it would be further on.
        EXPECT_EQ(player.text("Time"), "01:02");

        GameEntity& popup = CreateGamePopup(game(), "NoInternetPopup");
        // Five seconds behind a popup must cost nothing, so the time is still at 62.5.
        player.wait(5);
        EXPECT_NEAR(game().levelTime().Value, 62.5, 0.1);
        popup.isDestroyed(true);

        // 62 of the 62.5 seconds pass without a loss, and the rest runs out within the next 1.5.
        EXPECT_FALSE(player.waitUntil([] { return game().isLevelFailed(); }, 62));
        EXPECT_TRUE(player.waitUntil([] { return game().isLevelFailed(); }, 1.5));
        EXPECT_EQ(player.text("Time"), "00:00");
    });
}

TEST(LevelLimits, TimeThatEndsWhileAllAreLeavingLosesNothing) {
    alone([](Player& player) {
        begin(player, {.seconds = 30});
        for (const std::int32_t id : {4, 1, 2, 3}) tap(player, id);
        // The time is over almost at once, while the four snakes have been tapped and are still on
        // their way out.
        game().ReplaceLevelTime(0.01f);
        EXPECT_TRUE(player.waitUntil([] { return game().isLevelComplete(); }));
        EXPECT_FALSE(game().isLevelFailed());
    });
}

TEST(LevelLimits, EachBumpCostsAHeartAndTheLastOneTheLevel) {
    alone([](Player& player) {
        begin(player, {.lives = 3});
        // A snake that gets out costs no heart: the first round of the loop still counts three.
        tap(player, 2);
        player.wait(1);
        for (int lives = 3; lives > 0; --lives) {
            player.wait(0.5);
            EXPECT_EQ(fullHearts(), lives);
            // Only the first bump starts from where the snake lay. In later rounds bump has to
            // send it back before it can run into snake 4 again.
            bump(player, lives == 3);
        }
        // The loss comes when the last heart has finished shrinking. The two checks lie 0.05
        // seconds before and after that moment.
        player.wait(Configs::LevelLives->LiveSpendScaleTime - 0.05);
        EXPECT_FALSE(game().isLevelFailed());
        player.wait(0.1);
        EXPECT_TRUE(game().isLevelFailed());
        EXPECT_TRUE(player.seesWithin(2, "CoilvaneLevelFailLivesPopup"));

        Configs::LevelLives->RecoverLivesForCoinsAmount = 5;
        // Five lives are on offer, but the level has only 3, and no more than that are given back.
        EXPECT_EQ(LevelService::GetLivesToRecoverWithCoins(), 3);
        // The price rises with the revives already used and then stops: a steady rise of 100 would
        // make it 600 after five.
        for (const auto [times, price] : {std::pair(0, 100), {1, 200}, {5, 300}}) {
            game().ReplaceRevivesUsed(times);
            EXPECT_EQ(LevelService::GetLivesRecoveryCoinCost(), price);
        }
    });
}

TEST(LevelLimits, ALossThatIsOnItsWayEndsWithItsTry) {
    alone([](Player& player) {
        begin(player, {.lives = 1});
        bump(player, true);
        // The last life is gone, but the heart is still shrinking and the loss is yet to come. The
        // restart falls into this gap, and the new try must begin with a full heart and not be
        // lost to the old bump.
        LevelService::StartCurrentLevel();
        EXPECT_FALSE(player.waitUntil([] { return game().isLevelFailed(); }, 2));
        EXPECT_EQ(fullHearts(), 1);
    });
}

TEST(LevelLimits, TheLastSnakeIsCaughtOnItsWayOutAndRevived) {
    alone([](Player& player) {
        begin(player, {.moves = 6}, withTrap(fourSnakes()));
        // Snake 2 goes last, so the board is empty except for the snake in the trap. The loss must
        // win over the thought that no snake is left to free.
        for (const std::int32_t id : {4, 1, 3, 2}) tap(player, id);
        ASSERT_TRUE(player.waitUntil([] { return game().isLevelFailed(); }, 3));
        EXPECT_TRUE(game().hasSnakeDeadLost());

        game().levelProvider().Value->OnLevelStart();  // no popup
        GameService::Revive();
        player.wait(1);
        // Four taps leave 2 of the 6 moves, and the revive adds one.
        EXPECT_EQ(player.text("Moves"), "3");
        tap(player, 2);
        EXPECT_TRUE(player.waitUntil([] { return game().isLevelComplete(); }));
    });
}

TEST(LevelLimits, NoTapBringsBackASnakeThatHasJustDied) {
    alone([](Player& player) {
        begin(player, {.moves = 6}, withTrap(fourSnakes()));
        tap(player, 2);
        ASSERT_TRUE(player.waitUntil([] { return game().hasSnakeDeadLost(); }, 3));
        // The snake is marked as dead, but the level is not lost until a little later. A tap in
        // between must neither wake the snake nor keep the loss from coming.
        player.tapBlindly(game().camera().Value->worldToScreen(snake(2).HeadTransform().position()).xy());
        EXPECT_TRUE(player.waitUntil([] { return game().isLevelFailed(); }, 3));
    });
}

// Moves that are bought don't bring it back to life, and the board takes no taps while it lies there.
TEST(LevelLimits, ASnakeThatDiesInALostLevelLosesItAgain) {
    alone([](Player& player) {
        begin(player, {.moves = 1});
        tap(player, 1);
        ASSERT_TRUE(game().isLevelFailed());
        snake(1).KillSnake(DeadCause::SpikeBall);
        player.wait(5);
        // The moves come before the loss is taken back. At 0 moves the second loss could be due to
        // the empty counter and would say nothing about the dead snake.
        game().ReplaceLevelMoves(5);
        game().isLevelFailed(false);
        EXPECT_TRUE(player.waitUntil([] { return game().isLevelFailed(); }, 2));
    });
}

// The popup must not sell moves to a snake that is about to be bitten, or is being eaten.
TEST(LevelLimits, ThePopupWaitsToSeeHowTheLastMoveEnds) {
    // The number tells which snake is the carnivore. As snake 4 it bites snake 1, which runs into
    // it, and as snake 1 it eats snake 4 on its way. Both meals follow from the same tap on snake
    // 1.
    const std::pair<int, DeathOption> meals[] = {
        {4, DeathOption::SuperBite}, {1, DeathOption::Particles}, {1, DeathOption::Eating}};
    for (const auto& [hungry, death] : meals) {
        SCOPED_TRACE(enumName(enumNames(death), std::int64_t(death)));
        alone([&](Player& player) {
            begin(player, {.moves = 1}, withCarnivore(fourSnakes(), std::size_t(hungry)));
            // The cast holds because withCarnivore has made this very snake a carnivore. The kind
            // of death can be set only now, as begin creates the snakes.
            static_cast<CarnivoreSnakeController&>(snake(hungry)).death = death;
            tap(player, 1);
            // The level is lost by the tap itself, as no move is left, yet the popup has to wait
            // and then name the bite as the reason.
            ASSERT_TRUE(game().isLevelFailed());
            ASSERT_TRUE(player.seesWithin(8, "CoilvaneLevelFailPopupV2"));
            EXPECT_TRUE(player.seesWithin(2, "Caught"));
            EXPECT_FALSE(player.sees("OutOfMoves"));
        });
    }
}

// Snake 1, which takes long to leave, finds its way out behind the last one.
TEST(LevelLimits, ALostBoardThatClearsItselfShowsOneResult) {
    const std::pair<const char*, const char*> popups[] = {
        {LevelKind::Boss, "CoilvaneBossLevelCompletePopup"},
        {LevelKind::Bonus, "CoilvaneBonusLevelCompletePopup"}};
    for (const auto& [kind, popup] : popups) {
        SCOPED_TRACE(kind);
        alone([&](Player& player) {
            const auto level = fourSnakes();
            // The head stays where it was, but the body is now about 57 long instead of 10.5, so
            // snake 1 is still leaving when the others are gone.
            level->Snakes[0].SetPoints({{-16, 0, -60}, {-7, 0, -30}, {-7, 0, -4}});
            begin(player, {.moves = 5}, level);
            game().ReplaceLevelType(kind);
            for (const std::int32_t id : {2, 3, 1, 4}) tap(player, id);
            // Four taps of 5 moves don't lose the level, so the loss is set by hand while the
            // snakes are on their way out.
            game().isLevelFailed(true);
            ASSERT_TRUE(player.waitUntil([] { return game().isLevelComplete(); }));
            EXPECT_FALSE(ModalService::Instance().HasAnyModalUi()) << "shown as lost";
            EXPECT_TRUE(player.seesWithin(5, popup));
        });
    }
}

TEST(LevelLimits, TheLossWaitsForTheGoldenSnakeThatTheLastMoveHasFreed) {
    alone([](Player& player) {
        const auto level = fourSnakes();
        // 56 long, so the golden snake is still on its way out when the loss is set below.
        level->Snakes[2].SetPoints({{14, 0, -60}, {14, 0, -4}});
        begin(player, {.moves = 5}, level);
        snake(3).turnGolden();
        tap(player, 3);
        game().isLevelFailed(true);
        ASSERT_TRUE(player.seesWithin(10, "You caught the golden snake!"));
        EXPECT_FALSE(player.sees("CoilvaneLevelFailPopupV2"));
        player.wait(2.5);
        player.tap("CancelButton");
        // The loss is only put off: once the popup of the golden snake is closed, the one for the
        // lost level must follow.
        EXPECT_TRUE(player.seesWithin(10, "CoilvaneLevelFailPopupV2"));
    });
}

// A lost connection pauses the game, and it stays so.
TEST(LevelLimits, NoPauseHoldsTheLastSnakeOnItsWay) {
    alone([](Player& player) {
        begin(player, {.moves = 5});
        for (const std::int32_t id : {4, 2, 3, 1}) tap(player, id);
        // Set after the last tap and never taken back. If the snakes stopped for it, the board
        // would never be cleared.
        gameState().isPause(true);
        EXPECT_TRUE(player.seesWithin(10, "CoilvaneLevelCompletePopupV2"));
    });
}

TEST(LevelLimits, ALevelThatItsGemsHaveWonCantBeGivenUp) {
    alone([](Player& player) {
        const auto level = fourSnakes();
        level->Gems.emplace_back().GemSnakeId = 2;
        begin(player, {.moves = 5}, level);
        tap(player, 2);
        // Between the last gem and the completed level there is a moment in which the buttons can
        // still be tapped. Neither may break off the level that is already won.
        ASSERT_TRUE(player.waitUntil([] { return game().hasGemsCollected(); }));
        for (const char* wayOut : {"Pause", "Restart"}) player.tap(wayOut);
        EXPECT_TRUE(player.seesWithin(5, "CoilvaneLevelCompletePopupV2"));
    });
}

TEST(LevelLimits, ALevelThatItsGemsHaveWonIsNotLostToALaterBite) {
    alone([](Player& player) {
        const auto level = withCarnivore(fourSnakes());
        level->Gems.emplace_back().GemSnakeId = 2;
        begin(player, {.moves = 5}, level);
        // Holds the popup back for 3 seconds, so that the bite happens before it is seen.
        game().ReplaceLevelCompletePopupDelay(3);
        tap(player, 2);
        // The win is declared once the gem has flown and the delay after it is over. 0.15 seconds
        // earlier there is just time for snake 1 to set off towards the carnivore.
        player.wait(Configs::Gems->flightTime() + Configs::Gems->EndLevelDelay - 0.15);  // the last moment
        tap(player, 1);
        ASSERT_TRUE(player.waitUntil([] { return game().hasSnakeDeadLost(); }));
        EXPECT_TRUE(player.seesWithin(3, "CoilvaneLevelCompletePopupV2"));
        EXPECT_FALSE(player.seesWithin(2, "CoilvaneLevelFailPopupV2"));
        // The popup alone would not show which result was kept. The bite must not have replaced it
        // either.
        EXPECT_EQ(game().levelEndResult().Value, "complete");
    });
}
