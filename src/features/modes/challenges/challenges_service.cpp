/*
 * Answers questions about challenges from the entities and the configs, and writes changes back to
 * the player's records. The service holds no state of its own: the lists are gathered anew from
 * the entities at each call, and the difficulty, the purchases and the start of the offer are read
 * from the contexts. Unlocking changes the entity first and then calls store, which copies the
 * entity into its record.
 */
#include "features/modes/challenges/challenges_service.h"

#include "components/coilvane.h"
#include "engine/base/format.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/economy/coins/currency.h"
#include "features/modes/challenges/challenge_config.h"
#include "features/shared/levels/level_service.h"
#include "framework/saving/user_data.h"
#include "framework/text/time_formatter.h"

using enum ChallengeState;

// An entity that has no state yet counts as unavailable, so callers needn't check for it.
static ChallengeState stateOf(const GameEntity* challenge) {
    return challenge->hasChallengeState() ? challenge->challengeState().Value : Unavailable;
}
// Closed means not yet unlocked, whether or not the player's level is high enough.
static bool isClosed(const GameEntity* challenge) {
    return stateOf(challenge) == Unavailable || stateOf(challenge) == Available;
}

GameEntity* ChallengesService::find(std::int32_t row, ChallengeDifficulty difficulty) {
    return GetEntityWithChallengeLevel(game(), row, difficulty);
}

// Null outside challenges and before a level is set. The same row exists in both lists, so the
// current difficulty decides which entity is meant.
GameEntity* ChallengesService::current() {
    return isPlaying() && game().hasCurrentLevel() ? find(LevelService::CurrentLevel(), currentDifficulty())
                                                   : nullptr;
}

bool ChallengesService::isPlaying() { return LevelService::CurrentLevelType() == LevelKind::Challenge; }

ChallengeDifficulty ChallengesService::currentDifficulty() {
    return game().hasCurrentChallengeDifficulty() ? game().currentChallengeDifficulty().Value
                                                  : ChallengeDifficulty::Normal;
}

std::string ChallengesService::nameOf(ChallengeDifficulty difficulty) {
    return difficulty == ChallengeDifficulty::Hard ? "hard" : "normal";
}

// Counts up from row 0 and stops at the first row without an entity, so rows must have no gaps:
// with 0, 1 and 3 the list ends after 1.
ChallengesService::Challenges ChallengesService::byRow(ChallengeDifficulty difficulty) {
    Challenges challenges;
    while (GameEntity* next = find(std::int32_t(challenges.size()), difficulty)) challenges.push_back(next);
    return challenges;
}

ChallengesService::Challenges ChallengesService::inOrder(ChallengeDifficulty difficulty) {
    Challenges challenges = byRow(difficulty);
    // Stable, so challenges with the same unlock level keep the order of their rows.
    std::ranges::stable_sort(challenges, {},
                             [](const GameEntity* each) { return each->challengeUnlockLevel().Value; });
    return challenges;
}

std::optional<std::size_t> ChallengesService::nextAmong(const Challenges& challenges) {
    const auto rank = [](const GameEntity* challenge) {
        switch (stateOf(challenge)) {
            case Available:
            case Unlocked: return 0;
            case Failed: return 1;
            case Unavailable: return 2;
            default: return 3;
        }
    };
    // The first of the lowest rank wins: Completed, Failed, Unlocked rank 3, 1, 0 and give
    // position 2.
    const auto next = std::ranges::min_element(challenges, {}, rank);
    // An empty list has no next one. If the best is completed, then all are.
    if (next == challenges.end() || stateOf(*next) == Completed) return {};
    return std::size_t(next - challenges.begin());
}

std::int32_t ChallengesService::completedCount(ChallengeDifficulty difficulty) {
    return std::int32_t(std::ranges::count(byRow(difficulty), Completed, stateOf));
}

bool ChallengesService::isLocked(ChallengeDifficulty difficulty) {
    return difficulty == ChallengeDifficulty::Hard &&
           completedCount(ChallengeDifficulty::Normal) < Configs::Challenge->HardChallengeUnlockLevel;
}

// --- coins ---

std::int32_t ChallengesService::rewardOf(const GameEntity& challenge) {
    // The halving is in whole numbers and comes before the multiplier: a reward of 25 taken before
    // counts as 12.
    return CoinMultiplier::Apply(challenge.challengeReward().Value /
                                 (challenge.isChallengeRewardClaimed() ? 2 : 1));
}

bool ChallengesService::IsChallengeAffordable(std::int32_t cost) {
    return CurrencyService::GetGoldCurrencyBalance() >= cost;
}

