// Tournaments as they travel and are stored. A run is one scheduled round of a tournament.
#pragma once

#include "publisher/social/core/player.h"

namespace VimbelSocial {

// The values run 0, 1, 2 in this order, so a state put in before Completed would renumber it.
enum class TournamentState : std::int32_t { Pending, Running, Completed };

// Both numbers are needed to name a run: {7, 3} and {7, 4} are two rounds of one tournament, each
// with its own board, join and offline scores.
struct TournamentAndScheduleId {
    std::int32_t tournamentId = 0, scheduleId = 0;

    // Compares tournamentId first and scheduleId next, as they are declared, so {7, 3} < {7, 4} <
    // {8, 1}. The set of runs being synced needs this order, and the search for an already joined
    // run needs the equality.
    auto operator<=>(const TournamentAndScheduleId&) const = default;
    // A number that is absent or null stays 0: {"id": 7, "schedule_id": null} reads as {7, 0}.
    // Names match in any case.
    static TournamentAndScheduleId fromJson(const Json& from);
    // Writes "tournament_id" even where the run was read from "id".
    Json toJson() const;
};
using RunId = TournamentAndScheduleId;

// One run with its times and state. A new round of the same tournament keeps tournamentID and
// differs in scheduleID.
struct TournamentData : WireRecord {
    std::int32_t tournamentID = 0, scheduleID = 0;
    std::int64_t startDateUnix = 0, endDateUnix = 0;  // on the server's clock
    TournamentState tournamentState = TournamentState::Pending;

    RunId run() const { return {tournamentID, scheduleID}; }
    // Compares the wire forms, so a new member has to be in FIELDS to count as a difference.
    bool operator==(const TournamentData& other) const { return toWire(*this) == toWire(other); }
    FIELDS(WireRecord, tournamentID, scheduleID, startDateUnix, endDateUnix, tournamentState)
    const char* wireNames() const override {
        // Each pair is the member and its name on the wire. Here the tournament is plain "id",
        // while requests about a run call it "tournament_id".
        return "tournamentID = id, scheduleID = schedule_id, startDateUnix = start_date, "
               "endDateUnix = end_date, tournamentState = state";
    }
};

// In a list recalled after a failed request, GetTournaments replaces serverTime with the device's
// time; storedTournaments hands it out as it was stored.
struct TournamentsResponse : WireRecord {
    std::int64_t serverTime = 0;
    std::vector<TournamentData> tournaments;
    FIELDS(WireRecord, serverTime, tournaments)
};

struct MyTournamentsResponse : WireRecord {
    // Runs rather than tournaments: having joined one round says nothing about the next.
    std::vector<RunId> myTournamentIds;
    FIELDS(WireRecord, myTournamentIds)
    const char* wireNames() const override { return "myTournamentIds = tournaments"; }
};

struct MyTournamentResultsResponse : WireRecord {
    std::vector<TournamentData> myTournamentResults;
    FIELDS(WireRecord, myTournamentResults)
    const char* wireNames() const override { return "myTournamentResults = tournaments"; }
};

// A join is answered with one too.
struct TournamentBoardResponse : WireRecord {
    std::vector<BoardPlayer> boardPlayers;
    FIELDS(WireRecord, boardPlayers)
};

struct TournamentAddScoreResponse : WireRecord {
    // AddScore passes this on to its caller. When a score is kept offline instead, the caller
    // hears the score it sent.
    std::int32_t addedScore = 0;
    FIELDS(WireRecord, addedScore)
};

struct TournamentInitResponse : WireRecord {
    struct Entry : Record {  // the server spells these as they stand
        // The member has the name of its type, so the type must be qualified; unqualified, the
        // name would change its meaning within the struct.
        VimbelSocial::TournamentData TournamentData;
        bool HasJoined = false;
        FIELDS(Record, TournamentData, HasJoined)
    };
    std::vector<Entry> tournaments, playerTournaments;
    FIELDS(WireRecord, tournaments, playerTournaments)
};

// One of many that are sent together.
struct PlayerScore : WireRecord {
    std::int32_t Score = 0;
    std::int64_t Date = 0;
    // Stays false for the offline scores that SyncOfflineScores sends, whereas AddScore marks its
    // single score as online.
    bool Online = false;
    FIELDS(WireRecord, Score, Date, Online)
};

struct ScoreUpdate : WireRecord {
    // With both defaults this is the default constructor too, which TournamentScoreUpdateWithInfo
    // relies on to build its base.
    ScoreUpdate(std::string socialId = {}, std::int32_t score = 0)
        : SocialId(std::move(socialId)), Score(score) {}

    std::string SocialId;
    std::int32_t Score;
    FIELDS(WireRecord, SocialId, Score)
};

struct TournamentPlayerInfo : WireRecord {
    std::string PlayerName, ProfilePicture, Country;
    std::int32_t Status = 0, Badge = 0, Level = 0;
    FIELDS(WireRecord, PlayerName, ProfilePicture, Status, Badge, Country, Level)
};

struct TournamentScoreUpdateWithInfo : ScoreUpdate {
    TournamentPlayerInfo PlayerInfo;
    FIELDS(ScoreUpdate, PlayerInfo)
};

struct TournamentMatchItem : WireRecord {
    std::int32_t GameId = 0, ServerId = 0, TournamentId = 0, ScheduleId = 0;
    std::string Metadata, CreatedAt;  // as they came
    std::vector<TournamentScoreUpdateWithInfo> ScoreUpdates;
    FIELDS(WireRecord, GameId, ServerId, TournamentId, ScheduleId, Metadata, ScoreUpdates, CreatedAt)
};
using TournamentMatches = std::vector<TournamentMatchItem>;

// The service knows the following records too; no operation sends or reads them yet.

using TournamentRefreshRequest = RunId;

struct TournamentStatesRequest : WireRecord {
    std::vector<RunId> tournamentScheduleIds;
    FIELDS(WireRecord, tournamentScheduleIds)
};

struct StateInfo : WireRecord {
    std::int32_t tournamentId = 0, scheduleId = 0;
    std::int64_t startDateUnix = 0, endDateUnix = 0;
    TournamentState tournamentState = TournamentState::Pending;
    FIELDS(WireRecord, tournamentId, scheduleId, startDateUnix, endDateUnix, tournamentState)
    const char* wireNames() const override {
        return "startDateUnix = start_date, endDateUnix = end_date, tournamentState = state";
    }
};

struct TournamentStatesResponse : WireRecord {
    std::vector<StateInfo> tournamentStates;
    FIELDS(WireRecord, tournamentStates)
};

using TournamentResponse = TeamBoardRow;

// Has the matches one level down, in a member; ListMatches reads a bare TournamentMatches instead.
struct TournamentListMatchesResponse : WireRecord {
    TournamentMatches Matches;
    FIELDS(WireRecord, Matches)
};

// Names its run itself, unlike PlayerScore, whose run stands once in the request around it.
struct CachedScoreEntry : Record {
    std::int32_t Score = 0, TournamentId = 0, ScheduleId = 0;
    std::int64_t Date = 0;
    bool Online = false;

    bool operator==(const CachedScoreEntry& other) const { return toWire(*this) == toWire(other); }
    FIELDS(Record, Score, TournamentId, ScheduleId, Date, Online)
};

}  // namespace VimbelSocial
