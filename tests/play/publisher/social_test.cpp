/*
 * Plays whole sessions of the game against a staged social server and checks teams, tournaments,
 * leaderboard, inbox and honour wall, both by what the host shows and by what reached the server.
 * SocialHost::use triggers a named action, and its last argument is the text that has to turn up,
 * so it is also how the tests wait. SocialStage answers the requests; a test can replace the
 * answer for one path or, with "*", for all of them, and {} brings back the usual one. What has to
 * outlive a restart passes from run to run through a shared Profile. Waiting periods are skipped,
 * not sat out.
 */
#include <thread>

#include "engine/base/preferences.h"
#include "play/publisher/social_stage.h"
#include "publisher/social/core/social.h"
#include "publisher/social/honorwall/honor_wall.h"
#include "publisher/social/inbox/inbox_manager.h"
#include "publisher/social/leaderboard/leaderboard.h"
#include "publisher/social/team/team_service.h"
#include "publisher/social/tournament/offline_scores.h"
#include "publisher/social/tournament/tournament_manager.h"

namespace social = VimbelSocial;
using social::TeamManager;
using social::TournamentManager;
using testing::HasSubstr;
using testing::Not;

// The connection breaks off without an answer, as for a phone that has lost its network.
static const SocialStage::Answer NoNetwork{.breaksOff = true};
// The run of tournament 1 that the tests enter; the key of its stored board ends in the same two
// numbers, "-1-2". Another second number means another run, which has to be joined anew.
static constexpr social::RunId Today{1, 2};

// Both games call this at about the same time, each with its own name and score and with the line
// it expects of the other. The score starts at 0 on entering, so the board shows "Ann: 0" before
// it shows "Ann: 40".
static void meetInTournament(SocialHost& host, const std::string& name, const std::string& score,
                             const std::string& rival) {
    ASSERT_TRUE(host.use("List tournaments", "Tournament 1"));
    ASSERT_TRUE(host.use("Enter the tournament", name + ": 0"));
    ASSERT_TRUE(host.use("Score in the tournament", score, "Score taken"));
    // The rival scores whenever its thread gets there, so the board is fetched again until the
    // rival's line shows up. That line includes the final score; a bare name would already match
    // at "Bob: 0". The limit turns a rival that has failed into a failed expectation below instead
    // of an endless loop.
    for (int tries = 0; tries < 2000 && host.latest().find(rival) == std::string::npos; ++tries)
        ASSERT_TRUE(host.use("Tournament board", name + ": " + score));
    // Both sides have to see the same order, the higher score first, whoever asks.
    EXPECT_THAT(host.latest(), HasSubstr("Bob: 70\nAnn: 40"));
}

// One half of a dialogue with playApplicant, which runs on another thread. The two share no lock:
// each waits for a text or a server state that the other brings about, so a step moved here needs
// its counterpart moved there.
static void playFounder(SocialHost& host) {
    ASSERT_TRUE(host.use("Rename", "Ann", "Renamed"));
    ASSERT_TRUE(host.use("Found a team", "Vipers", "Team created\nTeam joined"));
    ASSERT_TRUE(host.use("Open the chat", "Chat is open"));
    // The applicant searches for "Ready", so he can't find the team before this update has gone
    // through. By then it is closed, and his joining leaves a request instead of making him a
    // member.
    ASSERT_TRUE(resultOf(social::TeamService::UpdateTeamAsync(
        {.name = "Ready Vipers", .teamType = social::TeamType::CLOSED})));
    ASSERT_TRUE(host.hears(" asks to join as "));
    // The id is fetched once and serves for accepting and for kicking, because the name changes
    // twice meanwhile.
    const std::string bob = resultOf(social::TeamService::GetJoinRequestsAsync()).at(0).id;
    // Bob's name says when he listens.
    ASSERT_TRUE(eventually(
        [] { return resultOf(social::TeamService::GetJoinRequestsAsync()).at(0).name == "Bobby"; }));
    // The applicant takes his old name back before he speaks, hence "Bob says" and not "Bobby
    // says".
    ASSERT_TRUE(host.use("Accept", bob, "Bob says: Hello"));
    // Joining is announced to the one who joins; the founder has to be spared it.
    EXPECT_THAT(host.latest(), Not(HasSubstr("Team joined")));
    // The applicant waits for this greeting before he asks for help, and his request for help is
    // what ends the wait here.
    ASSERT_TRUE(host.use("Say", "Welcome", "Bob needs help"));
    ASSERT_TRUE(host.use("Kick", bob, "Kick: done"));
    meetInTournament(host, "Ann", "40", "Bob: 70");
    EXPECT_THAT(host.log(), Not(HasSubstr("Kicked out")));
}

