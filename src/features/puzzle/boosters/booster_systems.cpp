/*
 * Carries out the boosters once a request of their kind is on the board. The shared Filter turns
 * away requests for a kind that isn't owned or in a decided level; each act then looks for
 * something to work on and returns unspent if there is nothing. Wings only switch a flag, while
 * rockets mark their snakes at once and hit them through delayed calls. Those marks are shared
 * with RocketsView, which aims by them.
 */
#include "features/puzzle/boosters/booster_systems.h"

#include "components/game.h"
#include "components/game_state.h"
#include "engine/render/camera.h"
#include "engine/scene/delayed_call.h"
#include "features/puzzle/board/layers.h"
#include "features/puzzle/boosters/rockets_view.h"
#include "features/puzzle/obstacles/bomb.h"
#include "features/puzzle/obstacles/glue.h"
#include "features/puzzle/obstacles/snake_lock.h"
#include "features/puzzle/obstacles/trap.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "framework/helpers/random_service.h"

// A death ends the level a moment later.
static bool isDecided() {
    return game().isLevelComplete() || game().isLevelFailed() || game().hasSnakeDeadLost();
}

// Above the bar and high over the snakes, however far away the camera stands.
static void showEffect(std::string asset) {
    constexpr float Height = 10;
    const ViewCamera& camera = *game().camera().Value;
    // The third number is the distance from the camera. A camera 30 high that looks straight down
    // gives 20, so the effect hangs 10 above the ground.
    const Vector3 place = camera.viewportToWorld({0.5f, 0.34f, camera.object().position().y - Height});
    CreateEffect(game(), std::move(asset), {.position = place}).isCleanUpWithLevel(true);
}

BoosterSystem::BoosterSystem(BoosterType type)
    : ReactiveSystem(board(), {CoilvaneMatcher::ActivateBooster().Added()}), type_(type) {}

bool BoosterSystem::Filter(CoilvaneEntity& request) {
    // The component is checked before it is read, as it may have been removed since the request
    // was collected.
    return request.hasActivateBooster() && request.activateBooster().Value == type_ &&
           BoosterService::BoosterAvailable(type_) && !isDecided();
}

// A second press puts the wings away again, which is why nothing is spent here.
void BoosterWingsSystem::act() { board().areSnakeWingsReady(!board().areSnakeWingsReady()); }

// --- rockets ---

// Ice would hold a snake in spite of the hit.
static std::vector<CoilvaneEntity*> chooseTargets() {
    constexpr std::size_t Rockets = 3;
    std::vector<CoilvaneEntity*> targets;
    for (CoilvaneEntity& snake : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
        if (!snake.isSnakeMoving() && !snake.isFrozenSnake()) targets.push_back(&snake);
    }
    // Shuffling before the cut makes the choice random: of seven snakes three are left, of two
    // both. The smaller size keeps resize from adding null entries.
    RandomService::Game.shuffle(targets);
    targets.resize(std::min(targets.size(), Rockets));
    return targets;
}

// The shot belongs to its snake and goes with the level. The player plays on meanwhile, and may move that
// snake or lose the level; the shot then waits until there is something to hit.
static void shootLater(SnakeController& snake, float seconds) {
    callLater(&snake, seconds, [&snake] {
        CoilvaneEntity* entity = snake.SnakeEntity();
        if (!entity) return;
        // Tries again every tenth of a second. The mark stays on meanwhile, so no further rockets
        // can be started.
        if (snake.IsMoving() || isDecided()) return shootLater(snake, 0.1f);
        // Comes before the check for a snake that is leaving, or its mark would remain and block
        // the next rockets.
        entity->RemoveSnakeMarkedWithRocket();
        if (entity->isSnakeLeavingScreen() || entity->isSnakeOutOfScreen()) return;
        // Glue and obstacles are dealt with before the move begins, so that the snake starts off
        // free of them.
        Glue::tearOff(*entity);
        entity->isSnakeUnstoppable(true);
        snake.TryMovingForward(true);
        if (snake.SnakeHead->Emoji) snake.SnakeHead->Emoji->MakeSad();
    });
}

