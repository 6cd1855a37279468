// The part of the level provider that builds the levels beside the normal ones. They never come turned or in
// other colours.

#include "components/coilvane.h"
#include "components/game.h"
#include "engine/base/format.h"
#include "features/flow/level/level_provider.h"
#include "features/modes/special_levels/special_level_tables.h"
#include "features/shared/levels/challenge_records.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"

bool CustomLevelProvider::createAsNamed(const std::string& name) {
    return CreateLevel(name, LevelService::SplitLevelName(name).variant, 0);
}

bool CustomLevelProvider::CreateChallenge(std::int32_t levelIndex, ChallengeDifficulty difficulty) {
    const ChallengeConfig& row = Configs::ChallengeLevels->of(difficulty).at(std::size_t(levelIndex));
    logDebug("Level", format("Create Challenge {0} ({1})", levelIndex, row.Type));
    return CreateLevel(row.LevelName, Configs::Coilvane->ChallengeLevelSetIndex, 0);
}

bool CustomLevelProvider::CreateBossLevel(std::int32_t levelIndex) {
    logDebug("Level", format("Create Boss {0}", levelIndex));
    const BossLevelConfig& row = Configs::BossLevels->Levels.at(std::size_t(levelIndex));
    if (!createAsNamed(row.LevelName)) return false;
    game().ReplaceCurrentLevel(levelIndex);
    game().ReplaceBossMovesAndTime(row.Moves, float(row.Seconds));
    return true;
}

bool CustomLevelProvider::CreateBonusLevel(std::int32_t levelIndex) {
    logDebug("Level", format("Create Bonus {0}", levelIndex));
    const BonusLevelConfig& row = Configs::BonusLevels->Levels.at(std::size_t(levelIndex));
    if (!createAsNamed(row.LevelName)) return false;
    game().ReplaceCurrentLevel(levelIndex);
    game().ReplaceBonusTime(
        float(row.OverrideLevelTime ? row.Seconds : Configs::Coilvane->BaseBonusLevelTime));
    return true;
}

bool CustomLevelProvider::CreatePlexen3DLevel(std::int32_t levelIndex) {
    logDebug("Level", format("Create Plexen 3D {0}", levelIndex));
    if (!createAsNamed(Configs::Plexen3DLevels->Levels.at(std::size_t(levelIndex)).LevelName)) return false;
    game().ReplaceCurrentLevel(levelIndex);
    board().isPlexen3DEnabled(true);
    return true;
}
