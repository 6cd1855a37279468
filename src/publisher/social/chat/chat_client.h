// Speaks the chat protocol over a transport: frames out, acknowledgements back, and an event for each frame
// in.
//
// What can't be sent waits in a queue and goes out, in order, when the transport next opens. Connecting again
// is VimbelChat's business. All waits count the game's scaled time. Lives behind a std::shared_ptr.
#pragma once

#include <deque>

#include "publisher/social/chat/chat_frames.h"
#include "publisher/social/chat/web_socket_client.h"

namespace VimbelSocial {

class ChatClient final : public std::enable_shared_from_this<ChatClient> {
public:
    static constexpr double AckSeconds = 10;

    explicit ChatClient(std::shared_ptr<IWebSocketClient> webSocketClient);
    ChatClient(const ChatClient&) = delete;
    ~ChatClient() { unsubscribe(); }

    Event<bool, const std::string&> ConnectionStatusChanged;      // connected, reason
    Event<const std::string&, const std::string&> ErrorOccurred;  // title, message
    // Each with the frame's channel.
    template <class Payload>
    using FrameEvent = Event<const std::string&, const Payload&>;
    FrameEvent<MessageContentPayload> MessageCreated, MessageUpdated;
    FrameEvent<DeletedMessagePayload> MessageDeleted;
    FrameEvent<HistoryDeliveredPayload> HistoryReceived;
    FrameEvent<AckPayloadWrapper> MessageAcknowledged;
    FrameEvent<DeniedPayload> RequestDenied;

    WebSocketState ConnectionState() const { return transport_->State(); }
    Task<> ConnectAsync(std::string url, std::string authToken);
    Task<> DisconnectAsync();
    // None when the frame was queued or no acknowledgement was asked for. Fails with TimeoutError when none
    // comes, also after a denial, and with OperationCanceled. A frame that the transport refuses is queued
    // too.
    Task<std::optional<AckPayloadWrapper>> SendMessageAsync(std::string channelId, std::string messageType,
                                                            Json payload, bool waitForAck,
                                                            Cancellation cancellation = nullptr);
    void Dispose();

private:
    struct Outgoing {
        std::string channel, type;
        Json payload;
    };

    void enqueue(Outgoing frame);
    Task<> transmit(const Outgoing& frame, const std::string& id);
    Task<AckPayloadWrapper> transmitAcknowledged(Outgoing frame, std::string id, Cancellation cancellation);
    void reportFailedSend(const std::exception& fault);
    Task<> ProcessPendingMessagesAsync();

    void HandleWebSocketOpen();
    void HandleWebSocketClose(const std::string& reason);
    void HandleWebSocketError(const std::string& errorMessage);
    void HandleWebSocketMessage(const std::string& messageBytes);
    std::optional<IncomingMessageWrapper> accept(const std::string& bytes);
    void ProcessMessageByType(const IncomingMessageWrapper& frame);
    void HandleAckMessage(const std::string& channelId, const AckPayloadWrapper& ack);

    void NotifyConnectionStatusChanged(bool isConnected, const std::string& reason);
    void NotifyError(const std::string& title, const std::string& message);
    void unsubscribe();

    std::shared_ptr<IWebSocketClient> transport_;
    std::deque<Outgoing> pending_;
    bool isDraining_ = false, isDisposed_ = false;
};

}  // namespace VimbelSocial