// The other half of playFounder. It first checks what a mere applicant may not do, and only then
// gives the sign to be accepted.
static void playApplicant(SocialHost& host) {
    ASSERT_TRUE(host.use("Rename", "Bob", "Renamed"));
    ASSERT_TRUE(eventually([] { return !resultOf(TeamManager::Search("Ready")).empty(); }));
    // "Join: done" means only that the request was delivered. The next three checks show the state
    // in between: the request is listed, membership is still false, and the chat refuses him.
    ASSERT_TRUE(host.use("Join a team", "7", "Join: done"));
    EXPECT_THAT(resultOf(TeamManager::GetMyJoinRequests()), testing::ElementsAre("7"));
    EXPECT_FALSE(resultOf(TeamManager::GetTeam("7"))->IsMember());
    ASSERT_TRUE(host.use("Say", "Too early", "Request Denied: Not a member yet"));
    // This rename is the sign the founder polls for. The wait for "Team joined" belongs to the
    // same step, so the acceptance comes while he is listening for it.
    ASSERT_TRUE(host.use("Rename", "Bobby", "Team joined"));
    ASSERT_TRUE(host.use("Rename", "Bob", "Renamed"));
    ASSERT_TRUE(host.use("Say", "Hello", "Ann says: Welcome"));
    // The founder kicks him as soon as he hears this call for help, so the text awaited here is
    // the answer to the kick, not to the request.
    ASSERT_TRUE(host.use("Ask for help", "2", "Kicked out\nTeam left"));
    meetInTournament(host, "Bob", "70", "Ann: 40");
}

TEST(Social, TwoGamesMeetInATeamAndInATournament) {
    const SocialStage stage;
    // Each game gets its own profile, and with it its own player, while both talk to the one
    // stage. The part is a plain function, since the same frame of Init before and inbox after
    // goes around both.
    const auto run = [&](void (*part)(SocialHost&)) {
        const Profile profile;
        play(profile, [&](Player&) {
            stage.enter();
            SocialHost host;
            ASSERT_TRUE(host.use("Init", "Ready as p"));
            part(host);
            ASSERT_TRUE(host.use("Claim the inbox", "Claim welcome: done"));
            ASSERT_TRUE(host.use("Claim the inbox", "The inbox is empty"));
        });
    };
    // Neither game can finish without the other, so they have to run side by side. The join comes
    // before the stage is examined, so that the requests of both are in.
    std::thread applicant(run, playApplicant);
    run(playFounder);
    applicant.join();
    EXPECT_EQ(stage.lastBody("/team/create")["capacity"].asInteger(), 50);
    // Two games with two claims each send two requests, not four: the second claim finds an empty
    // inbox and sends nothing.
    EXPECT_EQ(stage.requests("/inbox/mark_as_read").size(), 2u);
}

TEST(Social, ThePlayerOfAnEarlierRunStandsInForAServerThatFails) {
    const Profile profile;
    playSocially(profile, [](SocialStage& stage, SocialHost& host) {
        // The profile is still new, so no earlier player can stand in and the server's own error
        // has to come through.
        stage.answer("*", SocialStage::Answer{503, R"({"error_code": 42, "msg": "x"})"});
        ASSERT_TRUE(host.use("Init", "Error 42: x"));
        stage.answer("*", {});
        ASSERT_TRUE(host.use("Init", "Ready as p1"));
        ASSERT_TRUE(host.use("Init", "Multiple init requested"));
        // The refused Init and the successful one make two requests; the third Init was turned
        // away without asking the server.
        ASSERT_EQ(stage.requests("").size(), 2u);
        const LocalServer::Request request = stage.requests("").back();
        EXPECT_EQ(request.verb + request.target, "POST/proxy/api/v1/player");
        // The signature is the HMAC-SHA256 of the exact body in hex, so it has to be computed over
        // the very text that is sent.
        EXPECT_EQ(request.headers.at("Authorization"), toHex(hmacSha256("secret", request.body)));
    });
    // The same profile again: the player stored by the run above is what the failures below fall
    // back on.
    playSocially(profile, [](SocialStage& stage, SocialHost& host) {
        // Keeps the silent answer in the list below from holding up the test, as it would
        // otherwise be waited for.
        setRemote("social_player_timeout", "1");
        // No network, no answer, an empty body, an object without a player, text that isn't JSON
        // and a bare error status: each has to end with the stored player instead of an error.
        for (const SocialStage::Answer& failure :
             {NoNetwork, {.isSilent = true}, {200, ""}, {200, "{}"}, {200, "[\xFF"}, {500}}) {
            stage.answer("*", failure);
            ASSERT_TRUE(host.use("Init", "Ready as p1")) << failure.body;
        }
    });
}

