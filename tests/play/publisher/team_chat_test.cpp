/*
 * Tests the team chat over a real local connection: connecting and its token, acknowledgements,
 * giving up and connecting again, and the list of messages the manager keeps. stage.meddle puts a
 * function in front of the chat server; it sees each frame first, and when it returns true the
 * server doesn't handle that frame itself. stage.frames() holds what the client sent. Real network
 * traffic is awaited with eventually, while the client's own time limits are passed with
 * skipSeconds, and mixing up the two makes a connection time out that was about to succeed.
 */
#include <netinet/in.h>

#include "device/telemetry.h"
#include "engine/base/clock.h"
#include "framework/helpers/text_list.h"
#include "play/publisher/social_stage.h"
#include "publisher/social/chat/team_chat_manager.h"
#include "publisher/social/chat/vimbel_chat.h"
#include "publisher/vimbel_log.h"

namespace social = VimbelSocial;
using social::TeamChatManager;
using social::VimbelChat;
using testing::ElementsAre;
using testing::HasSubstr;

// The player has founded team 7 and has not opened its chat yet.
static void asLeader(const std::function<void(SocialStage&, SocialHost&)>& session) {
    // The id 7 is checked here because the tests below rely on it, in the channel name "team_7"
    // and when joining again.
    playSocially(Profile(), [&](SocialStage& stage, SocialHost& host) {
        ASSERT_EQ(resultOf(social::TeamManager::CreateTeam("Vipers", 0, "", {}, 0))->id, "7");
        session(stage, host);
    });
}

// Init has to come first, as the chat connects in the player's name. A function that returns a
// value can't use ASSERT_TRUE, hence the EXPECT_TRUE.
static std::shared_ptr<TeamChatManager> openChat(SocialHost& host) {
    EXPECT_TRUE(host.use("Init", "Ready"));
    return resultOf(TeamChatManager::GetCurrentTeamChatAsync());
}

TEST(TeamChat, ConnectsWithATokenThatNoLogLearns) {
    asLeader([](SocialStage& stage, SocialHost& host) {
        // With logging off, the search for secrets at the end would prove little.
        VimbelLog::isLoggingEnabled(true);
        setRemote("vimbel_chat_enabled", "true");
        ASSERT_TRUE(host.use("Init", "Marked as initialized"));
        ASSERT_TRUE(host.use("Say", "Hello", "Successfully received ack"));
        EXPECT_EQ(stage.frames().front()["type"].asText() + stage.frames().front()["channel"].asText(),
                  "connectteam_7");

        // The token is the last parameter of the address, so it starts behind the last equals
        // sign.
        const std::string target = stage.requests("/ws/es").at(0).target,
                          token = target.substr(target.rfind('=') + 1);
        EXPECT_EQ(target, "/chat_server/api/v1/ws/es?social_id=p1&token=" + token);
        // A JWT has three parts, divided by dots: header, claims and signature.
        const std::vector<std::string> parts = splitAt('.', token);
        EXPECT_EQ(fromBase64(parts.at(0)), R"({"alg":"HS256","typ":"JWT"})");
        const Json claims = Json::parse(*fromBase64(parts.at(1)));
        // 360 days of 86400 seconds.
        EXPECT_EQ(claims["exp"].asInteger() - claims["iat"].asInteger(), 31104000);

        // Swallows the frames, so the message below leaves the client but is never acknowledged.
        stage.meddle([](auto&, const Json&) { return true; });
        ASSERT_TRUE(host.use("Say", "Anybody?", "Sending new_message"));
        skipSeconds(10.1);
        EXPECT_THAT(host.latest(),
                    HasSubstr("Send Error: Failed to send message. Reason: Server acknowledgment timed out"));

        // The open connection has to go first, or the chat would be opened over it. With another
        // secret the server turns the new one down, and the text of that failure is another place
        // where an address with its token could be written.
        VimbelChat::shutDown();
        publisherIds().GameSecret = "another secret";
        ASSERT_TRUE(host.use("Open the chat", "Connection Failed: "));
        std::string written = host.log();
        for (const Report& report : Telemetry::log()) written += Json(report.parameters).text();
        // The header is the same in each token, so finding it would betray the second token as
        // well as the first. The claims are left out of the search.
        for (const std::string& secret : {parts.at(0), parts.at(2), std::string("secret")})
            EXPECT_EQ(written.find(secret), std::string::npos) << secret;
    });
}

