// Builds the levels beside the normal ones by their rows, each with its limits. False when one can't be
// played.
#pragma once

#include <cstdint>

bool CreateBossLevel(std::int32_t levelIndex);
bool CreateBonusLevel(std::int32_t levelIndex);
bool CreatePlexen3DLevel(std::int32_t levelIndex);

namespace GameService {

// The boss that is being played, from its beginning and with its limits full again.
void RestartBoss();

}  // namespace GameService
