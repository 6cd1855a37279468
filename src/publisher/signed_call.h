// Questions to the publisher's server.
//
//     const ServerReply reply = co_await signedCall(publisherUrl("/v4/user"), request);
//     if (OpenResponse user; reply.read(user)) userId = user.user_id;
//
// A record travels as one text inside an envelope, and the signature covers the envelope byte by byte.
#pragma once

#include <string>
#include <string_view>

#include "engine/http.h"
#include "engine/task.h"
#include "publisher/records.h"

struct VimbelData : Record {
    std::string data;
    std::int64_t current_session_id = 0;
    bool is_offline = false;  // the last try found no network
    bool is_fail = false;     // the last try was refused
    FIELDS(Record, data, current_session_id, is_offline, is_fail)
};

struct ServerReply {
    int status = 0;
    std::string text;
    std::string error;  // for people; empty on success

    bool isSuccess() const { return error.empty(); }
    // False when the server said nothing, or nothing that makes sense; the record is then as it was.
    template <class T>
    bool read(T& record) const {
        T fresh;
        if (!readInto(fresh)) return false;
        record = std::move(fresh);
        return true;
    }

    // The same for an answer that is a bare list; items that make no sense are left out.
    template <class T>
    std::vector<T> readList() const {
        std::vector<T> all;
        for (const std::string& item : items()) {
            if (T record; ServerReply{.text = item}.read(record)) all.push_back(std::move(record));
        }
        return all;
    }

private:
    std::vector<std::string> items() const;
    bool readInto(Record& record) const;
};

// Gives up after so many seconds of the game's time; 0: never. Without an address it fails at once.
Task<ServerReply> signedCall(std::string url, const BaseData& record, float patience = 0,
                             std::string verb = "POST");
Task<ServerReply> signedCall(std::string url, VimbelData envelope, float patience = 0,
                             std::string verb = "POST");

HttpRequest signedRequest(std::string url, std::string body);

// A question to the social services, which take a record as it is and tell by their status what was wrong.
// Exactly one of the three is called, unless it throws: then onError follows with the message.
struct SocialCall {
    std::string url, body;
    int timeout = 0;  // seconds of real time; 0: none
    bool isPut = false;
    std::function<void(const HttpAnswer&)> onResponse;
    std::function<void(const HttpAnswer&)> onFailedResponse;  // the server refused
    std::function<void(const std::string&)> onError;          // no answer came
};
Task<> PostWithResponseSocial(SocialCall call);
