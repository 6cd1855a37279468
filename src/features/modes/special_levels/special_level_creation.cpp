/*
 * Turns a row of a level table into a board that can be played. Each creator looks up the row, has
 * the provider build the named level, and only after success writes the current level and what its
 * kind needs: limits, or the flag for 3D. Starting the level is left to the caller, which
 * RestartBoss does for its own.
 */
#include "features/modes/special_levels/special_level_creation.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "engine/base/format.h"
#include "features/flow/level/game_service.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/level/level_provider.h"
#include "features/modes/special_levels/special_level_tables.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"

bool CreateBossLevel(std::int32_t levelIndex) {
    logDebug("Level", format("Create Boss {0}", levelIndex));
    // An index outside the table throws here, a negative one too, since it turns into a huge size.
    // False is kept for a level that can't be built.
    const BossLevelConfig& row = Configs::BossLevels->Levels.at(std::size_t(levelIndex));
    if (!CustomLevelProvider::current().createAsNamed(row.LevelName)) return false;
    game().ReplaceCurrentLevel(levelIndex);
    game().ReplaceBossMovesAndTime(row.Moves, float(row.Seconds));
    return true;
}

bool CreateBonusLevel(std::int32_t levelIndex) {
    logDebug("Level", format("Create Bonus {0}", levelIndex));
    const BonusLevelConfig& row = Configs::BonusLevels->Levels.at(std::size_t(levelIndex));
    if (!CustomLevelProvider::current().createAsNamed(row.LevelName)) return false;
    game().ReplaceCurrentLevel(levelIndex);
    // A row without the override gets the base time, whatever its Seconds say.
    game().ReplaceBonusTime(
        float(row.OverrideLevelTime ? row.Seconds : Configs::Coilvane->BaseBonusLevelTime));
    return true;
}

bool CreatePlexen3DLevel(std::int32_t levelIndex) {
    logDebug("Level", format("Create Plexen 3D {0}", levelIndex));
    const Plexen3DLevelConfig& row = Configs::Plexen3DLevels->Levels.at(std::size_t(levelIndex));
    if (!CustomLevelProvider::current().createAsNamed(row.LevelName)) return false;
    game().ReplaceCurrentLevel(levelIndex);
    board().isPlexen3DEnabled(true);
    return true;
}

// A boss's limits come with its board.
void GameService::RestartBoss() {
    LevelService::CleanUp();
    // The index is read after CleanUp, so it has to survive that.
    CreateBossLevel(LevelService::CurrentLevel());
    CustomLevelProvider::current().OnLevelStart();
}
