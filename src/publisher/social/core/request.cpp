#include "publisher/social/core/request.h"

#include "framework/config/remote_config.h"
#include "publisher/vimbel_core.h"

namespace VimbelSocial {

VimbelCore& publisherCore() {
    if (!VimbelCore::Instance()) throw std::runtime_error("The publisher's core is not there");
    return *VimbelCore::Instance();
}

std::int64_t unixSecondsNow() { return std::int64_t(Clock::utcNow().unixSeconds()); }

int remoteTimeout(std::string_view key, int fallback) {
    const int seconds = RemoteConfig::GetInstance().GetInt(key, fallback);
    if (seconds >= 0) return seconds;
    logWarning("Social", format("{0} is below zero; {1} holds", key, fallback));
    return fallback;
}

SocialRequest::SocialRequest(const Endpoint& endpoint, int timeout, const Json::Members& own,
                             std::string_view urlArgument)
    : url(endpoint.url(urlArgument)), timeout(timeout) {
    BaseData common;
    publisherCore().fill(common);
    body = write(common);
    body.set("request_id", timestamp());
    for (const auto& [name, value] : own) body.set(name, value);
}

TournamentErrorResponse GetTournamentErrorResponse(std::string_view body) {
    try {
        return parseWireAs<TournamentErrorResponse>(body).value_or(
            TournamentErrorResponse(0, "Error code is null"));
    } catch (const JsonError& fault) {
        return {-1, std::string("Error parsing response, error: ") + fault.what()};
    }
}

bool Transfer::tellFailure(const ErrorCallback& onFailed, const ErrorCallback& onError) const {
    if (isSuccess()) return false;
    if (kind == Refused)
        tell(onFailed, refusal.Message);
    else
        tell(onError, error);
    return true;
}

static Transfer answered(const HttpAnswer& answer, const Callback<std::string_view>& read) {
    try {
        read(answer.body);
    } catch (const JsonError& fault) {
        return {.kind = Transfer::Failed, .status = answer.status, .error = fault.what()};
    }
    return {.kind = Transfer::Answered, .status = answer.status};
}

static Transfer refused(const HttpAnswer& answer) {
    const TournamentErrorResponse refusal = GetTournamentErrorResponse(answer.body);
    return {Transfer::Refused, answer.status, format("Error {0}: {1}", refusal.ErrorCode, refusal.Message),
            refusal};
}

void send(const SocialRequest& request, Callback<std::string_view> read, Callback<const Transfer&> whenDone) {
    PostWithResponseSocial({
        .url = request.url,
        .body = validUtf8(request.body.text()),
        .timeout = request.timeout,
        .onResponse = [=](const HttpAnswer& answer) { whenDone(answered(answer, read)); },
        .onFailedResponse = [=](const HttpAnswer& answer) { whenDone(refused(answer)); },
        .onError = [=](const std::string& error) { whenDone({.kind = Transfer::Failed, .error = error}); },
    });
}

Task<HttpAnswer> askForHealth(int timeout) {
    const HttpCall call({.url = HealthCheckEp(), .timeout = double(timeout)});
    co_await Wait::until([&] { return call.isDone(); });
    HttpAnswer answer = call.answer();
    answer.body = shortened(validUtf8(answer.body.substr(0, 1000)), 200);  // it serves the log alone
    co_return answer;
}

Task<bool> succeeds(Task<> work) {
    co_await work;
    co_return true;
}

}  // namespace VimbelSocial
