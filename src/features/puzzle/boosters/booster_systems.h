// What each booster does to the board. A press on its button is an entity with ActivateBooster.
//
// A booster that can do nothing right now costs nothing.
#pragma once

#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "features/economy/rewards/booster_service.h"

// Acts once in a frame in which its kind is asked for, if the player owns one and the level is still open.
class BoosterSystem : public ReactiveSystem<CoilvaneEntity> {
protected:
    BoosterSystem(Contexts& contexts, BoosterType type);

    virtual void act() = 0;
    void spend() const { BoosterService::ConsumeBooster(type_); }

    Contexts& contexts_;

private:
    bool Filter(CoilvaneEntity& request) final;
    void Execute(Entities) final { act(); }

    const BoosterType type_;
};

// The next snake that is tapped flies off over everything; only then the wings are spent.
class BoosterWingsSystem final : public BoosterSystem {
public:
    explicit BoosterWingsSystem(Contexts& contexts) : BoosterSystem(contexts, BoosterType::Wings) {}

protected:
    void act() override;
};

// Drives up to three snakes off the board, through whatever lies in their way. The clock waits for it.
class BoosterRocketSystem final : public BoosterSystem {
public:
    explicit BoosterRocketSystem(Contexts& contexts) : BoosterSystem(contexts, BoosterType::Rocket) {}

protected:
    void act() override;
};

// Stops a clock that runs.
class BoosterTimeFreezeSystem final : public BoosterSystem {
public:
    explicit BoosterTimeFreezeSystem(Contexts& contexts) : BoosterSystem(contexts, BoosterType::TimeFreeze) {}

protected:
    void act() override;
};

// The bar has no slots for the following four, so BoosterFeature leaves them out.

class BoosterDisarmSystem final : public BoosterSystem {
public:
    explicit BoosterDisarmSystem(Contexts& contexts) : BoosterSystem(contexts, BoosterType::Disarm) {}

protected:
    void act() override;
};

class BoosterRemoveTrapsSystem final : public BoosterSystem {
public:
    explicit BoosterRemoveTrapsSystem(Contexts& contexts)
        : BoosterSystem(contexts, BoosterType::RemoveTraps) {}

protected:
    void act() override;
};

class BoosterUnlockSystem final : public BoosterSystem {
public:
    explicit BoosterUnlockSystem(Contexts& contexts) : BoosterSystem(contexts, BoosterType::Unlock) {}

protected:
    void act() override;
};

// Points at a snake that has room ahead.
class BoosterHintSystem final : public BoosterSystem {
public:
    explicit BoosterHintSystem(Contexts& contexts) : BoosterSystem(contexts, BoosterType::Hint) {}

protected:
    void act() override;
};
