// Where a dragged object lands: on the cell under it, pushing aside what stands there; on the nearest free
// cell; or back at home. A drop never merges, and never leaves an object without a cell.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/reactive_system.h"

namespace TapToBuild {

struct DroppedObjectSystem final : ReactiveSystem<TapToBuildEntity> {
    DroppedObjectSystem();

    bool Filter(TapToBuildEntity& object) override;
    void Execute(Entities dropped) override;
};

}  // namespace TapToBuild
