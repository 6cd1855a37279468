/*
 * Keeps the host's view of tournaments, joined runs and results in step with the server. A routine
 * fetches the offered tournaments at intervals; when they differ from the known ones, joined runs
 * and results are fetched too, and everything is merged at once before subscribers are told.
 * Tournament and result objects are reused across refreshes, so pointers the host holds show the
 * new data. The methods of Tournament and TournamentResult check the state locally, then leave the
 * request to the repository. Init must complete before the getters give anything.
 */
#include "publisher/social/tournament/tournament_manager.h"

#include "framework/config/remote_config.h"
#include "publisher/social/core/request.h"
#include "publisher/social/core/social.h"
#include "publisher/social/tournament/offline_scores.h"
#include "publisher/social/tournament/tournament_repository.h"
#include "publisher/vimbel_core.h"

namespace VimbelSocial {

namespace Repository = TournamentRepository;

namespace {

// A server may name any time; within these bounds sums and differences of times can't overflow.
std::int64_t bounded(std::int64_t unixSeconds) {
    // Two bounded times differ by at most 2^61, well inside the range of 64 bits.
    constexpr std::int64_t Farthest = std::int64_t(1) << 60;
    return std::clamp(unixSeconds, -Farthest, Farthest);
}

// At least one second, or a remote 0 or negative number would let keepFresh fetch without a pause.
// The order of the arguments matters: for NaN the comparison fails and std::max returns the first,
// 1.
float remoteInterval(std::string_view key, float fallback) {
    return std::max(1.f, RemoteConfig::GetInstance().GetFloat(key, fallback));
}

// Scores are thrown away only when a list that can be read shows their run over.
void SyncOfflineScores() {
    const std::optional<TournamentsResponse> known = Repository::storedTournaments();
    if (!known) return;
    for (const RunId run : GetAllOfflineScoreTournaments()) {
        // The whole run must match, not just the tournament. If the list now offers tournament 7
        // with schedule 4, scores kept for schedule 3 are deleted.
        const bool isRunning = std::ranges::any_of(known->tournaments, [&](const TournamentData& data) {
            return data.run() == run && data.tournamentState == TournamentState::Running;
        });
        if (isRunning)
            Repository::SyncOfflineScores(run);
        else
            DeleteOfflineScores(run);
    }
}

// The one holder of the state behind TournamentManager. The list and byId_ point to the same
// objects and must change together, which merge sees to.
class TournamentManagerService : public Singleton<TournamentManagerService> {
public:
    Event<> OnTournamentsUpdated;
    TournamentManager::Tournaments tournaments;
    std::vector<std::shared_ptr<TournamentResult>> results;

    void Init(Callback<> onComplete) {
        fetch(true, [=, this] {
            // Set before onComplete is told, so that the host can use the getters inside it. The
            // check on loop_ keeps a second Init from starting a second routine.
            isInitialized_ = true;
            tell(onComplete);
            if (!loop_) loop_ = publisherCore().start(keepFresh());
        });
    }

    bool checkInitialized() const {
        if (!isInitialized_) VimbelLog::LogError("SocialTournament", "TournamentManager is not initialized.");
        return isInitialized_;
    }

    std::shared_ptr<Tournament> find(int tournamentId) const {
        const auto found = byId_.find(tournamentId);
        return found == byId_.end() ? nullptr : found->second;
    }

    // Adds the time passed since the last answer to the time it named. With 1000 taken at 50.0 on
    // the monotonic clock, a call at 62.7 gives 1012. Changing the device's clock has no
    // influence. Before the first answer this counts the seconds since the game started.
    std::int64_t GetServerTime() const {
        return serverTime_ + std::int64_t(Clock::monotonicSeconds() - serverTimeSince_);
    }

    // Join has already set the flag of its own tournament. This brings the flags of the others in
    // line with the server's list, and subscribers are told only after that.
    void HandleTournamentJoined() {
        Repository::GetMyTournaments([this](const MyTournamentsResponse& mine) {
            const std::vector<RunId> joined = markJoined(mine);
            if (!joined.empty()) Repository::GetBoard(joined.front());
            announceUpdate();
        });
    }

