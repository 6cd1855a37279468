// One operation for each team endpoint. A failure is logged and comes out as TeamOperationException.
//
// The events are raised inside an operation: a subscriber that throws makes it fail, though the proxy has
// done what was asked.
#pragma once

#include <optional>

#include "publisher/social/team/team.h"

namespace VimbelSocial {

struct TeamSettings {
    std::string name, description;
    std::int32_t capacity = Team::UsualCapacity, requiredLevel = 0, badge = 0;
    TeamType teamType = TeamType::OPEN;
};

class TeamService {
public:
    using TeamAnswer = Task<std::optional<TeamResponse>>;  // none for an empty body

    static Event<>& OnTeamJoined();  // also when the player has only asked to
    static Event<>& OnTeamLeft();
    static Event<>& OnTeamCreated();
    static void TriggerTeamJoined() { OnTeamJoined()(); }
    static void TriggerTeamLeft() { OnTeamLeft()(); }

    static Task<std::optional<Player>> GetPlayerAsync();
    static Task<std::string> GetMyTeamIdAsync();  // empty without a team, and on failure
    static Task<std::vector<TeamResponse>> GetTeamsAsync(std::string searchTerm);  // suggestions without one
    static TeamAnswer GetTeamAsync(const std::string& teamId);

    static TeamAnswer CreateTeamAsync(const TeamSettings& settings);
    static TeamAnswer JoinTeamAsync(const std::string& teamId);
    static TeamAnswer LeaveTeamAsync();
    static TeamAnswer UpdateTeamAsync(const TeamSettings& settings);

    static TeamAnswer PromoteMemberAsync(const std::string& targetSocialId);
    static TeamAnswer DemoteMemberAsync(const std::string& targetSocialId);
    static TeamAnswer KickMemberAsync(const std::string& targetSocialId);

    static Task<std::vector<TeamMember>> GetJoinRequestsAsync();
    static Task<std::vector<std::string>> GetPlayerJoinRequestsAsync();  // the teams' ids
    static Task<> AcceptJoinRequestAsync(const std::string& targetSocialId);
    static Task<> RejectJoinRequestAsync(const std::string& targetSocialId);

    static Task<> IncrementStatAsync(int incrementValue, const std::string& statId);
    static Task<bool> IsServerHealthyAsync();  // never fails
};

}  // namespace VimbelSocial