TEST(Social, OfflineScoresArriveExactlyOnce) {
    SocialStage stage;
    const Profile profile;
    const auto begin = [&](SocialHost& host) {
        ASSERT_TRUE(host.use("Init", "Ready as p1"));
        ASSERT_TRUE(host.use("List tournaments", "Tournament 1"));
    };
    play(
        profile,
        [&](Player&) {
            stage.enter();
            SocialHost host;
            begin(host);
            ASSERT_TRUE(host.use("Enter the tournament", "Player 1: 0"));
            // A join fetches the board once more, and an answer that came late would take offline scores off
            // it.
            ASSERT_TRUE(eventually([] { return Preferences::has("TournamentBoardResponseKey-1-2"); }));
            ASSERT_TRUE(host.use("Score in the tournament", "10", "Score taken"));
            // From here on the game's requests reach nobody, so these scores have to be kept on
            // the device.
            publisherIds().SocialHost = "http://127.0.0.1:1";
            // The two equal scores are intended: they are two results, and storing them must not
            // merge them. The board then shows 10 + 5 + 5 + 7 = 27 although the server knows only
            // of 10.
            for (const char* score : {"5", "5", "7"})
                ASSERT_TRUE(host.use("Score in the tournament", score, "Score taken"));
            ASSERT_TRUE(host.use("Tournament board", "Player 1: 27"));
        },
        EndOfRun::Killed);
    play(profile, [&](Player&) {
        stage.enter();
        SocialHost host;
        // A damaged store must not keep Init from finishing. The text also serves as a marker:
        // once it has changed, a fresh answer has been stored.
        Preferences::setText("TournamentResponseStoreKey", "{damaged");
        // This run starts offline, so that the three scores can be counted before anything is able
        // to send them.
        const std::string reachable = std::exchange(publisherIds().SocialHost, "http://127.0.0.1:1");
        bool isStarted = false;
        TournamentManager::Init([&] { isStarted = true; });
        ASSERT_TRUE(eventually([&] { return isStarted; }));
        ASSERT_EQ(social::GetOfflineScores(Today).size(), 3u);

        publisherIds().SocialHost = reachable;
        // Overlapping starts could each send the same three scores. The total at the end shows
        // whether they did.
        for (int overlapping = 0; overlapping < 3; ++overlapping) TournamentManager::Init({});
        ASSERT_TRUE(
            eventually([&] { return Preferences::getText("TournamentResponseStoreKey") != "{damaged"; }));
        social::SaveOfflineScore(Today, 100);  // while the three are under way
        // Fewer than four means that a delivery has been struck off. The late 100 must not be
        // struck off with it merely because it was there when the answer came.
        ASSERT_TRUE(eventually([] { return social::GetOfflineScores(Today).size() < 4; }));
        // Whatever wasn't part of the first delivery goes out with a later one, which this brings
        // nearer.
        skipSeconds(30);
        ASSERT_TRUE(eventually([] { return social::GetOfflineScores(Today).empty(); }));
        ASSERT_TRUE(eventually([] { return !TournamentManager::GetTournaments().empty(); }));
        ASSERT_TRUE(host.use("Tournament board", "Player 1: "));
        // 27 from the first run and 100 from this one. A second 5 would make 132 and a lost 100
        // would leave 27; the line break rules out a longer number that begins with 127.
        EXPECT_THAT(host.latest(), HasSubstr("Player 1: 127\n"));
    });
}

TEST(Social, TheStoredListOfJoinedRunsDoesNotTakeAJoinBack) {
    playSocially(Profile(), [](SocialStage& stage, SocialHost& host) {
        // The stored list names an earlier run, 1-1, and its refresh fails, so the game goes on
        // with a list that knows nothing of run 1-2.
        Preferences::setText("MyTournamentsResponseKey", R"({"tournaments": [{"id": 1, "schedule_id": 1}]})");
        stage.answer("/tournament/mine", NoNetwork);
        ASSERT_TRUE(host.use("List tournaments", "joined: False"));
        // Turns the event into text that the next use() can wait for. The check after it then sees
        // the state after an update, which is when the old list could have overwritten the join.
        TournamentManager::OnTournamentsUpdated() += [] { logInfo("Test", "Updated"); };
        ASSERT_TRUE(host.use("Enter the tournament", "Updated"));
        EXPECT_TRUE(TournamentManager::GetTournamentById(1)->HasJoined);
    });
}

