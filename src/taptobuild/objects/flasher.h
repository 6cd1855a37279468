// The white flash with which an object answers a tap, a merge or its own arrival.
#pragma once

#include "ecs/group.h"
#include "ecs/system.h"

namespace TapToBuild {

// Nothing happens to an object that has no view. A running flash begins again.
void UseFlash2D(TapToBuildEntity& object, Color color = {}, float fadeSeconds = 0.5f, float strength = 1);

// For an object that was made in this pass and gets its view at the end of it.
void flashOnceSeen(TapToBuildEntity& object);

// Fades the flashes, in real time.
struct Flasher2DSystem final : IExecuteSystem {
    Flasher2DSystem();
    void Execute() override;

private:
    const Group<TapToBuildEntity>& flashing_;
};

}  // namespace TapToBuild
