// Builds the boards of challenges.
#pragma once

#include <cstdint>

enum class ChallengeDifficulty : std::int32_t;

// By its row. False when it can't be played.
bool CreateChallenge(std::int32_t levelIndex, ChallengeDifficulty difficulty);

namespace GameService {

// The challenge that is being played, from its beginning and with its limits full again.
void RestartChallenge();

}  // namespace GameService