TEST(Social, ARunThatHasEndedRefusesScoresAndItsObjectFollowsTheServer) {
    playSocially(Profile(), [](SocialStage& stage, SocialHost& host) {
        ASSERT_TRUE(host.use("Init", "Ready"));
        ASSERT_TRUE(host.use("List tournaments", "Tournament 1"));
        // Without having joined, the player can't score.
        ASSERT_TRUE(host.use("Score in the tournament", "1", "Cannot add score to this tournament."));
        ASSERT_TRUE(host.use("Enter the tournament", "Player 1: 0"));
        const auto tournament = TournamentManager::GetTournamentById(1);
        EXPECT_NEAR(double(tournament->GetRemainingSeconds()), 24 * 3600, 60);

        // Four thousand million doesn't fit into a signed 32-bit number, which ends at 2147483647.
        // An answer that can't be read that way still means that the score was taken.
        stage.answer("/tournament/scores", SocialStage::Answer{.body = R"({"added_score": 4000000000})"});
        social::SaveOfflineScore(Today, 5);
        skipSeconds(30);
        EXPECT_TRUE(eventually([] { return social::GetOfflineScores(Today).empty(); }))
            << "What the server took is not sent again, however much it was";

        std::string winner;
        const auto note = [&](const social::TournamentMatches& all) {
            winner = all.at(0).ScoreUpdates.at(0).PlayerInfo.PlayerName;
        };
        // The list is asked for in the callback of the adding, so it can't overtake it. The match
        // was given only "p1"; the name "Player 1" has to come from the server. The callbacks
        // refer to locals, so the wait below has to stay in this scope.
        tournament->AddMatch({{"p1", 3}}, [&] { tournament->ListMatches(note, {}); }, {});
        ASSERT_TRUE(eventually([&] { return winner == "Player 1"; }));
        ASSERT_TRUE(host.use("Claim the result", "Result claimed"));
        ASSERT_TRUE(eventually([] { return !TournamentManager::GetTournamentResultById(1); }));

        // Moves the stage past the end of the run, which had about 24 hours left. A score saved
        // for an ended run is dropped instead of being kept for ever, as the check below shows.
        stage.now += 24 * 3600;
        social::SaveOfflineScore(Today, 5);
        ASSERT_TRUE(host.use("Score in the tournament", "1", "Tournament has ended"));
        EXPECT_TRUE(social::GetOfflineScores(Today).empty());

        // Replaces the server's list and skips ahead to the manager's next look at it.
        const auto serverLists = [&](const std::string& runs) {
            stage.answer("/tournament/all",
                         SocialStage::Answer{.body = R"({"tournaments": [)" + runs + "]}"});
            skipSeconds(30);
        };
        // The same tournament with a new schedule is a new run. The object the test has held all
        // along is updated in place: it runs again, and the join of the old run no longer counts.
        serverLists(R"({"id": 1, "schedule_id": 3, "state": 1})");
        EXPECT_TRUE(eventually([&] { return tournament->IsRunning() && !tournament->HasJoined; }));
        EXPECT_EQ(TournamentManager::GetTournamentById(1), tournament);
        // A tournament that vanishes from the list leaves its object valid for those who hold it,
        // but no longer running.
        serverLists("");
        EXPECT_TRUE(eventually([&] { return !tournament->IsRunning(); }));
    });
}