TEST(TeamChat, AThousandMessagesAreAcknowledgedInOrderOrReportedWhileTheServerKeepsHangingUp) {
    asLeader([](SocialStage& stage, SocialHost& host) {
        const auto chat = openChat(host);
        int heard = 0;
        // Breaks the connection at frames 130, 260 and so on, and the frame that triggers it is
        // lost. Announcements of the channel count too, so the breaks fall at different places
        // within the batches of ten.
        stage.meddle([&](LocalServer::Peer& peer, const Json&) {
            if (++heard % 130 == 0) peer.breakOff();
            return heard % 130 == 0;
        });
        std::size_t failed = 0;
        chat->OnError +=
            [&](const std::string& title, const std::string&) { failed += title == "Send Error"; };
        std::vector<std::string> ackedIds;
        VimbelChat::Client()->MessageAcknowledged +=
            [&](const std::string&, const social::AckPayloadWrapper& ack) {
                ackedIds.push_back(ack.SourceEventId);
            };
        // Ten at a time. The last of them is acknowledged, or the connection goes; pauses pass quickly.
        for (int said = 0; said < 1000; said += 10) {
            // Time is skipped only while the connection is closed, to shorten the pause before the
            // next attempt. Skipping while it is being set up would use up its time limit.
            ASSERT_TRUE(eventually([&] {
                if (VimbelChat::ConnectionState() == social::WebSocketState::Closed) skipSeconds(0.1);
                return chat->isAvailable();
            }));
            Task<> last;
            // Only the last task of the batch is kept, which is enough because acknowledgements
            // come in order. The text is the running number, by which the order is judged later.
            for (int i = 0; i < 10; ++i) last = chat->SendTextMessageAsync(std::to_string(said + i));
            ASSERT_TRUE(eventually([&] { return last.isDone() || !chat->isAvailable(); }));
        }
        // Lets the wait for outstanding acknowledgements run out, so that each message is either
        // acknowledged or reported before they are counted.
        skipSeconds(10.1);
        stage.meddle({});

        // Acknowledgements carry only the id of a frame, so the numbers are found through what the
        // server received. Frames without a body, such as the announcement of the channel, are
        // passed over.
        std::map<std::string, std::string> bodies;
        for (const Json& frame : stage.frames())
            bodies[frame["id"].asText()] = frame["payload"]["body"].asText();
        std::vector<int> acknowledged;
        for (const std::string& id : ackedIds) {
            if (!bodies.at(id).empty()) acknowledged.push_back(std::stoi(bodies.at(id)));
        }
        // No message may vanish silently or be counted on both sides.
        EXPECT_EQ(acknowledged.size() + failed, 1000u);
        // A break costs at most the batch under way. About a thousand frames have seven breaks, so
        // some 930 messages should get through.
        EXPECT_GT(acknowledged.size(), 900u);
        EXPECT_GE(stage.requests("/ws/es").size(), 7u);
        EXPECT_TRUE(std::ranges::is_sorted(acknowledged));
        ASSERT_TRUE(eventually([&] { return chat->isAvailable(); }));
        std::vector<int> kept;
        for (const auto& message : resultOf(chat->GetHistoryAsync(1000)))
            kept.push_back(std::stoi(dynamic_cast<social::TextMessage&>(*message).Text));
        // Looks for a neighbour that is equal or smaller, so it finds repeated messages as well as
        // misplaced ones.
        EXPECT_TRUE(std::ranges::adjacent_find(kept, std::greater_equal()) == kept.end())
            << "Once each, in order";
        // The history may hold more than was acknowledged, since a message can arrive and its
        // acknowledgement get lost. Both lists have to be sorted for this comparison, as the two
        // checks above have shown.
        EXPECT_TRUE(std::ranges::includes(kept, acknowledged));
    });
}

