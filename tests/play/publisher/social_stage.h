// The sample publisher with its social services on the loopback address, and the debug console as their host.
#pragma once

#include <mutex>

#include "device/debug_console.h"
#include "play/player.h"
#include "play/publisher_server.h"
#include "publisher/social/core/errors.h"

class SocialStage {
public:
    using Answer = LocalServer::Answer;
    using Mischief = std::function<bool(LocalServer::Peer&, const Json& frame)>;  // true: the frame is lost

    SocialStage() {
        sample_.social.now = [this] { return now.load(); };
    }

    std::atomic<std::int64_t> now = 1'772'442'000;  // when the clock of a run begins
    std::atomic<bool> isChatShut = false;

    // For the run that calls it. The sample publisher's own gates and offers stay out of the way.
    void enter() const {
        VimbelThirdPartyIds& ids = publisherIds();
        ids.GameId = "game";
        ids.GameSecret = "secret";
        ids.SocialHost = server_.url("");
        ids.ChatHost = server_.socketUrl("");
        setRemote("vimbel_minimum_time_to_load_gamescene", "0");
        for (const char* patience :
             {"social_player_timeout", "tournament_add_score_timeout", "tournament_add_scores_timeout"})
            setRemote(patience, "60");  // machines are busy
        ASSERT_TRUE(eventually([] {
            return std::ranges::count(DebugConsole::options(), "Social", &DebugOption::category) > 0;
        }));
        VimbelCore::Instance()->userId = "account";
    }

    // In place of the services at this path below the API, or at all paths for "*"; none ends it.
    void answer(const std::string& path, std::optional<Answer> answer) {
        const std::scoped_lock guard(lock_);
        answers_[path] = std::move(answer);
    }
    void meddle(Mischief mischief) {
        const std::scoped_lock guard(lock_);
        mischief_ = std::move(mischief);
    }

    std::vector<LocalServer::Request> requests(std::string_view part) const {
        std::vector<LocalServer::Request> found = server_.requests();
        std::erase_if(found,
                      [&](const auto& request) { return request.target.find(part) == std::string::npos; });
        return found;
    }
    Json lastBody(std::string_view part) const {
        const auto found = requests(part);
        return found.empty() ? Json() : Json::parse(found.back().body);
    }
    std::vector<Json> frames() {
        const std::scoped_lock guard(lock_);
        return frames_;
    }

private:
    Answer respond(const LocalServer::Request& request) {
        const std::scoped_lock guard(lock_);
        for (const auto& [path, answer] : answers_) {
            if (answer && (path == "*" || request.target == "/proxy/api/v1" + path)) return *answer;
        }
        return sample_(request);
    }
    void hear(LocalServer::Peer& peer, const std::string& frame) {
        const std::scoped_lock guard(lock_);
        frames_.push_back(Json::parse(frame));
        if (!mischief_ || !mischief_(peer, frames_.back())) sample_.social.hear(peer, frame);
    }

    std::mutex lock_;
    std::map<std::string, std::optional<Answer>> answers_;
    Mischief mischief_;
    std::vector<Json> frames_;
    SamplePublisher sample_{CONTENT_FOLDER "/../tests/sample_publisher", "secret"};
    LocalServer server_{
        [this](const auto& request) { return respond(request); },
        [this](auto& peer, const auto& frame) { hear(peer, frame); },
        [this](const auto& opening) { return !isChatShut && sample_.social.admits(opening); }};
};

// Works the console's group "Social" and reads what it writes.
class SocialHost {
public:
    SocialHost()
        : sink_(addLogSink([this](LogLevel, std::string_view, std::string_view text) {
              const std::scoped_lock guard(lock_);
              log_ += std::string(text) + "\n";
          })) {}
    ~SocialHost() { removeLogSink(sink_); }

    // Waits until what comes of it holds the expected text.
    bool use(std::string_view name, const std::string& typed, const std::string& expected) {
        read_ = log().size();
        for (const DebugOption& option : std::vector(DebugConsole::options())) {
            if (option.category != "Social" || option.name.substr(0, option.name.find(" (")) != name)
                continue;
            if (option.write)
                option.write(typed);
            else
                option.act();
            return hears(expected);
        }
        return false;
    }
    bool use(std::string_view name, const std::string& expected) { return use(name, "", expected); }
    bool hears(const std::string& expected) {
        return eventually([&] { return latest().find(expected) != std::string::npos; });
    }
    std::string latest() { return log().substr(read_); }  // since the last use
    std::string log() {
        const std::scoped_lock guard(lock_);
        return log_;
    }

private:
    std::mutex lock_;
    std::string log_;
    std::size_t read_ = 0;
    int sink_;
};

// A run with a stage of its own.
inline void playSocially(const Profile& profile,
                         const std::function<void(SocialStage&, SocialHost&)>& session) {
    play(profile, [&](Player&) {
        SocialStage stage;
        stage.enter();
        SocialHost host;
        session(stage, host);
    });
}

template <class T>
T resultOf(const Task<T>& task) {
    if (!eventually([&] { return task.isDone(); })) throw std::runtime_error("The task never ended");
    return task.result();
}

// The game's time, in the longest frames that it counts whole.
inline void skipSeconds(double seconds) {
    for (; seconds > 0.01; seconds -= 0.1) Engine::frame(0.1);
}
