/*
 * Builds the chat messages that a host sees, from server payloads and from pending join requests.
 * ConvertPayloadToChatMessage looks up the payload type in a table, lets that row build the
 * message from its part and then fills in the fields common to all messages.
 */
#include "publisher/social/chat/chat_messages.h"

#include "framework/helpers/text_helpers.h"

namespace VimbelSocial {

// With the member as a template argument, each instance is a plain function of the same signature
// and fits the table.
template <class Message, auto Part>
static std::shared_ptr<ChatMessage> make(const MessagePayload& payload) {
    const auto& part = payload.*Part;
    return part ? std::make_shared<Message>(*part) : nullptr;
}

// The names must be in lower case, since the search lowers the incoming type: Help_Request finds
// help_request. A new type needs a row here and a member in MessagePayload.
static constexpr struct Conversion {
    std::string_view payloadType;
    std::shared_ptr<ChatMessage> (*convert)(const MessagePayload&);
} Conversions[] = {
    {"text", make<TextMessage, &MessagePayload::TextMessage>},
    {"help_request", make<HelpMessage, &MessagePayload::HelpRequest>},
    {"reward", make<RewardMessage, &MessagePayload::Reward>},
    {"join_request", make<JoinRequestMessage, &MessagePayload::JoinRequest>},
    {"join_accept", make<JoinAcceptMessage, &MessagePayload::JoinAccept>},
    {"join_reject", make<JoinRejectMessage, &MessagePayload::JoinReject>},
    {"kick", make<KickMessage, &MessagePayload::Kick>},
};

static std::string senderName(const MessageContentPayload& payload) {
    // These two senders show their ID as their name, whatever SenderName says.
    if (payload.SenderId == "dashboard-admin" || payload.SenderId == "system-admin") return payload.SenderId;
    return payload.SenderName.empty() ? "Unknown" : payload.SenderName;
}

std::shared_ptr<ChatMessage> ConvertPayloadToChatMessage(const MessageContentPayload& payload) {
    const auto row = std::ranges::find(Conversions, lowerCase(payload.PayloadType), &Conversion::payloadType);
    const auto message = row == std::end(Conversions) ? nullptr : row->convert(payload.SpecificPayload);
    if (!message) return nullptr;
    message->ID = payload.Id;
    message->Sender = {
        .id = payload.SenderId, .name = senderName(payload), .profilePicture = payload.SenderProfilePicture};
    // Version and DeletedAt are not carried over.
    message->CreatedAt = payload.CreatedAt;
    message->UpdatedAt = payload.UpdatedAt;
    return message;
}

std::shared_ptr<JoinRequestMessage> messageOfRequest(const TeamMember& request) {
    JoinRequestData data;
    data.SocialId = request.id;
    data.PlayerName = request.name;
    data.ProfilePicture = request.profilePicture;
    const auto message = std::make_shared<JoinRequestMessage>(data);
    message->CreatedAt = message->UpdatedAt = Clock::utcNow().ticks();
    // The time makes the ID differ between calls: player 42 at tick 1000 gives
    // join_request_42_1000.
    message->ID = format("join_request_{0}_{1}", request.id, message->CreatedAt);
    message->Sender = {.id = request.id, .name = request.name};
    return message;
}

}  // namespace VimbelSocial
