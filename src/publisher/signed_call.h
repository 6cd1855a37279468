// Questions to the publisher's server.
//
//     const ServerReply reply = co_await signedCall(publisherUrl("/v4/user"), request);
//     if (OpenResponse user; reply.read(user)) userId = user.user_id;
//
// A record travels as one text inside an envelope, and the signature covers the envelope byte by byte.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/task.h"
#include "engine/net/http.h"
#include "publisher/records.h"

struct VimbelData : Record {
    std::string data;
    std::int64_t current_session_id = 0;
    bool is_offline = false;  // the last try found no network
    bool is_fail = false;     // the last try was refused
    FIELDS(Record, data, current_session_id, is_offline, is_fail)
};

// What a server writes is read leniently: a value of a wrong kind costs that value only, and null is as if
// it had said nothing. False when it is no record at all; ours is then as it was.
bool readLeniently(const Json& answer, Record& record);
Json parseLeniently(std::string_view text);  // null when it makes no sense

struct ServerReply {
    int status = 0;
    Json body;          // null when there is none
    std::string error;  // for people; empty on success

    bool isSuccess() const { return error.empty(); }
    bool read(Record& record) const { return readLeniently(body, record); }

    // An answer that is a bare list; items that are no records are left out.
    template <class T>
    std::vector<T> readList() const {
        std::vector<T> all;
        for (const Json& item : body.items()) {
            if (T record; readLeniently(item, record)) all.push_back(std::move(record));
        }
        return all;
    }
};

// In seconds, for what no setting limits: long enough for any server that answers at all. Each question to a
// silent one holds one of the few files that the game may have open.
constexpr int Unhurried = 120;
using Patience = std::optional<float>;        // seconds of the game's time; none: unhurried
constexpr std::size_t UsualAnswer = 1 << 20;  // in bytes; a longer one is a failure

// Without an address it fails at once. An answer that is no JSON is a failure too: somebody else has given
// it.
Task<ServerReply> signedCall(std::string url, const BaseData& record, Patience patience = {},
                             std::string verb = "POST", std::size_t largestAnswer = UsualAnswer);
Task<ServerReply> signedCall(std::string url, VimbelData envelope, Patience patience = {},
                             std::string verb = "POST", std::size_t largestAnswer = UsualAnswer);

HttpRequest signedRequest(std::string url, std::string body);

// A question to the social services, which take a record as it is and tell by their status what was wrong.
// Exactly one of the three is called; what it throws is logged.
struct SocialCall {
    std::string url, body;
    int timeout = 0;  // seconds of real time; 0: none
    bool isPut = false;
    std::function<void(const HttpAnswer&)> onResponse;
    std::function<void(const HttpAnswer&)> onFailedResponse;  // the server refused
    std::function<void(const std::string&)> onError;          // no answer came
};
Task<> PostWithResponseSocial(SocialCall call);
