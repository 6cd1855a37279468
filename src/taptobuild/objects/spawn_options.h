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

// Whether the loaded board still brings that crate, now or at a higher level of the player.
bool isCrateToCome(const std::string& crateId);
// Whether such a crate holds that object, or something that grows into it.
bool isObjectToCome(const std::string& objectId);

struct RefreshSpawnChestOptionsSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    RefreshSpawnChestOptionsSystem();

    void Trigger() override;
};

}  // namespace TapToBuild
