// What other players and the service have sent to the player.
#pragma once

#include "engine/core/task.h"
#include "publisher/social/team/team_records.h"

namespace VimbelSocial {

struct InboxItem {
    std::int32_t Id = 0;
    std::string OwnerSocialId, SenderSocialId;
    PlayerInfo SenderPlayerInfo;
    std::string Metadata, CreatedAt;  // as they came

    void describe(auto& wire) {
        wire("id", Id)("owner_social_id", OwnerSocialId)("sender_social_id", SenderSocialId);
        wire("sender_player_info", SenderPlayerInfo)("metadata", Metadata)("created_at", CreatedAt);
    }
};

struct InboxResponse {
    std::vector<InboxItem> Items;
    void describe(auto& wire) { wire("items", Items); }
};

// Fails with InboxOperationException.
struct InboxService {
    static Task<std::vector<InboxItem>> GetInboxAsync();
    static Task<> MarkAsReadAsync(int inboxItemId);
};

// Never fails: an empty list, or false.
struct InboxManager {
    static Task<std::vector<InboxItem>> GetInbox();
    static Task<bool> MarkAsRead(int inboxItemId);
};

}  // namespace VimbelSocial
