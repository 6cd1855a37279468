// A player of the social services: the whole record, and the row that stands on boards.
#pragma once

#include <algorithm>
#include <limits>

#include "publisher/social/team/team_records.h"

namespace VimbelSocial {

struct PlayerProfile {
    std::string playerName, country, socialId, profilePicture;
    std::int32_t status = 0, badge = 0, serverId = 0;

    void describe(auto& wire) {
        wire("player_name", playerName)("country", country)("social_id", socialId);
        wire("profile_picture", profilePicture)("status", status)("badge", badge)("server_id", serverId);
    }
};

struct Player : PlayerProfile {
    std::string content;
    std::shared_ptr<TeamResponse> team;  // copies share it

    void describe(auto& wire) {
        PlayerProfile::describe(wire);
        wire("content", content)("team", team);
    }
};

struct BoardPlayer : PlayerProfile {
    std::int32_t score = 0;

    void FillBaseData(const PlayerProfile& other) { PlayerProfile::operator=(other); }
    void addToScore(std::int64_t more) {
        using Limits = std::numeric_limits<std::int32_t>;
        score = std::int32_t(std::clamp<std::int64_t>(score + more, Limits::min(), Limits::max()));
    }
    void describe(auto& wire) {
        PlayerProfile::describe(wire);
        wire("score", score);
    }
};

// A row that names the player's team too.
struct TeamBoardRow {
    std::int32_t score = 0, status = 0;
    std::string socialId, playerName, profilePicture, teamId, teamName;

    void describe(auto& wire) {
        wire("score", score)("status", status)("social_id", socialId)("player_name", playerName);
        wire("profile_picture", profilePicture)("team_id", teamId)("team_name", teamName);
    }
};

}  // namespace VimbelSocial
