/*
 * Tests the chat client over a scripted transport and then the real socket against a local
 * WebSocket server. In the first part the test plays the server: the frames that went out are kept
 * in a list, answers are fed in by hand and game time moves when pass is called. What the client
 * reports gathers in one text, so that both the events and their order can be compared. In the
 * second part the server sends from its own thread, and frameUntil delivers what arrived.
 */
#include "publisher/social/chat/chat_client.h"

#include <atomic>

#include "engine/base/clock.h"
#include "publisher/social/core/errors.h"
#include "support/local_server.h"

using namespace VimbelSocial;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

struct ScriptedTransport final : IWebSocketClient {
    WebSocketState state = WebSocketState::Closed;
    std::vector<std::string> sent;
    bool refusesToSend = false;

    WebSocketState State() const override { return state; }
    Task<> ConnectAsync(std::string, Headers) override {
        // The state changes first, so a listener of OnOpen that asks for it already finds the
        // socket open.
        state = WebSocketState::Open;
        OnOpen();
        return {};
    }
    Task<> CloseAsync() override {
        state = WebSocketState::Closed;
        return {};
    }
    Task<> SendTextAsync(std::string data) override {
        if (!refusesToSend) co_return sent.push_back(data);
        // A refusal shows itself twice, as an error event and as an exception in the returned
        // task, and the client has to cope with both.
        OnError("Send Error: refused");
        throw std::runtime_error("refused");
    }
};

void pass(double seconds) {
    // The small remainder allows for rounding. Without it, the sum of many steps of 0.05 could end
    // in one step too many.
    for (; seconds > 0.001; seconds -= 0.05) {
        Clock::beginFrame(0.05);
        Wait::step();
    }
}

struct ScriptedChat : testing::Test {
    const std::shared_ptr<ScriptedTransport> transport = std::make_shared<ScriptedTransport>();
    const std::shared_ptr<ChatClient> client = std::make_shared<ChatClient>(transport);
    std::string heard;

    ScriptedChat() {
        client->ErrorOccurred +=
            [this](const std::string& title, const std::string&) { heard += title + ";"; };
    }
    void open() { client->ConnectAsync("ws://chat", "token"); }
    // The null member is there to show that it is left out of the frame.
    auto say(int number, bool waits = false, Cancellation cancellation = nullptr) {
        return client->SendMessageAsync(
            "c", "new_message", Json::object({{"body", number}, {"gone", nullptr}}), waits, cancellation);
    }
    // The client makes up the id itself, so it is read back from the frame sent last. At least one
    // must have been sent.
    std::string lastId() const { return Json::parse(transport->sent.back())["id"].asText(); }
    // Answers the frame sent last, so it has to follow directly on the say it belongs to.
    void answer(const char* type, const char* channel) {
        const Json payload = Json::object({{"source_event_id", lastId()}});
        transport->OnMessage(
            Json::object({{"type", type}, {"channel", channel}, {"payload", payload}}).text());
    }
};

}  // namespace

TEST_F(ScriptedChat, EachFrameIsOneEventOrNone) {
    client->MessageCreated +=
        [&](const std::string&, const MessageContentPayload& message) { heard += "created " + message.Id; };
    client->MessageAcknowledged += [&](const std::string&, const AckPayloadWrapper&) { heard += "ack"; };
    client->HistoryReceived += [&](const std::string&, const HistoryDeliveredPayload& page) {
        heard += "page of " + std::to_string(page.Messages.size());
    };
    // Types and member names are matched without regard to case, and unknown members are skipped.
    // The broken character becomes one replacement sign for each of its two bytes. A member of the
    // wrong type, an empty channel, a missing payload or a space after the last brace makes the
    // frame count for nothing, without an error. An acknowledgement that wraps a history page is
    // heard as the page alone.
    const std::pair<std::string, std::string> cases[] = {
        {R"({"TYPE":"MESSAGE_CREATED","channel":"c","payload":{"ID":"x","id":"a","payload":null,"new":1}})",
         "created a"},
        {"{\"type\":\"message_created\",\"channel\":\"c\",\"payload\":{\"id\":\"\xE2\x82\"}}",
         "created \uFFFD\uFFFD"},
        {R"({"type":"message_created","channel":"c","payload":{"created_at":[]}})", ""},
        {R"({"type":"message_created","channel":"","payload":{}})", ""},
        {R"({"type":"acked","channel":"c","payload":{}})", "ack"},
        {R"({"type":"acked","channel":"c","payload":{}} )", ""},
        {R"({"type":"acked","channel":"c"})", ""},
        {R"({"type":"acked","channel":"c","payload":{"payload_type":"History_Delivered","payload":{}}})",
         "page of 0"},
        {R"({"type":"new_message","channel":"c","payload":{}})", ""},
        {R"({"type":{"acked"})", "Message Parse Error;"},
        {"[]", ""},
        {"", ""},
    };
    for (const auto& [frame, expected] : cases) {
        transport->OnMessage(frame);
        // Emptying the text here keeps one case from showing up in the next.
        EXPECT_EQ(std::exchange(heard, ""), expected) << frame;
    }
}

