/*
 * Turns calls on team objects into proxy requests and folds the answers back into those objects. A
 * Team or TeamMember hands its id to TeamService, and attempt turns the outcome into true or false
 * with a log line. Join, update and kick go through refresh as well, which writes the answered
 * team into the same object the host already holds. TeamManager makes new Team objects from
 * answers and passes the service's events on through events of its own.
 */
#include "publisher/social/team/team.h"

#include "publisher/social/core/request.h"
#include "publisher/social/core/social.h"
#include "publisher/social/team/team_service.h"

namespace VimbelSocial {

// A TeamOperationException from the work is logged and becomes false. The parameter is a Task<>,
// so a team in the service's answer is dropped here; operations that need it wrap the request in
// refresh first.
static Task<bool> attempt(Task<> work, const char* filter, const char* prefix) {
    return orElse<TeamOperationException>(succeeds(std::move(work)), {filter, prefix}, false);
}

// An empty body is no failure to the service, but callers here can't go on without a team.
// Throwing the service's own exception type lets attempt treat both cases alike.
static TeamResponse required(const std::optional<TeamResponse>& answer) {
    if (!answer) throw TeamOperationException("The answer holds no team");
    return *answer;
}

// Takes over the role unchanged, REQUESTED included; separating askers from members is left to
// Team::GetTeamMembers.
TeamMember TeamMember::FromServerModel(const TeamMemberResponse& serverModel) {
    return {.id = serverModel.SocialId,
            .name = serverModel.PlayerInfo.PlayerName,
            .profilePicture = serverModel.PlayerInfo.ProfilePicture,
            .score = serverModel.Score,
            .helps = serverModel.Helps,
            .badge = serverModel.PlayerInfo.Badge,
            .role = serverModel.Role};
}

// Built from this copy alone, without a request. The status is a constant 1, not something the
// server told, and fields not set here keep the defaults of Player.
Player TeamMember::GetProfile() const {
    Player player;
    player.playerName = name;
    player.socialId = id;
    player.profilePicture = profilePicture;
    player.status = 1;
    player.badge = badge;
    return player;
}

Task<bool> TeamMember::PromoteMemberAsync() const {
    return attempt(TeamService::PromoteMemberAsync(id), "TeamMember", "Failed to promote member: ");
}

Task<bool> TeamMember::DemoteMemberAsync() const {
    return attempt(TeamService::DemoteMemberAsync(id), "TeamMember", "Failed to demote member: ");
}

// Sets the four fields that a later refresh leaves alone, then shares the rest with
// UpdateFromResponse. TeamStat is the response's own object, not a copy of it.
std::shared_ptr<Team> Team::FromTeamResponse(const TeamResponse& response) {
    const auto team = std::make_shared<Team>();
    team->id = response.TeamId;
    team->count = response.OnlineCount;
    team->country = response.Country;
    team->TeamStat = response.TeamStat;
    team->UpdateFromResponse(response);
    return team;
}

// Replaces the whole member list, so references and iterators into members are invalid afterwards.
void Team::UpdateFromResponse(const TeamResponse& response) {
    name = response.Name;
    description = response.Description;
    stars = response.Stars;
    capacity = response.Capacity;
    size = response.Size;
    requiredLevel = response.RequiredLevel;
    weeklyHelps = response.WeeklyHelps;
    type = response.TeamType;
    badgeId = response.Badge;
    members.clear();
    for (const TeamMemberResponse& member : response.TeamMembers)
        members.push_back(TeamMember::FromServerModel(member));
}

// Works on a copy, so members keeps the askers. What stays has a role from 1 to 3: REQUESTED (0)
// goes, and so would a number such as 4 that the enum doesn't name.
std::vector<TeamMember> Team::GetTeamMembers() const {
    std::vector<TeamMember> accepted = members;
    std::erase_if(accepted, [](const TeamMember& member) {
        return member.role < TeamMemberRole::MEMBER || member.role > TeamMemberRole::LEADER;
    });
    return accepted;
}

// Goes through GetTeamMembers, so a player whose request is still open doesn't count as a member.
// The result is as old as the last refresh.
bool Team::IsMember() const {
    const std::string me = Social::Instance().GetPlayer().socialId;
    return std::ranges::any_of(GetTeamMembers(), [&](const TeamMember& member) { return member.id == me; });
}

// The coroutine holds the team by shared_ptr, which keeps it alive until the answer comes even if
// the host lets go of it. When the request fails or holds no team, the exception leaves before the
// update and the old values stay whole.
static Task<> refresh(std::shared_ptr<Team> team, TeamService::TeamAnswer answer) {
    team->UpdateFromResponse(required(co_await answer));
}

// shared_from_this throws std::bad_weak_ptr for a Team that no shared_ptr owns, and does so before
// attempt can catch it. The joined event is raised inside the service call, so its subscribers
// still see this Team as it was before the refresh.
Task<bool> Team::JoinAsync() {
    return attempt(refresh(shared_from_this(), TeamService::JoinTeamAsync(id)), "Team",
                   "Failed to join team: ");
}

// The request carries no team id, so it is the same whichever Team this is called on. The Team
// isn't refreshed and may still list the player.
Task<bool> Team::LeaveAsync() const {
    return attempt(TeamService::LeaveTeamAsync(), "Team", "Failed to leave team: ");
}

Task<bool> Team::UpdateTeamInfoAsync(const std::string& newName, int newCapacity, int newRequiredLevel,
                                     TeamType teamType, const std::string& newDescription, int newBadgeId) {
    // The order follows the fields of TeamSettings, not the parameters above. UpdateTeamAsync
    // reads the settings before it returns its task, so they may be local.
    const TeamSettings settings{newName, newDescription, newCapacity, newRequiredLevel, newBadgeId, teamType};
    return attempt(refresh(shared_from_this(), TeamService::UpdateTeamAsync(settings)), "Team",
                   "Failed to update team info: ");
}

// The member may be an element of this team's own list: its id goes into the request before
// refresh clears that list.
Task<bool> Team::KickMemberAsync(const TeamMember& member) {
    return attempt(refresh(shared_from_this(), TeamService::KickMemberAsync(member.id)), "Team",
                   "Failed to kick member: ");
}

// Asks the proxy anew and leaves members alone. A failure looks the same as having no requests: an
// empty list.
Task<std::vector<TeamMember>> Team::GetJoinRequestsAsync() const {
    return orElse<TeamOperationException>(TeamService::GetJoinRequestsAsync(),
                                          {"Team", "Failed to get join requests: "});
}

Task<bool> Team::AcceptJoinRequestAsync(const std::string& requestingSocialId) const {
    return attempt(TeamService::AcceptJoinRequestAsync(requestingSocialId), "Team",
                   "Failed to accept join request: ");
}

Task<bool> Team::RejectJoinRequestAsync(const std::string& requestingSocialId) const {
    return attempt(TeamService::RejectJoinRequestAsync(requestingSocialId), "Team",
                   "Failed to reject join request: ");
}

Task<bool> Team::IncrementStatAsync(int incrementValue, const std::string& statId) const {
    return attempt(TeamService::IncrementStatAsync(incrementValue, statId), "Team",
                   "Error incrementing objective: ");
}

namespace {

// Subscribes once, in the constructor, so each service event reaches the manager's subscribers
// once. Events raised before the first Instance() are not passed on.
struct ManagerEvents : Singleton<ManagerEvents> {
    Event<> joined, left, created;

