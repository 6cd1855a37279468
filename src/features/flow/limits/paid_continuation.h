// What the player has paid for last, to go on with a lost level. It is stored until that try is won, lost or
// left. If the game is killed before, it waits for its level to begin anew, whatever is played or paid for
// until then.
#pragma once

#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "engine/core/fields.h"

struct PaidContinuation final : Record {
    std::int32_t Level = 0;  // the number of its board
    std::int32_t Moves = 0, Seconds = 0;
    std::int32_t Coins = 0;  // where a new board has no use for what was bought: they are paid back
    FIELDS(Record, Level, Moves, Seconds, Coins)

    void give() const;  // adds to what the level being played has
    void store() const;
};

struct PaidContinuationSystem final : UnfilteredReactiveSystem<GameEntity>, IInitializeSystem {
    PaidContinuationSystem();
    void Initialize() override;

    void Trigger() override;
};
