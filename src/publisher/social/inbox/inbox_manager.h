// What other players and the service have sent to the player.
#pragma once

#include "engine/core/task.h"
#include "publisher/social/team/team_records.h"

namespace VimbelSocial {

struct InboxItem : WireRecord {
    std::int32_t Id = 0;
    std::string OwnerSocialId, SenderSocialId;
    PlayerInfo SenderPlayerInfo;
    std::string Metadata, CreatedAt;  // as they came
    FIELDS(WireRecord, Id, OwnerSocialId, SenderSocialId, SenderPlayerInfo, Metadata, CreatedAt)
};

struct InboxResponse : WireRecord {
    std::vector<InboxItem> Items;
    FIELDS(WireRecord, Items)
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
