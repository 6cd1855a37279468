/*
 * Joins the player's own row with the server's board, so that a score changed here shows in the
 * cached lists. Init fetches the row first and then the first board, which completes the start;
 * SetScore and AddScore refuse until the row is there. GetLeaderboard takes the board from the
 * cache, renews the row, places it in both lists and sorts them before the caller sees them.
 */
#include "publisher/social/leaderboard/leaderboard.h"

#include "framework/config/remote_config.h"
#include "publisher/social/core/request.h"
#include "publisher/social/core/social.h"

namespace VimbelSocial {

static constexpr std::string_view Filter = "Leaderboard";
static const std::string NoRow = "Board player not initialized!";

static void refuse(const ErrorCallback& onError, const std::string& why) {
    tell(onError, why);
    VimbelLog::LogError(Filter, why);
}

template <class T>
static void fetch(const Endpoint& endpoint, int id, Callback<const std::shared_ptr<T>&> onData,
                  ErrorCallback onError) {
    post<T>({endpoint, Unhurried, {{"leaderboard_id", id}}}, [=](const Reply<T>& reply) {
        if (!reply.isSuccess()) return tell(onError, reply.error);
        // Here a success without data is a failure, so onData may use its pointer untested.
        if (reply.status != 200 || !reply.data) return tell(onError, "The answer holds no data");
        onData(std::make_shared<T>(*reply.data));
    });
}

static SocialRequest scoreRequest(int id, const char* operation, int score) {
    return {PlayerScoreEp,
            Unhurried,
            {{"leaderboard_id", id}, {"score", score}, {"operation", operation}},
            toText(id)};
}

void Leaderboard::Init(Callback<> onResponse, ErrorCallback onError) {
    // The flag is set when the first board arrives, so a failed start can be repeated. A call
    // after a finished one is only logged.
    if (isInitialized_) return VimbelLog::LogError(Filter, "Multiple init requested");
    // Keeps the leaderboard alive until the row arrives. shared_from_this needs a std::shared_ptr
    // that already owns the object.
    const auto withRow = [=, self = shared_from_this()](const std::shared_ptr<BoardPlayer>& row) {
        self->row_ = row;
        self->fetchFirstBoard(onResponse, onError);
    };
    fetch<BoardPlayer>(UserEp, id_, withRow, onError);
}

// Callbacks that wait in the cache hold the leaderboard weakly: it holds the cache.
void Leaderboard::fetchFirstBoard(Callback<> onResponse, ErrorCallback onError) {
    // The loader copies the id and doesn't capture the leaderboard, so the cache holds no
    // reference back to its owner.
    cache_ = std::make_shared<GenericCachingSystem<LeaderboardContainer>>(
        [id = id_](auto onBoard, auto onFailure) {
            fetch<LeaderboardContainer>(BoardEp, id, onBoard, onFailure);
        },
        RemoteConfig::GetInstance().GetInt("social_lb_caching_interval_seconds", 30));

    // After a failure a later board still completes the start, but Init has had its answer.
    const auto hasFailed = std::make_shared<bool>(false);
    // Each callback has its own copy of its captures, so the flag sits behind a pointer for one to
    // see what the other wrote.
    cache_->GetData(
        [=, weak = weak_from_this()](const Board& board) {
            const auto self = weak.lock();
            if (!self) return;
            VimbelLog::Log(Filter, "Global Leaderboard cached");
            self->nextUnixSeconds_ = board->global.next;
            self->isInitialized_ = true;
            if (!*hasFailed) tell(onResponse);
        },
        [=](const std::string& error) {
            *hasFailed = true;
            VimbelLog::LogError(Filter, error);
            VimbelLog::LogError("LeaderboardCache", error);
            tell(onError, error);
        });
}

void Leaderboard::GetLeaderboard(Callback<const Board&> onResponse, ErrorCallback onError) {
    // The cache is made only after the row has come, so past this test row_ is set.
    if (!cache_) return refuse(onError, "Leaderboard caching system is not initialized.");
    const auto deliver = [=, weak = weak_from_this()](const Board& board) {
        const auto self = weak.lock();
        if (!self) return;
        self->nextUnixSeconds_ = board->global.next;
        self->renewRow();
        self->placeRow(board->global);
        self->placeRow(board->local);
        tell(onResponse, board);
    };
    cache_->GetData(deliver, onError);
}

// While the client knows no player, the row stays as the server named it.
bool Leaderboard::renewRow() {
    const Player player = Social::Instance().GetPlayer();
    if (!isInitialized_)
        VimbelLog::LogError(Filter, "Leaderboard not initialized!");
    else if (!player.socialId.empty())
        row_->FillBaseData(player);
    // Also true when no player was known and the row was left alone: the answer is about the
    // start, not about the renewal.
    return isInitialized_;
}

// A player whom the server didn't list stays out, unless the list is empty.
void Leaderboard::placeRow(LeaderboardRecords& list) const {
    auto& rows = list.records;
    if (rows.empty()) rows.push_back(row_);
    // Compares ids and not pointers, since a freshly fetched list holds the server's own object
    // for the player.
    const auto own = std::ranges::find(rows, row_->socialId, [](const auto& row) { return row->socialId; });
    // The shared row goes in only if its score reaches the last one listed. Against 90, 70, 50 a
    // score of 60 replaces the server's entry, while 40 leaves it as it came.
    if (own != rows.end() && rows.back()->score <= row_->score) *own = row_;
    // Stable, so that rows with equal scores keep their order.
    std::ranges::stable_sort(rows, [](const auto& a, const auto& b) { return a->score > b->score; });
}

void Leaderboard::SetScore(std::int32_t score, Callback<const BoardPlayer&> onResponse,
                           ErrorCallback onError) {
    if (!row_) return refuse(onError, NoRow);
    if (nextUnixSeconds_ != 0) return refuse(onError, "Can not set score to scheduled tournament!");
    row_->score = score;
    // Captures the row and not the leaderboard, so the answer can come after the leaderboard is
    // gone. The caller gets a copy of the row as it stands by then.
    post<Unread>(scoreRequest(id_, "set", score), [=, row = row_](const Transfer& transfer) {
        if (!transfer.isSuccess()) return tell(onError, transfer.error);
        tell(onResponse, BoardPlayer(*row));
    });
}

void Leaderboard::AddScore(std::int32_t scoreToAdd, Callback<const BoardPlayer&> onResponse,
                           ErrorCallback onError) {
    if (!row_) return refuse(onError, NoRow);
    row_->addToScore(scoreToAdd);
    post<BoardPlayer>(scoreRequest(id_, "incr", scoreToAdd),
                      [=, row = row_](const Reply<BoardPlayer>& reply) {
                          if (!reply.isSuccess()) return tell(onError, reply.error);
                          tell(onResponse, BoardPlayer(*row));
                          // The caller has already heard the sum made here; the server's total
                          // counts from now on. If 100 plus 10 was told as 110 and the server says
                          // 125, the row goes on with 125.
                          if (reply.status == 200 && reply.data) row->score = reply.data->score;
                      });
}

std::optional<BoardPlayer> Leaderboard::GetBoardPlayer() {
    if (!renewRow()) return std::nullopt;
    // The start completes only after the row has come, so row_ is set. Being a copy, the result
    // doesn't follow later scores.
    return *row_;
}

}  // namespace VimbelSocial
