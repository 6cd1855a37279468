// What follows when the hand touches something. An element's view only marks its entity as Activated or
// Collected; these systems decide the rest.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"

namespace Grabber {

inline constexpr std::string_view HandTag = "Player";

GameEntity& createLevelEntity(GameContext& game);  // one that goes with the level
GameEntity* playerOf(GameContext& game);           // none between two levels
GameEntity* heldItem(GameContext& game);           // none when the hand is empty

// Handles each element of one kind that the hand has touched in this frame.
class TouchSystem : public ReactiveSystem<GameEntity> {
protected:
    using Kind = bool (GameEntity::*)() const;
    enum class PullBack { Protects, DoesNotProtect };
    TouchSystem(Contexts& contexts, Kind isOfKind, PullBack pullBack);

    virtual void touch(GameEntity& element, GameEntity& player) = 0;

    GameContext& game_;

private:
    bool Filter(GameEntity& element) final;
    void Execute(Entities elements) final;

    const Kind isOfKind_;
    const PullBack pullBack_;
};

// Knocks loose what the hand holds, and stays for the next time.
class BombInteractionSystem final : public TouchSystem {
public:
    explicit BombInteractionSystem(Contexts& contexts)
        : TouchSystem(contexts, &GameEntity::isGrabberBomb, PullBack::Protects) {}
    void touch(GameEntity& bomb, GameEntity& player) override;
};

class BrickInteractionSystem final : public TouchSystem {
public:
    explicit BrickInteractionSystem(Contexts& contexts)
        : TouchSystem(contexts, &GameEntity::isBrick, PullBack::Protects) {}
    void touch(GameEntity& brick, GameEntity& player) override;
};

// The hand holds one thing at a time: the last that it touched.
class GrabSystem final : public TouchSystem {
public:
    explicit GrabSystem(Contexts& contexts)
        : TouchSystem(contexts, &GameEntity::isGrabbable, PullBack::Protects) {}
    void touch(GameEntity& item, GameEntity& player) override;
};

class MovingObstacleActivationSystem final : public TouchSystem {
public:
    explicit MovingObstacleActivationSystem(Contexts& contexts)
        : TouchSystem(contexts, &GameEntity::isMovingObstacle, PullBack::Protects) {}
    void touch(GameEntity& obstacle, GameEntity& player) override;
};

class LockActivationSystem final : public TouchSystem {
public:
    explicit LockActivationSystem(Contexts& contexts)
        : TouchSystem(contexts, &GameEntity::hasPathLock, PullBack::DoesNotProtect) {}
    void touch(GameEntity& lock, GameEntity& player) override;
};

class EnemyActivationSystem final : public TouchSystem {
public:
    explicit EnemyActivationSystem(Contexts& contexts)
        : TouchSystem(contexts, &GameEntity::isEnemy, PullBack::DoesNotProtect) {}
    void touch(GameEntity& skull, GameEntity& player) override;
};

// Lets an empty hand own a key without carrying it. In no list: keys are grabbed like everything else.
class KeyPickUpSystem final : public TouchSystem {
public:
    explicit KeyPickUpSystem(Contexts& contexts)
        : TouchSystem(contexts, &GameEntity::hasKey, PullBack::Protects) {}
    void touch(GameEntity& key, GameEntity& player) override;
};

// Coins count for the level alone; the wallet gets none.
class CoinPickUpSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit CoinPickUpSystem(Contexts& contexts);

private:
    bool Filter(GameEntity& coin) override { return coin.isCollected(); }
    void Execute(Entities coins) override;

    GameContext& game_;
};

class FollowSystem final : public IExecuteSystem {
public:
    explicit FollowSystem(Contexts& contexts);
    void Execute() override;

private:
    Group<GameEntity>& followers_;
};

// A beam leaves what it hits along that surface's normal, and ends where it hits head-on.
class LaserSystem final : public IExecuteSystem {
public:
    explicit LaserSystem(Contexts& contexts);
    void Execute() override;

private:
    GameContext& game_;
    Group<GameEntity>& lasers_;
};

}  // namespace Grabber