TEST(TeamChat, GivesUpAfterFiveAttemptsAndConnectsAgainWhenAsked) {
    asLeader([](SocialStage& stage, SocialHost& host) {
        // Held weakly, so that the test itself doesn't keep alive the manager whose end it checks
        // further down.
        const std::weak_ptr<TeamChatManager> first = openChat(host);
        // New connections are refused from now on, and the first frame breaks the present one.
        stage.isChatShut = true;
        stage.meddle([](LocalServer::Peer& peer, const Json&) {
            peer.breakOff();
            return true;
        });
        first.lock()->SendTextMessageAsync("Hello");
        ASSERT_TRUE(eventually(VimbelChat::IsAttemptingReconnection));
        const double lost = Clock::time();
        ASSERT_TRUE(eventually([] {
            if (VimbelChat::ConnectionState() == social::WebSocketState::Closed) skipSeconds(0.1);
            return VimbelChat::isClosedAndIdle();
        }));
        EXPECT_NEAR(Clock::time() - lost, 135, 6) << "Each of the ten waits may end a frame late";
        // The first connection and five attempts to get it back.
        EXPECT_EQ(stage.requests("/ws/es").size(), 6u);

        // Asked while the server is away, it leaves a new manager behind that waits for the next connection.
        const auto waiting = TeamChatManager::GetCurrentTeamChatAsync();
        // The refusal takes real time, which skipping doesn't give it.
        ASSERT_TRUE(
            eventually([] { return VimbelChat::ConnectionState() == social::WebSocketState::Closed; }));
        // Passes the time limit for the connection. The task then still yields a manager, only one
        // that isn't available.
        skipSeconds(15.1);
        EXPECT_FALSE(resultOf(waiting)->isAvailable());
        // The new manager has replaced the first, and nobody may hold on to the old one.
        EXPECT_TRUE(first.expired());

        stage.isChatShut = false;
        stage.meddle({});
        const std::size_t before = stage.frames().size();
        ASSERT_TRUE(host.use("Say", "Back", "Player 1 says: Back"));
        // An old manager that was still listening would announce the channel a second time.
        EXPECT_EQ(stage.frames().size() - before, 2u) << "One announcement and the message";
    });
}

TEST(TeamChat, AServerThatNeverAnswersCostsOneAttempt) {
    asLeader([](SocialStage&, SocialHost& host) {
        ASSERT_TRUE(host.use("Init", "Ready"));
        // It takes connections, and that is all.
        const int silent = ::socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{};
        socklen_t size = sizeof(address);
        ASSERT_EQ(::listen(silent, 1), 0);
        ASSERT_EQ(::getsockname(silent, reinterpret_cast<sockaddr*>(&address), &size), 0);
        const std::string reachable = std::exchange(
            publisherIds().ChatHost, format("ws://127.0.0.1:{0}", int(ntohs(address.sin_port))));
        const Task<bool> unanswered = VimbelChat::ConnectAsync();
        // Just beyond the time limit for connecting. The attempt has to end in false, and must not
        // stand in the way of the next one.
        skipSeconds(15.1);
        EXPECT_FALSE(resultOf(unanswered));

        publisherIds().ChatHost = reachable;
        EXPECT_TRUE(resultOf(VimbelChat::ConnectAsync()));
    });
}

TEST(TeamChat, AnnouncesItsChannelAgainAfterItsOwnCloseAndAfterComingBackToTheTeam) {
    asLeader([](SocialStage&, SocialHost& host) {
        const auto chat = openChat(host);
        // After a close of its own the client has to connect and announce the channel again, or
        // the server would not know where the next message belongs.
        VimbelChat::shutDown();
        ASSERT_TRUE(host.use("Say", "Again", "Player 1 says: Again"));

        ASSERT_TRUE(host.use("Leave the team", "Leave: done"));
        ASSERT_TRUE(host.use("Open the chat", "No team was found, so there is no chat"));
        ASSERT_TRUE(host.use("Join a team", "7", "Join: done"));
        // The same team, but a new manager. The test still holds the old one, so the two can't
        // happen to share an address.
        EXPECT_NE(resultOf(TeamChatManager::GetCurrentTeamChatAsync()), chat);
    });
}