TEST_F(ScriptedChat, ASendEndsByItsOwnAcknowledgementByTenSecondsOrByItsCaller) {
    open();
    const auto acknowledged = say(1, true);
    EXPECT_EQ(transport->sent.back(),
              R"({"id":")" + lastId() + R"(","type":"new_message","channel":"c","payload":{"body":1}})");
    answer("acked", "c");
    const auto denied = say(2, true);
    // The id is right but the channel is not, and the next answer has the right channel but the
    // wrong type. Neither may end the wait.
    answer("acked", "another");
    answer("denied", "c");
    const Cancellation cancellation;
    const auto cancelled = say(3, true, cancellation);
    cancellation.cancel();

    // 9.9 seconds are just short of the ten after which a send gives up.
    pass(9.9);
    EXPECT_TRUE(acknowledged.result());
    EXPECT_THROW(cancelled.result(), OperationCanceled);
    // The time limit runs in scaled game time. The second that passes at scale zero does not
    // count, so the wait stays at 9.9 until the last 0.2 take it to 10.1.
    Clock::timeScale(0);
    pass(1);
    Clock::timeScale(1);
    ASSERT_FALSE(denied.isDone());
    pass(0.2);
    EXPECT_THROW(denied.result(), TimeoutError);
    // Three sends ended in three ways, and just one of them is reported as an error.
    EXPECT_EQ(heard, "Send Error;");
}

TEST_F(ScriptedChat, QueuedFramesKeepTheirOrderThroughAClosingAndAFailedSend) {
    // Without a connection a send returns false at once, but its frame is kept for later.
    for (int number = 1; number <= 4; ++number) EXPECT_FALSE(say(number).result());
    heard.clear();
    open();
    // The socket closes before any time has passed, while frames are still queued.
    transport->state = WebSocketState::Closed;
    pass(1);
    EXPECT_EQ(heard, "") << "The drain rests while the socket is closed";

    transport->refusesToSend = true;
    // The first queued frame is tried within this call, since no time passes before the state is
    // checked.
    open();
    EXPECT_EQ(transport->state, WebSocketState::Closed) << "Or nobody would connect again";
    pass(1);
    transport->refusesToSend = false;
    open();
    pass(1);
    std::vector<std::int64_t> numbers;
    for (const std::string& frame : transport->sent)
        numbers.push_back(Json::parse(frame)["payload"]["body"].asInteger());
    // The refused frame was neither lost nor moved behind the others, and none went out twice.
    EXPECT_THAT(numbers, ElementsAre(1, 2, 3, 4));
}

TEST(ChatTransport, JoinsPiecesDropsPingsAndEndsAMessageWithoutEnd) {
    // The byte 0x89 is how a ping frame begins. It appears here in the middle of a message, where
    // it is plain content.
    const std::string binary = std::string(8192, 'a') + std::string(9000, '\x89'), page(2 << 20, 'x');
    const LocalServer server({}, [&](LocalServer::Peer& peer, const std::string& wish) {
        if (wish == "close") return peer.close(1008, "go");
        if (wish == "endless")
            return peer.send(std::string(2 * ZunderWebSocketClient::LargestMessage, 'x'), 4096);
        // A message that starts with the ping byte is dropped, so it is missing from the list
        // expected below.
        peer.push("\x89" + binary, false);
        peer.push(binary, false);
        peer.send(page);
    });
    ZunderWebSocketClient socket;
    std::vector<std::string> messages, reasons;
    socket.OnMessage += [&](const std::string& bytes) { messages.push_back(bytes); };
    socket.OnClose += [&](const std::string& reason) { reasons.push_back(reason); };
    // The same socket connects twice, so it must be usable again after a connection that ended in
    // an error.
    for (const char* ending : {"endless", "close"}) {
        const Task<> connecting = socket.ConnectAsync(server.socketUrl(), {});
        ASSERT_TRUE(frameUntil([&] { return connecting.isDone(); }));
        socket.SendTextAsync("binary");
        socket.SendTextAsync(ending);
        ASSERT_TRUE(frameUntil([&] { return socket.State() == WebSocketState::Closed; }));
    }
    // Compared as a plain truth value, so a failure does not print megabytes.
    EXPECT_TRUE(messages == std::vector({binary, page, binary, page}));
    EXPECT_THAT(reasons, ElementsAre(StartsWith("WebSocket error: "), "PolicyViolation"));
}

TEST(ChatTransport, AFloodIsTakenInSmallHelpings) {
    constexpr int Flood = 400;
    std::atomic<bool> isSent = false;
    const LocalServer server({}, [&](LocalServer::Peer& peer, const std::string&) {
        for (int i = 0; i < Flood; ++i) peer.send("{}");
        isSent = true;
        isSent.notify_one();
    });
    ZunderWebSocketClient socket;
    int heard = 0, before = 0, mostInOneFrame = 0;
    socket.OnMessage += [&](const std::string&) { ++heard; };
    socket.ConnectAsync(server.socketUrl(), {});
    ASSERT_TRUE(frameUntil([&] { return socket.State() == WebSocketState::Open; }));
    socket.SendTextAsync("go");
    // Blocks without delivering anything, so the whole flood has been sent before the first frame
    // takes its share.
    isSent.wait(false);
    ASSERT_TRUE(frameUntil([&] {
        // The condition is checked once between two deliveries, so the difference is what a single
        // delivery brought. With at most 32 in each, 400 messages need 13 of them.
        mostInOneFrame = std::max(mostInOneFrame, heard - std::exchange(before, heard));
        return heard == Flood;
    }));
    EXPECT_LE(mostInOneFrame, 32);
}
