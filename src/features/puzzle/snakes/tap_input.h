// Touches on the board. One that comes down on a snake, or near enough to it, taps that snake. Levels in
// space turn under the finger; there a press taps on its release, unless it has become a drag.
#pragma once

#include "components/coilvane.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"
#include "features/puzzle/obstacles/glue.h"

class Contexts;
class SnakeController;

class InputSystem final : public IExecuteSystem {
public:
    explicit InputSystem(Contexts& contexts) : contexts_(contexts) {}
    void Execute() override;

private:
    void turnLevel();
    void ProcessTapInput();
    SnakeController* snakeSeenAlong(const Ray& ray, Vector3& place) const;
    bool CheckAvoidInputOnSnake(const SnakeController* snake) const;
    void OnSnakeTapped(SnakeController& snakeController, Vector3 hitPoint);

    Contexts& contexts_;
    bool isOnBoard_ = false;  // where the present press came down; it may go on over the buttons
};

// A tapped snake ends the pause.
class SnakeTappedSystem final : public ReactiveSystem<CoilvaneEntity> {
public:
    explicit SnakeTappedSystem(Contexts& contexts);

protected:
    bool Filter(CoilvaneEntity&) override { return true; }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};

class InputFeature final : public Feature {
public:
    explicit InputFeature(Contexts& contexts) {
        Add<InputSystem>(contexts);
        Add<GluedSnakeTappedSystem>(contexts);
        Add<SnakeTappedSystem>(contexts);
    }
};
