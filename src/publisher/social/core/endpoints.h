// Where the social services are reached. Production and development differ in their hosts alone.
#pragma once

#include <string>
#include <string_view>

namespace VimbelSocial {

// A path below the proxy's API. A name in braces stands for the request's argument.
struct Endpoint {
    const Endpoint* parent;
    std::string_view suffix;

    std::string url(std::string_view argument = {}) const;  // in the environment that holds now
};

std::string HealthCheckEp();
std::string ChatEp();

// Leaves alone whatever may stand inside one piece of a path or one value of a query.
std::string escapedForUrl(std::string_view text);

inline constexpr Endpoint Api{nullptr, "/proxy/api/v1"};

inline constexpr Endpoint PlayerEp{&Api, "/player"};
inline constexpr Endpoint PlayerUp{&PlayerEp, "/save"};
inline constexpr Endpoint GetPlayerWithSocialIDEp{&PlayerEp, "/{socialId}/detail"};

inline constexpr Endpoint LeaderboardEp{&Api, "/leaderboard"};
inline constexpr Endpoint PlayerScoreEp{&LeaderboardEp, "/{id}/score"};
inline constexpr Endpoint BoardEp{&LeaderboardEp, "/get_board_ext"};
inline constexpr Endpoint EventGroupEp{&LeaderboardEp, "/get_group"};
inline constexpr Endpoint UserEp{&LeaderboardEp, "/get_user"};

inline constexpr Endpoint HonorWallEp{&Api, "/honorwall"};
inline constexpr Endpoint HonorWallGrantEp{&HonorWallEp, "/grant"};

inline constexpr Endpoint GetInboxEp{&Api, "/inbox/get"};
inline constexpr Endpoint InboxReadEp{&Api, "/inbox/mark_as_read"};

inline constexpr Endpoint TournamentEp{&Api, "/tournament"};
inline constexpr Endpoint TournamentsAll{&TournamentEp, "/all"};
inline constexpr Endpoint TournamentsMine{&TournamentEp, "/mine"};
inline constexpr Endpoint TournamentsResult{&TournamentEp, "/result"};
inline constexpr Endpoint TournamentAddScoreEp{&TournamentEp, "/score"};
inline constexpr Endpoint TournamentAddScoresEp{&TournamentEp, "/scores"};
inline constexpr Endpoint TournamentInit{&TournamentEp, "/init"};
inline constexpr Endpoint TournamentGetBoardEp{&TournamentEp, "/get_board"};
inline constexpr Endpoint TournamentJoinEp{&TournamentEp, "/join"};
inline constexpr Endpoint TournamentClaimEp{&TournamentEp, "/result/claim"};
inline constexpr Endpoint TournamentRefreshEp{&TournamentEp, "/refresh"};
inline constexpr Endpoint TournamentGetStatesEp{&TournamentEp, "/states"};
inline constexpr Endpoint TournamentAddMatchEp{&TournamentEp, "/add_match"};
inline constexpr Endpoint TournamentListMatchesEp{&TournamentEp, "/list_matches"};

inline constexpr Endpoint TeamEp{&Api, "/team"};
inline constexpr Endpoint GetTeamsEp{&TeamEp, "/suggest"};
inline constexpr Endpoint SearchTeamsEp{&TeamEp, "/search"};
inline constexpr Endpoint GetTeamDetailEp{&TeamEp, "/detail"};
inline constexpr Endpoint JoinTeamEp{&TeamEp, "/join"};
inline constexpr Endpoint CreateTeamEp{&TeamEp, "/create"};
inline constexpr Endpoint UpdateTeamEp{&TeamEp, "/update"};
inline constexpr Endpoint LeaveTeamEp{&TeamEp, "/leave"};
inline constexpr Endpoint PromoteTeamMemberEp{&TeamEp, "/promote_member"};
inline constexpr Endpoint DemoteTeamMemberEp{&TeamEp, "/demote_member"};
inline constexpr Endpoint KickTeamMemberEp{&TeamEp, "/kick_member"};
inline constexpr Endpoint AcceptJoinEp{&TeamEp, "/accept"};
inline constexpr Endpoint RejectJoinEp{&TeamEp, "/reject"};
inline constexpr Endpoint JoinRequestsEp{&TeamEp, "/join_requests"};
inline constexpr Endpoint PlayerJoinRequestsEp{&TeamEp, "/player_join_requests"};
inline constexpr Endpoint IncrementStatEp{&TeamEp, "/stat/increment"};

}  // namespace VimbelSocial
