// What follows when a stack's size has changed: an empty one leaves the board, a full one becomes the next
// object of its chain, and one of two or more shows its count.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "taptobuild/shell/delayed_calls.h"

namespace TapToBuild {

class StackSizeSystem : public ReactiveSystem<TapToBuildEntity> {
public:
    StackSizeSystem();
};

struct StackDepletedSystem final : StackSizeSystem {
    using StackSizeSystem::StackSizeSystem;

    bool Filter(TapToBuildEntity& stack) override {
        return stack.hasStackSize() && stack.stackSize().Value <= 0;
    }
    void Execute(Entities stacks) override;
};

// What a stack holds beyond its amount is lost.
struct EvolutionSystem final : StackSizeSystem, ITearDownSystem {
    using StackSizeSystem::StackSizeSystem;
    void TearDown() override { later_.kill(); }

    bool Filter(TapToBuildEntity& stack) override;
    void Execute(Entities stacks) override;

private:
    void evolve(TapToBuildEntity& stack);
    void reward(const TapToBuildEntity& stack, int newLevel);
    void celebrate(const TapToBuildEntity& stack, TapToBuildEntity& evolved);

    DelayedCalls later_;
};

struct AssignStackUiSystem final : StackSizeSystem, IInitializeSystem {
    using StackSizeSystem::StackSizeSystem;
    void Initialize() override;

    bool Filter(TapToBuildEntity& stack) override;
    void Execute(Entities stacks) override;
};

}  // namespace TapToBuild
