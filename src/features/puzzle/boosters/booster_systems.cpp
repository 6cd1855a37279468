#include "features/puzzle/boosters/booster_systems.h"

#include "components/game.h"
#include "components/game_state.h"
#include "engine/render/camera.h"
#include "engine/scene/delayed_call.h"
#include "features/puzzle/boosters/rockets_view.h"
#include "features/puzzle/obstacles/bomb.h"
#include "features/puzzle/obstacles/glue.h"
#include "features/puzzle/obstacles/snake_lock.h"
#include "features/puzzle/obstacles/trap.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "framework/config/configs.h"
#include "framework/helpers/random_service.h"

using Is = CoilvaneMatcher;

// A death ends the level a moment later.
static bool isDecided(GameContext& game) {
    return game.isLevelComplete() || game.isLevelFailed() || game.hasSnakeDeadLost();
}

// Above the bar and high over the snakes, however far away the camera stands.
static void showEffect(GameContext& game, std::string asset) {
    constexpr float Height = 10;
    const ViewCamera& camera = *game.camera().Value;
    const Vector3 place = camera.viewportToWorld({0.5f, 0.34f, camera.object().position().y - Height});
    CreateEffect(game, std::move(asset), {.position = place}).isCleanUpWithLevel(true);
}

BoosterSystem::BoosterSystem(Contexts& contexts, BoosterType type)
    : ReactiveSystem(contexts.coilvane, {Is::ActivateBooster().Added()}), contexts_(contexts), type_(type) {}

bool BoosterSystem::Filter(CoilvaneEntity& request) {
    return request.hasActivateBooster() && request.activateBooster().Value == type_ &&
           BoosterService::BoosterAvailable(type_) && !isDecided(contexts_.game);
}

void BoosterWingsSystem::act() {
    contexts_.coilvane.areSnakeWingsReady(!contexts_.coilvane.areSnakeWingsReady());
}

// --- rockets ---

// Ice would hold a snake in spite of the hit.
static std::vector<CoilvaneEntity*> chooseTargets() {
    constexpr std::size_t Rockets = 3;
    std::vector<CoilvaneEntity*> targets;
    for (CoilvaneEntity& snake : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
        if (!snake.isSnakeMoving() && !snake.isFrozenSnake()) targets.push_back(&snake);
    }
    RandomService::Game.shuffle(targets);
    targets.resize(std::min(targets.size(), Rockets));
    return targets;
}

// The shot belongs to its snake and goes with the level. The player plays on meanwhile, and may move that
// snake or lose the level; the shot then waits until there is something to hit.
static void shootLater(GameContext& game, SnakeController& snake, float seconds) {
    callLater(&snake, seconds, [&game, &snake] {
        CoilvaneEntity* entity = snake.SnakeEntity();
        if (!entity) return;
        if (snake.IsMoving() || isDecided(game)) return shootLater(game, snake, 0.1f);
        entity->RemoveSnakeMarkedWithRocket();
        if (entity->isSnakeLeavingScreen() || entity->isSnakeOutOfScreen()) return;
        Glue::tearOff(*entity);
        entity->isSnakeUnstoppable(true);
        snake.TryMovingForward(true);
        if (snake.SnakeHead->Emoji) snake.SnakeHead->Emoji->MakeSad();
    });
}

void BoosterRocketSystem::act() {
    constexpr float FirstShot = 2;  // seconds
    CoilvaneContext& coilvane = contexts_.coilvane;
    if (coilvane.areSnakeWingsReady() || coilvane.GetGroup(Is::SnakeMarkedWithRocket()).count() > 0) return;
    const std::vector<CoilvaneEntity*> targets = chooseTargets();
    if (targets.empty()) return;

    GameContext& game = contexts_.game;
    contexts_.gameState.isPause(false);  // as a tap does, or the snakes would stay where they are hit
    showEffect(game, "Rockets");
    float time = FirstShot;
    for (std::int32_t turn = 0; auto* target : targets) {
        target->AddSnakeMarkedWithRocket(turn++);
        shootLater(game, *target->snake().SnakeController, time);
        time += RocketsView::Interval;
    }
    if (game.isLevelFirstMove()) {
        game.isLevelFirstMove(false);
        const auto startClock = [&game] { game.isLevelFirstMove(!isDecided(game)); };
        callLater(targets.back()->snake().SnakeController.get(), time, startClock).realTime();
    }
    spend();
}

// --- the others ---

void BoosterTimeFreezeSystem::act() {
    GameContext& game = contexts_.game;
    if (!game.hasLevelTime() || !game.isLevelFirstMove()) return;
    showEffect(game, "SnowBall");
    game.ReplaceTimeStop(Configs::Boosters->TimeToFreeze + Configs::Boosters->SnowBallTravelTime);
    spend();
}

void BoosterDisarmSystem::act() {
    const auto carriers = contexts_.coilvane.GetEntities(Is::Bomb());
    if (carriers.empty()) return;
    spend();
    for (CoilvaneEntity& carrier : carriers) carrier.bomb().Value->DismantleBombSnake();
}

void BoosterRemoveTrapsSystem::act() {
    const auto traps = contexts_.coilvane.GetEntities(Is::Trap());
    if (traps.empty()) return;
    spend();
    for (CoilvaneEntity& trap : traps) trap.trap().Value->RemoveTrap();
}

void BoosterUnlockSystem::act() {
    const auto locks = contexts_.coilvane.GetEntities(Is::SnakeLock());
    if (locks.empty()) return;
    spend();
    for (CoilvaneEntity& lock : locks) {
        lock.snakeLock().Value->OpenAllLock();
        lock.Destroy();
    }
}

void BoosterHintSystem::act() {
    std::vector<SnakeController*> candidates;
    for (CoilvaneEntity& entity : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
        SnakeController* snake = entity.snake().SnakeController.get();
        const RayHit ahead = snake->CheckForwardHit(maskOf(Layer::Snake) | maskOf(Layer::Border)).hit;
        if (!entity.isSnakeHintOn() && ahead && ahead.distance > Configs::Boosters->HintMinDistance)
            candidates.push_back(snake);
    }
    if (candidates.empty()) return;
    spend();
    RandomService::Game.pick(candidates)->ShowMoveHint(Configs::Boosters->BoosterHintPrefab.instantiate());
}
