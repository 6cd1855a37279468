// How a team chat's list of messages follows the server: notifications, history and join requests.
#include "engine/base/codec.h"
#include "framework/helpers/text_helpers.h"
#include "publisher/social/chat/team_chat_manager.h"
#include "publisher/social/chat/vimbel_chat.h"
#include "publisher/social/core/request.h"
#include "publisher/social/team/team_service.h"

namespace VimbelSocial {

static constexpr const char* Filter = "TeamChatManager";
static constexpr double HistorySeconds = 10;
static constexpr std::size_t LargestMessage = 16 << 10;  // bytes on the wire; a thousand of them are kept

static bool isJoinRequest(const std::shared_ptr<ChatMessage>& message) {
    return message->Type == ChatMessageType::JOIN_REQUEST;
}

static const std::string& requester(const std::shared_ptr<ChatMessage>& request) {
    return static_cast<const JoinRequestMessage&>(*request).RequestingSocialId;
}

template <class Message>
static void raiseIfOfKind(const TeamChatManager::MessageEvent<Message>& event,
                          const std::shared_ptr<ChatMessage>& message) {
    if (const auto fitting = std::dynamic_pointer_cast<Message>(message)) event(fitting);
}

void TeamChatManager::raiseByKind(const std::shared_ptr<ChatMessage>& message) const {
    raiseIfOfKind(OnTextMessageReceived, message);
    raiseIfOfKind(OnHelpMessageReceived, message);
    raiseIfOfKind(OnRewardMessageReceived, message);
    raiseIfOfKind(OnJoinRequestMessageReceived, message);
    raiseIfOfKind(OnJoinAcceptMessageReceived, message);
    raiseIfOfKind(OnJoinRejectMessageReceived, message);
}

ChatMessages::iterator TeamChatManager::find(const std::string& id) {
    return std::ranges::find_if(messages_, [&](const auto& message) { return message->ID == id; });
}

bool TeamChatManager::knowsRequestOf(const std::string& socialId) const {
    return std::ranges::any_of(messages_, [&](const auto& message) {
        return isJoinRequest(message) && requester(message) == socialId;
    });
}

void TeamChatManager::putInOrder(bool areRequestsLast) {
    const auto isBefore = [=](const auto& a, const auto& b) {
        if (areRequestsLast && isJoinRequest(a) != isJoinRequest(b)) return isJoinRequest(b);
        return a->ID < b->ID;
    };
    // Mostly all but the newest are in order already.
    const auto strays = std::ranges::is_sorted_until(messages_, isBefore);
    std::stable_sort(strays, messages_.end(), isBefore);
    std::inplace_merge(messages_.begin(), strays, messages_.end(), isBefore);
    if (messages_.size() > MostMessages) messages_.erase(messages_.begin(), messages_.end() - MostMessages);
}

std::shared_ptr<ChatMessage> TeamChatManager::convert(const MessageContentPayload& payload) const {
    const std::shared_ptr<ChatMessage> message = ConvertPayloadToChatMessage(payload);
    if (message && toWire(payload).text().size() > LargestMessage) {
        VimbelLog::LogError(channelId_, "Error converting payload to chat message: it is too long");
        return nullptr;
    }
    if (const auto help = std::dynamic_pointer_cast<HelpMessage>(message))
        help->IsHelpedByMe = helpedMessageIds_.contains(help->ID);
    return message;
}

void TeamChatManager::markHelped(const std::string& messageId) {
    helpedMessageIds_.insert(messageId);
    const auto found = find(messageId);
    const auto help = found == messages_.end() ? nullptr : std::dynamic_pointer_cast<HelpMessage>(*found);
    if (!help) return;
    help->Help();
    OnMessageUpdate(help);
    OnHelpMessageReceived(help);
}

// Everybody in the channel hears of a kick or an acceptance. One that names nobody is meant for whoever gets
// it.
bool TeamChatManager::isAboutPlayer(const std::optional<MembershipData>& change) const {
    return !change || change->TargetSocialId.empty() || change->TargetSocialId == socialId_;
}

void TeamChatManager::HandleMessageCreated(const std::string& channel,
                                           const MessageContentPayload& payload) try {
    if (channel != channelId_) return;
    const std::string type = lowerCase(payload.PayloadType);
    if (type == "kick") {
        if (!isAboutPlayer(payload.SpecificPayload.Kick)) return;
        OnPlayerKicked();
        TeamService::TriggerTeamLeft();
    } else if (type == "join_accept") {
        if (isAboutPlayer(payload.SpecificPayload.JoinAccept)) TeamService::TriggerTeamJoined();
        // Only those who decide on requests hold any; the others needn't ask the server.
        if (std::ranges::any_of(messages_, isJoinRequest)) RefreshJoinRequestsAsync();
    } else if (type == "join_request") {
        RefreshJoinRequestsAsync();
    } else {
        addCreated(payload);
    }
} catch (const std::exception& fault) {
    VimbelLog::LogError(channelId_, std::string("Error handling message created: ") + fault.what());
}

void TeamChatManager::addCreated(const MessageContentPayload& payload) {
    const std::shared_ptr<ChatMessage> message = convert(payload);
    if (!message || find(message->ID) != messages_.end()) return;
    messages_.push_back(message);
    putInOrder();
    OnNewMessage(message);
    raiseByKind(message);
    if (message->Type == ChatMessageType::JOIN_REJECT) RefreshJoinRequestsAsync();
}

void TeamChatManager::HandleMessageUpdated(const std::string& channel,
                                           const MessageContentPayload& payload) try {
    if (channel != channelId_) return;
    VimbelLog::Log(channelId_, "Message updated: " + payload.Id);
    const std::shared_ptr<ChatMessage> message = convert(payload);
    if (!message) return;
    if (const auto known = find(message->ID); known != messages_.end()) {
        *known = message;
    } else {
        messages_.push_back(message);
        putInOrder(false);
    }
    OnMessageUpdate(message);
    raiseByKind(message);
} catch (const std::exception& fault) {
    VimbelLog::LogError(channelId_, std::string("Error handling message updated: ") + fault.what());
}

void TeamChatManager::HandleMessageDeleted(const std::string& channel,
                                           const DeletedMessagePayload& deletion) try {
    if (channel != channelId_) return;
    VimbelLog::Log(channelId_, "Message deleted: " + deletion.Id);
    const auto known = find(deletion.Id);
    if (known == messages_.end()) return;
    const std::shared_ptr<ChatMessage> message = *known;
    messages_.erase(known);
    OnMessageDelete(message);
} catch (const std::exception& fault) {
    VimbelLog::LogError(channelId_, std::string("Error handling message deleted: ") + fault.what());
}

Task<ChatMessages> TeamChatManager::GetHistoryAsync(int limit, std::string fromMessageId,
                                                    Cancellation cancellation) {
    const auto self = shared_from_this();
    if (!checkAvailable() || std::exchange(isLoadingHistory_, true)) co_return ChatMessages();
    const Finally done([this] { isLoadingHistory_ = false; });
    try {
        const ChatMessages history = co_await fetchHistory(limit, fromMessageId, cancellation);
        mergeHistory(history);
        co_return history;
    } catch (const OperationCanceled& fault) {
        VimbelLog::Log(Filter, "History request timed out");
        VimbelLog::Log(Filter, std::string("History request canceled: ") + fault.what());
        throw;
    } catch (const std::exception& fault) {
        OnError("History Error", std::string("Failed to get message history: ") + fault.what());
    }
    co_return ChatMessages();
}

// A page doesn't say which request it answers, so every page of the channel counts.
Task<ChatMessages> TeamChatManager::fetchHistory(int limit, std::string fromMessageId,
                                                 Cancellation cancellation) {
    const auto self = shared_from_this();
    const std::shared_ptr<ChatClient> client = VimbelChat::Client();
    ChatMessages history;
    bool hasPage = false;
    const ChatClient::FrameEvent<HistoryDeliveredPayload>::Handler takePage =
        [&](const std::string& channel, const HistoryDeliveredPayload& page) {
            if (channel != channelId_ || history.size() >= MostMessages) return;
            hasPage = true;
            for (const MessageContentPayload& payload : page.Messages) {
                if (const auto message = convert(payload); message && !isJoinRequest(message))
                    history.push_back(message);
            }
        };
    client->HistoryReceived += takePage;
    const Finally leave([&] { client->HistoryReceived -= takePage; });

    const Json request =
        Json::object({{"from_message_id", fromMessageId}, {"limit", limit}, {"request_id", newGuid()}});
    const Task<> sending = client->SendMessageAsync(channelId_, "history_requested", request, false);
    const auto listing = orElse(fetchJoinRequests(), {Filter, "Error fetching join requests: "});
    co_await sending;
    co_await Wait::until([&] { return hasPage; }, HistorySeconds, cancellation);
    if (!hasPage) throw OperationCanceled();

    if (const std::optional<ChatMessages> requests = co_await listing)
        history.insert(history.end(), requests->begin(), requests->end());
    co_return history;
}

// A join request has a new ID each time it is fetched, so it is known by who asks.
void TeamChatManager::mergeHistory(const ChatMessages& history) {
    std::set<std::string_view> ids;
    for (const auto& message : messages_) ids.insert(message->ID);
    for (const auto& message : history) {
        if (isJoinRequest(message) ? knowsRequestOf(requester(message)) : ids.contains(message->ID)) continue;
        if (const auto help = std::dynamic_pointer_cast<HelpMessage>(message))
            help->IsHelpedByMe = helpedMessageIds_.contains(help->ID);
        messages_.push_back(message);
        ids.insert(message->ID);
    }
    putInOrder();
}

// None for a player who has no say in them. A failure stays one: it must not look like an empty list.
Task<std::optional<ChatMessages>> TeamChatManager::fetchJoinRequests() {
    const auto self = shared_from_this();
    const std::shared_ptr<Team> team = co_await TeamManager::GetTeam(teamId_);
    const bool mayDecide = std::ranges::any_of(team->GetTeamMembers(), [&](const TeamMember& member) {
        return member.id == socialId_ && member.role >= TeamMemberRole::COLEADER;
    });
    if (!mayDecide || team->id.empty() || socialId_.empty()) co_return std::nullopt;
    ChatMessages requests;
    for (const TeamMember& request : co_await TeamService::GetJoinRequestsAsync())
        requests.push_back(messageOfRequest(request));
    co_return requests;
}

// One at a time; whoever asks meanwhile makes it go round once more.
Task<> TeamChatManager::RefreshJoinRequestsAsync() {
    isRefreshDue_ = true;
    if (std::exchange(isRefreshing_, true)) co_return;
    const auto self = shared_from_this();
    const Finally done([this] { isRefreshing_ = false; });
    while (std::exchange(isRefreshDue_, false)) {
        try {
            if (const std::optional<ChatMessages> pending = co_await fetchJoinRequests())
                swapJoinRequests(*pending);
        } catch (const std::exception& fault) {
            VimbelLog::LogError(channelId_, std::string("Error refreshing join requests: ") + fault.what());
        }
    }
}

void TeamChatManager::swapJoinRequests(const ChatMessages& pending) {
    ChatMessages news = pending;
    std::erase_if(news, [&](const auto& request) { return knowsRequestOf(requester(request)); });
    std::erase_if(messages_, isJoinRequest);
    messages_.insert(messages_.end(), pending.begin(), pending.end());
    putInOrder();
    for (const auto& request : news) {
        OnNewMessage(request);
        raiseByKind(request);
    }
}

}  // namespace VimbelSocial
