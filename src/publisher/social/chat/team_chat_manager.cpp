#include "publisher/social/chat/team_chat_manager.h"

#include "framework/helpers/text_helpers.h"
#include "publisher/social/chat/vimbel_chat.h"
#include "publisher/social/core/request.h"
#include "publisher/social/core/social.h"

namespace VimbelSocial {

static constexpr const char* Filter = "TeamChatManager";

namespace {

struct CurrentChat : Singleton<CurrentChat> {
    std::shared_ptr<TeamChatManager> manager;
    std::string teamId;  // as it was last read; the manager outlasts the player's leaving
    bool isBeingFound = false;
};

}  // namespace

Task<std::shared_ptr<TeamChatManager>> TeamChatManager::GetCurrentTeamChatAsync() {
    bool& isBeingFound = CurrentChat::Instance().isBeingFound;
    while (isBeingFound) co_await Wait::frame();
    isBeingFound = true;
    const Finally done([&] { isBeingFound = false; });
    co_return co_await orElse(findOrCreate(), {Filter, "Error in GetCurrentTeamChatAsync: "});
}

Task<std::shared_ptr<TeamChatManager>> TeamChatManager::findOrCreate() {
    if (VimbelChat::isClosedAndIdle()) co_await VimbelChat::ConnectAsync();
    const std::string teamId = co_await TeamManager::GetMyTeamId();
    std::shared_ptr<TeamChatManager>& current = CurrentChat::Instance().manager;
    const bool isSameTeam = std::exchange(CurrentChat::Instance().teamId, teamId) == teamId;
    if (isSameTeam && current && current->teamId_ == teamId && current->isAnnounced_) co_return current;
    if (teamId.empty()) {
        VimbelLog::Log(Filter, "Player is not in a team");
        co_return nullptr;
    }
    const std::shared_ptr<TeamChatManager> manager(new TeamChatManager(teamId));
    manager->subscribe();
    co_await manager->InitializeChannelAsync();
    current = manager;
    co_return manager;
}

TeamChatManager::TeamChatManager(const std::string& teamId)
    : teamId_(teamId), channelId_("team_" + teamId), socialId_(Social::Instance().GetPlayer().socialId) {
    VimbelLog::Log(Filter, "Initializing team chat for team " + teamId);
}

TeamChatManager::~TeamChatManager() {
    for (const auto& unsubscribe : unsubscribers_) unsubscribe();
}

// A subscription holds the manager only while a handler runs. The events outlive every manager.
template <class... Args>
void TeamChatManager::listen(Event<Args...>& event, void (TeamChatManager::*handler)(Args...)) {
    const Delegate<Args...> call = [weak = weak_from_this(), handler](Args... args) {
        if (const auto self = weak.lock()) ((*self).*handler)(args...);
    };
    event += call;
    unsubscribers_.push_back([&event, call] { event -= call; });
}

void TeamChatManager::subscribe() {
    ChatClient& client = *VimbelChat::Client();
    listen(client.ConnectionStatusChanged, &TeamChatManager::HandleConnectionStatusChanged);
    listen(client.ErrorOccurred, &TeamChatManager::HandleChatClientError);
    listen(client.RequestDenied, &TeamChatManager::HandleRequestDenied);
    listen(client.MessageCreated, &TeamChatManager::HandleMessageCreated);
    listen(client.MessageUpdated, &TeamChatManager::HandleMessageUpdated);
    listen(client.MessageDeleted, &TeamChatManager::HandleMessageDeleted);
    listen(VimbelChat::OnConnectionStatusChanged(), &TeamChatManager::HandleVimbelChatConnectionStatus);
}

Task<> TeamChatManager::InitializeChannelAsync() {
    if (std::exchange(isAnnouncing_, true))
        co_return VimbelLog::Log(channelId_,
                                 "Channel initialization for " + channelId_ + " already in progress.");
    const auto self = shared_from_this();
    const Finally done([this] { isAnnouncing_ = false; });
    if (const WebSocketState state = VimbelChat::ConnectionState(); state != WebSocketState::Open) {
        becomeUnavailable();
        OnError("Connection Error", "Chat service not connected for channel initialization.");
        co_return VimbelLog::Log(channelId_,
                                 format("Cannot initialize channel {0}, VimbelChat is not open. State: {1}",
                                        channelId_, nameOf(state)));
    }
    try {
        VimbelLog::Log(channelId_, "Attempting to send 'connect' for channel: " + channelId_ + ".");
        co_await VimbelChat::Client()->SendMessageAsync(channelId_, "connect", Json::object(), false);
        isAnnounced_ = true;
        OnChatAvailableStatusChanged(true);
        VimbelLog::Log(channelId_,
                       "Channel 'connect' sent successfully for " + channelId_ + ". Marked as initialized.");
    } catch (const std::exception& fault) {
        becomeUnavailable();
        OnError("Initialization Error",
                "Failed to connect to chat channel " + channelId_ + ". Reason: " + fault.what());
        VimbelLog::LogError(channelId_,
                            "Failed to send 'connect' for channel " + channelId_ + ": " + fault.what());
    }
}

void TeamChatManager::becomeUnavailable() {
    isAnnounced_ = false;
    OnChatAvailableStatusChanged(false);
}

// Nobody is told when we close a connection ourselves, so an earlier announcement says nothing of this one.
void TeamChatManager::HandleVimbelChatConnectionStatus(bool isConnected) {
    const auto note = [&](const char* what) {
        VimbelLog::Log(channelId_, format("VimbelChat {0}. TeamChatManager (channel: {1}) {2}",
                                          isConnected ? "connected" : "disconnected", channelId_, what));
    };
    if (!isConnected) {
        note(isAnnounced_ ? "marked as not initialized." : "was already not initialized.");
        becomeUnavailable();
    } else {
        note("is not initialized. Attempting to initialize channel.");
        InitializeChannelAsync();
    }
}

void TeamChatManager::HandleConnectionStatusChanged(bool isConnected, const std::string&) {
    if (!isConnected) return becomeUnavailable();
    OnChatAvailableStatusChanged(isAnnounced_);
}

void TeamChatManager::HandleChatClientError(const std::string& title, const std::string& message) {
    OnError(title, message);
}

void TeamChatManager::HandleRequestDenied(const std::string& channel, const DeniedPayload& denial) {
    if (channel == channelId_) OnError("Request Denied", denial.Reason);
}

bool TeamChatManager::isAvailable() const {
    return isAnnounced_ && VimbelChat::ConnectionState() == WebSocketState::Open;
}

bool TeamChatManager::checkAvailable() const {
    if (isAvailable()) return true;
    OnError("Connection Error", "Not connected to chat");
    return false;
}

// Something that the player sends: its frame, and the texts of its failures.
struct TeamChatManager::SendKind {
    const char *operation, *type, *member;
    const char *invalid, *unacknowledged, *failed;
};

Task<> TeamChatManager::send(const SendKind& kind, bool isValid, Json value, Cancellation cancellation,
                             std::function<void()> whenAcknowledged) {
    const auto self = shared_from_this();
    if (!isValid) co_return OnError("Input Error", kind.invalid);
    if (!checkAvailable()) co_return;
    try {
        const Json payload = Json::object({{kind.member, value}});
        if (!co_await VimbelChat::Client()->SendMessageAsync(channelId_, kind.type, payload, true,
                                                             cancellation))
            co_return OnError("Send Error", kind.unacknowledged);
        if (whenAcknowledged) whenAcknowledged();
    } catch (const OperationCanceled& fault) {
        VimbelLog::Log(Filter, format("{0} canceled: {1}", kind.operation, fault.what()));
        throw;
    } catch (const std::exception& fault) {
        OnError("Send Error", std::string(kind.failed) + fault.what());
    }
}

Task<> TeamChatManager::SendTextMessageAsync(std::string text, Cancellation cancellation) {
    static constexpr SendKind Text{"SendTextMessageAsync",
                                   "new_message",
                                   "body",
                                   "Message cannot be empty",
                                   "Failed to receive acknowledgment from server",
                                   "Failed to send message. Reason: "};
    return send(Text, !isBlank(text), text, cancellation);
}

Task<> TeamChatManager::RequestHelpAsync(int requested, Cancellation cancellation) {
    static constexpr SendKind Request{"RequestHelpAsync",
                                      "request_help",
                                      "requested",
                                      "Help request amount must be positive",
                                      "Failed to receive acknowledgment for help request",
                                      "Failed to send help request. Reason: "};
    return send(Request, requested > 0, requested, cancellation);
}

Task<> TeamChatManager::SendHelpAsync(std::string targetMessageId, Cancellation cancellation) {
    static constexpr SendKind Help{"SendHelpAsync",
                                   "send_help",
                                   "target_message_id",
                                   "Target message ID is required",
                                   "Failed to receive acknowledgment for help",
                                   "Failed to send help. Reason: "};
    return send(Help, !targetMessageId.empty(), targetMessageId, cancellation,
                [=, this] { markHelped(targetMessageId); });
}

}  // namespace VimbelSocial
