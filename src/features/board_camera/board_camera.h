// The camera above the board: it comes with the game, and climbs for each level until all of it is seen.
#pragma once

#include "components/coilvane.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

class Contexts;

// Runs once for a level, in the pass after its bounds were set.
class DynamicCameraSystem final : public ReactiveSystem<CoilvaneEntity> {
public:
    explicit DynamicCameraSystem(Contexts& contexts);

protected:
    bool Filter(CoilvaneEntity& entity) override { return entity.hasDynamicCameraBounds(); }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};
