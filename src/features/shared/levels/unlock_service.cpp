/*
 * Gives the map's current level while the map is enabled and has one, and otherwise the number of
 * completed levels.
 */
#include "features/shared/levels/unlock_service.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/saga_map_config.h"

std::int32_t UnlockService::UnlockLevel() {
    const bool isOnMap = Configs::SagaMap->SagaMapEnabled && game().hasSagaCurrentLevel();
    return isOnMap ? game().sagaCurrentLevel().Value : LevelService::CompletedLevels();
}
