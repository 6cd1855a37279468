// Which crate the spawn button brings: each board has weighted lists, graded by the player's level.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "taptobuild/board/board_data.h"

namespace TapToBuild {

struct SpawnChestOption {
    std::vector<SpawnChestWeight> Weights;

    std::string GetRandomObjectId() const;  // empty when nothing has any weight
};

// The highest that the player has reached, the first among equals; or else the first of the list.
const SpawnChestOptionConfig& optionForLevel(const std::vector<SpawnChestOptionConfig>& options, int level);

class RefreshSpawnChestOptionsSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit RefreshSpawnChestOptionsSystem(Contexts& contexts);

protected:
    void Trigger() override;

private:
    TapToBuildContext& game_;
};

}  // namespace TapToBuild
