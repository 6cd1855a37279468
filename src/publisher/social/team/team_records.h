// Teams as the proxy tells of them.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace VimbelSocial {

enum class TeamMemberRole : std::int32_t { REQUESTED, MEMBER, COLEADER, LEADER };
enum class TeamType : std::int32_t { OPEN, CLOSED };

// What everybody may know of a player.
struct PlayerInfo {
    std::string PlayerName, ProfilePicture, Country, Level;
    std::int32_t Status = 0, Badge = 0;

    void describe(auto& wire) {
        wire("player_name", PlayerName)("profile_picture", ProfilePicture)("status", Status);
        wire("badge", Badge)("country", Country)("level", Level);
    }
};

// A member, or somebody who asks to become one.
struct TeamMemberResponse {
    std::string SocialId, TeamId;
    VimbelSocial::PlayerInfo PlayerInfo;
    TeamMemberRole Role = TeamMemberRole::REQUESTED;
    std::int32_t Helps = 0, Score = 0;

    void describe(auto& wire) {
        wire("helps", Helps)("player_info", PlayerInfo)("role", Role)("score", Score);
        wire("social_id", SocialId)("team_id", TeamId);
    }
};

struct Objective {
    std::string Id, Name, Description;
    std::int64_t Value = 0, Goal = 0, EndDate = 0;

    void describe(auto& wire) {
        wire("id", Id)("name", Name)("description", Description);
        wire("value", Value)("goal", Goal)("end_date", EndDate);
    }
};

struct TeamStat {
    std::vector<Objective> PreviousObjectives, CurrentObjectives;
    void describe(auto& wire) {
        wire("previous_stats", PreviousObjectives)("current_stats", CurrentObjectives);
    }
};

struct TeamResponse {
    std::string TeamId, Name, Description, Country;
    std::int32_t Badge = 0, Capacity = 0, RequiredLevel = 0, ServerId = 0, Size = 0, Stars = 0;
    std::int32_t WeeklyHelps = 0, OnlineCount = 0;
    VimbelSocial::TeamType TeamType = VimbelSocial::TeamType::OPEN;
    std::vector<TeamMemberResponse> TeamMembers;
    std::shared_ptr<VimbelSocial::TeamStat> TeamStat;

    void describe(auto& wire) {
        wire("badge", Badge)("capacity", Capacity)("description", Description)("name", Name);
        wire("required_level", RequiredLevel)("server_id", ServerId)("size", Size)("stars", Stars);
        wire("team_id", TeamId)("team_members", TeamMembers)("team_type", TeamType);
        wire("weekly_helps", WeeklyHelps)("online_count", OnlineCount)("country", Country);
        wire("team_stat", TeamStat);
    }
};

}  // namespace VimbelSocial
