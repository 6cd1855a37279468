// Signed requests to the social proxy: one typed send, with a callback or as a task.
//
//     post<Player>({PlayerEp, timeout}, [](const Reply<Player>& reply) { ... });
//     const std::optional<TeamResponse> team = co_await MakeRequestAsync<TeamResponse>({...});
//
// Making a request throws while the publisher's core is missing. One that was made is answered exactly once,
// in a later frame.
#pragma once

#include "engine/core/task.h"
#include "engine/net/http.h"
#include "publisher/signed_call.h"
#include "publisher/social/core/endpoints.h"
#include "publisher/social/core/errors.h"
#include "publisher/social/core/wire.h"
#include "publisher/vimbel_log.h"

class VimbelCore;

namespace VimbelSocial {

VimbelCore& publisherCore();  // throws while there is none
std::int64_t unixSecondsNow();

// Time limits are whole seconds, and 0 is none.
int remoteTimeout(std::string_view key, int fallback);

// The common fields, "request_id", and the request's own members.
struct SocialRequest {
    SocialRequest(const Endpoint& endpoint, int timeout, const Json::Members& own = {},
                  std::string_view urlArgument = {});

    std::string url;
    int timeout;
    Json body;
};

// The error body of every endpoint.
struct TournamentErrorResponse : WireRecord {
    TournamentErrorResponse(std::int64_t code = 0, std::string message = {})
        : ErrorCode(code), Message(std::move(message)) {}

    std::int64_t ErrorCode;
    std::string Message;
    FIELDS(WireRecord, ErrorCode, Message)
    const char* wireNames() const override { return "Message = msg"; }
};
TournamentErrorResponse GetTournamentErrorResponse(std::string_view body);

// How a request ended.
struct Transfer {
    enum Kind {
        Answered,
        Refused,  // by an HTTP error status
        Failed    // no answer came, or none that can be read
    };
    Kind kind = Failed;
    int status = 0;
    std::string error;  // Failed: why; Refused: "Error 42: message"
    TournamentErrorResponse refusal;

    bool isSuccess() const { return kind == Answered && (status == 200 || status == 201); }
    // Gives a refusal's bare message to the one and any other failure to the other. False for a success.
    bool tellFailure(const ErrorCallback& onFailed, const ErrorCallback& onError) const;
};

template <class T>
struct Reply : Transfer {
    std::optional<T> data;  // none for an empty body
};

// The answer of a request whose body means nothing to us. A body that isn't JSON fails the request all the
// same: it comes from somebody on the way, and the server may know nothing of it.
struct Unread {};

// `read` gets the body of an answer, and may throw.
void send(const SocialRequest& request, Callback<std::string_view> read, Callback<const Transfer&> whenDone);

template <class T>
void post(const SocialRequest& request, Callback<const Reply<T>&> whenDone) {
    const auto reply = std::make_shared<Reply<T>>();
    const auto read = [=](std::string_view body) {
        if constexpr (std::is_same_v<T, Unread>)
            parseWire(body);
        else
            reply->data = parseWireAs<T>(body);
    };
    send(request, read, [=](const Transfer& transfer) {
        static_cast<Transfer&>(*reply) = transfer;
        whenDone(*reply);
    });
}

// Fails with the transfer's error text unless the status is 200 or 201.
template <class T>
Task<std::optional<T>> MakeRequestAsync(const SocialRequest& request) {
    const Completion<std::optional<T>> answer;
    post<T>(request, [answer](const Reply<T>& reply) {
        if (reply.isSuccess())
            answer.set(reply.data);
        else
            answer.fail(std::make_exception_ptr(std::runtime_error(reply.error)));
    });
    return answer.task();
}

// A plain GET of the proxy's root.
Task<HttpAnswer> askForHealth(int timeout);

// Where a failure is logged, and what stands before its message.
struct LogLine {
    const char* filter;
    std::string prefix;

    void error(const std::exception& fault) const { VimbelLog::LogError(filter, prefix + fault.what()); }
};

// The result of the work; after a failure of that kind, a line in the log and the fallback.
template <class Failure = std::exception, class T>
Task<T> orElse(Task<T> work, LogLine line, std::type_identity_t<T> fallback = {}) {
    try {
        co_return co_await work;
    } catch (const Failure& fault) {
        line.error(fault);
    }
    co_return fallback;
}

Task<bool> succeeds(Task<> work);  // true, or the failure

}  // namespace VimbelSocial
