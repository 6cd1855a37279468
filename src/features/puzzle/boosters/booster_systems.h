// What each booster does to the board. A press on its button is an entity with ActivateBooster.
//
// A booster that can do nothing right now costs nothing.
#pragma once

#include "ecs/reactive_system.h"
#include "features/economy/rewards/booster_service.h"

// Acts once in a frame in which its kind is asked for, if the player owns one and the level is still open.
class BoosterSystem : public ReactiveSystem<CoilvaneEntity> {
protected:
    explicit BoosterSystem(BoosterType type);

    virtual void act() = 0;
    void spend() const { BoosterService::ConsumeBooster(type_); }

private:
    bool Filter(CoilvaneEntity& request) final;
    void Execute(Entities) final { act(); }

    const BoosterType type_;
};

// The next snake that is tapped flies off over everything; only then the wings are spent.
struct BoosterWingsSystem final : BoosterSystem {
    BoosterWingsSystem() : BoosterSystem(BoosterType::Wings) {}

    void act() override;
};

// Drives up to three snakes off the board, through whatever lies in their way. The clock waits for it.
struct BoosterRocketSystem final : BoosterSystem {
    BoosterRocketSystem() : BoosterSystem(BoosterType::Rocket) {}

    void act() override;
};

// Stops a clock that runs.
struct BoosterTimeFreezeSystem final : BoosterSystem {
    BoosterTimeFreezeSystem() : BoosterSystem(BoosterType::TimeFreeze) {}

    void act() override;
};

// The bar has no slots for the following four, so BoosterFeature leaves them out.

struct BoosterDisarmSystem final : BoosterSystem {
    BoosterDisarmSystem() : BoosterSystem(BoosterType::Disarm) {}

    void act() override;
};

struct BoosterRemoveTrapsSystem final : BoosterSystem {
    BoosterRemoveTrapsSystem() : BoosterSystem(BoosterType::RemoveTraps) {}

    void act() override;
};

struct BoosterUnlockSystem final : BoosterSystem {
    BoosterUnlockSystem() : BoosterSystem(BoosterType::Unlock) {}

    void act() override;
};

// Points at a snake that has room ahead.
struct BoosterHintSystem final : BoosterSystem {
    BoosterHintSystem() : BoosterSystem(BoosterType::Hint) {}

    void act() override;
};