    void HandleTournamentClaimed() {
        Repository::GetMyTournamentResults([this](const MyTournamentResultsResponse& answer) {
            rebuildResults(answer);
            announceUpdate();
        });
    }

private:
    Routine keepFresh() {
        while (true) {
            fetch(false, {});
            // fetch doesn't wait for its answer, so the pause is counted from the request and its
            // length is chosen from what was known before.
            co_await Wait::realSeconds(GetUpdateInterval());
        }
    }

    // With intervals of 30 and 5, a tournament that had 20 seconds left at the last answer makes
    // the next pause 5. With 31 left, or with its end already past, it stays at 30.
    float GetUpdateInterval() const {
        const bool isEndingSoon = std::ranges::any_of(tournaments, [&](const auto& tournament) {
            const std::int64_t remaining = bounded(tournament->EndTime()) - serverTime_;
            return remaining >= 1 && float(remaining) <= checkInterval_;
        });
        return isEndingSoon ? endingSoonInterval_ : checkInterval_;
    }

    void fetch(bool isInitial, Callback<> onComplete) {
        Repository::GetTournaments([=, this](const TournamentsResponse& offered) {
            if (differsFrom(offered.tournaments)) {
                fetchChanges(offered, isInitial, onComplete);
            } else {
                // Nothing changed, so two requests and the event are spared; the server's time is
                // still taken.
                setServerTime(offered.serverTime);
                tell(onComplete);
            }
            // Runs for each answer, changed or not, so scores that are still stored get another
            // try with every fetch. It doesn't wait for fetchChanges, whose requests may still be
            // under way.
            SyncOfflineScores();
        });
    }

    // Nothing is touched until both further answers are there, so the host doesn't see new
    // tournaments with old results. The callbacks capture the offered list by copy, because the
    // reference may be gone by then.
    void fetchChanges(const TournamentsResponse& offered, bool isInitial, Callback<> onComplete) {
        Repository::GetMyTournaments([=, this](const MyTournamentsResponse& mine) {
            Repository::GetMyTournamentResults([=, this](const MyTournamentResultsResponse& achieved) {
                // Must come first: markJoined goes through the merged list and compares whole
                // runs.
                merge(offered);
                for (const RunId run : markJoined(mine)) Repository::GetBoard(run);
                rebuildResults(achieved);
                // The first time, onComplete tells the host instead.
                if (!isInitial) announceUpdate();
                tell(onComplete);
            });
        });
    }

    // Compares ids alone, so a tournament that is offered with a new schedule is not missing.
    TournamentManager::Tournaments missingFrom(const std::vector<TournamentData>& offered) const {
        std::set<int> ids;
        for (const TournamentData& data : offered) ids.insert(data.tournamentID);
        TournamentManager::Tournaments gone = tournaments;
        std::erase_if(gone, [&](const auto& tournament) { return ids.contains(tournament->TournamentId()); });
        return gone;
    }

    // News is an unknown id, a known one with other data, or one that is no longer offered.
    bool differsFrom(const std::vector<TournamentData>& offered) const {
        const auto isNews = [&](const TournamentData& data) {
            const auto known = find(data.tournamentID);
            return !known || known->TournamentData != data;
        };
        return !missingFrom(offered).empty() || std::ranges::any_of(offered, isNews);
    }

    void merge(const TournamentsResponse& offered) {
        // These leave the list, but a host may still hold them; marked as completed, they no
        // longer pass for running.
        for (const auto& gone : missingFrom(offered.tournaments))
            gone->TournamentData.tournamentState = TournamentState::Completed;
        TournamentManager::Tournaments merged;
        for (const TournamentData& data : offered.tournaments) {
            const auto known = find(data.tournamentID);
            Tournament& tournament = *merged.emplace_back(known ? known : std::make_shared<Tournament>(data));
            // A new schedule is a new run that the player has yet to join. This has to happen
            // before the data is overwritten, and markJoined can't be relied on for it, since an
            // empty list changes no flag.
            if (tournament.TournamentData.scheduleID != data.scheduleID) tournament.HasJoined = false;
            tournament.TournamentData = data;
        }
        tournaments = std::move(merged);
        // Rebuilt only now, because find needed the old map during the loop. emplace keeps the
        // first entry when an id comes twice.
        byId_.clear();
        for (const auto& tournament : tournaments) byId_.emplace(tournament->TournamentId(), tournament);
        setServerTime(offered.serverTime);
    }

