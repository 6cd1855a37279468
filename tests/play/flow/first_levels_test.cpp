/*
 * Plays the first levels by tapping snakes on the board and checks counters, rewards and popups on
 * the way. findSnake picks a snake by whether its way is free, solve taps free ones until the
 * level is complete, win adds the checks around one level, and winAll chains levels while keeping
 * the expected coins. The helpers use ASSERT, which leaves only the function it stands in, so
 * their callers wrap them where a failure has to end the loop. Later tests jump to a level with
 * LevelService::StartLevel.
 */
#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/platform/phone.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "features/flow/level/level_progress.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "play/player.h"
#include "ui/modal/modal_service.h"

namespace {

// Passes over snakes already on their way, so a tapped one is not chosen twice. Returns null when
// none fits at the moment, for instance while the last ones are moving.
SnakeController* findSnake(bool canLeave) {
    for (CoilvaneEntity& entity : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
        SnakeController* snake = entity.snake().SnakeController.get();
        if (!snake->IsMoving() && snake->canLeave() == canLeave) return snake;
    }
    return nullptr;
}

Vector2 headOf(const SnakeController& snake) {
    return game().camera().Value->worldToScreen(snake.HeadTransform().position()).xy();
}
void tap(Player& player, const SnakeController& snake) { player.tap(headOf(snake)); }

// Every tap frees a snake, and the counter of moves, where there is one, tells what is left.
void solve(Player& player) {
    // An empty text means that the level has no counter; left is then never compared.
    const std::string moves = player.text("Moves");
    int left = moves.empty() ? 0 : std::stoi(moves);
    // The wait ends with a free snake, a complete level or a timeout. The loop goes on only in the
    // first case, so the snake dereferenced below exists. A timeout leaves the loop and fails at
    // the last check.
    while (player.waitUntil([&] { return findSnake(true) || game().isLevelComplete(); }) &&
           !game().isLevelComplete()) {
        tap(player, *findSnake(true));
        player.wait(0.3);
        // The counter is not read once the level is complete, so the tap that wins goes unchecked.
        if (!moves.empty() && !game().isLevelComplete())
            ASSERT_EQ(player.text("Moves"), std::to_string(--left));
    }
    ASSERT_TRUE(game().isLevelComplete());
}

// What a level has beyond a plain one: something new that it explains, counted gems, a higher reward.
struct Special {
    // The defaults describe a plain level, so win can use one path for all: no explanation, an
    // empty gem counter and 25 coins.
    const char* explains = "";
    const char* gems = "";
    int reward = 25;
};
const std::map<int, Special> Specials{
    {13, {.explains = "Lock and key"}},      {14, {.reward = 40}}, {17, {.reward = 40}},
    {18, {.explains = "Gems", .gems = "2"}}, {19, {.reward = 40}}, {21, {.reward = 40}}};

// Leaves the player before the popup that pays the reward.
void win(Player& player, int level, int coins) {
    const std::string name = "Level " + std::to_string(level);
    const auto found = Specials.find(level);
    const Special special = found == Specials.end() ? Special() : found->second;
    // The explanation has to be accepted before the board can be played.
    if (*special.explains) {
        ASSERT_TRUE(player.seesWithin(10, special.explains));
        player.wait(1);
        player.tap("AcceptButton");
    }
    ASSERT_TRUE(player.seesWithin(10, name));
    player.wait(1);  // the counters count up to their figures
    EXPECT_EQ(player.text("Coins"), std::to_string(coins));
    EXPECT_EQ(player.text("GemUiElement"), special.gems);
    // Without this wrapper a failed solve would return here and the checks below would run on an
    // unfinished level.
    ASSERT_NO_FATAL_FAILURE(solve(player));
    ASSERT_TRUE(player.seesWithin(5, name + " complete"));
    EXPECT_EQ(player.text("Prize"), std::to_string(special.reward));
}

void winAll(Player& player, int first, int last, int& coins) {
    for (int level = first; level <= last; ++level) {
        SCOPED_TRACE(level);
        ASSERT_NO_FATAL_FAILURE(win(player, level, coins));
        player.wait(2);
        player.tap("Continue");
        // Levels 13 and 18 are in the table for their explanations and still pay 25. The sum is
        // compared with the screen when the next level starts, so the last reward is seen only by
        // a following run.
        coins += Specials.contains(level) ? Specials.at(level).reward : 25;
    }
}

}  // namespace

