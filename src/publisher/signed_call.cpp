/*
 * Signs questions to the publisher's server, sends them and turns what comes back into a
 * ServerReply or a call to one of a SocialCall's handlers. A record is written to text, put into
 * an envelope and passed to the other signedCall, which signs it through signedRequest, waits for
 * the HttpCall and lets replyOf judge the answer. PostWithResponseSocial shares the signing and
 * the log but sends its body without an envelope. A refused, overfull or unparsable answer comes
 * back as an error text, not as an exception.
 */
#include "publisher/signed_call.h"

#include "engine/base/codec.h"
#include "publisher/publisher_ids.h"
#include "publisher/vimbel_log.h"

// The server expects the mark of a packed body, though none is packed.
HttpRequest signedRequest(std::string url, std::string body) {
    const VimbelThirdPartyIds& ids = publisherIds();
    HttpRequest request{.verb = "POST",
                        .url = std::move(url),
                        .body = std::move(body),
                        .timeout = Unhurried,
                        .largestBody = UsualAnswer};
    // The body has been moved into the request, so the signature is taken from there. It covers
    // the body alone: callers may still change verb, timeout and largestBody, but not the body.
    request.headers = {{"Content-Type", "application/json"},
                       {"Content-Encoding", "gzip"},
                       {"Authorization", toHex(hmacSha256(ids.GameSecret, *request.body))},
                       {"GameID", ids.GameId}};
    return request;
}

struct ReplyReader final : FieldReader {
    using FieldReader::read;
    // A null leaves the field with the value it had before.
    void read(const FieldType& type, void* value, const Json& from) override {
        if (!from.isNull()) FieldReader::read(type, value, from);
    }
    void onWrongValue(const Record&, std::string_view name, const JsonError& fault) override {
        VimbelLog::LogError("WEB_REQUEST", std::string(name) + ": " + fault.what());
    }
};

bool readLeniently(const Json& answer, Record& record) {
    if (answer.isObject()) ReplyReader().read(record, answer);
    return answer.isObject();
}

Json parseLeniently(std::string_view text) {
    try {
        return text.empty() ? Json() : Json::parse(text);
    } catch (const JsonError&) {
        return {};
    }
}

// A text ends with its quote, or at the latest with its line.
static std::size_t lengthBesideTexts(std::string_view json) {
    // A text counts as one, whatever its length: {"a":"bcd"} has 11 bytes and gives 5, for two
    // braces, a colon and two texts.
    std::size_t length = 0;
    for (std::size_t at = 0; at < json.size(); ++at, ++length) {
        // After a backslash the position moves one byte further, so an escaped quote doesn't end
        // the text.
        if (json[at] != '"') continue;
        while (++at < json.size() && json[at] != '"' && json[at] != '\n') at += json[at] == '\\';
    }
    return length;
}

// Small values take thirty times their length in memory, so an answer may only be long for its texts.
static ServerReply replyOf(const HttpAnswer& answer) {
    if (!answer.isSuccess()) return {.status = answer.status, .error = "Request Error"};
    // This comes before parsing, because the parsed tree is what takes the memory. The limit stays
    // UsualAnswer even when the caller has allowed a longer answer.
    if (lengthBesideTexts(answer.body) > UsualAnswer)
        return {.status = answer.status, .error = "The answer holds too much"};
    try {
        return {.status = answer.status, .body = answer.body.empty() ? Json() : Json::parse(answer.body)};
    } catch (const JsonError& fault) {
        return {.status = answer.status, .error = fault.what()};
    }
}

// Bodies stay out of the log: they hold PINs, tokens and codes of payments.
static void logRequest(const std::string& url, const HttpAnswer& answer) {
    VimbelLog::Log("WEB_REQUEST", "URL: " + url);
    VimbelLog::Log("WEB_REQUEST", format("RES CODE:{0} {1}", answer.status, answer.error));
}

Task<> PostWithResponseSocial(SocialCall social) {
    HttpRequest request = signedRequest(social.url, std::move(social.body));
    request.timeout = social.timeout;
    if (social.isPut) request.verb = "PUT";
    const HttpCall call(std::move(request));
    // The wait has no limit of its own; social.timeout, given to the request, is what bounds it.
    co_await Wait::until([&] { return call.isDone(); });

    const HttpAnswer& answer = call.answer();
    logRequest(social.url, answer);
    guarded("Social", [&] {
        // A refusal still carries an answer to hand on. Other failures have only an error text and
        // go to onError. A handler that isn't set is skipped.
        if (answer.isSuccess() || answer.outcome == HttpOutcome::Refused) {
            const auto& hear = answer.isSuccess() ? social.onResponse : social.onFailedResponse;
            if (hear) hear(answer);
        } else if (social.onError) {
            social.onError(answer.error);
        }
    });
}

Task<ServerReply> signedCall(std::string url, VimbelData envelope, Patience patience, std::string verb,
                             std::size_t largestAnswer) {
    if (url.empty()) co_return ServerReply{.error = "There is no server to ask"};
    HttpRequest request = signedRequest(url, write(envelope).text());
    request.verb = std::move(verb);
    request.largestBody = largestAnswer;
    const HttpCall call(std::move(request));
    // Two limits apply: patience ends the wait here, and the request keeps its Unhurried timeout.
    // Without patience only the latter counts.
    co_await Wait::until([&] { return call.isDone(); }, patience.value_or(Wait::Endless));

    logRequest(url, call.answer());
    co_return call.isDone() ? replyOf(call.answer()) : ServerReply{.error = "Request timed out."};
}

// This overload is no coroutine: the record is written out before it returns, so the caller's
// record needn't outlive the call.
Task<ServerReply> signedCall(std::string url, const BaseData& record, Patience patience, std::string verb,
                             std::size_t largestAnswer) {
    VimbelData envelope;
    envelope.data = write(record).text();
    envelope.current_session_id = record.session_id;
    return signedCall(std::move(url), std::move(envelope), patience, std::move(verb), largestAnswer);
}
