// Teaches the tap: in the first level a hand points at one snake after another that can leave, and only that
// one answers.
//
// How many tutorials the player has finished is kept; one that was left before its end counts as well.
#pragma once

#include "components/coilvane.h"
#include "components/coilvane_listeners.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/listener_entity.h"
#include "ecs/reactive_system.h"
#include "features/snakes/snake_controller.h"
#include "ui/zunder_view.h"

// Brings the hand along with the level that it belongs to.
class FirstLevelTutorialSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit FirstLevelTutorialSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity& entity) override { return entity.hasCurrentLevelID(); }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};

class ClickTutorial final : public ZunderView, public IAnySnakeTappedListener {
public:
    Ref<SceneObject> Hand;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;
    void OnAnySnakeTapped(CoilvaneEntity& entity, const Ref<SnakeController>& snake) override;

    FIELDS(ZunderView, Hand)

protected:
    void eachStep() override;

private:
    SnakeController* nextSnake() const;
    void pointAt(SnakeController* snake);

    ListenerEntity<CoilvaneEntity> listener_;
    Ref<SnakeController> snake_;
};
