// Feeds the social client with whatever a server might say: each text as a chat frame, and as the answer to
// every kind of request. An answer may be refused, with a JsonError; anything else is a finding.
#include <cstdlib>

#include "publisher/social/chat/chat_client.h"
#include "publisher/social/chat/chat_messages.h"
#include "publisher/social/core/request.h"
#include "publisher/social/honorwall/honor_wall.h"
#include "publisher/social/inbox/inbox_manager.h"
#include "publisher/social/leaderboard/leaderboard.h"
#include "publisher/social/tournament/tournament_records.h"

using namespace VimbelSocial;

struct OpenTransport final : IWebSocketClient {
    WebSocketState State() const override { return WebSocketState::Open; }
    Task<> ConnectAsync(std::string, Headers) override { return {}; }
    Task<> CloseAsync() override { return {}; }
    Task<> SendTextAsync(std::string) override { return {}; }
};

static void convert(const std::string&, const MessageContentPayload& payload) {
    ConvertPayloadToChatMessage(payload);
}

// Few texts would find their way through the envelope by chance, so each is also tried as a payload.
static void hearAsFrames(const std::string& text) {
    const auto transport = std::make_shared<OpenTransport>();
    const auto client = std::make_shared<ChatClient>(transport);
    client->MessageCreated += &convert;
    client->HistoryReceived += [](const std::string& channel, const HistoryDeliveredPayload& page) {
        for (const MessageContentPayload& payload : page.Messages) convert(channel, payload);
    };
    transport->OnMessage(text);
    for (const std::string type : {"message_created", "message_deleted", "acked", "denied"})
        transport->OnMessage(R"({"channel":"c","type":")" + type + R"(","payload":)" + text + "}");
}

// What was read is stored, and must then read as the same.
template <class Answer>
static void hearAsAnswer(const std::string& text) {
    std::optional<Answer> answer;
    try {
        answer = parseWireAs<Answer>(text);
    } catch (const JsonError&) {
        return;
    }
    const Json written = toWire(answer);
    if (toWire(parseWireAs<Answer>(written.text())) != written) std::abort();
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, std::size_t count) {
    const std::string text(reinterpret_cast<const char*>(bytes), count);
    hearAsFrames(text);
    for (const auto hear : {hearAsAnswer<Player>, hearAsAnswer<std::vector<TeamResponse>>,
                            hearAsAnswer<TournamentErrorResponse>, hearAsAnswer<TournamentsResponse>,
                            hearAsAnswer<MyTournamentsResponse>, hearAsAnswer<TournamentBoardResponse>,
                            hearAsAnswer<TournamentMatches>, hearAsAnswer<LeaderboardContainer>,
                            hearAsAnswer<InboxResponse>, hearAsAnswer<HonorWallResponse>})
        hear(text);
    return 0;
}
