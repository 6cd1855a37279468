// Which challenges there are, and what is kept of each: one record a row, in the player's progress.
#pragma once

#include "engine/scene/checked_content.h"
#include "framework/config/config_catalog.h"

enum class ChallengeDifficulty : std::int32_t { Normal, Hard };
enum class ChallengeState : std::int32_t { Unavailable, Available, Unlocked, Failed, Completed };
inline const char* enumNames(ChallengeDifficulty) { return "Normal, Hard"; }
inline const char* enumNames(ChallengeState) { return "Unavailable, Available, Unlocked, Failed, Completed"; }

// What limits a challenge. One of any other type has no limit.
struct ChallengeMode {
    static constexpr const char *Moves = "Moves", *Time = "Time", *MovesAndTime = "MovesAndTime";
};

struct ChallengeConfig : Record {
    std::string LevelName;
    std::int32_t MinLevel = 0;  // of the player, from which it is available
    std::int32_t Moves = 0;
    std::int32_t Cost = 0, Reward = 0;  // coins
    std::string Type = ChallengeMode::Moves;
    std::int32_t Seconds = 0;  // where time counts
    FIELDS(Record, LevelName, MinLevel, Moves, Cost, Reward, Type, Seconds)
};

struct ScriptableChallengeLevelsConfig : Config, CheckedContent {
    std::vector<ChallengeConfig> Levels, HardLevels;
    FIELDS(Config, Levels, HardLevels)
    std::vector<std::string> faults() const override;

    const std::vector<ChallengeConfig>& of(ChallengeDifficulty difficulty) const {
        return difficulty == ChallengeDifficulty::Hard ? HardLevels : Levels;
    }
};

namespace Configs {
inline constexpr ConfigOf<ScriptableChallengeLevelsConfig> ChallengeLevels{};
}

struct PlayerChallengeSave : Record {
    bool RewardClaimed = false;
    std::int32_t ScoreMove = 0, ScoreTime = 0;
    ChallengeState State = ChallengeState::Unavailable;
    std::optional<std::string> MetaData;  // the figures of its last play
    FIELDS(Record, RewardClaimed, ScoreMove, ScoreTime, State, MetaData)
};

// What analytics calls the steps of a challenge.
struct TrackingEvents {
    static constexpr const char* ChallengeLevelUnlock = "challenge_unlock";
    static constexpr const char* ChallengeLevelStart = "level_start_challenge_normal";
    static constexpr const char* ChallengeLevelComplete = "level_complete_challenge_normal";
    static constexpr const char* ChallengeLevelStartHard = "level_start_challenge_hard";
    static constexpr const char* ChallengeLevelCompleteHard = "level_complete_challenge_hard";
};

// The key of a row's record: "Coilvane.CN.0", and "Coilvane.CH.0" among the hard ones.
std::string getChallengeDataPath(std::int32_t row, ChallengeDifficulty difficulty);
