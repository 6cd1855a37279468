// A player of the social services: the whole record, and the row that stands on boards.
#pragma once

#include "framework/helpers/numbers.h"
#include "publisher/social/team/team_records.h"

namespace VimbelSocial {

struct PlayerProfile : WireRecord {
    std::string playerName, country, socialId, profilePicture;
    std::int32_t status = 0, badge = 0, serverId = 0;
    FIELDS(WireRecord, playerName, country, socialId, profilePicture, status, badge, serverId)
};

struct Player : PlayerProfile {
    std::string content;
    std::shared_ptr<TeamResponse> team;  // copies share it
    FIELDS(PlayerProfile, content, team)
};

struct BoardPlayer : PlayerProfile {
    std::int32_t score = 0;

    void FillBaseData(const PlayerProfile& other) { PlayerProfile::operator=(other); }
    void addToScore(std::int64_t more) { score = saturated(score + more); }
    FIELDS(PlayerProfile, score)
};

// A row that names the player's team too.
struct TeamBoardRow : WireRecord {
    std::int32_t score = 0, status = 0;
    std::string socialId, playerName, profilePicture, teamId, teamName;
    FIELDS(WireRecord, score, status, socialId, playerName, profilePicture, teamId, teamName)
};

}  // namespace VimbelSocial