    ManagerEvents() {
        TeamService::OnTeamJoined() += [this] { joined(); };
        TeamService::OnTeamLeft() += [this] { left(); };
        TeamService::OnTeamCreated() += [this] { created(); };
    }
};

// Every operation of the manager begins here, which is what starts the passing on of events.
LogLine managerLine(const char* prefix) {
    ManagerEvents::Instance();
    return {"TeamManager", prefix};
}

// The term is taken by value because the coroutine may go on after the caller's string is gone.
Task<TeamManager::Teams> findTeams(std::string term) {
    TeamManager::Teams teams;
    for (const TeamResponse& team : co_await TeamService::GetTeamsAsync(term))
        teams.push_back(Team::FromTeamResponse(team));
    co_return teams;
}

Task<std::shared_ptr<Team>> asTeam(TeamService::TeamAnswer answer) {
    co_return Team::FromTeamResponse(required(co_await answer));
}

}  // namespace

// Asking for one of these events also sets up the passing on, so a subscriber needs no earlier
// operation.
Event<>& TeamManager::OnTeamJoined() { return ManagerEvents::Instance().joined; }
Event<>& TeamManager::OnTeamLeft() { return ManagerEvents::Instance().left; }
Event<>& TeamManager::OnTeamCreated() { return ManagerEvents::Instance().created; }

Task<TeamManager::Teams> TeamManager::Search(const std::string& term) {
    return orElse(findTeams(term), managerLine("Error getting suggested teams: "));
}

Task<std::shared_ptr<Team>> TeamManager::CreateTeam(std::string name, int badge, std::string description,
                                                    TeamType type, int requiredLevel) {
    // Made before the request, so that ManagerEvents is subscribed by the time the service raises
    // created and joined. The strings above are parameters by value because this function is a
    // coroutine.
    const LogLine line = managerLine("Error creating team: ");
    const TeamSettings settings{name, description, Team::UsualCapacity, requiredLevel, badge, type};
    try {
        co_return co_await asTeam(TeamService::CreateTeamAsync(settings));
    } catch (const std::exception& fault) {
        // Logs as the other operations do, but rethrows the same exception instead of handing out
        // a substitute.
        line.error(fault);
        throw;
    }
}

// The substitute is a fresh Team, not a null pointer, so a caller tells failure by the empty id.
Task<std::shared_ptr<Team>> TeamManager::GetTeam(const std::string& teamId) {
    return orElse(asTeam(TeamService::GetTeamAsync(teamId)), managerLine("Error getting team: "),
                  std::make_shared<Team>());
}

Task<std::string> TeamManager::GetMyTeamId() {
    return orElse(TeamService::GetMyTeamIdAsync(), managerLine("Error getting my team ID: "));
}

Task<std::vector<std::string>> TeamManager::GetMyJoinRequests() {
    return orElse(TeamService::GetPlayerJoinRequestsAsync(),
                  managerLine("Error getting my join requests : "));
}

// Tells whether the team server answered its health check with success, not whether the device has
// a network.
Task<bool> TeamManager::IsUserOnline() {
    return orElse(TeamService::IsServerHealthyAsync(), managerLine("Error checking online status: "), false);
}

}  // namespace VimbelSocial