void BoosterRocketSystem::act() {
    constexpr float FirstShot = 2;  // seconds
    // Marks are left while a shot is pending, so a second salvo can't pick the same snakes. Ready
    // wings refuse the rockets too, at no cost.
    if (board().areSnakeWingsReady() ||
        board().GetGroup(CoilvaneMatcher::SnakeMarkedWithRocket()).count() > 0)
        return;
    const std::vector<CoilvaneEntity*> targets = chooseTargets();
    if (targets.empty()) return;

    gameState().isPause(false);  // as a tap does, or the snakes would stay where they are hit
    showEffect("Rockets");
    // The small rockets part after 1.05 seconds and fly for 0.8, so the first lands at about 1.85,
    // just ahead of its shot at 2.
    float time = FirstShot;
    for (std::int32_t turn = 0; auto* target : targets) {
        // The turn also sets the delay of the matching small rocket, which keeps picture and shot
        // in step.
        target->AddSnakeMarkedWithRocket(turn++);
        shootLater(*target->snake().SnakeController, time);
        time += RocketsView::Interval;
    }
    // Only a clock that runs is held. Before the first move there is nothing to hold, and the
    // rockets must not start it.
    if (game().isLevelFirstMove()) {
        game().isLevelFirstMove(false);
        const auto startClock = [] { game().isLevelFirstMove(!isDecided()); };
        // By now time is one interval past the last shot: three targets are shot at 2, 2.25 and
        // 2.5, and the clock goes on at 2.75. A level decided by then keeps it stopped.
        callLater(targets.back()->snake().SnakeController.get(), time, startClock).realTime();
    }
    spend();
}

// --- the others ---

void BoosterTimeFreezeSystem::act() {
    // Needs a time limit, a clock that runs and no stop in force, so a second press during a
    // freeze isn't charged.
    if (!game().hasLevelTime() || !game().isLevelFirstMove() || game().hasTimeStop()) return;
    showEffect("SnowBall");
    // The flight of the snowball is added, so it doesn't eat into the freeze: 10 seconds and a
    // flight of 1 make 11.
    game().ReplaceTimeStop(Configs::Boosters->TimeToFreeze + Configs::Boosters->SnowBallTravelTime);
    spend();
}

void BoosterDisarmSystem::act() {
    const auto carriers = board().GetEntities(CoilvaneMatcher::Bomb());
    if (carriers.empty()) return;
    spend();
    for (CoilvaneEntity& carrier : carriers) carrier.bomb().Value->DismantleBombSnake();
}

void BoosterRemoveTrapsSystem::act() {
    const auto traps = board().GetEntities(CoilvaneMatcher::Trap());
    if (traps.empty()) return;
    spend();
    for (CoilvaneEntity& trap : traps) trap.trap().Value->RemoveTrap();
}

void BoosterUnlockSystem::act() {
    const auto locks = board().GetEntities(CoilvaneMatcher::SnakeLock());
    if (locks.empty()) return;
    spend();
    for (CoilvaneEntity& lock : locks) {
        // The lock is reached through its entity, so it has to be opened before that is destroyed.
        lock.snakeLock().Value->OpenAllLock();
        lock.Destroy();
    }
}

void BoosterHintSystem::act() {
    std::vector<SnakeController*> candidates;
    for (CoilvaneEntity& entity : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
        SnakeController* snake = entity.snake().SnakeController.get();
        const RayHit ahead = snake->CheckForwardHit(maskOf(Layer::Snake) | maskOf(Layer::Border)).hit;
        // A hint isn't given twice, and a ray that meets nothing is no candidate. The distance
        // must exceed the minimum: with a setting of 2, a hit at exactly 2 is left out.
        if (!entity.isSnakeHintOn() && ahead && ahead.distance > Configs::Boosters->HintMinDistance)
            candidates.push_back(snake);
    }
    if (candidates.empty()) return;
    spend();
    RandomService::Game.pick(candidates)->ShowMoveHint(Configs::Boosters->BoosterHintPrefab.instantiate());
}