// From a fresh profile on: each level is won by tapping, its coins are paid and counted, and the next one
// comes. Whoever comes back finds the level that is due.
TEST(FirstLevels, FollowEachOther) {
    Profile profile;
    play(profile, [](Player& player) {
        int coins = 100;
        winAll(player, 1, 10, coins);
        // Ten plain levels: 100 + 10 * 25 = 350. The next run has to show this figure on its first
        // level, which proves that the coins were saved.
        EXPECT_EQ(coins, 350);
    });
    play(profile, [](Player& player) {
        int coins = 350;
        winAll(player, 11, 20, coins);
        // Levels 14, 17 and 19 pay 40 and the other seven 25: 350 + 120 + 175 = 645.
        EXPECT_EQ(coins, 645);
    });
    // This run ends on a won level.
    play(profile, [](Player& player) { win(player, 21, 645); });
    // Level 21 counts as won although its reward popup was never answered.
    play(profile, [](Player& player) { EXPECT_TRUE(player.seesWithin(10, "Level 22")); });
}

TEST(FirstLevels, LetOnlyTheMarkedSnakeGoAndKeepTheirAdviceClearOfANotch) {
    play(Profile(), [](Player& player) {
        Phone::insets({0, 60, 0, 120});
        ASSERT_TRUE(player.seesWithin(10, "Level 1"));
        player.wait(1);
        const auto place = [&](const char* name) { return player.find(name)->rect()->screenRect(); };
        EXPECT_LT(place("Advice").max().y, place("Level 1").center().y);
        // Pairs of the snake tapped and the number left afterwards. The three may leave only in
        // the order 1, 2, 3: taps on 3 and 2 change nothing at first, 1 leaves two, 3 is refused
        // once more, then 2 and 3 go.
        for (const auto& [tapped, left] : {std::pair(3, 3), {2, 3}, {1, 2}, {3, 2}, {2, 1}, {3, 0}}) {
            for (CoilvaneEntity& entity : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
                if (entity.snake().SnakeController->ID == tapped)
                    tap(player, *entity.snake().SnakeController);
            }
            player.wait(0.1);
            EXPECT_EQ(SnakeService::GetRemainingSnakesGroup().count(), left) << tapped << " was tapped";
        }
    });
}

TEST(FirstLevels, AnswerAsSoonAsAnExplanationHasGone) {
    play(Profile(), [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "Level 1"));
        // StartLevel counts from zero: 12 brings the explanation that Specials lists for level 13.
        LevelService::StartLevel(12);
        ASSERT_TRUE(player.seesWithin(5, "Lock and key"));
        player.wait(1);
        player.tap("AcceptButton");
        ASSERT_TRUE(player.waitUntil([] { return !ModalService::Instance().HasAnyModalUi(); }));
        const SnakeController& snake = *findSnake(true);
        // No wait stands between the end of the explanation and the tap, nor between the tap and
        // the check, because any delay in answering is what has to show up here.
        player.tapBlindly(headOf(snake));
        EXPECT_TRUE(snake.IsMoving());
    });
}

// Bumps cost moves too. Giving up asks once more, and then the level begins anew.
TEST(FirstLevels, ALostOneIsTriedAgain) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "Level 1"));
        LevelService::StartLevel(11);
        player.wait(1);
        ASSERT_EQ(player.text("Moves"), "12");
        for (int bumps = 0; bumps < 12; ++bumps) {
            // Asks for a snake that is blocked and at rest, so each round is a bump that costs one
            // move and frees nothing. Twelve of them use up the twelve moves.
            ASSERT_TRUE(player.waitUntil([] { return findSnake(false); }));
            tap(player, *findSnake(false));
            player.wait(0.5);
        }
        ASSERT_TRUE(player.seesWithin(5, "Out of Moves!"));
        player.wait(2);
        player.tap("Give up");
        player.wait(0.5);
        EXPECT_TRUE(player.sees("Do you give up?"));
        player.tap("Give up");
        player.wait(0.5);
        EXPECT_TRUE(player.sees("Level Failed!"));
        player.tap("Try again");
        player.wait(2);
        EXPECT_EQ(player.text("Moves"), "12");
    });
}

TEST(FirstLevels, StayInSightWhenTheWindowNarrows) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "Level 1"));
        // The window becomes much narrower while the level is running, and the camera gets a
        // second to adapt. Each snake still on the board is then judged by the end of its tail.
        Window::size({500, 1920});
        player.wait(1);
        const ViewCamera& camera = *game().camera().Value;
        for (CoilvaneEntity& snake : SnakeService::GetRemainingSnakesGroup().GetEntities())
            EXPECT_TRUE(
                SnakeController::IsVisible(camera, snake.snake().SnakeController->TailPointPosition()));
    });
}
