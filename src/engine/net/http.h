// Requests over HTTP and HTTPS.
//
// Nothing here blocks: a thread of its own does the talking, and the answer arrives at the beginning of a
// later frame. A request with a body is told to the server that it names and to no other, wherever that one
// may point. A call belongs to whoever keeps it; letting go of it abandons the request, and no answer
// comes.
//
//     call = HttpCall({.verb = "POST", .url = address, .body = text, .timeout = 10},
//                     [this](const HttpAnswer& answer) { ... });
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct HttpRequest {
    std::string verb = "GET";
    std::string url;
    std::vector<std::pair<std::string, std::string>> headers = {};
    std::optional<std::string> body = {};  // sent byte by byte as it is, whatever the headers say
    double timeout = 0;                    // seconds until the whole answer must be there; 0: no limit
    std::size_t largestBody = 8 << 20;     // of the answer, unpacked; a larger one is unreadable data
    int attempt = 0;                       // for whoever counts how often he sends it
};

enum class HttpOutcome {
    Success,
    NoConnection,   // no answer came: no network, no such host, time-out, broken off
    Refused,        // the server answered with a status of 400 or above
    UnreadableData  // an answer came, but its content can't be decoded
};

struct IgnoreCase {
    using is_transparent = void;
    bool operator()(std::string_view a, std::string_view b) const;
};

struct HttpAnswer {
    HttpOutcome outcome = HttpOutcome::NoConnection;
    int status = 0;     // 0 when no answer came
    std::string error;  // for people; empty on success
    std::string body;
    std::map<std::string, std::string, IgnoreCase> headers;

    bool isSuccess() const { return outcome == HttpOutcome::Success; }
};

struct HttpExchange;

class HttpCall {
public:
    using WhenDone = std::function<void(const HttpAnswer&)>;

    HttpCall() = default;
    explicit HttpCall(HttpRequest request, WhenDone whenDone = {});
    HttpCall(HttpCall&&) noexcept = default;
    HttpCall& operator=(HttpCall&& other) noexcept {
        std::swap(exchange_, other.exchange_);
        return *this;
    }
    ~HttpCall() { abandon(); }

    void abandon();
    bool isDone() const;
    const HttpAnswer& answer() const;  // an empty one until the call is done

private:
    std::shared_ptr<HttpExchange> exchange_;
};

// Sends requests whose answers nobody waits for, and remembers each until the server has taken it.
class HttpPoster {
public:
    // Told about each request that failed; it is the poster's no longer.
    using WhenFailed = std::function<void(const HttpRequest&, const HttpAnswer&)>;
    // Told at once about each that a server has taken, also while the game rests. Another thread calls it.
    using WhenTaken = void (*)(const HttpRequest&);
    explicit HttpPoster(WhenFailed whenFailed, WhenTaken whenTaken = nullptr);
    HttpPoster(const HttpPoster&) = delete;
    ~HttpPoster();

    void post(HttpRequest request);
    std::size_t underWay() const { return posted_.size(); }
    // The requests that no server is known to have taken, in their order.
    std::vector<HttpRequest> unfinished() const;
    // The same, and ends all sending. Called before the last save, so that nothing is lost when the game
    // ends.
    std::vector<HttpRequest> takeUnfinished();

private:
    std::vector<std::shared_ptr<HttpExchange>> posted_;  // in their order
    const WhenFailed whenFailed_;
    const WhenTaken whenTaken_;
};
