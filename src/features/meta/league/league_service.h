// What the league's systems and views ask about it, and the ways into its screens.
#pragma once

#include <functional>

#include "engine/base/clock.h"
#include "features/meta/league/league_config.h"

class GameEntity;

struct LeaderboardReward {
    LeaderboardRewardType RewardType = LeaderboardRewardType::None;
    std::string Id;  // of the currency or the skin
    std::int32_t Amount = 0;
};

struct LeaderboardClaimedRewards {
    std::int32_t CoinAmount = 0, PuzzlePieces = 0;
    std::string SkinId;
};

struct LeaderboardService {
    static constexpr std::int32_t PromotionRank = 100, DefaultRank = 998, WorstRank = 99'999;
    static constexpr const char *RankKey = "Leaderboard.Rank", *LeagueKey = "Leaderboard.League",
                                *StartSeenAheadKey = "Leaderboard.StartSeenAhead";

    // --- the ladder: the player's row in the middle, the best rank on top ---
    // The first call fixes the table for the rest of the run.
    static const std::vector<Vector2>& GetPositions(std::int32_t rowCount, float rowHeight, float spacing);
    static Vector2 GetRankElementPosition(std::int32_t index);
    static std::vector<std::int32_t> GetRanks(std::int32_t currentRank, std::int32_t rowCount);
    static std::int32_t GetPlayerIndex(std::int32_t rowCount) { return (rowCount - 1) / 2; }

    // --- the player ---
    static void UpdateLeaderboardUnlockStatus();
    static LeaderboardLeagueType currentLeague();
    static bool IsLeagueEndless();
    static bool isPromotionDue();
    static const LeaderboardLeagueSpesification& GetLeagueSpecification(LeaderboardLeagueType league);
    static std::shared_ptr<Sprite> playerFlag();
    static std::string localizedName(LeaderboardLeagueType league);  // "Gold"
    static std::string heading(LeaderboardLeagueType league);        // "Gold LEAGUE"

    // --- the week ---
    static bool IsRunning();
    static bool IsEnd();
    static bool isWeekOver();       // and its end waits to be seen
    static DateTime startOfWeek();  // of the player's, or of the one that he would join now
    static DateTime GetWeekStartDateTime();
    static DateTime GetLastDateForDay(DateTime startDate, int desiredDay);  // 0 is Sunday
    static TimeSpan timeLeft();
    static std::string formatTimeLeft(TimeSpan left);
    static void report(std::string step);

    // --- screens ---
    static GameEntity& CreateLeaderboardRankScreenPopup();
    static GameEntity& CreateLeaderboardLeagueScreenPopup();
    static GameEntity& openRewardScreen();
    static void openWeekEnd();
    static void ShowLeagueUpScreen(std::function<void()> onClose);
};

// Where the league meets the level flow.
struct DozAzavService {
    static bool IsFeatureEnabled() { return Configs::Leaderboard->Enabled; }
    static bool IsUnlockLevelReached();
    static bool IsAnyLeaderBoardActive();
    static LeaderboardLeagueType GetNextLeaderboardLeagueType();
    // Goes on exactly once: at once, or in the frame after the rank view has closed.
    static void CreateLeaderBoardRankView(std::function<void()> onContinue);
};
