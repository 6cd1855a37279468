#include "publisher/request_queue.h"

#include "engine/files.h"
#include "engine/phone.h"
#include "publisher/signed_call.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"

static constexpr std::size_t MostFailed = 250, MostUnderWay = 8, BatchSize = 10;
static constexpr double BatchSeconds = 3, SaveSeconds = 5;
static constexpr double TransferSeconds = 30;

static bool isDue(const VimbelRequest& request) {
    return timestamp() - request.lastTryTS > (1000LL << (request.tryCount % 6));
}

// A record that the server can't make sense of won't get better by waiting.
static bool isSenseless(int status) { return status == 400 || status == 413 || status == 422; }

static VimbelRequest asReport(const HttpRequest& sent) {
    VimbelData envelope;
    read(envelope, Json::parse(*sent.body));
    VimbelRequest request;
    request.url = sent.url;
    request.data = std::move(envelope.data);
    request.tryCount = sent.attempt;
    request.isOffline = envelope.is_offline;
    return request;
}

RequestQueue::RequestQueue()
    : poster_([this](const HttpRequest& sent, const HttpAnswer& answer) { takeBack(sent, answer); }) {
    load();
}

void RequestQueue::add(std::string url, std::string data) {
    if (url.empty()) return;
    VimbelRequest& request = waiting_.emplace_back();
    request.url = std::move(url);
    request.data = std::move(data);
    isChanged_ = true;
}

void RequestQueue::step() {
    if (!waitsForNetwork || Phone::network() != PhoneNetwork::None) {
        retry();
        if (failed_.size() < MostFailed) postNew(MostUnderWay);
    }
    if (isChanged_ && Clock::monotonicSeconds() >= nextSave_) save();
}

void RequestQueue::flush() {
    retry();
    postNew(MostFailed);
    save();
}

void RequestQueue::end() {
    std::vector<VimbelRequest> all;
    for (const HttpRequest& sent : poster_.takeUnfinished()) all.push_back(asReport(sent));
    failed_.insert(failed_.begin(), all.begin(), all.end());
    save();
}

void RequestQueue::postNew(std::size_t mostUnderWay) {
    while (!waiting_.empty() && poster_.underWay() < mostUnderWay) {
        VimbelRequest request = std::move(waiting_.front());
        waiting_.pop_front();
        post(std::move(request));
    }
}

// The newest first, as far as a batch reaches.
void RequestQueue::retry() {
    if (failed_.empty() || (usesBatches && (isServerIll || Clock::time() < nextBatch_))) return;
    nextBatch_ = Clock::time() + BatchSeconds;
    const std::size_t count = usesBatches ? std::min(failed_.size(), BatchSize) : failed_.size();
    const std::size_t end = failed_.size() - count;
    for (std::size_t i = failed_.size(); i-- > end;) {
        if (!isDue(failed_[i])) continue;
        VimbelRequest request = std::move(failed_[i]);
        failed_.erase(failed_.begin() + std::ptrdiff_t(i));
        post(std::move(request));
    }
}

void RequestQueue::post(VimbelRequest request) {
    VimbelLog::Log("POST WITH F&F", format("{0} - {1} -> {2}", request.tryCount,
                                           timestamp() - request.lastTryTS, request.url));
    VimbelData envelope;
    envelope.data = std::move(request.data);
    envelope.current_session_id = sessionId;
    envelope.is_offline = request.isOffline;
    envelope.is_fail = request.statusCode > 0;
    HttpRequest sent = signedRequest(std::move(request.url), write(envelope).text());
    sent.timeout = TransferSeconds;
    sent.attempt = request.tryCount + 1;
    poster_.post(std::move(sent));
    isChanged_ = true;
}

void RequestQueue::takeBack(const HttpRequest& sent, const HttpAnswer& answer) {
    isChanged_ = true;
    if (isSenseless(answer.status)) {
        VimbelLog::LogError("POST WITH F&F",
                            format("{0} refuses a report for good: {1}", sent.url, answer.status));
        return;
    }
    VimbelRequest request = asReport(sent);
    request.lastTryTS = timestamp();
    request.isOffline = Phone::network() == PhoneNetwork::None;
    request.statusCode = answer.status;
    failed_.push_back(std::move(request));
}

void RequestQueue::save() {
    Json::List all;
    for (const VimbelRequest& request : failed_) all.push_back(write(request));
    for (const HttpRequest& sent : poster_.unfinished()) all.push_back(write(asReport(sent)));
    for (const VimbelRequest& request : waiting_) all.push_back(write(request));
    if (!Files::write(File, Json::object({{"queue", Json(std::move(all))}}).text()))
        VimbelLog::LogError("APP STATE", "The queue of reports can't be saved");
    isChanged_ = poster_.underWay() > 0;  // what is taken meanwhile must leave the file
    nextSave_ = Clock::monotonicSeconds() + SaveSeconds;
}

// One damaged report costs no other.
void RequestQueue::load() {
    const std::string text = Files::read(File).value_or("");
    if (text.empty()) return;
    try {
        const Json document = Json::parse(text);
        for (const Json& each : document["queue"].items()) {
            guarded("RequestQueue", [&] {
                VimbelRequest request;
                read(request, each);
                request.tryCount = 0;
                if (!request.url.empty()) failed_.push_back(std::move(request));
            });
        }
    } catch (const JsonError& fault) {
        VimbelLog::LogError("APP STATE", std::string("Failed to deserialize queue data: ") + fault.what());
    }
}