TEST(TeamChat, KeepsItsMessagesAndJoinRequestsInStepWithTheServer) {
    asLeader([](SocialStage& stage, SocialHost& host) {
        const auto chat = openChat(host);
        const auto frameOf = [](const std::string& type, const std::string& payload) {
            const Json frame =
                Json::object({{"type", type}, {"channel", "team_7"}, {"payload", Json::parse(payload)}});
            return frame.text();
        };
        // The server says these before it acknowledges a help for nobody.
        const auto serverSays = [&](const std::vector<std::string>& frames) {
            // The acknowledgement is pushed last on the same connection, and SendHelpAsync
            // finishes with it. So when this returns, the client has received the frames before
            // it, and the tests need not poll for them. Other frames go to the server as usual.
            stage.meddle([&](LocalServer::Peer& peer, const Json& frame) {
                if (frame["type"].asText() != "send_help") return false;
                for (const std::string& each : frames) peer.push(each);
                peer.push(frameOf("acked", Json::object({{"source_event_id", frame["id"]}}).text()));
                return true;
            });
            resultOf(chat->SendHelpAsync("nobody"));
            stage.meddle({});
        };
        const auto text = [&](const std::string& type, const std::string& id) {
            return frameOf(type,
                           R"({"id":")" + id + R"(","payload_type":"text","payload":{"text_message":"hi"}})");
        };
        // Lists the ids as the manager orders them and cuts each at its last underscore, so that a
        // join request reads "join_request_z". An id without an underscore stays whole.
        const auto listed = [&] {
            std::string ids;
            for (const auto& message : chat->messages())
                ids += message->ID.substr(0, message->ID.rfind('_')) + " ";
            return ids;
        };
        std::vector<std::string> news;
        chat->OnNewMessage += [&](const auto& message) { news.push_back(message->Sender.name); };
        const std::string request = frameOf("message_created", R"({"payload_type":"join_request"})");
        const auto refreshes = [&] { return stage.requests("/team/join_requests").size(); };

        stage.answer(
            "/team/join_requests",
            SocialStage::Answer{.body = R"([{"social_id": "z", "player_info": {"player_name": "Zoe"}}])"});
        // The two notices of a request lead to two fetches but to one entry for Zoe, and the
        // repeated "a" is listed once.
        serverSays({text("message_created", "x"), request, request, text("message_created", "a"),
                    text("message_created", "a")});
        ASSERT_TRUE(eventually([&] { return refreshes() == 2; }));
        for (int page = 0; page < 2; ++page) EXPECT_EQ(resultOf(chat->GetHistoryAsync()).size(), 1u);
        EXPECT_EQ(listed(), "a x join_request_z ");
        // Three announcements for five frames, as repetitions aren't news. The messages without a
        // sender come as "Unknown". The order is left open because Zoe's request arrives by a
        // fetch of its own.
        EXPECT_THAT(news, testing::UnorderedElementsAre("Unknown", "Unknown", "Zoe"));

        VimbelLog::isLoggingEnabled(true);
        stage.answer("/team/join_requests", SocialStage::Answer{500});
        // The fetch fails this time, so the request known before has to stay. "x" is removed, and
        // the update of "b", which was not listed yet, adds it.
        serverSays({request, frameOf("message_deleted", R"({"id":"x"})"), text("message_updated", "b")});
        ASSERT_TRUE(host.hears("Error refreshing join requests: "));
        EXPECT_EQ(listed(), "a b join_request_z ");
        stage.answer("/team/join_requests", SocialStage::Answer{.body = "[]"});
        serverSays({frameOf(
            "message_created",
            R"({"payload_type":"join_accept","payload":{"join_accept":{"target_social_id":"z"}}})")});
        EXPECT_TRUE(eventually([&] { return listed() == "a b "; })) << "an accepted request waits no more";

        // The newest message is at the front, so the request for help just made is found there.
        // Helping changes that entry in the list instead of adding another.
        resultOf(chat->RequestHelpAsync(2));
        const std::string id = chat->messages().front()->ID;
        resultOf(chat->SendHelpAsync(id));
        const auto& help = dynamic_cast<social::HelpMessage&>(*chat->messages().front());
        EXPECT_TRUE(help.IsHelpedByMe);
        EXPECT_THAT(help.Senders, ElementsAre("p1"));

        const std::size_t kept = chat->messages().size();
        // The acknowledgement shows that the long message was sent; it just isn't kept in the
        // list.
        ASSERT_TRUE(host.use("Say", std::string(20'000, 'x'), "Successfully received ack"));
        EXPECT_EQ(chat->messages().size(), kept) << "A thousand of any size would fill the memory";

        ASSERT_TRUE(host.use("Say", "  ", "Input Error: Message cannot be empty"));
        // Nobody answers the request for the history, so the wait has to end with an exception and
        // not go on for ever.
        stage.meddle([](auto&, const Json&) { return true; });
        const auto unanswered = chat->GetHistoryAsync();
        skipSeconds(10.1);
        EXPECT_THROW(resultOf(unanswered), social::OperationCanceled);
    });
}
