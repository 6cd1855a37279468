/*
 * Carries requests through libcurl on one thread and brings the answers back to the main thread.
 * begin() wraps a request in a shared HttpExchange and queues it with the Talker, whose loop makes
 * a Transfer of it, lets curl's multi handle drive it and has end() fill in the answer. finish()
 * then marks the exchange as over and posts tell() to the Inbox, which runs the callback. HttpCall
 * holds one exchange and HttpPoster a list; both give up through abandonExchange(), which sets a
 * flag and leaves the removal to the thread.
 */
#include "engine/net/http.h"

#include <curl/curl.h>
#include <strings.h>

#include <algorithm>
#include <atomic>
#include <mutex>
#include <stdexcept>
#include <thread>

#include "engine/base/inbox.h"

// The common length decides first; if it is equal, the shorter text comes first, so "accept"
// stands before "Accept-Encoding".
bool IgnoreCase::operator()(std::string_view a, std::string_view b) const {
    const int order = strncasecmp(a.data(), b.data(), std::min(a.size(), b.size()));
    return order != 0 ? order < 0 : a.size() < b.size();
}

// One request and its answer, as both threads see them: the request stays as it was when the talking began,
// the answer is whole when `isOver` is set, and the rest is the main thread's.
struct HttpExchange {
    HttpRequest request;
    HttpAnswer answer = {};
    std::atomic<bool> isOver = false;
    std::atomic<bool> isAbandoned = false;

    HttpPoster::WhenTaken whenTaken = nullptr;

    HttpCall::WhenDone whenDone = {};
    // isDone() goes by this and not by isOver, so the answer shows only once tell() has run on the
    // main thread.
    bool isTold = false;
};

