// What a player has for a level: so many moves, so many seconds, so many lives.
//
// The tables say how many, one row a level; they hold on a range of levels, counted from 1. Time runs from
// the first move on and rests whenever the player can't see the board. A level without a limit doesn't have
// its component.
#pragma once

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"
#include "engine/scene/delayed_call.h"

class LevelLimitsFeature final : public Feature {
public:
    explicit LevelLimitsFeature(Contexts& contexts);
};

// Hands out what the tables say, with the coins that the level's difficulty is worth.
class StartLevelLimitsSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit StartLevelLimitsSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity& entity) override { return entity.hasStartLevel(); }
    void Execute(Entities entities) override;

private:
    void giveMoves(std::int32_t number);
    void giveTime(std::int32_t number);
    void giveLives(std::int32_t number);

    Contexts& contexts_;
};

// Another kind of level brings limits of its own.
class EndLevelLimitsSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit EndLevelLimitsSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity& entity) override { return entity.hasLevelType(); }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};

// Counts moves, and starts the clock with the first one.
class LevelUseMoveSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit LevelUseMoveSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity& entity) override { return entity.isSnakeMoved(); }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};

class LevelTimeSystem final : public IExecuteSystem {
public:
    explicit LevelTimeSystem(Contexts& contexts) : contexts_(contexts) {}
    void Execute() override;

private:
    Contexts& contexts_;
};

// With no moves or no time left and snakes on the board, the level is lost. A snake that was sliding before
// this frame is waited for, since it may yet find its way out; one that the last move has sent into another
// is not.
class FailByLimitsSystem final : public IExecuteSystem {
public:
    explicit FailByLimitsSystem(Contexts& contexts) : contexts_(contexts) {}
    void Execute() override;

private:
    Contexts& contexts_;
};

// A frozen clock goes on after a while.
class TimeStopSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit TimeStopSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity& entity) override { return entity.hasTimeStop(); }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
    TimerHandle thaw_;
};

// A snake that bumps into another one costs a life.
class LevelSpendLiveSystem final : public ReactiveSystem<CoilvaneEntity> {
public:
    explicit LevelSpendLiveSystem(Contexts& contexts);

protected:
    bool Filter(CoilvaneEntity& entity) override { return entity.hasSnakeBumping(); }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};

// The end of a level, and the beginning of another, stop the clock.
class StopLevelClockSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit StopLevelClockSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity&) override { return true; }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};
