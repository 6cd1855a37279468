// What everybody asks about challenges.
//
// Each row of the two lists is an entity, found by its row and its difficulty. It becomes available with the
// player's level, is unlocked with coins or money, and is then played until it is completed.
#pragma once

#include <vector>

#include "components/game.h"
#include "features/shared/levels/challenge_records.h"

struct ChallengesService {
    using Challenges = std::vector<GameEntity*>;
    static constexpr ChallengeDifficulty Difficulties[] = {ChallengeDifficulty::Normal,
                                                           ChallengeDifficulty::Hard};

    static GameEntity* find(std::int32_t row, ChallengeDifficulty difficulty);
    static GameEntity* current();  // none unless one is being played
    static bool isPlaying();
    static ChallengeDifficulty currentDifficulty();
    static std::string nameOf(ChallengeDifficulty difficulty);  // "normal" or "hard"

    static Challenges byRow(ChallengeDifficulty difficulty);
    static Challenges inOrder(ChallengeDifficulty difficulty);  // in which they become available
    // The position of the one that the player should turn to: a new one, else a lost one, else the next to
    // come.
    static std::optional<std::size_t> nextAmong(const Challenges& challenges);
    static std::int32_t completedCount(ChallengeDifficulty difficulty);
    static bool isLocked(ChallengeDifficulty difficulty);  // the hard ones wait for enough normal ones

    // What a win pays this player: half for one whose reward was taken before.
    static std::int32_t rewardOf(const GameEntity& challenge);
    static bool IsChallengeAffordable(std::int32_t cost);
    static bool AnyChallengeAffordable();  // in a list that the player can open

    // These cost nothing, and are stored when they return.
    static bool unlock(GameEntity& challenge);  // false for one that is open already
    static void unlockNext(ChallengeDifficulty difficulty, std::int32_t count);
    static void unlockAll(ChallengeDifficulty difficulty);
    static void UnlockAllChallenges();

    static std::int32_t GetDifficultyUnlockableLevels(ChallengeDifficulty difficulty);
    static bool IsChallengeIAPAvailable(ChallengeDifficulty difficulty);
    static bool ownsAll(ChallengeDifficulty difficulty);
    static std::optional<std::int64_t> offerSecondsLeft();  // none before it begins, or where it has no end

    // A record that is missing or damaged reads as a fresh one.
    static PlayerChallengeSave GetChallengeSave(std::int32_t row, ChallengeDifficulty difficulty);
    static void store(const GameEntity& challenge);
};