TEST(Social, ALeaderboardIsCachedAndOutlastsARefusal) {
    playSocially(Profile(), [](SocialStage& stage, SocialHost& host) {
        stage.answer("/leaderboard/get_board_ext",
                     SocialStage::Answer{500, R"({"error_code": 9, "msg": "down"})"});
        // Nothing is cached yet, so the refusal is shown.
        ASSERT_TRUE(host.use("Leaderboard", "Error 9: down"));
        stage.answer("/leaderboard/get_board_ext", {});
        ASSERT_TRUE(host.use("Leaderboard", "Player 1: 0"));
        ASSERT_TRUE(host.use("Add to the leaderboard", "10", "Player 1: 10"));
        ASSERT_TRUE(host.use("Init", "Ready"));
        ASSERT_TRUE(host.use("Add to the leaderboard", "5", "Player 1: 15"));
        const Json sent = stage.lastBody("/leaderboard/1/score");
        // The score travels as an increase, so 5 is sent and not the new total of 15.
        EXPECT_EQ(sent["operation"].asText() + sent["score"].text(), "incr5");
        ASSERT_TRUE(host.use("Leaderboard", "Player 1: 15"));
        // The refused request and the first good one. The scores added since then changed the
        // cached board without another fetch.
        EXPECT_EQ(stage.requests("/get_board_ext").size(), 2u);

        // Now the cached board is too old, and the next look asks the server.
        skipSeconds(31);
        // The server still has 1 for this player, who has already seen 15. The higher score is
        // kept and the line is sorted by it, between 20 and 12.
        stage.answer("/leaderboard/get_board_ext", SocialStage::Answer{.body = R"({"global": {"records": [
            {"player_name": "Zoe", "score": 20}, {"player_name": "Max", "score": 12}, {"social_id": "p1", "score": 1}]}})"});
        ASSERT_TRUE(host.use("Leaderboard", "Zoe: 20\nPlayer 1: 15\nMax: 12"));
    });
}

TEST(Social, FailuresComeOutAsEachFamilyPromises) {
    playSocially(Profile(), [](SocialStage& stage, SocialHost& host) {
        ASSERT_TRUE(host.use("Init", "Ready"));
        ASSERT_TRUE(host.use("Grant an honour", "3", "Honour granted"));
        ASSERT_TRUE(host.use("Grant an honour", "3", "Somebody was faster"));
        ASSERT_TRUE(host.use("Honour wall", "Player 1: Honour 3"));
        EXPECT_TRUE(resultOf(social::InboxManager::MarkAsRead(1)));
        EXPECT_FALSE(resultOf(social::InboxManager::MarkAsRead(1)));
        // An empty or blank body counts as the service's yes. A page of HTML comes from something
        // else on the way, such as a hotel's login page, and must not pass for success.
        for (const auto& [body, isTheService] :
             std::map<std::string, bool>{{"", true}, {"\n", true}, {"<html>Back soon</html>", false}}) {
            stage.answer("/inbox/mark_as_read", SocialStage::Answer{.body = body});
            EXPECT_EQ(resultOf(social::InboxManager::MarkAsRead(2)), isTheService) << body;
        }
        EXPECT_TRUE(resultOf(TeamManager::IsUserOnline()));
        // Creating a team reports failure by an exception, unlike the calls in the loop below,
        // which return something empty.
        EXPECT_THROW(resultOf(TeamManager::CreateTeam("", 0, "", {}, 0)), social::TeamOperationException);

        // Makes one task out of three callbacks. They hold copies of the completion, and setting a
        // copy completes the task that is waited for here.
        const auto lookUp = [] {
            const Completion<std::string> told;
            const auto fail = [=](const std::string&) { told.set("nobody"); };
            social::Social::Instance().GetPlayer(
                "p1", [=](const auto& player) { told.set(player.playerName); }, fail, fail);
            return resultOf(told.task());
        };
        // The last answer is valid JSON behind 3 MiB of blanks, so it is its size that has to be
        // refused. The loop must run before the first successful look-up, after which the player
        // is remembered.
        for (const SocialStage::Answer& failure :
             {NoNetwork,
              {500, "<html>"},
              {200, "[[1]]"},
              {204},
              {200, std::string(3 << 20, ' ') + R"({"social_id": "p1"})"}}) {
            stage.answer("*", failure);
            EXPECT_TRUE(resultOf(TeamManager::SuggestedTeams()).empty());
            EXPECT_EQ(resultOf(TeamManager::GetTeam("7"))->id, "");
            EXPECT_FALSE(resultOf(std::make_shared<social::Team>()->JoinAsync()));
            EXPECT_TRUE(resultOf(social::InboxManager::GetInbox()).empty());
            EXPECT_EQ(lookUp(), "nobody");
        }
        stage.answer("*", {});
        EXPECT_EQ(lookUp(), "Player 1");
        stage.answer("*", NoNetwork);
        // The player found a moment ago is answered from memory, while IsUserOnline still notices
        // that the network is gone.
        EXPECT_EQ(lookUp(), "Player 1");
        EXPECT_FALSE(resultOf(TeamManager::IsUserOnline()));
    });
}
