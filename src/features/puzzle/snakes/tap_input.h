// Touches on the board. One that comes down on a snake, or near enough to it, taps that snake. Levels in
// space turn under the finger; there a press taps on its release, unless it has become a drag.
#pragma once

#include "components/coilvane.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"
#include "features/puzzle/obstacles/glue.h"

class Contexts;
class SnakeController;

struct InputSystem final : IExecuteSystem {
    void Execute() override;

private:
    void turnLevel();
    void ProcessTapInput();
    SnakeController* snakeSeenAlong(const Ray& ray, Vector3& place) const;
    bool CheckAvoidInputOnSnake(const SnakeController* snake) const;
    void OnSnakeTapped(SnakeController& snakeController, Vector3 hitPoint);

    bool isOnBoard_ = false;  // where the present press came down; it may go on over the buttons
};

// A tapped snake ends the pause.
struct SnakeTappedSystem final : ReactiveSystem<CoilvaneEntity> {
    SnakeTappedSystem();

    bool Filter(CoilvaneEntity&) override { return true; }
    void Execute(Entities entities) override;
};

class InputFeature final : public Feature {
public:
    InputFeature() {
        Add<InputSystem>();
        Add<GluedSnakeTappedSystem>();
        Add<SnakeTappedSystem>();
    }
};
