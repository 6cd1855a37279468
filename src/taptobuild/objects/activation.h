// What a tap does, be it a finger's or a worker's: the spawn button buys a crate, clouds lift, a crate hands
// out its next item, and a stack pulls in another of its kind.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/reactive_system.h"

namespace TapToBuild {

struct ActivateBoardObjectSystem final : ReactiveSystem<TapToBuildEntity> {
    ActivateBoardObjectSystem();
    void Execute(Entities tapped) override;
};

}  // namespace TapToBuild
