#include "publisher/social/chat/vimbel_chat.h"

#include "framework/services/oskeln_service.h"
#include "publisher/social/chat/chat_token.h"
#include "publisher/social/core/request.h"
#include "publisher/social/core/social.h"
#include "publisher/vimbel_core.h"

namespace VimbelSocial {

namespace {

constexpr int MaxReconnectionAttempts = 5, ReconnectionMaxDelayMs = 30'000;
constexpr double ConnectionSeconds = 15;

void note(const std::string& line) { VimbelLog::Log("VimbelChat", line); }
void complain(const std::string& line) { VimbelLog::LogError("VimbelChat", line); }

struct Admission {
    std::string url, token;
};

Admission prepareAdmission() {
    const std::string socialId = Social::Instance().GetPlayer().socialId;
    if (socialId.empty()) {
        complain("ConnectAsync: Player social ID is empty.");
        throw std::runtime_error("Player social ID is empty for ConnectAsync.");
    }
    const std::string token =
        GenerateJwtToken(publisherCore().userId, publisherIds().GameId, publisherIds().GameSecret);
    const std::string url = ChatEp() + "/ws/es?social_id=" + escapedForUrl(socialId);
    note("Connecting to WebSocket: " + url);
    return {url + "&token=" + token, token};
}

class ChatConnection : public Singleton<ChatConnection> {
public:
    std::shared_ptr<ChatClient> client;
    Event<bool> statusChanged;
    bool isConnecting = false, isReconnecting = false;

    ChatConnection() { OskelnService::Instance().Deinited += {this, &ChatConnection::shutDown}; }

    WebSocketState state() const { return client ? client->ConnectionState() : WebSocketState::Closed; }

    Task<bool> connect() {
        note("ConnectAsync called");
        if (!client) initialize();
        isShutDown_ = false;
        if (isConnecting) {
            note("ConnectAsync: Connection already in progress.");
            co_return false;
        }
        if (isOpen()) {
            note("ConnectAsync: Already connected.");
            co_return true;
        }
        isConnecting = true;
        const bool hasOpened = co_await attempt();
        isConnecting = false;
        // A connection that was lost as soon as it stood found this attempt still running.
        if (hasOpened && !isOpen() && !isReconnecting && !isShutDown_) startReconnecting();
        co_return isOpen();
    }

    void shutDown() {
        isShutDown_ = true;
        attempt_.cancel();
        stopReconnecting();
        if (client) client->DisconnectAsync();
    }

private:
    // What the chat client first says of the connection during an attempt.
    struct Status {
        bool isConnected;
        std::string reason;
    };

    bool isOpen() const { return state() == WebSocketState::Open; }

    void initialize() {
        note("ConnectAsync: Not initialized, initializing now");
        note("Initialize called");
        note("Creating WebSocket client instance...");
        const auto transport = std::make_shared<ZunderWebSocketClient>();
        transport->OnError += [](const std::string& error) { complain("Native WebSocket error: " + error); };
        note("Creating ChatClient instance...");
        client = std::make_shared<ChatClient>(transport);
        client->ConnectionStatusChanged += {this, &ChatConnection::onStatusChanged};
        client->ErrorOccurred += [this](const std::string& title, const std::string& message) {
            complain(
                format("ChatClient Error: {0} - {1}. Current State: {2}", title, message, nameOf(state())));
        };
        note("Initialized successfully");
    }

    // True when the connection opened, whether or not it still stands. Giving up leaves the transport trying
    // until the next attempt, which it would otherwise ignore.
    Task<bool> attempt() {
        Admission admission;
        try {
            admission = prepareAdmission();
        } catch (const std::exception& fault) {
            complain(std::string("ConnectAsync: Pre-connection error: ") + fault.what());
            co_return false;
        }
        attempt_ = {};
        firstStatus_.reset();
        if (state() == WebSocketState::Connecting) client->DisconnectAsync();
        client->ConnectAsync(admission.url, admission.token);
        co_await Wait::until([&] { return firstStatus_.has_value(); }, ConnectionSeconds, attempt_);
        logAttempt();
        co_return firstStatus_ && firstStatus_->isConnected;
    }

