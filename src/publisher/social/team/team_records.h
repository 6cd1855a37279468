// Teams as the proxy tells of them.
#pragma once

#include "publisher/social/core/wire.h"

namespace VimbelSocial {

// The order matters: Team::GetTeamMembers accepts the range from MEMBER to LEADER, so a role for
// somebody outside the team must not be put between them.
enum class TeamMemberRole : std::int32_t { REQUESTED, MEMBER, COLEADER, LEADER };
enum class TeamType : std::int32_t { OPEN, CLOSED };

// What everybody may know of a player.
struct PlayerInfo : WireRecord {
    std::string PlayerName, ProfilePicture, Country, Level;
    std::int32_t Status = 0, Badge = 0;
    FIELDS(WireRecord, PlayerName, ProfilePicture, Status, Badge, Country, Level)
};

// A member, or somebody who asks to become one.
struct TeamMemberResponse : WireRecord {
    std::string SocialId, TeamId;
    // The member bears its type's name and hides it inside the struct, hence the qualified type.
    VimbelSocial::PlayerInfo PlayerInfo;
    // A record whose role was never set counts as an asker's, not as a member's.
    TeamMemberRole Role = TeamMemberRole::REQUESTED;
    std::int32_t Helps = 0, Score = 0;
    FIELDS(WireRecord, Helps, PlayerInfo, Role, Score, SocialId, TeamId)
};

struct Objective : WireRecord {
    std::string Id, Name, Description;
    std::int64_t Value = 0, Goal = 0, EndDate = 0;
    FIELDS(WireRecord, Id, Name, Description, Value, Goal, EndDate)
};

// The wire calls these lists stats, so their keys are spelled out below: PreviousObjectives
// travels as previous_stats.
struct TeamStat : WireRecord {
    std::vector<Objective> PreviousObjectives, CurrentObjectives;
    FIELDS(WireRecord, PreviousObjectives, CurrentObjectives)
    const char* wireNames() const override {
        return "PreviousObjectives = previous_stats, CurrentObjectives = current_stats";
    }
};

struct TeamResponse : WireRecord {
    std::string TeamId, Name, Description, Country;
    std::int32_t Badge = 0, Capacity = 0, RequiredLevel = 0, ServerId = 0, Size = 0, Stars = 0;
    std::int32_t WeeklyHelps = 0, OnlineCount = 0;
    VimbelSocial::TeamType TeamType = VimbelSocial::TeamType::OPEN;
    std::vector<TeamMemberResponse> TeamMembers;
    // May be null. Team::FromTeamResponse copies the pointer, so the team and the response then
    // share one object.
    std::shared_ptr<VimbelSocial::TeamStat> TeamStat;
    FIELDS(WireRecord, Badge, Capacity, Description, Name, RequiredLevel, ServerId, Size, Stars, TeamId,
           TeamMembers, TeamType, WeeklyHelps, OnlineCount, Country, TeamStat)
};

}  // namespace VimbelSocial
