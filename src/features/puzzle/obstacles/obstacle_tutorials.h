// The first level with something new on its board explains it, once for each player.
#pragma once

#include "components/game.h"
#include "ecs/reactive_system.h"

// Whether the board that was just built has something that this player hasn't met yet.
bool isAnythingToExplain();

struct ObstacleTutorialPopupSystem final : ReactiveSystem<GameEntity>, IInitializeSystem {
    ObstacleTutorialPopupSystem();
    void Initialize() override;
    void Execute(Entities entities) override;
};
