// Keeps the player's boosters from one run to the next, and lets those act that the bar offers.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"
#include "features/economy/rewards/booster_service.h"

class BoosterFeature final : public Feature {
public:
    explicit BoosterFeature(Contexts& contexts);
};

// Every level begins with the wings put away.
class DisableBoostersInLevelLoadSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit DisableBoostersInLevelLoadSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity& entity) override { return entity.hasLevelType(); }
    void Execute(Entities) override { coilvane_.areSnakeWingsReady(false); }

private:
    CoilvaneContext& coilvane_;
};

class BoosterUserDataSystem final : public ReactiveSystem<CoilvaneEntity>, public IInitializeSystem {
public:
    explicit BoosterUserDataSystem(Contexts& contexts);
    void Initialize() override;

protected:
    bool Filter(CoilvaneEntity& kind) override { return kind.hasBoosterCount(); }
    void Execute(Entities kinds) override;

private:
    CoilvaneContext& coilvane_;
};

// For the debug console.
class BoostersCheats final : public IInitializeSystem {
public:
    void Initialize() override;
};