    void logAttempt() const {
        if (attempt_.isCancelled())
            return note("ConnectAsync: Connection attempt cancelled by system/caller.");
        if (!firstStatus_) return complain("ConnectAsync: Connection attempt timed out.");
        if (!firstStatus_->isConnected) {
            const std::string failure =
                "ConnectInternalAsync: WebSocket connection failed. Reason from ChatClient: " +
                firstStatus_->reason;
            complain("ConnectInternalAsync: Exception: " + failure);
            return complain("ConnectAsync: Error during connection attempt: " + failure);
        }
        note("ConnectInternalAsync: Connection reported as successful by ChatClient.");
        if (isOpen()) return note("ConnectAsync: Connection successful.");
        complain(format("ConnectAsync: ConnectInternalAsync completed but state is {0}.", nameOf(state())));
    }

    void onStatusChanged(bool isConnected, const std::string& reason) {
        note(format(
            "HandleChatClientConnectionStatusChanged: IsConnected={0}, Reason='{1}'. Current State: {2}, "
            "ExplicitDisconnect: {3}",
            isConnected, reason, nameOf(state()), isShutDown_));
        if (!firstStatus_) firstStatus_ = {isConnected, reason};
        const Finally evenIfOneThrows([&] { steerReconnection(isConnected); });
        statusChanged(isConnected);
    }

    void steerReconnection(bool isConnected) {
        if (isConnected) {
            stopReconnecting();
            note("Connection established. Reconnection process reset.");
        } else if (isConnecting || isReconnecting || isShutDown_) {
            note(
                format("Skipping reconnection. Initialized=True, Connecting={0}, AttemptingRec={1}, "
                       "ExplicitDisc={2}",
                       isConnecting, isReconnecting, isShutDown_));
        } else {
            startReconnecting();
        }
    }

    void startReconnecting() {
        note("Connection lost. Initiating reconnection process due to ChatClient status change.");
        isReconnecting = true;
        reconnection_ = {};
        reconnect(reconnection_);
    }

    void stopReconnecting() {
        isReconnecting = false;
        reconnection_.cancel();
    }

    // A process that was cancelled leaves the flag alone: by now it may be the next one's.
    Task<> reconnect(Cancellation process) {
        note("Starting Reconnection Loop.");
        const Finally end([&] {
            if (!process.isCancelled()) isReconnecting = false;
        });
        for (int count = 1; count <= MaxReconnectionAttempts; ++count) {
            if (isOpen() || isConnecting)
                co_return note(
                    format("Reconnection loop stopping: Open={0}, ExplicitDisconnect={1}, IsConnecting={2}",
                           isOpen(), isShutDown_, isConnecting));
            const int delay = std::min(1000 << count, ReconnectionMaxDelayMs);
            note(format("Reconnection attempt {0}/{1}. Waiting {2}ms.", count, MaxReconnectionAttempts,
                        delay));
            co_await Wait::seconds(float(delay) / 1000, process);
            if (process.isCancelled()) co_return note("Reconnection delay task was cancelled.");
            if (isOpen() || isConnecting)
                co_return note(
                    format("Reconnection loop stopping after delay: Cancelled=False, Open={0}, "
                           "ExplicitDisconnect={1}, IsConnecting={2}",
                           isOpen(), isShutDown_, isConnecting));
            note(format("Reconnection Loop: Attempting ConnectAsync (attempt {0}).", count));
            if (co_await connect()) co_return note("Reconnection Loop: ConnectAsync reported success.");
            note(format("Reconnection Loop: ConnectAsync attempt {0} failed.", count));
            if (process.isCancelled()) co_return;
        }
        complain("Max reconnection attempts reached. Stopping reconnection process.");
    }

    Cancellation attempt_, reconnection_;
    std::optional<Status> firstStatus_;
    bool isShutDown_ = false;
};

ChatConnection& connection() { return ChatConnection::Instance(); }

}  // namespace

Task<bool> VimbelChat::ConnectAsync() { return connection().connect(); }
std::shared_ptr<ChatClient> VimbelChat::Client() { return connection().client; }
WebSocketState VimbelChat::ConnectionState() { return connection().state(); }
bool VimbelChat::IsAttemptingReconnection() { return connection().isReconnecting; }
Event<bool>& VimbelChat::OnConnectionStatusChanged() { return connection().statusChanged; }
void VimbelChat::shutDown() { connection().shutDown(); }

bool VimbelChat::isClosedAndIdle() {
    return ConnectionState() == WebSocketState::Closed && !connection().isConnecting &&
           !connection().isReconnecting;
}

}  // namespace VimbelSocial
