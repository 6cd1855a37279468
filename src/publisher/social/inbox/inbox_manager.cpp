/*
 * Fetches the inbox and marks items as read, through layers that each treat a failure in their own
 * way. InboxService logs it and wraps it in InboxOperationException; InboxManager replaces that
 * with an empty list or false, so its callers need no try.
 */
#include "publisher/social/inbox/inbox_manager.h"

#include "publisher/social/core/request.h"

namespace VimbelSocial {

static constexpr const char *GetFailed = "Error getting inbox: ",
                            *MarkFailed = "Error marking inbox item as read: ";

template <class T>
static Task<std::optional<T>> ask(const Endpoint& endpoint, const Json::Members& own,
                                  const char* setUpFailed) {
    try {
        // Returned without co_await, so the handler below sees only what is thrown before the task
        // is handed back. Later failures surface where the caller awaits it.
        return MakeRequestAsync<T>({endpoint, remoteTimeout("inbox_base_timeout", 30), own});
    } catch (const std::exception& fault) {
        LogLine{"InboxApi", setUpFailed}.error(fault);
        throw;
    }
}

Task<std::vector<InboxItem>> InboxService::GetInboxAsync() {
    try {
        // An answer without a value counts as an empty inbox.
        co_return (co_await ask<InboxResponse>(GetInboxEp, {}, GetFailed)).value_or(InboxResponse()).Items;
    } catch (const std::exception& fault) {
        LogLine{"InboxService", GetFailed}.error(fault);
        // Taken inside the handler, so the new exception carries its cause.
        throw InboxOperationException("Failed to retrieve inbox", std::current_exception());
    }
}

Task<> InboxService::MarkAsReadAsync(int inboxItemId) {
    try {
        co_await ask<Unread>(InboxReadEp, {{"id", inboxItemId}}, "Error marking as read: ");
    } catch (const std::exception& fault) {
        LogLine{"InboxService", MarkFailed}.error(fault);
        throw InboxOperationException("Failed to mark inbox item as read", std::current_exception());
    }
}

Task<std::vector<InboxItem>> InboxManager::GetInbox() {
    return orElse(InboxService::GetInboxAsync(), {"InboxManager", GetFailed});
}

Task<bool> InboxManager::MarkAsRead(int inboxItemId) {
    return orElse(succeeds(InboxService::MarkAsReadAsync(inboxItemId)), {"InboxManager", MarkFailed}, false);
}

}  // namespace VimbelSocial
