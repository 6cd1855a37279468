// The board of a level, from its file to the player's hands.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/base/math.h"

class LevelConfig;

namespace LevelService {

// Builds the board of a level and lets the player touch it.
void StartLevel(std::shared_ptr<LevelConfig> config, std::int32_t iteration);
void SetFadeoutDistance(Vector3 size);

}  // namespace LevelService
