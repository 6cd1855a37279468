/*
 * Sends the team requests and gives their failures one shape. An Operation pairs an endpoint with
 * its texts; run makes the request through ask, lets an optional hook look at the answer, and
 * turns whatever is thrown on the way into a logged TeamOperationException. The events are raised
 * from such hooks, so subscribers hear of a change before the caller gets the answer. Reading the
 * player's team id and the health check bypass run and handle failure in their own way.
 */
#include "publisher/social/team/team_service.h"

#include "publisher/meta_data_utils.h"
#include "publisher/social/core/request.h"

namespace VimbelSocial {

namespace {

struct ServiceEvents : Singleton<ServiceEvents> {
    Event<> joined, left, created;
};

// An operation's endpoint and its texts. {0} is the team's id.
struct Operation {
    // These constants are constexpr, so the endpoint they refer to must have static storage.
    const Endpoint& endpoint;
    const char* logged;
    const char* failure;
    // Left out, it repeats the operation's own logged text. Join does that; Leave gives one, so it
    // logs "Error leaving: " when set-up fails and "Error leaving team: " for the operation.
    const char* loggedAtSetUp = logged;  // when the request can't even be made
};

constexpr Operation ReadPlayer{PlayerEp, "Error getting my team: ", "Failed to retrieve team information"};
constexpr Operation Suggest{GetTeamsEp, "Error getting teams: ", "Failed to retrieve teams list",
                            "Error listing teams: "};
// Borrows its texts from Suggest, which must therefore stand above it. The log doesn't tell a
// failed search from failed suggestions.
constexpr Operation Search{SearchTeamsEp, Suggest.logged, Suggest.failure, Suggest.loggedAtSetUp};
// For team 42 the failure reads "Failed to retrieve team 42". An operation whose texts hold {0}
// must send a team_id, because run takes the number from there.
constexpr Operation Detail{GetTeamDetailEp, "Error getting team {0}: ", "Failed to retrieve team {0}"};
constexpr Operation Create{CreateTeamEp, "Error creating team: ", "Failed to create team"};
constexpr Operation Join{JoinTeamEp, "Error joining team {0}: ", "Failed to join team {0}"};
constexpr Operation Leave{LeaveTeamEp, "Error leaving team: ", "Failed to leave team", "Error leaving: "};
constexpr Operation Update{UpdateTeamEp, "Error updating team: ", "Failed to update team", "Error: "};
constexpr Operation Promote{PromoteTeamMemberEp, "Error promoting member: ", "Failed to promote team member",
                            "Error: "};
constexpr Operation Demote{DemoteTeamMemberEp, "Error demoting member: ", "Failed to demote team member"};
constexpr Operation Kick{KickTeamMemberEp, "Error kicking member: ", "Failed to kick team member"};
constexpr Operation ListRequests{JoinRequestsEp,
                                 "Error getting join requests: ", "Failed to get team join requests"};
constexpr Operation ListOwnRequests{PlayerJoinRequestsEp,
                                    "Error getting player join requests: ", ListRequests.failure};
constexpr Operation Accept{AcceptJoinEp, "Error accepting join request: ", "Failed to accept join request"};
constexpr Operation Reject{RejectJoinEp, "Error rejecting join request: ", "Failed to reject join request"};
constexpr Operation Increment{IncrementStatEp,
                              "Error incrementing objective: ", "Failed to increment objective"};

// Not a coroutine, so the handler sees only what is thrown while the request is being made.
// Failures that come with the answer surface at the caller's co_await. A set-up failure inside run
// is logged twice, here under TeamApi and there under TeamService.
template <class T>
Task<std::optional<T>> ask(const Operation& operation, const Json::Members& own, const std::string& teamId) {
    try {
        return MakeRequestAsync<T>({operation.endpoint, remoteTimeout("team_base_timeout", 30), own});
    } catch (const std::exception& fault) {
        VimbelLog::LogError("TeamApi", format(operation.loggedAtSetUp, teamId) + fault.what());
        throw;
    }
}

// `then` sees the answer first, and its failure is the operation's.
template <class T = TeamResponse>
Task<std::optional<T>> run(Operation operation, Json::Members own = {},
                           Callback<const std::optional<std::type_identity_t<T>>&> then = {}) {
    // Read before the try block, since the handler needs it too. Operations that send no team_id
    // have no {0} in their texts, so for them the value doesn't show.
    const std::string teamId = Json(own)["team_id"].asText();
    try {
        const std::optional<T> answer = co_await ask<T>(operation, own, teamId);
        if (then) then(answer);
        co_return answer;
    } catch (const std::exception& fault) {
        VimbelLog::LogError("TeamService", format(operation.logged, teamId) + fault.what());
        // The original exception travels along as the cause. Callers such as attempt in team.cpp
        // catch this one type, so other exceptions must not get past here.
        throw TeamOperationException(format(operation.failure, teamId), std::current_exception());
    }
}

// Shared by create and update. An update therefore sends all the settings, and the caller must
// fill in those that are to stay as they are.
Json::Members membersOf(const TeamSettings& settings) {
    return {{"badge", settings.badge},
            {"capacity", settings.capacity},
            {"name", settings.name},
            {"required_level", settings.requiredLevel},
            {"team_type", toWire(settings.teamType)},
            {"description", settings.description}};
}

Json::Members target(const std::string& socialId) { return {{"target_social_id", socialId}}; }

using JoinRequests = std::vector<TeamMemberResponse>;

// For a list an empty body is a failure. Throwing from the hook puts it on run's usual path,
// logged and wrapped, and lets the callers dereference the result unchecked. A list with no
// entries is fine.
Task<std::optional<JoinRequests>> listRequests(const Operation& operation) {
    return run<JoinRequests>(operation, {}, [](const auto& list) {
        if (!list) throw std::runtime_error("The answer holds no list");
    });
}

// Uses ask rather than run, so a failure is not wrapped; the caller's orElse deals with it. No
// player and a player without a team both give an empty id.
Task<std::string> fetchMyTeamId() {
    const std::optional<Player> player = co_await ask<Player>(ReadPlayer, {}, "");
    co_return player && player->team ? player->team->TeamId : "";
}

}  // namespace

Event<>& TeamService::OnTeamJoined() { return ServiceEvents::Instance().joined; }
Event<>& TeamService::OnTeamLeft() { return ServiceEvents::Instance().left; }
Event<>& TeamService::OnTeamCreated() { return ServiceEvents::Instance().created; }

Task<std::optional<Player>> TeamService::GetPlayerAsync() { return run<Player>(ReadPlayer); }

Task<std::string> TeamService::GetMyTeamIdAsync() {
    return orElse(fetchMyTeamId(), {"TeamService", "Error getting my team ID: "});
}

Task<std::vector<TeamResponse>> TeamService::GetTeamsAsync(std::string searchTerm) {
    using Teams = std::vector<TeamResponse>;
    // An empty term asks for suggestions that suit the player's current level; a term such as
    // "red" goes out as search and the level stays behind. An empty body becomes an empty list.
    const auto request = searchTerm.empty()
                             ? run<Teams>(Suggest, {{"level", MetaDataUtils::CurrentLevel.get()}})
                             : run<Teams>(Search, {{"search", searchTerm}});
    co_return (co_await request).value_or(Teams());
}

TeamService::TeamAnswer TeamService::GetTeamAsync(const std::string& teamId) {
    return run(Detail, {{"team_id", teamId}});
}

TeamService::TeamAnswer TeamService::CreateTeamAsync(const TeamSettings& settings) {
    // Whoever founds a team is in it as well, so created is followed by joined. Subscribers to
    // joined needn't listen for created too.
    return run(Create, membersOf(settings), [](const auto&) {
        OnTeamCreated()();
        TriggerTeamJoined();
    });
}

TeamService::TeamAnswer TeamService::JoinTeamAsync(const std::string& teamId) {
    // Raised once the proxy has answered without an error, and not at all when the request fails.
    return run(Join, {{"team_id", teamId}}, [](const auto&) { TriggerTeamJoined(); });
}

TeamService::TeamAnswer TeamService::LeaveTeamAsync() {
    return run(Leave, {}, [](const auto&) { TriggerTeamLeft(); });
}

TeamService::TeamAnswer TeamService::UpdateTeamAsync(const TeamSettings& settings) {
    return run(Update, membersOf(settings));
}

TeamService::TeamAnswer TeamService::PromoteMemberAsync(const std::string& targetSocialId) {
    return run(Promote, target(targetSocialId));
}

TeamService::TeamAnswer TeamService::DemoteMemberAsync(const std::string& targetSocialId) {
    return run(Demote, target(targetSocialId));
}

TeamService::TeamAnswer TeamService::KickMemberAsync(const std::string& targetSocialId) {
    return run(Kick, target(targetSocialId));
}

Task<std::vector<TeamMember>> TeamService::GetJoinRequestsAsync() {
    const std::optional<JoinRequests> requests = co_await listRequests(ListRequests);
    std::vector<TeamMember> members;
    // Dereferenced without a check because listRequests never completes with an empty optional.
    // The same holds for the player's own requests below.
    for (const TeamMemberResponse& request : *requests)
        members.push_back(TeamMember::FromServerModel(request));
    co_return members;
}

// The records have the same shape as a team's requests, but here each one tells of a team the
// player asked, so the TeamId is what counts.
Task<std::vector<std::string>> TeamService::GetPlayerJoinRequestsAsync() {
    const std::optional<JoinRequests> requests = co_await listRequests(ListOwnRequests);
    std::vector<std::string> teamIds;
    for (const TeamMemberResponse& request : *requests) teamIds.push_back(request.TeamId);
    co_return teamIds;
}

// The task type has no value, so a team in the answer is dropped. Callers who want the new member
// list must fetch the team again.
Task<> TeamService::AcceptJoinRequestAsync(const std::string& targetSocialId) {
    return run(Accept, target(targetSocialId));
}

Task<> TeamService::RejectJoinRequestAsync(const std::string& targetSocialId) {
    return run(Reject, target(targetSocialId));
}

Task<> TeamService::IncrementStatAsync(int incrementValue, const std::string& statId) {
    return run(Increment, {{"incr_val", incrementValue}, {"stat_meta_id", statId}});
}

// Needs no exception handling of its own kind: the HTTP answer itself carries success or error,
// and both are logged. Its timeout has a separate key and a shorter fallback than the other
// requests, 5 against 30.
Task<bool> TeamService::IsServerHealthyAsync() {
    const HttpAnswer answer = co_await askForHealth(remoteTimeout("team_health_check_timeout", 5));
    if (answer.isSuccess())
        VimbelLog::Log("TEAM", "Server is healthy: " + answer.body);
    else
        VimbelLog::LogError("TEAM", "Health check exception: " + answer.error);
    co_return answer.isSuccess();
}

}  // namespace VimbelSocial
