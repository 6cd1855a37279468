#include "features/puzzle/snakes/tap_input.h"

#include "components/game.h"
#include "components/game_state.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "engine/canvas/awareness.h"
#include "engine/canvas/user_input.h"
#include "engine/render/camera.h"
#include "features/puzzle/board/layers.h"
#include "features/puzzle/obstacles/glue.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/settings/plexen3d_config.h"
#include "ui/modal/modal_service.h"

namespace {

constexpr float TapReach = 1000;

// A window that has just closed took the taps until now.
bool isMeantForBoard() { return !UserInput::isOverUi() && Awareness::knows(nullptr, UserInput::position()); }

struct InputSystem final : IExecuteSystem {
    void Execute() override;

private:
    static void turnLevel();
    static void ProcessTapInput();
    static SnakeController* snakeSeenAlong(const Ray& ray, Vector3& place);
    static bool CheckAvoidInputOnSnake(const SnakeController* snake);
    static void OnSnakeTapped(SnakeController& snakeController, Vector3 hitPoint);

    bool isOnBoard_ = false;  // where the present press came down; it may go on over the buttons
};

// The rules answer a death after this system, and a tap before that would bring the snake back.
void InputSystem::Execute() {
    const bool isOver =
        game().isLevelFailed() || game().isLevelComplete() || SnakeService::GetDeadSnakes().count() > 0;
    const bool isOpen = board().isInputEnabled() && !isOver && !ModalService::Instance().HasAnyModalUi();
    isOnBoard_ = isOpen && (UserInput::pressed() ? isMeantForBoard() : isOnBoard_);
    if (!isOnBoard_) return;
    if (!board().isPlexen3DEnabled()) {
        if (UserInput::pressed()) ProcessTapInput();
        return;
    }
    if (UserInput::held()) turnLevel();
    if (UserInput::released() && !board().isDragInput()) ProcessTapInput();
}

void InputSystem::turnLevel() {
    const Vector3 pointer = UserInput::position();
    if (!board().hasInputStartPosition() || UserInput::pressed()) {
        board().isDragInput(false);
        board().ReplaceInputStartPosition(pointer);
        board().ReplaceInputLastPosition(pointer);
        return;
    }
    const ScriptablePlexen3DConfig& config = *Configs::Plexen3D;
    const Vector3 turn = (pointer - board().inputLastPosition().Value) * config.InputSensibility;
    board().ReplaceInputLastPosition(pointer);
    SceneObject& container = *game().cameraContainer().Value;
    const SceneObject& camera = game().camera().Value->object();
    container.turn(camera.up(), turn.x, true);
    container.turn(-camera.right(), turn.y, true);
    if (distance(board().inputStartPosition().Value, pointer) > config.InputIsDragDistance)
        board().isDragInput(true);
}

// In space bodies lie before each other, and their bends are rounder than what rays hit.
SnakeController* InputSystem::snakeSeenAlong(const Ray& ray, Vector3& place) {
    SnakeController* nearest = nullptr;
    float least = TapReach;
    for (CoilvaneEntity& entity : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
        SnakeController* snake = entity.snake().SnakeController.get();
        const std::optional<float> far = snake->seenAlong(ray);
        if (!far || *far >= least) continue;
        nearest = snake;
        least = *far;
    }
    place = ray.at(least);
    return nearest;
}

// Thin snakes are hard to hit, so a ray that finds none is followed by a ball as thick as a finger.
void InputSystem::ProcessTapInput() {
    const Ray ray = game().camera().Value->screenRay(UserInput::position());
    constexpr std::uint32_t Tappable = ~maskOf(Layer::Untappable);
    Vector3 hitPoint;
    SnakeController* snake = board().isPlexen3DEnabled() ? snakeSeenAlong(ray, hitPoint) : nullptr;
    for (const float radius : {0.0f, Configs::Coilvane->TouchAreaSize}) {
        if (snake) break;
        const RayHit hit = PhysicsWorld::castSphere(ray, radius, Tappable, TapReach);
        if (!hit) continue;
        hitPoint = hit.point;
        snake = SnakeController::of(*hit.collider);
    }
    if (!CheckAvoidInputOnSnake(snake)) OnSnakeTapped(*snake, hitPoint);
}

bool InputSystem::CheckAvoidInputOnSnake(const SnakeController* snake) {
    return !snake ||
           (board().hasTutorialCurrentSnakeID() && board().tutorialCurrentSnakeID().Value != snake->ID);
}

// Glued snakes move together: the glue answers to SnakeTapped.
void InputSystem::OnSnakeTapped(SnakeController& snakeController, Vector3 hitPoint) {
    if (snakeController.IsMoving()) {
        gameState().isPause(false);  // it may be the last one, held on its way
        return;
    }
    CoilvaneEntity* entity = snakeController.SnakeEntity();
    if (entity && !entity->isFrozenSnake() && board().areSnakeWingsReady()) Glue::tearOff(*entity);
    if (!entity || !entity->hasGluedSnake()) snakeController.TryMovingForward(true);
    snakeController.TouchSnake(hitPoint);
    board().ReplaceSnakeTapped(&snakeController);
}

// A tapped snake ends the pause.
struct SnakeTappedSystem final : ReactiveSystem<CoilvaneEntity> {
    SnakeTappedSystem() : ReactiveSystem(board(), {CoilvaneMatcher::SnakeTapped().Added()}) {}

    void Execute(Entities) override { gameState().isPause(false); }
};

}  // namespace

InputFeature::InputFeature() {
    Add<InputSystem>();
    Add<GluedSnakeTappedSystem>();
    Add<SnakeTappedSystem>();
}
