// What follows when a stack's size has changed: an empty one leaves the board, a full one becomes the next
// object of its chain, and one of two or more shows its count.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/reactive_system.h"

namespace TapToBuild {

struct StackSizeSystem : ReactiveSystem<TapToBuildEntity> {
    StackSizeSystem();
};

struct StackDepletedSystem final : StackSizeSystem {
    bool Filter(TapToBuildEntity& stack) override {
        return stack.hasStackSize() && stack.stackSize().Value <= 0;
    }
    void Execute(Entities stacks) override;
};

// What a stack holds beyond its amount is lost.
struct EvolutionSystem final : StackSizeSystem {
    bool Filter(TapToBuildEntity& stack) override;
    void Execute(Entities stacks) override;
};

struct AssignStackUiSystem final : StackSizeSystem, IInitializeSystem {
    void Initialize() override;

    bool Filter(TapToBuildEntity& stack) override;
    void Execute(Entities stacks) override;
};

}  // namespace TapToBuild
