// What follows when the hand touches something. An element's view only marks its entity as Activated or
// Collected; these systems decide the rest.
#pragma once

#include "components/game.h"
#include "ecs/reactive_system.h"

namespace Grabber {

inline constexpr std::string_view HandTag = "Player";

GameEntity& createLevelEntity();  // one that goes with the level
GameEntity* livingPlayer();       // none between two levels
GameEntity* heldItem();           // none when the hand is empty

// Handles each element of one kind that the hand has touched in this frame.
class TouchSystem : public ReactiveSystem<GameEntity> {
protected:
    using Kind = bool (GameEntity::*)() const;
    enum class PullBack { Protects, DoesNotProtect };
    TouchSystem(Kind isOfKind, PullBack pullBack);

    virtual void touch(GameEntity& element, GameEntity& player) = 0;

private:
    bool Filter(GameEntity& element) final;
    void Execute(Entities elements) final;

    const Kind isOfKind_;
    const PullBack pullBack_;
};

// Knocks loose what the hand holds, and stays for the next time.
struct BombInteractionSystem final : TouchSystem {
    BombInteractionSystem() : TouchSystem(&GameEntity::isGrabberBomb, PullBack::Protects) {}
    void touch(GameEntity& bomb, GameEntity& player) override;
};

struct BrickInteractionSystem final : TouchSystem {
    BrickInteractionSystem() : TouchSystem(&GameEntity::isBrick, PullBack::Protects) {}
    void touch(GameEntity& brick, GameEntity& player) override;
};

// The hand holds one thing at a time: the last that it touched.
struct GrabSystem final : TouchSystem {
    GrabSystem() : TouchSystem(&GameEntity::isGrabbable, PullBack::Protects) {}
    void touch(GameEntity& item, GameEntity& player) override;
};

struct MovingObstacleActivationSystem final : TouchSystem {
    MovingObstacleActivationSystem() : TouchSystem(&GameEntity::isMovingObstacle, PullBack::Protects) {}
    void touch(GameEntity& obstacle, GameEntity& player) override;
};

struct LockActivationSystem final : TouchSystem {
    LockActivationSystem() : TouchSystem(&GameEntity::hasPathLock, PullBack::DoesNotProtect) {}
    void touch(GameEntity& lock, GameEntity& player) override;
};

struct EnemyActivationSystem final : TouchSystem {
    EnemyActivationSystem() : TouchSystem(&GameEntity::isEnemy, PullBack::DoesNotProtect) {}
    void touch(GameEntity& skull, GameEntity& player) override;
};

// Lets an empty hand own a key without carrying it. In no list: keys are grabbed like everything else.
struct KeyPickUpSystem final : TouchSystem {
    KeyPickUpSystem() : TouchSystem(&GameEntity::hasKey, PullBack::Protects) {}
    void touch(GameEntity& key, GameEntity& player) override;
};

// Coins count for the level alone; the wallet gets none.
struct CoinPickUpSystem final : ReactiveSystem<GameEntity> {
    CoinPickUpSystem();

private:
    void Execute(Entities coins) override;
};

struct FollowSystem final : IExecuteSystem {
    FollowSystem();
    void Execute() override;

private:
    Group<GameEntity>& followers_;
};

// A beam leaves what it hits along that surface's normal, and ends where it hits head-on.
struct LaserSystem final : IExecuteSystem {
    LaserSystem();
    void Execute() override;

private:
    Group<GameEntity>& lasers_;
};

}  // namespace Grabber
