// From one level to the next: what starts a level, what wins it, what is counted on the way.
//
// A level begins with a request, an entity with StartLevel; it ends with one of two flags, LevelComplete and
// LevelFailed, which whoever knows a rule may raise. All else follows from those.
#pragma once

#include "components/game.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

class LevelFeature final : public Feature {
public:
    LevelFeature();
};

// Chooses the tables for this run, and fetches the level provider from the game that plays.
struct InitializeLevelProviderSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override;
    void TearDown() override;
};

// Forgets how the last level ended and what the player was shown since. It stands behind the features that
// ask for that as a level begins.
struct StartLevelClearFlagsSystem final : UnfilteredReactiveSystem<GameEntity> {
    StartLevelClearFlagsSystem();

    void Trigger() override;
};

// What a won normal level pays this player.
std::int32_t rewardOfWin();

// A win and its coins are stored in the frame of the win, as continuing will leave them. However the run
// ends, the next one finds the next level.
struct SaveWonLevelSystem final : ReactiveSystem<GameEntity> {
    SaveWonLevelSystem();

    void Execute(Entities entities) override;
};
