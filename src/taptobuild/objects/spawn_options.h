// Which crate the spawn button brings: each board has weighted lists, graded by the player's level.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/reactive_system.h"
#include "taptobuild/board/board_data.h"

namespace TapToBuild {

struct SpawnChestOption {
    std::vector<SpawnChestWeight> Weights;

    std::string GetRandomObjectId() const;  // empty when nothing has any weight
};

// The highest that the player has reached, the first among equals; or else the first of the list.
const SpawnChestOptionConfig& optionForLevel(const std::vector<SpawnChestOptionConfig>& options, int level);

struct RefreshSpawnChestOptionsSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    RefreshSpawnChestOptionsSystem();

    void Trigger() override;
};

}  // namespace TapToBuild
