#include "publisher/signed_call.h"

#include "engine/codec.h"
#include "publisher/publisher_ids.h"
#include "publisher/vimbel_log.h"

// The server expects the mark of a packed body, though none is packed.
HttpRequest signedRequest(std::string url, const VimbelData& envelope) {
    const VimbelThirdPartyIds& ids = publisherIds();
    HttpRequest request{.verb = "POST", .url = std::move(url), .body = write(envelope).text()};
    request.headers = {{"Content-Type", "application/json"},
                       {"Content-Encoding", "gzip"},
                       {"Authorization", toHex(hmacSha256(ids.GameSecret, *request.body))},
                       {"GameID", ids.GameId}};
    return request;
}

// A value of a wrong kind costs that value only; what the server answers with null is as if it had said
// nothing.
class ReplyReader final : public FieldReader {
    void onWrongValue(const Record&, std::string_view name, const JsonError& fault) override {
        VimbelLog::LogError("WEB_REQUEST", std::string(name) + ": " + fault.what());
    }
};

bool ServerReply::readInto(Record& record) const {
    if (!isSuccess() || text.empty()) return false;
    try {
        ReplyReader().read(record, Json::parse(text));
        return true;
    } catch (const JsonError& fault) {
        VimbelLog::LogError("WEB_REQUEST", std::string("Unreadable answer: ") + fault.what());
        return false;
    }
}

Task<ServerReply> signedCall(std::string url, VimbelData envelope, float patience, std::string verb) {
    if (url.empty()) co_return ServerReply{.error = "There is no server to ask"};
    HttpRequest request = signedRequest(url, envelope);
    request.verb = std::move(verb);
    const HttpCall call(std::move(request));
    const double due = Clock::time() + patience;
    co_await Wait::until([&] { return call.isDone() || (patience > 0 && Clock::time() > due); });

    const HttpAnswer& answer = call.answer();
    ServerReply reply{.status = answer.status, .text = answer.body};
    if (!call.isDone())
        reply.error = "Request timed out.";
    else if (!answer.isSuccess())
        reply.error = "Request Error: " + answer.error;
    VimbelLog::Log("WEB_REQUEST", format("URL: {0} RES CODE: {1} {2}", url, reply.status, reply.error));
    co_return reply;
}

Task<ServerReply> signedCall(std::string url, const BaseData& record, float patience, std::string verb) {
    VimbelData envelope;
    envelope.data = write(record).text();
    envelope.current_session_id = record.session_id;
    return signedCall(std::move(url), std::move(envelope), patience, std::move(verb));
}
