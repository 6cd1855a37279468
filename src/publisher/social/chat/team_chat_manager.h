// The chat of the player's team: its messages, and what the player may send.
//
// One manager serves one channel, and announces it on every new connection. A manager that has been replaced
// goes on only as long as a host holds it. Leaders and co-leaders find the pending join requests at the end
// of the messages.
#pragma once

#include <set>

#include "publisher/social/chat/chat_messages.h"

namespace VimbelSocial {

class TeamChatManager : public std::enable_shared_from_this<TeamChatManager> {
public:
    static constexpr std::size_t MostMessages = 1000;  // beyond these the first in order are forgotten

    // Connects when nobody else is at it. None for a player without a team.
    static Task<std::shared_ptr<TeamChatManager>> GetCurrentTeamChatAsync();
    TeamChatManager(const TeamChatManager&) = delete;
    ~TeamChatManager();

    template <class Message>
    using MessageEvent = Event<const std::shared_ptr<Message>&>;
    MessageEvent<ChatMessage> OnNewMessage, OnMessageUpdate, OnMessageDelete;
    Event<bool> OnChatAvailableStatusChanged;
    Event<const std::string&, const std::string&> OnError;  // title, message
    MessageEvent<TextMessage> OnTextMessageReceived;
    MessageEvent<HelpMessage> OnHelpMessageReceived;
    MessageEvent<RewardMessage> OnRewardMessageReceived;
    MessageEvent<JoinRequestMessage> OnJoinRequestMessageReceived;
    MessageEvent<JoinAcceptMessage> OnJoinAcceptMessageReceived;
    MessageEvent<JoinRejectMessage> OnJoinRejectMessageReceived;
    Event<> OnPlayerKicked;

    // These fail with OperationCanceled alone; every other failure is told by OnError.
    Task<> SendTextMessageAsync(std::string text, Cancellation cancellation = nullptr);
    Task<> RequestHelpAsync(int requested, Cancellation cancellation = nullptr);
    Task<> SendHelpAsync(std::string targetMessageId, Cancellation cancellation = nullptr);
    // A page, followed by the join requests; it raises no message event. Ten seconds without one cancel it.
    Task<ChatMessages> GetHistoryAsync(int limit = 100, std::string fromMessageId = "",
                                       Cancellation cancellation = nullptr);

    const ChatMessages& messages() const { return messages_; }
    bool isAvailable() const;

private:
    struct SendKind;

    explicit TeamChatManager(const std::string& teamId);
    static Task<std::shared_ptr<TeamChatManager>> findOrCreate();
    void subscribe();
    template <class... Args>
    void listen(Event<Args...>& event, void (TeamChatManager::*handler)(Args...));
    Task<> InitializeChannelAsync();
    void becomeUnavailable();
    void HandleVimbelChatConnectionStatus(bool isConnected);
    void HandleConnectionStatusChanged(bool isConnected, const std::string& reason);
    void HandleChatClientError(const std::string& title, const std::string& message);
    void HandleRequestDenied(const std::string& channel, const DeniedPayload& denial);
    Task<> send(const SendKind& kind, bool isValid, Json value, Cancellation cancellation,
                std::function<void()> whenAcknowledged = {});
    bool checkAvailable() const;

    // The message side stands in team_chat_messages.cpp.
    void HandleMessageCreated(const std::string& channel, const MessageContentPayload& payload);
    void HandleMessageUpdated(const std::string& channel, const MessageContentPayload& payload);
    void HandleMessageDeleted(const std::string& channel, const DeletedMessagePayload& deletion);
    bool isAboutPlayer(const std::optional<MembershipData>& change) const;
    void addCreated(const MessageContentPayload& payload);
    void markHelped(const std::string& messageId);
    std::shared_ptr<ChatMessage> convert(const MessageContentPayload& payload) const;
    void raiseByKind(const std::shared_ptr<ChatMessage>& message) const;
    ChatMessages::iterator find(const std::string& id);
    bool knowsRequestOf(const std::string& socialId) const;
    void putInOrder(bool areRequestsLast = true);
    Task<ChatMessages> fetchHistory(int limit, std::string fromMessageId, Cancellation cancellation);
    void mergeHistory(const ChatMessages& history);
    Task<std::optional<ChatMessages>> fetchJoinRequests();
    Task<> RefreshJoinRequestsAsync();
    void swapJoinRequests(const ChatMessages& pending);

    const std::string teamId_, channelId_, socialId_;
    std::vector<std::function<void()>> unsubscribers_;
    ChatMessages messages_;
    std::set<std::string> helpedMessageIds_;
    bool isAnnounced_ = false, isAnnouncing_ = false, isLoadingHistory_ = false;
    bool isRefreshing_ = false, isRefreshDue_ = false;
};

}  // namespace VimbelSocial
