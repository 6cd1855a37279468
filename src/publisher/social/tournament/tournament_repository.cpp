/*
 * Builds the tournament requests, posts them and turns the replies into callbacks. Lists and
 * boards go through fetchOrRecall, which stores a good answer and recalls it when a later request
 * fails; joins, claims and matches go through passThrough, which reports the error. Scores have
 * their own path: AddScore keeps an undelivered score offline, and SyncOfflineScores later sends
 * what has gathered for that run. The stored copies and the offline scores are the state these
 * functions share, so a join also has to update the stored list of joined runs.
 */
#include "publisher/social/tournament/tournament_repository.h"

#include "publisher/social/core/request.h"
#include "publisher/social/core/stored.h"
#include "publisher/social/tournament/offline_scores.h"

namespace VimbelSocial::TournamentRepository {

static constexpr std::string_view Filter = "TOURNAMENT";
// JoinedKey serves both GetMyTournaments and storeAsJoined, which must go on using the same one.
// Copies stored under an old key are not found after a change of its text.
static const std::string TournamentsKey = "TournamentResponseStoreKey",
                         JoinedKey = "MyTournamentsResponseKey";

// Run {7, 3} gives "TournamentBoardResponseKey-7-3". With the schedule in the key, a new round
// can't be answered with the board of the last one.
static std::string boardKey(RunId run) {
    return format("TournamentBoardResponseKey-{0}-{1}", run.tournamentId, run.scheduleId);
}

// As a default argument this is evaluated at each call, so the timeout is looked up anew for each
// request that doesn't bring its own.
static int commonTimeout() { return remoteTimeout("tournament_base_timeout", 30); }

// Requests about no run in particular carry no "request_id".
static SocialRequest generalRequest(const Endpoint& endpoint, int timeout = commonTimeout()) {
    SocialRequest request(endpoint, timeout);
    request.body.remove("request_id");
    return request;
}

// Puts the run's two ids after the members in `own`, so callers pass just what is special to their
// request: a join with segment 2 on run {7, 3} sends segment_id 2, tournament_id 7 and schedule_id
// 3.
static SocialRequest runRequest(const Endpoint& endpoint, RunId run, Json::Members own = {},
                                int timeout = commonTimeout()) {
    own.emplace_back("tournament_id", run.tournamentId);
    own.emplace_back("schedule_id", run.scheduleId);
    return {endpoint, timeout, own};
}

template <class T>
static void fetchOrRecall(const SocialRequest& request, const std::string& key,
                          Callback<const T&, Source> onResponse) {
    post<T>(request, [=](const Reply<T>& reply) {
        // A success without data is treated like a failure, so it can't overwrite the last good
        // copy. If nothing was ever stored, the caller gets an empty T.
        if (!reply.isSuccess() || !reply.data)
            return tell(onResponse, stored<T>(key).value_or(T()), Source::StoredCopy);
        // Stored before the caller is told, so a callback that reads the stored copy already finds
        // this answer.
        store(key, *reply.data);
        tell(onResponse, *reply.data, Source::Server);
    });
}

// An answer without data counts as an empty one.
template <class T>
static void passThrough(const SocialRequest& request, Callback<const T&> onResponse, ErrorCallback onError) {
    post<T>(request, [=](const Reply<T>& reply) {
        if (!reply.isSuccess()) return tell(onError, reply.error);
        tell(onResponse, reply.data.value_or(T()));
    });
}

void GetTournaments(Callback<const TournamentsResponse&> onResponse) {
    const auto answer = [=](TournamentsResponse list, Source source) {
        // The stored time is that of the old fetch. A list fetched at 1000 and recalled at 5000
        // would set the clock back by 4000 seconds, so the device's clock stands in. The stored
        // copy itself isn't changed.
        if (source == Source::StoredCopy) list.serverTime = unixSecondsNow();
        tell(onResponse, list);
    };
    fetchOrRecall<TournamentsResponse>(generalRequest(TournamentsAll), TournamentsKey, answer);
}

// The source is dropped here, so an empty list can mean that no run is joined or that the request
// failed with nothing stored.
void GetMyTournaments(Callback<const MyTournamentsResponse&> onResponse) {
    fetchOrRecall<MyTournamentsResponse>(generalRequest(TournamentsMine), JoinedKey,
                                         [=](const auto& list, Source) { tell(onResponse, list); });
}

void GetMyTournamentResults(Callback<const MyTournamentResultsResponse&> onResponse) {
    fetchOrRecall<MyTournamentResultsResponse>(generalRequest(TournamentsResult),
                                               "MyTournamentResultsResponseKey",
                                               [=](const auto& list, Source) { tell(onResponse, list); });
}

// Hands on the source as well, so the caller can tell a fresh board from a recalled one.
void GetBoard(RunId run, Callback<const TournamentBoardResponse&, Source> onResponse) {
    fetchOrRecall<TournamentBoardResponse>(runRequest(TournamentGetBoardEp, run), boardKey(run), onResponse);
}

// Sends no request, and gives nullopt if no list has been stored.
std::optional<TournamentsResponse> storedTournaments() { return stored<TournamentsResponse>(TournamentsKey); }
// Uses GetBoard's key, so this board is what GetBoard recalls should its next request fail.
void storeBoard(RunId run, const TournamentBoardResponse& board) { store(boardKey(run), board); }

// Should the next request for the joined runs fail, the stored copy must not take the join back.
static void storeAsJoined(RunId run) {
    auto mine = stored<MyTournamentsResponse>(JoinedKey).value_or(MyTournamentsResponse());
    // A run that is already listed is not added twice, and nothing is written.
    if (std::ranges::count(mine.myTournamentIds, run) > 0) return;
    mine.myTournamentIds.push_back(run);
    store(JoinedKey, mine);
}

void JoinTournament(RunId run, int segmentId, Callback<const TournamentBoardResponse&> onResponse,
                    ErrorCallback onError) {
    // Declared as a Callback because passThrough deduces its T from it; a bare lambda would leave
    // nothing to deduce. It runs on success alone, so a failed join leaves the stored list as it
    // was.
    const Callback<const TournamentBoardResponse&> joined = [=](const TournamentBoardResponse& board) {
        storeAsJoined(run);
        tell(onResponse, board);
    };
    passThrough(runRequest(TournamentJoinEp, run, {{"segment_id", segmentId}}), joined, onError);
}

void ClaimTournament(RunId run, Callback<> onResponse, ErrorCallback onError) {
    passThrough<Unread>(runRequest(TournamentClaimEp, run), [=](Unread) { tell(onResponse); }, onError);
}

void AddMatch(RunId run, const std::vector<ScoreUpdate>& updates, Callback<> onSuccess,
              ErrorCallback onError) {
    passThrough<Unread>(
        runRequest(TournamentAddMatchEp, run, {{"score_updates", toWire(updates)}}),
        [=](Unread) { tell(onSuccess); }, onError);
}

void ListMatches(RunId run, Callback<const TournamentMatches&> onResponse, ErrorCallback onError) {
    passThrough(runRequest(TournamentListMatchesEp, run), onResponse, onError);
}

void GetTournamentInitialConfig(Callback<const TournamentInitResponse&> onResponse, ErrorCallback onError) {
    passThrough(generalRequest(TournamentInit, Unhurried), onResponse, onError);
}

static bool hasEnded(const Transfer& transfer) {
    // Both ends count, and the code may come as the status or inside the refusal: status 400 with
    // ErrorCode 4003 means ended. A transfer that failed without a refusal doesn't, so an outage
    // can't cost the player the offline scores.
    const auto saysEnded = [](std::int64_t code) { return code >= 4002 && code <= 4005; };
    return transfer.kind == Transfer::Refused &&
           (saysEnded(transfer.status) || saysEnded(transfer.refusal.ErrorCode));
}

void AddScore(RunId run, std::int32_t score, Callback<std::int32_t> onSuccess, ErrorCallback onError) {
    const SocialRequest request = runRequest(TournamentAddScoreEp, run, {{"score", score}, {"online", true}},
                                             remoteTimeout("tournament_add_score_timeout", 5));
    post<TournamentAddScoreResponse>(request, [=](const Reply<TournamentAddScoreResponse>& reply) {
        if (reply.data) return tell(onSuccess, reply.data->addedScore);
        if (hasEnded(reply)) {
            // A run that has ended takes no more scores, so those kept from earlier go as well.
            DeleteOfflineScores(run);
            return tell(onError, "Tournament has ended");
        }
        // Any other outcome keeps the score for SyncOfflineScores and reports success. The caller
        // must not send it again, or it would count twice.
        SaveOfflineScore(run, score);
        tell(onSuccess, score);
    });
}

void SyncOfflineScores(RunId run) {
    // Shared by all calls. A second request for the same run would send the same scores again
    // while the first is unanswered; other runs may sync alongside.
    static std::set<RunId> underWay;
    // The reply handler captures this list by value, so what it reports as delivered is what was
    // sent, without scores saved in the meantime.
    const std::vector<OfflineScore> scores = GetOfflineScores(run);
    if (scores.empty() || underWay.contains(run)) return;

    std::vector<PlayerScore> sent;
    for (const OfflineScore& score : scores) {
        PlayerScore& next = sent.emplace_back();
        next.Score = score.Score;
        next.Date = score.Timestamp;
    }
    const SocialRequest request = runRequest(TournamentAddScoresEp, run, {{"player_scores", toWire(sent)}},
                                             remoteTimeout("tournament_add_scores_timeout", 5));
    // Entered before posting: were the reply handled at once, its erase would otherwise come first
    // and leave the run blocked.
    underWay.insert(run);
    post<Unread>(request, [=](const Transfer& transfer) {
        // Comes first, whatever the outcome, so that the run can be synced again. Scores that were
        // neither delivered nor ended stay for the next call.
        underWay.erase(run);
        if (transfer.kind == Transfer::Answered) return deleteDeliveredScores(run, scores);
        if (hasEnded(transfer)) return DeleteOfflineScores(run);
        if (transfer.kind == Transfer::Failed)
            VimbelLog::LogError(Filter, format("Failed to sync scores for Tournament {0}: {1}",
                                               run.tournamentId, transfer.error));
    });
}

// The callback is taken by value because the coroutine uses it after its wait, when a referenced
// one might be gone.
static Task<> CheckServerHealth(Callback<bool> onResult) {
    const HttpAnswer answer = co_await askForHealth(remoteTimeout("tournament_health_check_timeout", 5));
    tell(onResult, answer.isSuccess());
    if (answer.isSuccess())
        VimbelLog::Log(Filter, "Server is healthy: " + answer.body);
    else
        VimbelLog::LogError(Filter, "Server health check failed: " + answer.error);
}

void TournamentHealthCheck(Callback<bool> onResult) { CheckServerHealth(std::move(onResult)); }

}  // namespace VimbelSocial::TournamentRepository
