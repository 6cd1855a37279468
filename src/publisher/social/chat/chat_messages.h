// The messages of a team's chat as a host sees them. They live in memory only.
#pragma once

#include "publisher/social/chat/chat_frames.h"
#include "publisher/social/team/team.h"

namespace VimbelSocial {

enum class ChatMessageType : std::int32_t {
    TEXT,
    HELP,
    REWARD,
    JOIN_REQUEST,
    JOIN_ACCEPT,
    TEAM_UPDATES,  // nothing makes one
    JOIN_REJECT,
    KICK
};

struct ChatMessage {
    virtual ~ChatMessage() = default;

    const ChatMessageType Type;
    std::string ID;
    TeamMember Sender;
    std::int64_t CreatedAt = 0, UpdatedAt = 0;

protected:
    explicit ChatMessage(ChatMessageType type) : Type(type) {}
};
using ChatMessages = std::vector<std::shared_ptr<ChatMessage>>;

struct TextMessage : ChatMessage {
    explicit TextMessage(std::string text) : ChatMessage(ChatMessageType::TEXT), Text(std::move(text)) {}

    std::string Text;
};

struct HelpMessage : ChatMessage {
    explicit HelpMessage(const HelpRequestData& data)
        : ChatMessage(ChatMessageType::HELP),
          Max(data.Requested),
          Received(data.Received),
          Senders(data.Senders) {}
    void Help() { IsHelpedByMe = true; }

    std::int32_t Max, Received;
    std::vector<std::string> Senders;
    bool IsHelpedByMe = false;
};

struct JoinRequestMessage : ChatMessage {
    explicit JoinRequestMessage(const JoinRequestData& data)
        : ChatMessage(ChatMessageType::JOIN_REQUEST),
          RequestingSocialId(data.SocialId),
          RequestingPlayerName(data.PlayerName),
          RequestingProfilePicture(data.ProfilePicture) {}

    std::string RequestingSocialId, RequestingPlayerName, RequestingProfilePicture;
};

// A message that says just what its payload says.
template <ChatMessageType Kind, class Data>
struct MessageOf : ChatMessage, Data {
    explicit MessageOf(const Data& data) : ChatMessage(Kind), Data(data) {}
};
using RewardMessage = MessageOf<ChatMessageType::REWARD, RewardData>;
using JoinAcceptMessage = MessageOf<ChatMessageType::JOIN_ACCEPT, MembershipData>;
using JoinRejectMessage = MessageOf<ChatMessageType::JOIN_REJECT, MembershipData>;
using KickMessage = MessageOf<ChatMessageType::KICK, MembershipData>;

// None for an unknown type, and for a payload without the part that its type names.
std::shared_ptr<ChatMessage> ConvertPayloadToChatMessage(const MessageContentPayload& payload);
// A pending request as a leader sees it among the messages, with a new ID each time.
std::shared_ptr<JoinRequestMessage> messageOfRequest(const TeamMember& request);

}  // namespace VimbelSocial
