// What the rest of the game asks about levels.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "features/shared/levels/level_kind.h"

enum class ChallengeDifficulty : std::int32_t;
class LevelConfig;
class LevelMetaData;
struct AdCallParameters;
struct AdventureLevelConfig;
struct BonusLevelConfig;
struct BossLevelConfig;
struct Plexen3DLevelConfig;

struct LevelService {
    static constexpr const char* CompletedLevelsKey = "Coilvane.CompletedLevels";
    static constexpr const char* HighestLevelKey = "Coilvane.HighestLevel";

    // --- how far the player has come ---
    // Normal levels won so far. It runs on past the last level of the table, into those that come again.
    static std::int32_t CompletedLevels();
    static std::int32_t HighestLevel();  // reached in the table
    static std::int32_t LevelCount();    // of the table
    static bool IsAtLevelCap() { return HighestLevel() >= LevelCount() - 1; }
    static std::int32_t RemovedLowerLevels();  // the first ones, which don't come again
    static std::int32_t RepeatingLevelCount() { return LevelCount() - RemovedLowerLevels(); }
    // The row of the table that is played as the player's n-th level, counted from 0.
    static std::int32_t ConvertLevelIndex(std::int32_t running);

    // --- going on ---
    // Each asks for a level; it is there in the same frame or the next.
    static void StartLevel(std::int32_t level);  // and makes it the one that the player has reached
    static void StartCurrentLevel();
    static void StartMainLevel();  // back from another kind of level
    static void StartNextLevel();  // after a won one
    static void StartPreviousLevel();
    static void IncrementLevel();  // counts a won level without starting another; a map does that itself
    static void CleanUp();         // the last level leaves nothing behind

    // --- the level being played ---
    static bool IsPlayingLevel();
    static bool IsUndecided();           // one is played, and neither won nor lost
    static std::int32_t CurrentLevel();  // its row in the table of its kind
    static std::int32_t CurrentLevelID();
    static std::int32_t CurrentLevelVariant();
    static std::int32_t LastShownLevel();  // the number that the player saw last, from 0; −1 for none
    // Its figures so far, made anew unless they belong to the same level. Those of a normal level are stored,
    // so they outlast a restart of the game, and other kinds of levels in between.
    static void InitializeMetaData(std::int32_t level, const std::string& type);
    static void InitializeChallengeMetaData(std::int32_t level, ChallengeDifficulty difficulty);
    static void LoadMetaData();
    static void SaveMetaData();
    static void ChangeMetaData(const std::function<void(LevelMetaData&)>& change);
    // Loses the level after a moment of real time, unless it was won, left or gone on with by then.
    static void FailLater(float seconds);
    static void CancelFail();

    // --- going on with a lost level ---
    // What a video gives back and what coins do: never more lives than the level began with.
    static std::int32_t GetLivesToRecoverWithRv();
    static std::int32_t GetLivesToRecoverWithCoins();
    static std::int32_t GetSecondsToRecoverWithRv();
    static std::int32_t GetSecondsToRecoverWithCoins();
    static std::int32_t GetLivesRecoveryCoinCost();  // it rises with each time in the same try
    static void RecoverLivesWithRv(std::function<void()> onSuccess, const AdCallParameters& parameters);
    // False when the coins are short; the player is taken to the store then.
    static bool RecoverLivesWithCoins(const std::function<void()>& onSuccess, const std::string& location,
                                      const std::string& subLocation);

    // --- bonus levels, boss levels and those in space ---
    // Each table is played through as it stands and then comes again, shuffled, without its sequential rows.
    static std::int32_t BonusPlayedLevels();
    static std::int32_t BossPlayedLevels();
    static std::int32_t Plexen3DPlayedLevels();
    static std::int32_t GetBonusLevelIndex();
    static std::int32_t GetBossLevelIndex();
    static std::int32_t GetPlexen3DLevelIndex();
    static const BonusLevelConfig& GetBonusLevelData();
    static const BossLevelConfig& GetBossLevelData();
    static const Plexen3DLevelConfig& GetPlexen3DLevelData();
    static std::int32_t GetBonusLevelReward();
    static std::int32_t GetBossLevelReward();
    static std::int32_t GetPlexen3DLevelReward();
    static void StartBonusLevel();
    static void StartBossLevel();
    static void StartPlexen3DLevel();

    // --- adventures ---
    // Whoever has finished the last one stays on it.
    static std::int32_t CurrentAdventureIndex();
    static std::int32_t CurrentAdventureLevelIndex();
    static const std::vector<AdventureLevelConfig>& GetAdventureLevels(std::int32_t adventureIndex);
    static const AdventureLevelConfig& GetCurrentLevelData();
    static const AdventureLevelConfig& GetLastPlayedAdventureLevelData();
    static void StartAdventureLevel(std::int32_t index);
    static void StartCurrentAdventureLevel() { StartAdventureLevel(CurrentAdventureLevelIndex()); }

    // --- the board ---
    // Builds the board of a level and lets the player touch it.
    static void StartLevel(std::shared_ptr<LevelConfig> config, std::int32_t iteration);

    // A LevelKind; empty before the first level.
    static std::string CurrentLevelType();

    // The pass through the levels that is being played, as 0 or 1: every other pass turns the board half
    // round. What must stay upright on it takes the counter-rotation.
    static std::int32_t GetNormalizedIteration();
    static float GetIterationLevelRotation() { return GetNormalizedIteration() == 1 ? 180 : 0; }
    static float GetIterationLevelCounterRotation() { return -GetIterationLevelRotation(); }

    // "12_3" is level 12, variant 3. What is missing or no number counts as 0.
    struct Name {
        std::int32_t level = 0, variant = 0;
    };
    static Name SplitLevelName(std::string_view name);

    // From the lowest to the highest of all paths and propellers. A board with nothing on it has no size.
    static Box CalculateLevelSize(const LevelConfig& level);
    static float GetFadeoutDistance(Vector3 size);
    static void SetFadeoutDistance(Vector3 size);
};
