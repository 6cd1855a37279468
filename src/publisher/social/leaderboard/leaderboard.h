// One of the server's leaderboards, and the player's row on it.
//
// The board is cached for a while. The player's own row stands in the cached lists as the very object that
// SetScore and AddScore change, so a new score shows at once. Lives behind a std::shared_ptr.
#pragma once

#include <optional>

#include "publisher/social/core/caching_system.h"
#include "publisher/social/core/player.h"

namespace VimbelSocial {

struct LeaderboardRecords : WireRecord {
    std::int64_t next = 0;  // when a scheduled board begins anew, in seconds since 1970
    std::vector<std::shared_ptr<BoardPlayer>> records;
    FIELDS(WireRecord, next, records)
};

struct LeaderboardContainer : WireRecord {
    std::string country;
    LeaderboardRecords global, local;
    FIELDS(WireRecord, country, global, local)
};

// The service knows these three too; no operation uses them yet.
enum class LeaderboardType : std::int32_t { Global, Local };
using LeaderboardResponse = TeamBoardRow;
struct LeaderboardConfigResponse : WireRecord {
    std::int32_t globalLeaderboardId = 0;
    FIELDS(WireRecord, globalLeaderboardId)
};

class Leaderboard : public std::enable_shared_from_this<Leaderboard> {
public:
    using Board = std::shared_ptr<LeaderboardContainer>;

    explicit Leaderboard(std::int32_t leaderboardId) : id_(leaderboardId) {}

    // Fetches the player's row and then the board. After a failure it may be called again.
    void Init(Callback<> onResponse, ErrorCallback onError);
    void GetLeaderboard(Callback<const Board&> onResponse, ErrorCallback onError);
    void SetScore(std::int32_t score, Callback<const BoardPlayer&> onResponse, ErrorCallback onError);
    void AddScore(std::int32_t scoreToAdd, Callback<const BoardPlayer&> onResponse, ErrorCallback onError);
    std::optional<BoardPlayer> GetBoardPlayer();
    std::int64_t GetNextUnixSeconds() const { return nextUnixSeconds_; }

private:
    void fetchFirstBoard(Callback<> onResponse, ErrorCallback onError);
    bool renewRow();
    void placeRow(LeaderboardRecords& list) const;

    std::int32_t id_;
    std::shared_ptr<BoardPlayer> row_;
    std::shared_ptr<GenericCachingSystem<LeaderboardContainer>> cache_;
    std::int64_t nextUnixSeconds_ = 0;
    bool isInitialized_ = false;
};

}  // namespace VimbelSocial