bool ChallengesService::AnyChallengeAffordable() {
    const auto isForSale = [](const GameEntity* challenge) {
        return stateOf(challenge) == Available && IsChallengeAffordable(challenge->challengeCosts().Value);
    };
    // Hard challenges count only while their list is enabled and unlocked, so nothing is reported
    // that the player couldn't reach.
    const bool areHardOpen =
        Configs::Challenge->HardChallengesEnabled && !isLocked(ChallengeDifficulty::Hard);
    return std::ranges::any_of(byRow(ChallengeDifficulty::Normal), isForSale) ||
           (areHardOpen && std::ranges::any_of(byRow(ChallengeDifficulty::Hard), isForSale));
}

// --- money ---

bool ChallengesService::unlock(GameEntity& challenge) {
    // Keeps a challenge that was played or won from falling back to Unlocked.
    if (!isClosed(&challenge)) return false;
    challenge.ReplaceChallengeState(Unlocked);
    // Has to follow the change, since store reads the state from the entity.
    store(challenge);
    return true;
}

// Goes by row and not by unlock level. Open challenges are skipped without using up the count, and
// a count of zero or less unlocks none.
void ChallengesService::unlockNext(ChallengeDifficulty difficulty, std::int32_t count) {
    for (GameEntity* challenge : byRow(difficulty)) {
        if (count > 0 && unlock(*challenge)) --count;
    }
}

void ChallengesService::unlockAll(ChallengeDifficulty difficulty) {
    for (GameEntity* challenge : byRow(difficulty)) unlock(*challenge);
}

void ChallengesService::UnlockAllChallenges() {
    for (const ChallengeDifficulty difficulty : Difficulties) unlockAll(difficulty);
}

// How many challenges one purchase can still open: with 3 closed and an amount of 10 it is 3.
std::int32_t ChallengesService::GetDifficultyUnlockableLevels(ChallengeDifficulty difficulty) {
    return std::min(std::int32_t(std::ranges::count_if(byRow(difficulty), isClosed)),
                    Configs::Coilvane->ChallengeIAPUnlockLevelsAmount);
}

bool ChallengesService::IsChallengeIAPAvailable(ChallengeDifficulty difficulty) {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    if (!config.ChallengeIAPEnabled || GetDifficultyUnlockableLevels(difficulty) < 1) return false;
    // Having bought everything matters only while the offer is for all. An offer without a start
    // or an end counts as having 1 second left, so it passes; one with 0 left doesn't.
    return !(config.ChallengeIAPAll && ownsAll(difficulty)) && offerSecondsLeft().value_or(1) >= 1;
}

bool ChallengesService::ownsAll(ChallengeDifficulty difficulty) {
    return difficulty == ChallengeDifficulty::Hard ? board().areAllHardChallengesUnlocked()
                                                   : board().areAllNormalChallengesUnlocked();
}

std::optional<std::int64_t> ChallengesService::offerSecondsLeft() {
    constexpr float Century = 36'500;  // days
    const float days = Configs::Coilvane->ChallengeIAPTimerInDays;
    // Written as a negation so that a value that is not a number also means no end.
    if (!(days > 0) || !board().hasChallengesIAPStartTimestamp()) return {};
    // Goes below zero once the time is over. The cap keeps a huge number of days from overflowing
    // the seconds.
    return board().challengesIAPStartTimestamp().Value + TimeUtils::DaysToSeconds(std::min(days, Century)) -
           GetNowTimestamp();
}

// --- records ---

PlayerChallengeSave ChallengesService::GetChallengeSave(std::int32_t row, ChallengeDifficulty difficulty) {
    const std::string key = getChallengeDataPath(row, difficulty);
    PlayerChallengeSave save;
    UserData::Instance().GetObject(key, save);
    // Relies on Unavailable being the lowest and Completed the highest value of the enum; a new
    // state must go between them.
    if (save.State < Unavailable || save.State > Completed) {
        logWarning("Challenge", key + " holds no state");
        save.State = Unavailable;
    }
    return save;
}

// The coins of a win are owed from its frame on, so its reward is stored as taken even before the popup pays.
void ChallengesService::store(const GameEntity& challenge) {
    const std::int32_t row = challenge.challengeLevel().Value;
    const ChallengeDifficulty difficulty = challenge.challengeLevel().Difficulty;
    // Starts from the stored record, so scores that the entity doesn't carry survive the write.
    PlayerChallengeSave save = GetChallengeSave(row, difficulty);
    // The comparison with current() keeps a win from marking another challenge that is stored
    // while the level is complete.
    save.RewardClaimed =
        challenge.isChallengeRewardClaimed() || (game().isLevelComplete() && &challenge == current());
    save.State = stateOf(&challenge);
    if (challenge.hasChallengeScore()) save.ScoreMove = challenge.challengeScore().Value;
    if (challenge.hasHardChallengeScore()) {
        // Only this type also takes its moves from the hard score, in place of those set above;
        // for others just the time is taken.
        if (challenge.challengeType().Value == ChallengeMode::MovesAndTime)
            save.ScoreMove = challenge.hardChallengeScore().Moves;
        save.ScoreTime = challenge.hardChallengeScore().Time;
    }
    UserData::Instance().SetObject(getChallengeDataPath(row, difficulty), save);
}
