// Teams for a host: TeamManager finds and founds them, and a Team acts on itself.
//
// Nothing is cached and nothing checked here; the proxy decides. A failure is logged and comes out as false
// or as something empty. A Team changes only when one of its own operations refreshes it.
#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "publisher/social/core/player.h"

namespace VimbelSocial {

struct TeamMember {
    std::string id, name, profilePicture;
    std::int32_t score = 0, helps = 0, badge = 0;
    TeamMemberRole role = TeamMemberRole::REQUESTED;

    static TeamMember FromServerModel(const TeamMemberResponse& serverModel);
    Player GetProfile() const;

    // `role` stays as it is.
    Task<bool> PromoteMemberAsync() const;
    Task<bool> DemoteMemberAsync() const;
};

// Lives behind a std::shared_ptr.
class Team : public std::enable_shared_from_this<Team> {
public:
    static constexpr std::int32_t UsualCapacity = 50;

    std::string id, name, description, country;
    std::int32_t stars = 0, capacity = UsualCapacity, size = 0, teamScore = 0, requiredLevel = 0;
    std::int32_t weeklyHelps = 0, badgeId = 0;
    std::int32_t count = 0;  // of those who are online
    TeamType type = TeamType::OPEN;
    std::vector<TeamMember> members;  // with those who only asked to join
    std::shared_ptr<VimbelSocial::TeamStat> TeamStat;

    static std::shared_ptr<Team> FromTeamResponse(const TeamResponse& response);
    void UpdateFromResponse(const TeamResponse& response);  // but for id, count, country and TeamStat

    std::vector<TeamMember> GetTeamMembers() const;
    bool IsMember() const;

    Task<bool> JoinAsync();
    Task<bool> LeaveAsync() const;
    Task<bool> UpdateTeamInfoAsync(const std::string& newName, int newCapacity, int newRequiredLevel,
                                   TeamType teamType, const std::string& newDescription, int newBadgeId);
    Task<bool> KickMemberAsync(const TeamMember& member);
    Task<std::vector<TeamMember>> GetJoinRequestsAsync() const;
    Task<bool> AcceptJoinRequestAsync(const std::string& requestingSocialId) const;
    Task<bool> RejectJoinRequestAsync(const std::string& requestingSocialId) const;
    Task<bool> IncrementStatAsync(int incrementValue, const std::string& statId) const;
};

class TeamManager {
public:
    using Teams = std::vector<std::shared_ptr<Team>>;

    // The service's events, passed on from the manager's first use.
    static Event<>& OnTeamJoined();
    static Event<>& OnTeamLeft();
    static Event<>& OnTeamCreated();

    static Task<Teams> SuggestedTeams() { return Search(""); }
    static Task<Teams> Search(const std::string& term);
    // The only one that passes its failure on.
    static Task<std::shared_ptr<Team>> CreateTeam(std::string name, int badge, std::string description,
                                                  TeamType type, int requiredLevel);
    static Task<std::shared_ptr<Team>> GetTeam(const std::string& teamId);  // a team without id on failure
    static Task<std::string> GetMyTeamId();
    static Task<std::vector<std::string>> GetMyJoinRequests();  // the teams' ids
    static Task<bool> IsUserOnline();
};

}  // namespace VimbelSocial
