/*
 * Sets up the board for one level: the config is modified for its iteration, stored on the board
 * and handed to the factory with the elements of the level container, which must already exist.
 */
#include "features/flow/level/level_board.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/canvas/awareness.h"
#include "engine/graphics/material.h"
#include "features/flow/level/level_progress.h"
#include "features/puzzle/board/gameplay_factory.h"
#include "features/puzzle/board/level_container_view.h"
#include "features/shared/levels/config_modifier.h"
#include "features/shared/levels/level_service.h"

void LevelService::StartLevel(std::shared_ptr<LevelConfig> config, std::int32_t iteration) {
    config = ConfigModifier::Modify(std::move(config), iteration);
    board().ReplaceCurrentLevelConfig(config);
    // A snake's death switches input off, so a new level has to switch it on again.
    board().isInputEnabled(true);
    GameplayFactory::Create(*game().levelContainer().Value->Elements, config);
    Awareness::answered();
}

void LevelService::SetFadeoutDistance(Vector3 size) {
    const float distance = GetFadeoutDistance(size);
    board().ReplaceFadeoutDistance(distance);
    Material::global().set("_FadeoutDistance", distance);
}
