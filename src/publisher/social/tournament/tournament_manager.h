// Tournaments for a host. The manager keeps the server's runs fresh and delivers offline scores.
//
// A host may hold on to a Tournament: later fetches update that very object, also when its tournament begins
// a new run, and one that the server no longer lists reads as completed.
#pragma once

#include "engine/core/event.h"
#include "publisher/social/core/errors.h"
#include "publisher/social/tournament/tournament_records.h"

namespace VimbelSocial {

using BoardCallback = Callback<const std::vector<BoardPlayer>&>;

class Tournament : public std::enable_shared_from_this<Tournament> {
public:
    explicit Tournament(const VimbelSocial::TournamentData& data) : TournamentData(data) {}

    VimbelSocial::TournamentData TournamentData;
    bool HasJoined = false;

    std::int32_t TournamentId() const { return TournamentData.tournamentID; }
    std::int64_t StartTime() const { return TournamentData.startDateUnix; }
    std::int64_t EndTime() const { return TournamentData.endDateUnix; }
    bool IsRunning() const { return TournamentData.tournamentState == TournamentState::Running; }
    std::int64_t GetRemainingSeconds() const;  // to its start, then to its end

    void Join(BoardCallback onResponse, ErrorCallback onError, int segmentId = 0);
    // On a run that isn't joined or isn't running it also throws the run's offline scores away.
    void AddScore(std::int32_t score, Callback<> onResponse, ErrorCallback onError) const;
    void AddMatch(const std::vector<ScoreUpdate>& scoreUpdates, Callback<> onResponse,
                  ErrorCallback onError) const;
    void ListMatches(Callback<const TournamentMatches&> onResponse, ErrorCallback onError) const;
    void GetBoard(BoardCallback onResponse) const;
};

// A run in which the player has achieved something.
class TournamentResult {
public:
    explicit TournamentResult(const VimbelSocial::TournamentData& data) : TournamentData(data) {}

    VimbelSocial::TournamentData TournamentData;

    std::int32_t TournamentId() const { return TournamentData.tournamentID; }
    void GetBoard(BoardCallback onResponse) const;
    void Claim(Callback<> onResponse, ErrorCallback onError) const;
};

class TournamentManager {
public:
    using Tournaments = std::vector<std::shared_ptr<Tournament>>;

    static void Init(Callback<> onComplete);
    static Event<>& OnTournamentsUpdated();

    // These three give nothing until Init has completed.
    static Tournaments GetTournaments();
    static std::shared_ptr<Tournament> GetTournamentById(int tournamentId);
    static std::shared_ptr<TournamentResult> GetTournamentResultById(int tournamentId);  // of the latest run

    static std::int64_t GetServerTime();  // seconds since 1970
    static void IsOnline(Callback<bool> onResult);
};

}  // namespace VimbelSocial
