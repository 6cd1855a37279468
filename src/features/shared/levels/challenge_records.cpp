/*
 * Checks the rows of both challenge lists and builds the keys under which their records are kept.
 * Each row is reported with the first fault that is found, so a second one shows up only when that
 * is mended.
 */
#include "features/shared/levels/challenge_records.h"

#include "components/app.h"
#include "engine/base/format.h"
#include "features/shared/levels/level_config.h"
#include "features/shared/levels/level_reader.h"

static const char* faultOf(const ChallengeConfig& row) {
    const bool hasBoth = row.Type == ChallengeMode::MovesAndTime;
    const bool hasMoves = hasBoth || row.Type == ChallengeMode::Moves,
               hasTime = hasBoth || row.Type == ChallengeMode::Time;
    // Reads and checks the whole level file, so asking for the faults costs one load a row.
    if (!loadLevel(row.LevelName)) return "can't be read";
    if (!hasMoves && !hasTime) return "has a type that nobody knows";
    if (hasMoves && row.Moves < 1) return "has no moves";
    if (hasTime && row.Seconds < 1) return "has no time";
    if (row.Cost < 0) return "costs less than nothing";
    // A reward of 1 is already too small; 2 is the least that passes.
    return row.Reward < 2 ? "pays nothing when it is played again" : nullptr;
}

std::vector<std::string> ScriptableChallengeLevelsConfig::faults() const {
    std::vector<std::string> faults;
    for (const std::vector<ChallengeConfig>* rows : {&Levels, &HardLevels}) {
        for (const ChallengeConfig& row : *rows) {
            if (const char* fault = faultOf(row))
                faults.push_back(format("level \"{0}\" {1}", row.LevelName, fault));
        }
    }
    return faults;
}

std::string getChallengeDataPath(std::int32_t row, ChallengeDifficulty difficulty) {
    // Needs an active game, whose name starts the key. The row is its index, so moving a row in
    // the list ties it to another record.
    return format(difficulty == ChallengeDifficulty::Hard ? "{0}.CH.{1}" : "{0}.CN.{1}",
                  app().activeGameEntity()->game().GameName, row);
}
