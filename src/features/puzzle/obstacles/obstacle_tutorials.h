// The first level with something new on its board explains it, once for each player.
#pragma once

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/system.h"

// Whether the board that was just built has something that this player hasn't met yet.
bool isAnythingToExplain();

struct ObstacleTutorialPopupSystem final : ReactiveSystem<GameEntity>, IInitializeSystem {
    ObstacleTutorialPopupSystem();
    void Initialize() override;

    bool Filter(GameEntity& entity) override { return entity.hasLevelType(); }
    void Execute(Entities entities) override;
};
