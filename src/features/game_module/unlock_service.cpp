/*
 * Gives the level used for unlocking: the map's current one if the map is on and has one,
 * otherwise the number of completed levels.
 */
#include "features/game_module/unlock_service.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "features/levels/level_service.h"
#include "features/saga_map/saga_map_config.h"

std::int32_t UnlockService::UnlockLevel() {
    GameContext& game = Contexts::sharedInstance().game;
    const bool isOnMap = Configs::SagaMap->SagaMapEnabled && game.hasSagaCurrentLevel();
    return isOnMap ? game.sagaCurrentLevel().Value : LevelService::CompletedLevels();
}