namespace {

using Exchange = std::shared_ptr<HttpExchange>;

// Main thread. The callback may let go of the call that it belongs to.
void tell(const Exchange& exchange) {
    // The message may already lie in the Inbox when the call is abandoned.
    if (exchange->isAbandoned) return;
    exchange->isTold = true;
    // Moved out first, because a callback that abandons its own call empties whenDone while it
    // still runs.
    if (const auto whenDone = std::move(exchange->whenDone)) whenDone(exchange->answer);
}

// The answer must be complete before this is called: once isOver is set, the main thread may read
// it.
void finish(const Exchange& exchange) {
    exchange->isOver = true;
    if (exchange->whenTaken && exchange->answer.isSuccess()) exchange->whenTaken(exchange->request);
    Inbox::post([exchange] { tell(exchange); });
}

// "https://api.example.com:8080" of "https://api.example.com:8080/v3/open".
std::string serverOf(std::string_view url) {
    // In the example "//" is at 6, so the search starts at 8 and stops at the slash at 28. Without
    // "//" it starts at the end and the whole text stays. Scheme and port are part of the result,
    // so http and https on one host count as two servers.
    std::string server(url.substr(0, url.find_first_of("/?#", std::min(url.find("//"), url.size() - 2) + 2)));
    for (char& c : server) c = char(std::tolower(static_cast<unsigned char>(c)));
    return server;
}

// One transfer of the library, from its beginning to its end.
class Transfer {
public:
    // Curl keeps pointers to this object and to the exchange, so a Transfer must stay where it was
    // made.
    explicit Transfer(Exchange exchange) : exchange_(std::move(exchange)), curl_(curl_easy_init()) {
        if (!curl_) throw std::bad_alloc();
        const HttpRequest& request = exchange_->request;
        curl_easy_setopt(curl_, CURLOPT_URL, request.url.c_str());
        curl_easy_setopt(curl_, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(curl_, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(curl_, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(curl_, CURLOPT_MAXREDIRS, 30L);
        // Otherwise the library may use signals for its time limits, which doesn't go together
        // with threads.
        curl_easy_setopt(curl_, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(curl_, CURLOPT_TIMEOUT_MS, long(std::max(0.0, request.timeout) * 1000));
        // What announces itself as too large isn't even begun.
        curl_easy_setopt(curl_, CURLOPT_MAXFILESIZE_LARGE, curl_off_t(request.largestBody));
        curl_easy_setopt(curl_, CURLOPT_ACCEPT_ENCODING, "");  // whatever the library can unpack
        curl_easy_setopt(curl_, CURLOPT_ERRORBUFFER, error_);
        curl_easy_setopt(curl_, CURLOPT_PRIVATE, this);
        curl_easy_setopt(curl_, CURLOPT_WRITEDATA, exchange_.get());
        curl_easy_setopt(curl_, CURLOPT_WRITEFUNCTION, &Transfer::takeBody);
        curl_easy_setopt(curl_, CURLOPT_HEADERDATA, &exchange_->answer);
        curl_easy_setopt(curl_, CURLOPT_HEADERFUNCTION, &Transfer::takeHeader);
        if (request.body) {
            curl_easy_setopt(curl_, CURLOPT_PREREQDATA, this);
            curl_easy_setopt(curl_, CURLOPT_PREREQFUNCTION, &Transfer::staysWithItsServer);
        }
        setVerbAndBody(request);
        setHeaders(request);
    }
    Transfer(const Transfer&) = delete;
    ~Transfer() {
        curl_easy_cleanup(curl_);
        curl_slist_free_all(headers_);
    }

    CURL* curl() const { return curl_; }
    bool isAbandoned() const { return exchange_->isAbandoned; }

    void end(CURLcode result) {
        HttpAnswer& answer = exchange_->answer;
        long status = 0;
        curl_easy_getinfo(curl_, CURLINFO_RESPONSE_CODE, &status);
        answer.status = int(status);
        // A piece that takeBody() turns down arrives here as CURLE_WRITE_ERROR. The result counts
        // before the status: a transfer that breaks off after the header can have status 200 and
        // still be NoConnection.
        if (result == CURLE_BAD_CONTENT_ENCODING || result == CURLE_WRITE_ERROR ||
            result == CURLE_FILESIZE_EXCEEDED)
            answer.outcome = HttpOutcome::UnreadableData;
        else if (result != CURLE_OK)
            answer.outcome = HttpOutcome::NoConnection;
        else
            answer.outcome = status >= 400 ? HttpOutcome::Refused : HttpOutcome::Success;
        // Half a body is dropped, while a refusal such as a 404 keeps the body that came with it.
        if (result != CURLE_OK) answer.body = {};
        if (answer.outcome == HttpOutcome::Refused)
            answer.error = "HTTP status " + std::to_string(status);
        else if (result != CURLE_OK)
            answer.error = *error_ ? error_ : curl_easy_strerror(result);
        finish(exchange_);
    }

private:
    void setVerbAndBody(const HttpRequest& request) {
        const bool isPost = request.verb == "POST";
        // Any verb with a body, PUT for example, goes the way of a POST and gets its own name
        // below. A POST without a body sends one of length 0.
        if (isPost || request.body) {
            curl_easy_setopt(curl_, CURLOPT_POST, 1L);
            curl_easy_setopt(curl_, CURLOPT_POSTFIELDSIZE_LARGE,
                             curl_off_t(request.body ? request.body->size() : 0));
            // The library doesn't copy these bytes; they stay in place because exchange_ keeps the
            // request alive.
            curl_easy_setopt(curl_, CURLOPT_POSTFIELDS, request.body ? request.body->data() : "");
        } else if (request.verb == "HEAD") {
            curl_easy_setopt(curl_, CURLOPT_NOBODY, 1L);
        }
        // A custom verb survives redirections, whereas the library's own POST becomes a GET after
        // a 301, 302 or 303.
        if (!isPost) curl_easy_setopt(curl_, CURLOPT_CUSTOMREQUEST, request.verb.c_str());
    }

    // The library adds headers of its own to a body; none goes out that the caller didn't name.
    void setHeaders(const HttpRequest& request) {
        const auto isType = [](const auto& header) {
            return strcasecmp(header.first.c_str(), "Content-Type") == 0;
        };
        // A name with a colon and nothing behind it tells the library to leave that header out.
        add("Expect:");
        if (std::none_of(request.headers.begin(), request.headers.end(), isType)) add("Content-Type:");
        // For the same reason an empty value needs the form "X-Name;", which sends the header
        // without a value.
        for (const auto& [name, value] : request.headers)
            add(value.empty() ? name + ";" : name + ": " + value);
        curl_easy_setopt(curl_, CURLOPT_HTTPHEADER, headers_);
    }
    void add(const std::string& line) { headers_ = curl_slist_append(headers_, line.c_str()); }

    // Asked before each request goes out, the first one too.
    static int staysWithItsServer(void* self, char*, char*, int, int) {
        const auto* transfer = static_cast<Transfer*>(self);
        const char* next = nullptr;
        curl_easy_getinfo(transfer->curl_, CURLINFO_EFFECTIVE_URL, &next);
        long redirections = 0;
        curl_easy_getinfo(transfer->curl_, CURLINFO_REDIRECT_COUNT, &redirections);
        // An abort here ends the transfer before the body goes out, and end() reports it as
        // NoConnection.
        const bool stays = redirections == 0 || serverOf(next) == serverOf(transfer->exchange_->request.url);
        return stays ? CURL_PREREQFUNC_OK : CURL_PREREQFUNC_ABORT;
    }

    static std::size_t takeBody(char* data, std::size_t, std::size_t size, void* target) {
        HttpExchange& exchange = *static_cast<HttpExchange*>(target);
        std::string& body = exchange.answer.body;
        // Counts unpacked bytes, which the announced size says nothing about. With the limit of
        // 8388608, a piece of 1000 bytes after 8388000 is turned down; returning 0 makes curl
        // break off.
        if (body.size() + size > exchange.request.largestBody) return 0;
        body.append(data, size);
        return size;
    }

    static std::size_t takeHeader(char* data, std::size_t, std::size_t size, void* target) {
        auto& headers = static_cast<HttpAnswer*>(target)->headers;
        std::string_view line(data, size);
        if (line.starts_with("HTTP/")) headers.clear();  // after a redirection another answer begins
        const std::size_t colon = line.find(':');
        if (colon == line.npos) return size;
        std::string_view value = line.substr(colon + 1);
        value.remove_prefix(std::min(value.find_first_not_of(" \t"), value.size()));
        // " text/html\r\n" ends up as "text/html". If nothing but blanks is left, npos + 1 wraps
        // to 0 and the value is empty.
        value = value.substr(0, value.find_last_not_of(" \t\r\n") + 1);
        std::string& known = headers[std::string(line.substr(0, colon))];
        // A repeated header is joined in order of arrival: "a" and then "b" give "a, b", whatever
        // the case of the names.
        known += known.empty() ? std::string(value) : ", " + std::string(value);
        return size;
    }

    Exchange exchange_;
    CURL* curl_;
    curl_slist* headers_ = nullptr;
    char error_[CURL_ERROR_SIZE] = "";
};

// The thread that does the talking. It begins with the first request and ends with the program.
class Talker {
public:
    Talker() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi_ = curl_multi_init();
        thread_ = std::thread([this] { run(); });
    }
    ~Talker() {
        // Set before the wake-up, so the loop sees it when the poll returns. The join comes before
        // the cleanup because run() still takes its handles off multi_.
        isEnding_ = true;
        wake();
        thread_.join();
        curl_multi_cleanup(multi_);
    }

    void begin(Exchange exchange) {
        {
            const std::scoped_lock guard(lock_);
            fresh_.push_back(std::move(exchange));
        }
        wake();
    }
    // Curl allows this call from other threads. If no poll is waiting, the next one returns at
    // once, so no wake-up is lost.
    void wake() { curl_multi_wakeup(multi_); }

private:
    void run() {
        while (!isEnding_) {
            takeFresh();
            // Comes after takeFresh() and before the transfers move on, so a request abandoned
            // while still queued never goes out.
            dropAbandoned();
            int running = 0;
            curl_multi_perform(multi_, &running);
            endFinished();
            curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);
        }
        for (const auto& transfer : transfers_) curl_multi_remove_handle(multi_, transfer->curl());
        transfers_.clear();
    }

    void takeFresh() {
        std::vector<Exchange> fresh;
        {
            const std::scoped_lock guard(lock_);
            // Only the swap happens under the lock; begin() on the main thread doesn't wait while
            // transfers are set up.
            fresh.swap(fresh_);
        }
        for (Exchange& exchange : fresh) {
            transfers_.push_back(std::make_unique<Transfer>(std::move(exchange)));
            curl_multi_add_handle(multi_, transfers_.back()->curl());
        }
    }

    void dropAbandoned() {
        std::erase_if(transfers_, [this](const auto& transfer) {
            if (!transfer->isAbandoned()) return false;
            // A handle has to leave multi_ before the Transfer's destructor frees it.
            curl_multi_remove_handle(multi_, transfer->curl());
            return true;
        });
    }

    void endFinished() {
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(multi_, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            // Copied now, because removing the handle makes the message invalid.
            const CURLcode result = message->data.result;
            Transfer* ended = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &ended);
            curl_multi_remove_handle(multi_, ended->curl());
            ended->end(result);
            std::erase_if(transfers_, [ended](const auto& transfer) { return transfer.get() == ended; });
        }
    }

    CURLM* multi_ = nullptr;
    std::atomic<bool> isEnding_ = false;
    std::mutex lock_;
    std::vector<Exchange> fresh_;  // under the lock
    std::vector<std::unique_ptr<Transfer>> transfers_;
    std::thread thread_;
};

Talker& talker() {
    static Talker instance;
    return instance;
}

// A line break in a header or verb would let a value smuggle in a request of its own.
bool isClean(const HttpRequest& request) {
    // The length is given because the text would otherwise end before its zero byte.
    static constexpr std::string_view breaks("\r\n\0", 3);
    const auto clean = [](const std::string& text) { return text.find_first_of(breaks) == text.npos; };
    return clean(request.verb) && clean(request.url) &&
           std::all_of(request.headers.begin(), request.headers.end(),
                       [&](const auto& header) { return clean(header.first) && clean(header.second); });
}

Exchange begin(HttpRequest request, HttpCall::WhenDone whenDone, HttpPoster::WhenTaken whenTaken = nullptr) {
    const auto exchange = std::make_shared<HttpExchange>();
    exchange->request = std::move(request);
    exchange->whenTaken = whenTaken;
    exchange->whenDone = std::move(whenDone);
    if (isClean(exchange->request)) {
        talker().begin(exchange);
    } else {
        exchange->answer.error = "The request holds a line break where none may be";
        // Takes the same way as other failures, so the callback comes through the Inbox and not
        // from within begin().
        finish(exchange);
    }
    return exchange;
}

void abandonExchange(HttpExchange& exchange) {
    // Frees at once what the callback holds. Main thread only, as tell() moves it out there.
    exchange.whenDone = {};
    if (exchange.isAbandoned.exchange(true) || exchange.isOver) return;
    talker().wake();
}

}  // namespace

HttpCall::HttpCall(HttpRequest request, WhenDone whenDone)
    : exchange_(begin(std::move(request), std::move(whenDone))) {}

void HttpCall::abandon() {
    if (exchange_) abandonExchange(*exchange_);
    exchange_.reset();
}

bool HttpCall::isDone() const { return exchange_ && exchange_->isTold; }

const HttpAnswer& HttpCall::answer() const {
    static const HttpAnswer none;
    return isDone() ? exchange_->answer : none;
}

HttpPoster::HttpPoster(WhenFailed whenFailed, WhenTaken whenTaken)
    : whenFailed_(std::move(whenFailed)), whenTaken_(whenTaken) {}
HttpPoster::~HttpPoster() {
    // The callbacks hold a pointer to this poster and mustn't run after it is gone.
    for (const Exchange& exchange : posted_) abandonExchange(*exchange);
}

void HttpPoster::post(HttpRequest request) {
    // The callback has to know its exchange, which exists only after begin() returns, so it gets a
    // box that is filled below. The pointer is weak because the exchange owns the callback, and
    // the two would otherwise keep each other alive.
    const auto self = std::make_shared<std::weak_ptr<HttpExchange>>();
    const auto hear = [this, self](const HttpAnswer& answer) {
        const Exchange ended = self->lock();
        // Taken out before whenFailed_ runs, so a handler that posts the request again finds the
        // list in order.
        std::erase(posted_, ended);
        if (!answer.isSuccess()) whenFailed_(ended->request, answer);
    };
    const Exchange exchange = begin(std::move(request), hear, whenTaken_);
    *self = exchange;
    posted_.push_back(exchange);
}

std::vector<HttpRequest> HttpPoster::unfinished() const {
    std::vector<HttpRequest> requests;
    for (const Exchange& exchange : posted_) {
        // An answer is read only once isOver is set. A failed request whose callback hasn't run
        // yet still counts as unfinished.
        if (!exchange->isOver || !exchange->answer.isSuccess()) requests.push_back(exchange->request);
    }
    return requests;
}

std::vector<HttpRequest> HttpPoster::takeUnfinished() {
    // Gathered before the abandoning; from then on whenFailed_ hears of none of these, and the
    // caller alone has them.
    std::vector<HttpRequest> requests = unfinished();
    for (const Exchange& exchange : posted_) abandonExchange(*exchange);
    posted_.clear();
    return requests;
}
