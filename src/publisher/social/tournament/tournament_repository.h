// The tournament requests, and what stands in for the server while it can't be reached.
//
// Lists and boards never fail: the last good answer is stored, and answers instead. A score that can't be
// delivered is kept as an offline score and counts as accepted.
#pragma once

#include <optional>

#include "publisher/social/core/errors.h"
#include "publisher/social/tournament/tournament_records.h"

namespace VimbelSocial::TournamentRepository {

enum class Source { Server, StoredCopy };

void GetTournaments(Callback<const TournamentsResponse&> onResponse);
void GetMyTournaments(Callback<const MyTournamentsResponse&> onResponse);
void GetMyTournamentResults(Callback<const MyTournamentResultsResponse&> onResponse);
void GetBoard(RunId run, Callback<const TournamentBoardResponse&, Source> onResponse = {});
std::optional<TournamentsResponse> storedTournaments();
void storeBoard(RunId run, const TournamentBoardResponse& board);

void JoinTournament(RunId run, int segmentId, Callback<const TournamentBoardResponse&> onResponse,
                    ErrorCallback onError);
void ClaimTournament(RunId run, Callback<> onResponse, ErrorCallback onError);
void AddMatch(RunId run, const std::vector<ScoreUpdate>& updates, Callback<> onSuccess,
              ErrorCallback onError);
void ListMatches(RunId run, Callback<const TournamentMatches&> onResponse, ErrorCallback onError);
void GetTournamentInitialConfig(Callback<const TournamentInitResponse&> onResponse, ErrorCallback onError);

// `onSuccess` hears what was added. The only error is that the run has ended.
void AddScore(RunId run, std::int32_t score, Callback<std::int32_t> onSuccess, ErrorCallback onError);
// All of the run's offline scores in one request, unless one is under way.
void SyncOfflineScores(RunId run);

void TournamentHealthCheck(Callback<bool> onResult);

}  // namespace VimbelSocial::TournamentRepository
