// From one level to the next: what starts a level, what wins it, what is counted on the way.
//
// A level begins with a request, an entity with StartLevel; it ends with one of two flags, LevelComplete and
// LevelFailed, which whoever knows a rule may raise. All else follows from those.
#pragma once

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

class LevelFeature final : public Feature {
public:
    explicit LevelFeature(Contexts& contexts);
};

// Chooses the tables for this run, and fetches the level provider from the game that plays.
class InitializeLevelProviderSystem final : public IInitializeSystem, public ITearDownSystem {
public:
    explicit InitializeLevelProviderSystem(Contexts& contexts) : contexts_(contexts) {}
    void Initialize() override;
    void TearDown() override;

private:
    Contexts& contexts_;
};

// Stores the figures of the normal level that is being played, so that they outlast a restart.
class CurrentLevelMetaDataUserDataSystem final : public ReactiveSystem<GameEntity>,
                                                 public IInitializeSystem,
                                                 public ITearDownSystem {
public:
    explicit CurrentLevelMetaDataUserDataSystem(Contexts& contexts);
    void Initialize() override;
    void TearDown() override;

protected:
    bool Filter(GameEntity& entity) override { return entity.hasCurrentLevelMetaData(); }
    void Execute(Entities entities) override;

private:
    void load();
};

// Counts the time in which the player really plays.
class LevelTimerSystem final : public IExecuteSystem {
public:
    explicit LevelTimerSystem(Contexts& contexts) : contexts_(contexts) {}
    void Execute() override;

private:
    Contexts& contexts_;
};

// Reports a level as begun once nothing hides it any more.
class TrackLevelStartedSystem final : public IExecuteSystem {
public:
    explicit TrackLevelStartedSystem(Contexts& contexts) : contexts_(contexts) {}
    void Execute() override;

private:
    Contexts& contexts_;
};

// The map, or the level that the player has reached, unless the game was switched in with a wish.
class StartFirstLevelSystem final : public IInitializeSystem {
public:
    void Initialize() override;
};

// Answers the request for a normal level. Of several in one frame the last one counts.
class StartLevelSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit StartLevelSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity& entity) override {
        return entity.hasStartLevel() && contexts_.game.hasLevelProvider();
    }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};

class HighestLevelSystem final : public ReactiveSystem<GameEntity>, public IInitializeSystem {
public:
    explicit HighestLevelSystem(Contexts& contexts);
    void Initialize() override;

protected:
    bool Filter(GameEntity& entity) override { return entity.hasCurrentLevel(); }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};

// The first levels come without interstitials.
class LevelBlockAdsSystem final : public ReactiveSystem<GameEntity>, public ITearDownSystem {
public:
    explicit LevelBlockAdsSystem(Contexts& contexts);
    void TearDown() override;

protected:
    bool Filter(GameEntity& entity) override { return entity.hasCompletedLevels(); }
    void Execute(Entities entities) override;
};

// A level is won when no snake is left on the board. Snakes that die never leave it, so a dead snake can't
// win a level; losing is the business of other rules.
class CheckLevelCompleteSystem final : public ReactiveSystem<CoilvaneEntity> {
public:
    explicit CheckLevelCompleteSystem(Contexts& contexts);

protected:
    bool Filter(CoilvaneEntity&) override { return outside_.count() == snakes_.count(); }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
    const Group<CoilvaneEntity>& outside_;
    const Group<CoilvaneEntity>& snakes_;
};

class FailOnSnakeDeathSystem final : public ReactiveSystem<CoilvaneEntity> {
public:
    explicit FailOnSnakeDeathSystem(Contexts& contexts);

protected:
    bool Filter(CoilvaneEntity& entity) override { return entity.isSnakeDead(); }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};

// A level that is won stays won: gems or a skip win it with snakes on the board, which may yet come to harm.
class LevelFailedSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit LevelFailedSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity& entity) override { return entity.isLevelFailed(); }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};

class LevelCompleteSystem final : public ReactiveSystem<GameEntity>, public IInitializeSystem {
public:
    explicit LevelCompleteSystem(Contexts& contexts);
    void Initialize() override;

protected:
    bool Filter(GameEntity& entity) override { return entity.isLevelComplete(); }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};

// Forgets how the last level ended and what the player was shown since. It stands behind the features that
// ask for that as a level begins.
class StartLevelClearFlagsSystem final : public UnfilteredReactiveSystem<GameEntity> {
public:
    explicit StartLevelClearFlagsSystem(Contexts& contexts);

protected:
    void Trigger() override;

private:
    GameContext& game_;
};

// A win and its coins are stored in the frame of the win, as continuing will leave them. However the run
// ends, the next one finds the next level.
class SaveWonLevelSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit SaveWonLevelSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity& entity) override { return entity.isLevelComplete(); }
    void Execute(Entities entities) override;

private:
    GameContext& game_;
};
