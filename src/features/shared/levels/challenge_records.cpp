#include "features/shared/levels/challenge_records.h"

#include "components/app.h"
#include "engine/base/format.h"

std::string GetChallengeDataPath(Contexts& contexts, std::int32_t row, ChallengeDifficulty difficulty) {
    return format(difficulty == ChallengeDifficulty::Hard ? "{0}.CH.{1}" : "{0}.CN.{1}",
                  contexts.app.activeGameEntity()->game().GameName, row);
}
