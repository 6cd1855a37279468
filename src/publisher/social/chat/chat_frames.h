// What the chat server sends. One WebSocket message is one frame: an envelope around a payload.
#pragma once

#include "publisher/social/core/wire.h"

namespace VimbelSocial {

// ChatClient drops a frame whose Type or Channel is empty; an empty Id is accepted.
struct IncomingMessageWrapper : WireRecord {
    std::string Id, Type, Channel;
    Json Payload;  // a tree until the type is known
    FIELDS(WireRecord, Id, Type, Channel, Payload)
};

struct HelpRequestData : WireRecord {
    // HelpMessage shows Requested as its Max.
    std::int32_t Requested = 0, Received = 0;
    std::vector<std::string> Senders;
    FIELDS(WireRecord, Requested, Received, Senders)
};

struct RewardData : WireRecord {
    std::string RewardId;
    std::int32_t MaxReceiver = 0;
    std::vector<std::string> Receivers;
    FIELDS(WireRecord, RewardId, MaxReceiver, Receivers)
};

struct JoinRequestData : WireRecord {
    std::string SocialId, PlayerName, ProfilePicture;
    FIELDS(WireRecord, SocialId, PlayerName, ProfilePicture)
};

// One player has accepted, rejected or kicked another.
struct MembershipData : JoinRequestData {
    std::string TargetSocialId, TargetPlayerName, TargetProfilePicture;
    // The base named here is JoinRequestData, so its three fields belong to this record too.
    FIELDS(JoinRequestData, TargetSocialId, TargetPlayerName, TargetProfilePicture)
};

// The member that the payload type names is there, and the others are not.
struct MessagePayload : WireRecord {
    // Being optional, an absent part can be told from an empty one; without it no message is made.
    std::optional<std::string> TextMessage;
    std::optional<HelpRequestData> HelpRequest;
    std::optional<RewardData> Reward;
    std::optional<JoinRequestData> JoinRequest;
    std::optional<MembershipData> JoinAccept, JoinReject, Kick;
    FIELDS(WireRecord, TextMessage, HelpRequest, Reward, JoinRequest, JoinAccept, JoinReject, Kick)
};

// PayloadType, in any case of letters, selects the member of SpecificPayload that is read. Two
// fields have other names on the wire: SenderId is sender, and SpecificPayload is payload.
struct MessageContentPayload : WireRecord {
    std::string Id, SenderId, SenderName, SenderProfilePicture, PayloadType;
    MessagePayload SpecificPayload;
    std::int64_t CreatedAt = 0, UpdatedAt = 0, Version = 0;
    std::optional<std::int64_t> DeletedAt;
    FIELDS(WireRecord, Id, SenderId, SenderName, SenderProfilePicture, PayloadType, SpecificPayload,
           CreatedAt, UpdatedAt, Version, DeletedAt)
    const char* wireNames() const override { return "SenderId = sender, SpecificPayload = payload"; }
};

// Carries no content, so a listener has to find the message by its Id.
struct DeletedMessagePayload : WireRecord {
    std::string Id;
    FIELDS(WireRecord, Id)
};

struct DeniedPayload : WireRecord {
    std::string Reason, SourceEventId;
    FIELDS(WireRecord, Reason, SourceEventId)
};

// SourceEventId is the ID of our frame that is being answered. Payload stays a tree because its
// form depends on PayloadType: for history_delivered it is a HistoryDeliveredPayload.
struct AckPayloadWrapper : WireRecord {
    std::string PayloadType, SourceEventId;
    Json Payload;
    FIELDS(WireRecord, PayloadType, Payload, SourceEventId)
};

// Comes inside an acknowledgement, not as a frame type of its own.
struct HistoryDeliveredPayload : WireRecord {
    std::vector<MessageContentPayload> Messages;
    bool HasMore = false;
    FIELDS(WireRecord, Messages, HasMore)
};

}  // namespace VimbelSocial
