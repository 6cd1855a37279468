// Tournaments as they travel and are stored. A run is one scheduled round of a tournament.
#pragma once

#include "publisher/social/core/player.h"

namespace VimbelSocial {

enum class TournamentState : std::int32_t { Pending, Running, Completed };

struct TournamentAndScheduleId {
    std::int32_t tournamentId = 0, scheduleId = 0;

    auto operator<=>(const TournamentAndScheduleId&) const = default;
    void describe(auto& wire) { wire("tournament_id", tournamentId, "id")("schedule_id", scheduleId); }
};
using RunId = TournamentAndScheduleId;

struct TournamentData {
    std::int32_t tournamentID = 0, scheduleID = 0;
    std::int64_t startDateUnix = 0, endDateUnix = 0;  // on the server's clock
    TournamentState tournamentState = TournamentState::Pending;

    RunId run() const { return {tournamentID, scheduleID}; }
    bool operator==(const TournamentData&) const = default;
    void describe(auto& wire) {
        wire("id", tournamentID)("schedule_id", scheduleID)("start_date", startDateUnix);
        wire("end_date", endDateUnix)("state", tournamentState);
    }
};

struct TournamentsResponse {
    std::int64_t serverTime = 0;
    std::vector<TournamentData> tournaments;
    void describe(auto& wire) { wire("server_time", serverTime)("tournaments", tournaments); }
};

struct MyTournamentsResponse {
    std::vector<RunId> myTournamentIds;
    void describe(auto& wire) { wire("tournaments", myTournamentIds); }
};

struct MyTournamentResultsResponse {
    std::vector<TournamentData> myTournamentResults;
    void describe(auto& wire) { wire("tournaments", myTournamentResults); }
};

// A join is answered with one too.
struct TournamentBoardResponse {
    std::vector<BoardPlayer> boardPlayers;
    void describe(auto& wire) { wire("board_players", boardPlayers); }
};

struct TournamentAddScoreResponse {
    std::int32_t addedScore = 0;
    void describe(auto& wire) { wire("added_score", addedScore); }
};

struct TournamentInitResponse {
    struct Entry {
        VimbelSocial::TournamentData TournamentData;
        bool HasJoined = false;
        void describe(auto& wire) { wire("TournamentData", TournamentData)("HasJoined", HasJoined); }
    };
    std::vector<Entry> tournaments, playerTournaments;
    void describe(auto& wire) { wire("tournaments", tournaments)("player_tournaments", playerTournaments); }
};

// One of many that are sent together.
struct PlayerScore {
    std::int32_t Score = 0;
    std::int64_t Date = 0;
    bool Online = false;
    void describe(auto& wire) { wire("score", Score)("date", Date)("online", Online); }
};

struct ScoreUpdate {
    std::string SocialId;
    std::int32_t Score = 0;
    void describe(auto& wire) { wire("social_id", SocialId)("score", Score); }
};

struct TournamentPlayerInfo {
    std::string PlayerName, ProfilePicture, Country;
    std::int32_t Status = 0, Badge = 0, Level = 0;

    void describe(auto& wire) {
        wire("player_name", PlayerName)("profile_picture", ProfilePicture)("status", Status);
        wire("badge", Badge)("country", Country)("level", Level);
    }
};

struct TournamentScoreUpdateWithInfo : ScoreUpdate {
    TournamentPlayerInfo PlayerInfo;

    void describe(auto& wire) {
        ScoreUpdate::describe(wire);
        wire("player_info", PlayerInfo);
    }
};

struct TournamentMatchItem {
    std::int32_t GameId = 0, ServerId = 0, TournamentId = 0, ScheduleId = 0;
    std::string Metadata, CreatedAt;  // as they came
    std::vector<TournamentScoreUpdateWithInfo> ScoreUpdates;

    void describe(auto& wire) {
        wire("game_id", GameId)("server_id", ServerId)("tournament_id", TournamentId);
        wire("schedule_id", ScheduleId)("metadata", Metadata)("score_updates", ScoreUpdates);
        wire("created_at", CreatedAt);
    }
};
using TournamentMatches = std::vector<TournamentMatchItem>;

// The service knows the following records too; no operation sends or reads them yet.

using TournamentRefreshRequest = RunId;

struct TournamentStatesRequest {
    std::vector<RunId> tournamentScheduleIds;
    void describe(auto& wire) { wire("tournament_schedule_ids", tournamentScheduleIds); }
};

struct StateInfo : RunId {
    std::int64_t startDateUnix = 0, endDateUnix = 0;
    TournamentState tournamentState = TournamentState::Pending;

    void describe(auto& wire) {
        RunId::describe(wire);
        wire("start_date", startDateUnix)("end_date", endDateUnix)("state", tournamentState);
    }
};

struct TournamentStatesResponse {
    std::vector<StateInfo> tournamentStates;
    void describe(auto& wire) { wire("tournament_states", tournamentStates); }
};

using TournamentResponse = TeamBoardRow;

struct TournamentListMatchesResponse {
    TournamentMatches Matches;
    void describe(auto& wire) { wire("matches", Matches); }
};

struct CachedScoreEntry {
    std::int32_t Score = 0, TournamentId = 0, ScheduleId = 0;
    std::int64_t Date = 0;
    bool Online = false;

    auto operator<=>(const CachedScoreEntry&) const = default;
    void describe(auto& wire) {
        wire("Score", Score)("TournamentId", TournamentId)("ScheduleId", ScheduleId);
        wire("Date", Date)("Online", Online);
    }
};

}  // namespace VimbelSocial
