// Where a dragged object lands: on the cell under it, pushing aside what stands there; on the nearest free
// cell; or back at home. A drop never merges, and never leaves an object without a cell.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"

namespace TapToBuild {

struct DroppedObjectSystem final : ReactiveSystem<TapToBuildEntity> {
    DroppedObjectSystem();

    bool Filter(TapToBuildEntity& object) override;
    void Execute(Entities dropped) override;

private:
    struct Placement {
        TapToBuildEntity* object;
        Vector2Int cell;
    };

    Vector2Int land(TapToBuildEntity& object, Vector2Int origin);
    std::optional<std::vector<TapToBuildEntity*>> whoMustMakeRoom(RectInt area) const;
    bool pushAside(const std::vector<TapToBuildEntity*>& others, const TapToBuildEntity& object,
                   Vector2Int target);
    bool isOverBin(const TapToBuildEntity& object) const;
    void place(TapToBuildEntity& object, Vector2Int cell);
};

}  // namespace TapToBuild
