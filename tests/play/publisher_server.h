// The publisher's server, as far as a run of the game needs it: it knows an answer for some paths, takes
// everything else, and checks every signature.
#pragma once

#include <atomic>
#include <chrono>

#include "engine/base/codec.h"
#include "engine/base/json.h"
#include "engine/engine.h"
#include "framework/config/remote_config.h"
#include "publisher/publisher_ids.h"
#include "publisher/vimbel_core.h"
#include "support/sample_publisher.h"

inline bool isInGame() { return World::findObject("Application"); }

// The network takes real time, so the game's clock goes along with it.
inline bool eventually(const std::function<bool()>& condition) {
    auto last = std::chrono::steady_clock::now();
    return frameUntil([&] {
        const auto now = std::chrono::steady_clock::now();
        Engine::frame(std::chrono::duration<double>(now - std::exchange(last, now)).count());
        return condition();
    });
}

// Reports overtake each other, so the arrival of one says nothing of the others.
inline bool allReportsArrive() {
    return eventually([] { return VimbelCore::Instance()->queue().size() == 0; });
}

inline void setRemote(const std::string& key, const std::string& value) {
    const Json data = Json::object({{"keys", Json::list({key})}, {"values", Json::list({value})}});
    RemoteConfig::GetInstance().Init(Json::object({{"data", data}}).text());
}

class Publisher {
public:
    explicit Publisher(std::map<std::string, std::string> answers = {}) : answers_(std::move(answers)) {}
    // The sample publisher answers wherever these don't.
    struct Sample {};
    explicit Publisher(Sample, std::map<std::string, std::string> answers = {})
        : answers_(std::move(answers)),
          sample_(std::in_place, CONTENT_FOLDER "/../tests/sample_publisher", "secret") {}
    std::atomic<bool> refuses = false;

    // For the run that calls it.
    void connect() const {
        VimbelThirdPartyIds& ids = publisherIds();
        ids.GameId = "game";
        ids.GameSecret = "secret";
        ids.ProductionHost = ids.LiveOpsHost = ids.NotificationHost = ids.CheckoutHost = server_.url("");
        setRemote("vimbel_minimum_time_to_load_gamescene", "0");
        for (const char* patience : {"offer_time_out", "storage_timeout"})
            setRemote(patience, "60");  // machines are busy
    }
    std::string url(const std::string& target) const { return server_.url(target); }

    // What came to a path, as the game wrote it.
    std::vector<Json> records(const std::string& path) const {
        std::vector<Json> found;
        for (const LocalServer::Request& request : server_.requests()) {
            if (request.target != path) continue;
            EXPECT_EQ(request.headers.at("Authorization"), toHex(hmacSha256("secret", request.body)));
            found.push_back(Json::parse(Json::parse(request.body)["data"].asText()));
        }
        return found;
    }
    std::vector<Json> events(const std::string& type) const {
        std::vector<Json> found = records("/v3/event");
        std::erase_if(found, [&](const Json& record) { return record["type"].asText() != type; });
        return found;
    }

private:
    const std::map<std::string, std::string> answers_;
    std::optional<SamplePublisher> sample_;
    LocalServer server_{[this](const LocalServer::Request& request) -> LocalServer::Answer {
        if (refuses) return {.status = 503};
        const auto found = answers_.find(request.target);
        if (found == answers_.end()) return sample_ ? (*sample_)(request) : LocalServer::Answer{.body = "{}"};
        return {.status = found->second.empty() ? 204 : 200, .body = found->second};
    }};
};
