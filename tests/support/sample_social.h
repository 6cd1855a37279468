// The sample publisher's social services: players, teams and their chat, scores, inbox and honours, in
// memory.
//
// A player is an account on a device, so two games on one machine are two players. Everybody begins with a
// present in the inbox and a result of yesterday's tournament; today's runs for a day from the first request.
#pragma once

#include <ctime>
#include <set>

#include "engine/base/json.h"
#include "support/local_server.h"

class SampleSocial {
public:
    explicit SampleSocial(std::string secret) : secret_(std::move(secret)) {}

    std::function<std::int64_t()> now = [] { return std::time(nullptr); };

    static bool serves(const std::string& path);
    LocalServer::Answer answer(const LocalServer::Request& request);  // whose signature has been checked
    bool admits(const LocalServer::Request& opening) const;
    void hear(LocalServer::Peer& peer, const std::string& frame);

private:
    enum Role { Requested, Member, Coleader, Leader };

    struct Player {
        std::string account;
        Json profile;
        std::string teamId;  // also while the player only asks to join
        Role role = Requested;
        Json::List inbox;
        bool hasResult = true;

        const std::string& id() const { return profile["social_id"].asText(); }
    };
    struct Team {
        Json settings;
        std::map<std::string, std::int64_t> stats;
        Json::List messages;
    };
    using Scores = std::map<std::string, std::int64_t>;  // by social id
    struct Refusal {
        int status, code;
        std::string message;
    };

    Player& caller(const Json& body);
    Player& player(const std::string& socialId);
    Json recordOf(const Player& player) const;
    Json rowOf(const std::string& socialId, std::int64_t score);
    Json boardOf(const Scores& scores);
    Json aboutPlayers(const std::string& path, Player& me, const Json& body);
    Json aboutLeaderboards(const std::string& path, Player& me, const Json& body);
    Json aboutTournaments(const std::string& path, Player& me, const Json& body);
    Json aboutRunning(const std::string& path, Player& me, const Json& body);
    Json aboutInbox(const std::string& path, Player& me, const Json& body);
    Json aboutHonors(const std::string& path, Player& me, const Json& body);
    Json runOf(int schedule) const;

    // Teams and chat stand in sample_teams.cpp.
    Json aboutTeams(const std::string& path, Player& me, const Json& body);
    Json aboutOwnTeam(const std::string& path, Player& me, const Json& body);
    Json teamRecord(const std::string& teamId) const;
    Json membersOf(const std::string& teamId, bool areRequests) const;
    static Json memberRecord(const Player& player);
    void found(Player& me, const Json& settings);
    void join(Player& me, const std::string& teamId);
    void leave(Player& me);
    void decide(const std::string& path, Player& me, Player& target);
    Json obey(Player& me, const std::string& type, const Json& payload);
    void help(const Player& me, const std::string& messageId);
    void publish(const Player& sender, const std::string& type, const std::string& part, const Json& content);
    void relay(const std::string& teamId, const std::string& type, const Json& message);

    std::string secret_;
    std::map<std::string, std::string> socialIds_;  // by account and device
    std::map<std::string, Player> players_;
    std::map<std::string, Team> teams_;
    std::map<LocalServer::Peer*, std::pair<std::string, std::string>> listeners_;  // social id, team id
    std::map<std::int64_t, Scores> leaderboards_;
    Scores tournament_;
    Json::List matches_, honors_;
    std::int64_t begin_ = 0, lastMessage_ = 0, lastTeam_ = 6;
};
