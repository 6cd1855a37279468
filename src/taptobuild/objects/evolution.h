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
    explicit StackSizeSystem(Contexts& contexts);

protected:
    Contexts& contexts_;
    TapToBuildContext& game_;
};

class StackDepletedSystem final : public StackSizeSystem {
public:
    using StackSizeSystem::StackSizeSystem;

protected:
    bool Filter(TapToBuildEntity& stack) override {
        return stack.hasStackSize() && stack.stackSize().Value <= 0;
    }
    void Execute(Entities stacks) override;
};

// What a stack holds beyond its amount is lost.
class EvolutionSystem final : public StackSizeSystem, public ITearDownSystem {
public:
    using StackSizeSystem::StackSizeSystem;
    void TearDown() override { later_.kill(); }

protected:
    bool Filter(TapToBuildEntity& stack) override;
    void Execute(Entities stacks) override;

private:
    void evolve(TapToBuildEntity& stack);
    void reward(const TapToBuildEntity& stack, int newLevel);
    void celebrate(const TapToBuildEntity& stack, TapToBuildEntity& evolved);

    DelayedCalls later_;
};

class AssignStackUiSystem final : public StackSizeSystem, public IInitializeSystem {
public:
    using StackSizeSystem::StackSizeSystem;
    void Initialize() override;

protected:
    bool Filter(TapToBuildEntity& stack) override;
    void Execute(Entities stacks) override;
};

}  // namespace TapToBuild