    // An empty list may be a failure's stand-in, so it changes no flag. Tells the joined runs.
    std::vector<RunId> markJoined(const MyTournamentsResponse& mine) {
        std::vector<RunId> joined;
        if (mine.myTournamentIds.empty()) return joined;
        const std::set<RunId> runs(mine.myTournamentIds.begin(), mine.myTournamentIds.end());
        for (const auto& tournament : tournaments) {
            const RunId run = tournament->TournamentData.run();
            // With a list that isn't empty, this also clears the flag of runs the server doesn't
            // name.
            tournament->HasJoined = runs.contains(run);
            if (tournament->HasJoined) joined.push_back(run);
        }
        return joined;
    }

    // Results are matched by whole run, so several runs of one tournament can stand side by side.
    // Those the answer doesn't name are dropped from the list.
    void rebuildResults(const MyTournamentResultsResponse& answer) {
        std::map<RunId, std::shared_ptr<TournamentResult>> old;
        for (const auto& result : std::exchange(results, {}))
            old.emplace(result->TournamentData.run(), result);
        for (const TournamentData& data : answer.myTournamentResults) {
            // For a new run the map's operator[] inserts a null pointer, which is what leads to a
            // new object in the next line.
            const std::shared_ptr<TournamentResult>& known = old[data.run()];
            results.push_back(known ? known : std::make_shared<TournamentResult>(data));
            results.back()->TournamentData = data;
        }
    }

    // Both values belong together: GetServerTime measures from the second to carry the first
    // forward.
    void setServerTime(std::int64_t time) {
        serverTime_ = bounded(time);
        serverTimeSince_ = Clock::monotonicSeconds();
    }

    void announceUpdate() const { guarded("Social", OnTournamentsUpdated); }

