// What hides the interface around the board by itself.
#pragma once

#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

class GameUiFeature final : public Feature {
public:
    explicit GameUiFeature(Contexts& contexts);
};

// Screens and popups hide it while one of them is open.
class GameUiModalStackBlockerSystem final : public UnfilteredReactiveSystem<GameEntity> {
public:
    explicit GameUiModalStackBlockerSystem(Contexts& contexts);

protected:
    void Trigger() override;

private:
    GameContext& game_;
    const Group<GameEntity>& blocking_;
};
