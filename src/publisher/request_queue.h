// Reports on their way to the publisher. They outlast refusals, a missing network and the end of the game.
//
// A new report goes out with the next step. One that fails waits 2, 4, 8, 16, 32 and 1 seconds between its
// tries, and then begins with 2 again. New ones are held back while too many wait for another try, so there
// is always room for what comes back. All that no server is known to have taken lies in a file, which is
// written soon after a report has come or gone, and read once, by the next run. After hours without a server
// the queue is full, and takes nothing but the player's decisions.
//
// What a server has taken since that file was written is noted in another one, as soon as it answers: a game
// that is away hears no answers, and may be killed there.
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/core/fields.h"
#include "engine/net/http.h"

struct VimbelRequest : Record {
    std::string url, data;
    std::int32_t tryCount = 0;
    std::int64_t lastTryTS = 0;  // milliseconds since 1970
    bool isOffline = false;      // the last try found no network
    std::int32_t statusCode = 0;
    FIELDS(Record, url, data, tryCount, lastTryTS, isOffline, statusCode)

    // As it stands in the file. Thousands may wait and none changes meanwhile, so it is written only once.
    const std::string& stored();

private:
    std::string stored_;
};

enum class ReportKind { Measurement, Decision };

class RequestQueue {
public:
    static constexpr std::string_view File = "VIMBEL_DATA_QUEUE_", TakenFile = "VIMBEL_DATA_TAKEN_";
    static constexpr std::size_t MostKept = 3000;

    RequestQueue();

    // A report to nowhere is dropped.
    void add(std::string url, std::string data, ReportKind kind = ReportKind::Measurement);

    // Sends what is due: ten failed ones every three seconds, or without batches as many as may be under way.
    void step();
    // Sends as much as it can at once, and saves all: the game may not come back.
    void flush();
    // Takes back what is under way and saves it, at the very end.
    void end();

    std::size_t size() const { return waiting_.size() + failed_.size() + poster_.underWay(); }

    std::int64_t sessionId = 0;  // of the running session, for the envelopes
    bool usesBatches = true;
    bool waitsForNetwork = false;
    bool isServerIll = false;  // batches rest until it is well

private:
    void load();
    void save();
    void post(VimbelRequest request);
    void postNew(std::size_t mostUnderWay);
    void retry();
    void takeBack(const HttpRequest& sent, const HttpAnswer& answer);

    std::deque<VimbelRequest> waiting_;
    std::vector<VimbelRequest> failed_;
    HttpPoster poster_;
    double nextBatch_ = 0, nextSave_ = 0;
    std::size_t savedCount_ = 0;
    bool hasUnsaved_ = false;
};
