// The first level with something new on its board explains it, once for each player.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/system.h"

class ObstacleTutorialPopupSystem final : public ReactiveSystem<GameEntity>, public IInitializeSystem {
public:
    explicit ObstacleTutorialPopupSystem(Contexts& contexts);
    void Initialize() override;

protected:
    bool Filter(GameEntity& entity) override { return entity.hasLevelType(); }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};