    // Both intervals are read once, when the service is created; a remote value that changes later
    // has no effect on them.
    const float checkInterval_ = remoteInterval("tournament_update_interval", 30);
    const float endingSoonInterval_ = remoteInterval("tournament_ending_soon_update_interval", 5);
    std::map<int, std::shared_ptr<Tournament>> byId_;  // the first of each id
    std::int64_t serverTime_ = 0;
    double serverTimeSince_ = Clock::monotonicSeconds() - Clock::unscaledTime();  // the start of the game
    bool isInitialized_ = false;
    Routine loop_;
};

TournamentManagerService& service() { return TournamentManagerService::Instance(); }

void fetchBoard(RunId run, BoardCallback onResponse) {
    Repository::GetBoard(run, [=](const TournamentBoardResponse& board, Repository::Source) {
        tell(onResponse, board.boardPlayers);
    });
}

// A fresh board holds what the server has counted; only the stored one must be told of the score.
void showScoreOnBoard(RunId run, std::int32_t added, Callback<> whenDone) {
    // The board is taken by value so that the row can be changed. A stored board is written back
    // with the score added to the player's row; on a server board that would count it twice.
    // whenDone is told in either case, also when the player has no row.
    Repository::GetBoard(run, [=](TournamentBoardResponse board, Repository::Source source) {
        const std::string me = Social::Instance().GetPlayer().socialId;
        for (BoardPlayer& row : board.boardPlayers) {
            if (source == Repository::Source::Server || row.socialId != me) continue;
            row.addToScore(added);
            Repository::storeBoard(run, board);
        }
        tell(whenDone);
    });
}

}  // namespace

void TournamentManager::Init(Callback<> onComplete) { service().Init(std::move(onComplete)); }
Event<>& TournamentManager::OnTournamentsUpdated() { return service().OnTournamentsUpdated; }
std::int64_t TournamentManager::GetServerTime() { return service().GetServerTime(); }
void TournamentManager::IsOnline(Callback<bool> onResult) { Repository::TournamentHealthCheck(onResult); }

TournamentManager::Tournaments TournamentManager::GetTournaments() {
    // Before Init has completed, this logs an error and gives an empty list. Afterwards the list
    // is a copy, but its tournaments are the shared ones.
    return service().checkInitialized() ? service().tournaments : Tournaments();
}

std::shared_ptr<Tournament> TournamentManager::GetTournamentById(int tournamentId) {
    return service().checkInitialized() ? service().find(tournamentId) : nullptr;
}

std::shared_ptr<TournamentResult> TournamentManager::GetTournamentResultById(int tournamentId) {
    if (!service().checkInitialized()) return nullptr;
    std::shared_ptr<TournamentResult> latest;
    for (const auto& result : service().results) {
        if (result->TournamentId() != tournamentId) continue;
        // One tournament may have results from several schedules; the highest wins, so schedule 4
        // is taken over 3.
        if (!latest || result->TournamentData.scheduleID > latest->TournamentData.scheduleID) latest = result;
    }
    return latest;
}

// Counts to the start while pending and to the end while running; any other state gives 0. With
// the end at 1100 and server time at 1040 that is 60, and at 1200 it is 0 rather than -100,
// although the state still says running until the next fetch.
std::int64_t Tournament::GetRemainingSeconds() const {
    if (TournamentData.tournamentState != TournamentState::Pending && !IsRunning()) return 0;
    return std::max<std::int64_t>(0,
                                  bounded(IsRunning() ? EndTime() : StartTime()) - service().GetServerTime());
}

void Tournament::Join(BoardCallback onResponse, ErrorCallback onError, int segmentId) {
    if (!IsRunning()) return tell(onError, "Tournament is not in a running state.");
    // self keeps the tournament alive until the answer comes, even if a refresh drops it from the
    // list. The flag is set here and not left to HandleTournamentJoined, whose list may be empty
    // and then changes nothing.
    const auto joined = [=, self = shared_from_this()](const TournamentBoardResponse& board) {
        self->HasJoined = true;
        service().HandleTournamentJoined();
        tell(onResponse, board.boardPlayers);
    };
    Repository::JoinTournament(TournamentData.run(), segmentId, joined, onError);
}

void Tournament::AddScore(std::int32_t score, Callback<> onResponse, ErrorCallback onError) const {
    const RunId run = TournamentData.run();
    if (!HasJoined || !IsRunning()) {
        tell(onError, "Cannot add score to this tournament.");
        // A run that can't take scores now won't be given the stored ones either, so they go as
        // well. AddMatch refuses under the same condition but leaves them alone.
        return DeleteOfflineScores(run);
    }
    Repository::AddScore(
        run, score, [=](std::int32_t added) { showScoreOnBoard(run, added, onResponse); }, onError);
}

void Tournament::AddMatch(const std::vector<ScoreUpdate>& scoreUpdates, Callback<> onResponse,
                          ErrorCallback onError) const {
    if (!HasJoined || !IsRunning()) return tell(onError, "Cannot add match to this tournament.");
    Repository::AddMatch(TournamentData.run(), scoreUpdates, onResponse, onError);
}

void Tournament::ListMatches(Callback<const TournamentMatches&> onResponse, ErrorCallback onError) const {
    Repository::ListMatches(TournamentData.run(), onResponse, onError);
}

void Tournament::GetBoard(BoardCallback onResponse) const { fetchBoard(TournamentData.run(), onResponse); }
void TournamentResult::GetBoard(BoardCallback onResponse) const {
    fetchBoard(TournamentData.run(), onResponse);
}

// onResponse comes first; the results are then fetched again, and OnTournamentsUpdated follows
// once they are there. A host that shows results should read them on that event.
void TournamentResult::Claim(Callback<> onResponse, ErrorCallback onError) const {
    if (TournamentData.tournamentState != TournamentState::Completed)
        return tell(onError, "Tournament is not completed.");
    const auto claimed = [=] {
        tell(onResponse);
        service().HandleTournamentClaimed();
    };
    Repository::ClaimTournament(TournamentData.run(), claimed, onError);
}

}  // namespace VimbelSocial
