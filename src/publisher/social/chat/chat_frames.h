// What the chat server sends. One WebSocket message is one frame: an envelope around a payload.
#pragma once

#include <optional>

#include "engine/base/json.h"

namespace VimbelSocial {

struct IncomingMessageWrapper {
    std::string Id, Type, Channel;
    Json Payload;  // a tree until the type is known
    void describe(auto& wire) { wire("id", Id)("type", Type)("channel", Channel)("payload", Payload); }
};

struct HelpRequestData {
    std::int32_t Requested = 0, Received = 0;
    std::vector<std::string> Senders;
    void describe(auto& wire) { wire("requested", Requested)("received", Received)("senders", Senders); }
};

struct RewardData {
    std::string RewardId;
    std::int32_t MaxReceiver = 0;
    std::vector<std::string> Receivers;
    void describe(auto& wire) {
        wire("reward_id", RewardId)("max_receiver", MaxReceiver)("receivers", Receivers);
    }
};

struct JoinRequestData {
    std::string SocialId, PlayerName, ProfilePicture;

    void describe(auto& wire) {
        wire("social_id", SocialId)("player_name", PlayerName)("profile_picture", ProfilePicture);
    }
};

// One player has accepted, rejected or kicked another.
struct MembershipData : JoinRequestData {
    std::string TargetSocialId, TargetPlayerName, TargetProfilePicture;

    void describe(auto& wire) {
        JoinRequestData::describe(wire);
        wire("target_social_id", TargetSocialId)("target_player_name", TargetPlayerName);
        wire("target_profile_picture", TargetProfilePicture);
    }
};

// The member that the payload type names is there, and the others are not.
struct MessagePayload {
    std::optional<std::string> TextMessage;
    std::optional<HelpRequestData> HelpRequest;
    std::optional<RewardData> Reward;
    std::optional<JoinRequestData> JoinRequest;
    std::optional<MembershipData> JoinAccept, JoinReject, Kick;

    void describe(auto& wire) {
        wire("text_message", TextMessage)("help_request", HelpRequest)("reward", Reward);
        wire("join_request", JoinRequest)("join_accept", JoinAccept)("join_reject", JoinReject)("kick", Kick);
    }
};

struct MessageContentPayload {
    std::string Id, SenderId, SenderName, SenderProfilePicture, PayloadType;
    MessagePayload SpecificPayload;
    std::int64_t CreatedAt = 0, UpdatedAt = 0, Version = 0;
    std::optional<std::int64_t> DeletedAt;

    void describe(auto& wire) {
        wire("id", Id)("sender", SenderId)("sender_name", SenderName);
        wire("sender_profile_picture", SenderProfilePicture)("payload_type", PayloadType);
        wire("payload", SpecificPayload)("created_at", CreatedAt)("updated_at", UpdatedAt);
        wire("version", Version)("deleted_at", DeletedAt);
    }
};

struct DeletedMessagePayload {
    std::string Id;
    void describe(auto& wire) { wire("id", Id); }
};

struct DeniedPayload {
    std::string Reason, SourceEventId;
    void describe(auto& wire) { wire("reason", Reason)("source_event_id", SourceEventId); }
};

struct AckPayloadWrapper {
    std::string PayloadType, SourceEventId;
    Json Payload;

    void describe(auto& wire) {
        wire("payload_type", PayloadType)("payload", Payload)("source_event_id", SourceEventId);
    }
};

struct HistoryDeliveredPayload {
    std::vector<MessageContentPayload> Messages;
    bool HasMore = false;
    void describe(auto& wire) { wire("messages", Messages)("has_more", HasMore); }
};

}  // namespace VimbelSocial
