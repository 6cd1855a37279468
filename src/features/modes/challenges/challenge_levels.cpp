/*
 * Builds a challenge's board from its config row through the current level provider, and restarts
 * the challenge being played. A restart cleans up the level, refills the counter in use from the
 * challenge's own budget, creates the board again and then calls the provider's OnLevelStart.
 */
#include "features/modes/challenges/challenge_levels.h"

#include "components/game.h"
#include "engine/base/format.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/level/level_provider.h"
#include "features/shared/levels/challenge_records.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"

bool CreateChallenge(std::int32_t levelIndex, ChallengeDifficulty difficulty) {
    const ChallengeConfig& row = Configs::ChallengeLevels->of(difficulty).at(std::size_t(levelIndex));
    logDebug("Level", format("Create Challenge {0} ({1})", levelIndex, row.Type));
    return CustomLevelProvider::current().CreateLevel(row.LevelName,
                                                      Configs::Coilvane->ChallengeLevelSetIndex, 0);
}

void GameService::RestartChallenge() {
    LevelService::CleanUp();
    const std::int32_t level = LevelService::CurrentLevel();
    const ChallengeDifficulty difficulty = game().currentChallengeDifficulty().Value;
    // Without an entity for this level and difficulty the counters stay as they are, and the board
    // is still built again.
    if (const GameEntity* challenge = GetEntityWithChallengeLevel(game(), level, difficulty)) {
        // The counter that exists decides, not the challenge's type, and at most one is refilled:
        // with a budget of 20 moves and 3 left, it goes back to 20.
        if (game().hasChallengeRemainingMoves())
            game().ReplaceChallengeRemainingMoves(challenge->challengeMoves().Value);
        else if (game().hasChallengeRemainingTime())
            game().ReplaceChallengeRemainingTime(challenge->challengeTime().Value);
        else if (game().hasChallengeRemainingMovesAndTime())
            game().ReplaceChallengeRemainingMovesAndTime(challenge->challengeMovesAndTime().Moves,
                                                         challenge->challengeMovesAndTime().Time);
    }
    CreateChallenge(level, difficulty);
    CustomLevelProvider::current().OnLevelStart();
}
