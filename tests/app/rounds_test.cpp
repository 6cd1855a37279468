/*
 * Checks that a round begins with a score of 0 and that the stored best score only rises.
 */
#include "app/rounds.h"

#include "components/app.h"
#include "components/game_state.h"
#include "framework/saving/player_prefs.h"

TEST(Rounds, BeginAtNothingAndKeepTheBestScore) {
    PlayerPrefs::SetInt("Darts.HighScore", 10);
    Contexts contexts;
    contexts.app.isActiveGame(true);
    // The key of the best score begins with this name.
    contexts.app.activeGameEntity()->AddGame("Darts", nullptr);
    RoundsFeature rounds(contexts);
    rounds.CommitChanges();
    rounds.Initialize();

    contexts.gameState.isStartRound(true);
    rounds.Execute();
    EXPECT_TRUE(contexts.gameState.isRoundStarted());
    EXPECT_EQ(contexts.gameState.score().Value, 0);
    // From the stored 10, a score of 7 changes nothing, 12 replaces it, and 3 leaves the 12.
    for (const auto& [score, best] : {std::pair(7, 10), std::pair(12, 12), std::pair(3, 12)}) {
        contexts.gameState.ReplaceScore(score);
        rounds.Execute();
        EXPECT_EQ(PlayerPrefs::GetInt("Darts.HighScore"), best);
    }
}
