// Somebody taps without looking and without waiting, fires boosters in between and pays for every way on.
// Whatever comes of it, the board must come to rest, and a patient player must be able to win from there.
#include "components/coilvane.h"
#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "features/economy/rewards/booster_service.h"
#include "features/flow/level/level_progress.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "framework/helpers/collections.h"
#include "framework/helpers/random_service.h"
#include "play/results.h"
#include "ui/modal/modal_service.h"

namespace {

CoilvaneContext& coilvane() { return board(); }

class Hothead {
public:
    // Seeds the game's generators as well as its own, so that the same seed repeats both the taps
    // and what the game draws.
    Hothead(Player& player, std::uint64_t seed) : player_(player), random_(seed) {
        Random::global().seed(seed);
        RandomService::Game.seed(seed);
    }

    void playLevel(int level) {
        // Enough coins to pay for every revival on the way, so that money is never the reason for
        // losing.
        CurrencyService::AddGoldCurrency(100'000);
        LevelService::StartLevel(level - 1);
        player_.wait(1);
        ModalService::Instance().CloseAllPopups();
        player_.wait(1);
        // Up to six fits of blind tapping, each followed by a rest in which the board must settle.
        // After that come at most sixty patient turns to win.
        for (int fit = 0; fit < 6 && !isOver(); ++fit) {
            rage(random_.integer(5, 40));
            calmDown();
        }
        for (int round = 0; round < 60 && !isOver(); ++round) freeOne();
        EXPECT_TRUE(game().isLevelComplete()) << "There is no way to win";
        // Leaves time for a loss that arrives late, after the win.
        player_.wait(3);
        EXPECT_FALSE(game().isLevelFailed()) << "Won and lost";
    }

private:
    // A failure in the test also counts as over, so a board that hangs doesn't keep the loops
    // going.
    static bool isOver() { return game().isLevelComplete() || testing::Test::HasFailure(); }

    // In the order in which the level lets them leave.
    static std::vector<Ref<SnakeController>> snakes() {
        std::vector<Ref<SnakeController>> all;
        for (CoilvaneEntity& entity : SnakeService::GetRemainingSnakesGroup().GetEntities())
            all.push_back(entity.snake().SnakeController);
        // The sorted ID is the leaving order, whatever order the group itself has.
        std::ranges::sort(all, {}, [](const auto& snake) { return snake->ID; });
        return all;
    }

    static bool runsIntoSomebody(const Ref<SnakeController>& snake) {
        RayHit ahead;
        const bool isBlocked = snake->CheckBlockedSnake(ahead);
        // Looks for snakes that would run up against something, although they aren't held as
        // blocked, and for those that have already moved forward.
        return (ahead && !isBlocked) || snake->MoveForwardCount() > 0;
    }

    void rage(int taps) {
        while (taps-- > 0 && !snakes().empty() && !ModalService::Instance().HasAnyModalUi()) {
            // Fetched anew for each tap, because earlier taps may have driven snakes away.
            // Shuffling makes both the search and the plain choice random.
            auto all = snakes();
            random_.shuffle(all);
            const auto troubled = std::ranges::find_if(all, runsIntoSomebody);
            touch(troubled != all.end() && random_.chance(0.85f) ? **troubled : *all.front());
            const std::vector<BoosterType> boosters = GetAllValues<BoosterType>();
            if (random_.chance(0.03f)) fire(random_.pick(boosters));
            // At most a quarter of a second, so many taps land while earlier snakes are still
            // moving.
            player_.wait(random_.real(0, 0.25f));
        }
    }

    static void fire(BoosterType booster) {
        // One is added first, so an empty stock never keeps the booster from being tried.
        BoosterService::AddBoosters(booster, 1);
        coilvane().CreateEntity().AddActivateBooster(booster);
    }

    // Taps a random spot on the visible stretch of the body. With a stretch from 0.2 to 0.8 and a
    // draw of 0.5, that is the point at 0.5.
    void touch(const SnakeController& snake) {
        const double along =
            std::lerp(snake.splineMesh->clipFrom(), snake.splineMesh->clipTo(), random_.real());
        player_.tap(game().camera().Value->worldToScreen(snake.computer->at(along).position).xy());
    }

    // At rest means that input is open, the level isn't lost, no snake is moving and none is still
    // marked for a rocket.
    static bool isCalm() {
        using Is = CoilvaneMatcher;
        return coilvane().isInputEnabled() && !game().isLevelFailed() &&
               coilvane().GetGroup(Is::SnakeMoving()).count() == 0 &&
               coilvane().GetGroup(Is::SnakeMarkedWithRocket()).count() == 0;
    }

    void calmDown() {
        // At most 200 waits of 0.2 seconds, which is 40 seconds of play, with revivals paid for on
        // the way.
        for (int waits = 0; waits < 200; ++waits) {
            player_.wait(0.2);
            if (player_.sees("ReviveButton")) player_.tap("ReviveButton");
            if (game().isLevelComplete() || (isCalm() && !ModalService::Instance().HasAnyModalUi())) return;
        }
        // Leaves this method alone. The callers notice the failure through isOver().
        FAIL() << "The board hangs";
    }

    // Whoever is away from home may lie in somebody's way.
    void freeOne() {
        const auto tap = [&](const Ref<SnakeController>& snake) {
            touch(*snake);
            calmDown();
        };
        // The list is a snapshot and each tap may remove snakes, hence the check of every
        // reference before it is used.
        for (const Ref<SnakeController>& snake : snakes()) {
            if (snake && snake->MoveForwardCount() > 0 && !isOver()) tap(snake);
        }
        const auto left = snakes();
        if (!left.empty() && !isOver()) tap(left.front());
        // With no snake left, the level may still need a moment until it counts as complete.
        if (left.empty()) player_.wait(0.5);
    }

    Player& player_;
    Random random_;
};

}  // namespace

TEST(Impatience, LeavesNoBoardThatCannotBeWon) {
    Profile profile;
    play(profile, [](Player& player) {
        Configs::Coilvane->IsCoinMultiplierEnabled = false;  // its offer would cover the board
        results::begin(player);
        for (const int level : {56, 61, 65, 69, 71, 79, 84, 89, 91, 93, 100}) {
            SCOPED_TRACE(level);
            // The level number is also the seed, so a failure named by the trace can be repeated
            // with that level alone.
            Hothead(player, std::uint64_t(level)).playLevel(level);
        }
    });
}
