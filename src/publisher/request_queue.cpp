/*
 * Keeps reports until a server takes them, across runs of the game. add() puts one into waiting_,
 * step() and flush() pass it through post() to poster_, and one that comes back lands in failed_,
 * from which retry() sends it again. While under way it exists only inside its HttpRequest, and
 * asReport() unpacks it when it fails or has to be saved. save() writes all three groups to one
 * file, which load() reads in the constructor. savingLock orders save() and noteTaken(), which
 * share the taken file.
 */
#include "publisher/request_queue.h"

#include <fstream>
#include <mutex>
#include <set>
#include <sstream>

#include "engine/base/codec.h"
#include "engine/base/files.h"
#include "engine/platform/phone.h"
#include "publisher/signed_call.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"

static constexpr std::size_t MostFailed = 250, BatchSize = 10, UsualReportBytes = 2500;
// Each that is under way holds one of the few files that the game may have open.
static constexpr std::size_t UsuallyUnderWay = 8, MostUnderWay = 250;
static constexpr double BatchSeconds = 3;
// With 3000 reports the next save waits 5 + 0.02 * 3000 = 65 seconds.
static constexpr double SaveSeconds = 5, SaveSecondsEach = 0.02;  // a long file costs a frame
static constexpr double TransferSeconds = 30;

// A try that lies ahead was made while the clock was wrong.
static bool isDue(const VimbelRequest& request) {
    // The remainder keeps the shift between 0 and 5: a tryCount of 5 gives 1000 << 5 = 32000
    // milliseconds, and 6 gives 1000 again. A report never tried has a lastTryTS of 0 and is due
    // at once.
    const std::int64_t waited = timestamp() - request.lastTryTS;
    return waited < 0 || waited > (1000LL << (request.tryCount % 6));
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

// --- what was taken since the queue was saved ---

static std::mutex savingLock;

// Built from url and data alone, since counts and times change between tries: the mark of a sent
// report must equal that of its copy in the file.
static std::string markOf(const VimbelRequest& request) { return toHex(sha256(request.url + request.data)); }

// On the thread that heard the answer.
static void noteTaken(const HttpRequest& sent) {
    const std::string mark = markOf(asReport(sent)) + '\n';
    const std::scoped_lock guard(savingLock);
    std::ofstream(Files::path(RequestQueue::TakenFile), std::ios::app) << mark;
}

static std::set<std::string> takenMarks() {
    std::istringstream marks(Files::read(RequestQueue::TakenFile).value_or(""));
    return {std::istream_iterator<std::string>(marks), {}};
}

const std::string& VimbelRequest::stored() {
    if (stored_.empty()) stored_ = write(*this).text();
    return stored_;
}

RequestQueue::RequestQueue()
    : poster_([this](const HttpRequest& sent, const HttpAnswer& answer) { takeBack(sent, answer); },
              noteTaken) {
    load();
}

void RequestQueue::add(std::string url, std::string data, ReportKind kind) {
    if (url.empty()) return;
    if (size() >= MostKept && kind != ReportKind::Decision)
        return VimbelLog::Log("POST WITH F&F", format("Failed Queue size -> {0}", size()));
    VimbelRequest& request = waiting_.emplace_back();
    request.url = std::move(url);
    request.data = std::move(data);
    hasUnsaved_ = true;
    // Lets the next step() save without waiting out the pause.
    if (kind == ReportKind::Decision) nextSave_ = 0;
}

void RequestQueue::step() {
    if (!waitsForNetwork || Phone::network() != PhoneNetwork::None) {
        retry();
        if (failed_.size() < MostFailed) postNew(UsuallyUnderWay);
    }
    const bool isChanged = hasUnsaved_ || size() != savedCount_;
    if (isChanged && Clock::monotonicSeconds() >= nextSave_) save();
}

void RequestQueue::flush() {
    // The batch rules still bind retry() here, but postNew() now runs whatever the network and the
    // number of failed ones.
    retry();
    postNew(MostUnderWay);
    save();
}

void RequestQueue::end() {
    // asReport() leaves lastTryTS at 0, so these are due at once in the next run.
    for (const HttpRequest& sent : poster_.takeUnfinished()) failed_.push_back(asReport(sent));
    save();
}

void RequestQueue::postNew(std::size_t mostUnderWay) {
    while (!waiting_.empty() && poster_.underWay() < mostUnderWay) {
        VimbelRequest request = std::move(waiting_.front());
        waiting_.pop_front();
        post(std::move(request));
    }
}

// The newest first. Those that aren't due take no place in a batch, so they can't hold up the older ones.
void RequestQueue::retry() {
    if (failed_.empty() || (usesBatches && (isServerIll || Clock::time() < nextBatch_))) return;
    nextBatch_ = Clock::time() + BatchSeconds;
    // The min() keeps the unsigned difference from wrapping if more than 250 are under way.
    std::size_t room = usesBatches ? BatchSize : MostUnderWay - std::min(MostUnderWay, poster_.underWay());
    // Going down from the end, erase() shifts only entries that have been looked at already.
    for (std::size_t i = failed_.size(); i-- > 0 && room > 0;) {
        if (!isDue(failed_[i])) continue;
        VimbelRequest request = std::move(failed_[i]);
        failed_.erase(failed_.begin() + std::ptrdiff_t(i));
        post(std::move(request));
        --room;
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
}

void RequestQueue::takeBack(const HttpRequest& sent, const HttpAnswer& answer) {
    // Returning without a push drops the report. The smaller size() is then enough to make step()
    // save.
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
    // Held from the listing of the reports to the removal of the taken file. A mark that arrives
    // meanwhile waits and goes into a fresh file, so it isn't deleted along with the older ones.
    const std::scoped_lock guard(savingLock);
    std::string text = R"({"queue":[)";
    text.reserve(size() * UsualReportBytes);
    const auto append = [&](const std::string& report) {
        text.append(text.ends_with('[') ? "" : ",").append(report);
    };
    for (VimbelRequest& request : failed_) append(request.stored());
    for (const HttpRequest& sent : poster_.unfinished()) append(asReport(sent).stored());
    for (VimbelRequest& request : waiting_) append(request.stored());
    // A failed write keeps the taken file, because its marks belong to the last queue that was
    // saved, and hasUnsaved_ makes step() try again after the usual pause.
    hasUnsaved_ = !Files::write(File, text.append("]}"));
    if (hasUnsaved_)
        VimbelLog::LogError("APP STATE", "The queue of reports can't be saved");
    else
        Files::remove(TakenFile);
    savedCount_ = size();
    nextSave_ = Clock::monotonicSeconds() + SaveSeconds + SaveSecondsEach * double(size());
}

// One damaged report costs no other.
void RequestQueue::load() {
    const std::string text = Files::read(File).value_or("");
    if (text.empty()) return;
    // Neither file is removed here. The marks must stay until save() has written a queue without
    // the taken reports, or a game killed before that would send them again.
    const std::set<std::string> taken = takenMarks();
    try {
        const Json document = Json::parse(text);
        for (const Json& each : document["queue"].items()) {
            guarded("RequestQueue", [&] {
                VimbelRequest request;
                read(request, each);
                // The waits start afresh: with 0 the report is due one second after its last try.
                request.tryCount = 0;
                if (request.url.empty() || taken.contains(markOf(request))) return;
                failed_.push_back(std::move(request));
            });
        }
    } catch (const JsonError& fault) {
        VimbelLog::LogError("APP STATE", std::string("Failed to deserialize queue data: ") + fault.what());
    }
}
