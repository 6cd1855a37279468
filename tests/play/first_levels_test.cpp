#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/camera.h"
#include "features/coins/currency.h"
#include "features/levels/level_service.h"
#include "features/snakes/snake_controller.h"
#include "features/snakes/snake_service.h"
#include "play/player.h"

namespace {

// Taps snakes that can leave until none is left on the board.
void solve(Player& player) {
    GameContext& game = Contexts::sharedInstance().game;
    const auto canLeave = []() -> SnakeController* {
        for (CoilvaneEntity& entity : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
            SnakeController* snake = entity.snake().SnakeController.get();
            RayHit inTheWay;
            if (!snake->IsMoving() && !snake->CheckBlockedSnake(inTheWay)) return snake;
        }
        return nullptr;
    };
    for (int taps = 0; taps < 100 && !game.isLevelComplete() && !game.isLevelFailed(); ++taps) {
        if (!player.waitUntil([&] { return canLeave() || game.isLevelComplete(); })) return;
        if (game.isLevelComplete()) return;
        const Vector3 head = game.camera().Value->worldToScreen(canLeave()->HeadTransform().position());
        player.tap(Vector2{head.x, head.y});
        player.wait(0.3);
    }
    player.waitUntil([&] { return game.isLevelComplete(); });
}

std::int32_t coins() { return CurrencyService::GetGoldCurrencyBalance(); }

}  // namespace

// From a fresh profile on: each level is won by tapping, its coins are paid and counted, and the next one
// comes. Whoever comes back finds the level that is due.
TEST(FirstLevels, FollowEachOther) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "Level 1"));
        EXPECT_EQ(coins(), 100);
        for (int level = 1; level <= 3; ++level) {
            SCOPED_TRACE(level);
            ASSERT_TRUE(player.seesWithin(10, "Level " + std::to_string(level)));
            solve(player);
            ASSERT_TRUE(player.seesWithin(5, "Well done!"));
            ASSERT_TRUE(player.seesWithin(5, "ContinueButton"));
            player.wait(1.5);
            const std::int32_t before = coins();
            player.tap("ContinueButton");
            player.wait(1.5);
            EXPECT_EQ(coins(), before + 25);
        }
        EXPECT_TRUE(player.seesWithin(10, "Level 4"));
    });
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "Level 4"));
        EXPECT_EQ(coins(), 175);
        solve(player);
        ASSERT_TRUE(player.seesWithin(5, "Well done!"));
    });
    // The last run ended on a won level.
    play(profile, [](Player& player) { EXPECT_TRUE(player.seesWithin(10, "Level 5")); });
}
