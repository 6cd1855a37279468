/*
 * Sends chat frames as JSON over a WebSocket transport and raises events for the frames that
 * arrive. SendMessageAsync transmits at once when the transport is open and otherwise fills
 * pending_, which ProcessPendingMessagesAsync empties after the next opening. An incoming message
 * passes through accept, which checks the envelope, and ProcessMessageByType, which picks the
 * event. MessageAcknowledged serves outside listeners and also the sends that wait for their own
 * acknowledgement. The coroutines that suspend here hold a shared pointer to the client, so it
 * outlives their waits.
 */
#include "publisher/social/chat/chat_client.h"

#include "engine/base/codec.h"
#include "framework/helpers/text_helpers.h"
#include "publisher/social/chat/chat_token.h"
#include "publisher/social/core/errors.h"
#include "publisher/social/core/wire.h"
#include "publisher/vimbel_log.h"

namespace VimbelSocial {

// Only a note in the log depends on this; no frame is dropped beyond it.
static constexpr std::size_t LargeQueue = 50;
static constexpr float DrainPauseSeconds = 0.05f;

static void note(const std::string& line) { VimbelLog::Log("ChatClient", line); }
static void complain(const std::string& line) { VimbelLog::LogError("ChatClient", line); }
static void complain(const std::string& prefix, const std::exception& fault) {
    complain(prefix + fault.what());
}

// Callers use it for empty strings too, which get the same text.
static void require(bool isGiven, const char* name) {
    if (!isGiven) throw std::invalid_argument(format("Value cannot be null: {0}", name));
}

ChatClient::ChatClient(std::shared_ptr<IWebSocketClient> webSocketClient)
    : transport_(std::move(webSocketClient)) {
    // The parameter has been moved from, so the member is checked, and before the subscriptions
    // use it. When this throws, the destructor doesn't run and can't meet the null pointer.
    require(transport_ != nullptr, "webSocketClient");
    transport_->OnOpen += {this, &ChatClient::HandleWebSocketOpen};
    transport_->OnClose += {this, &ChatClient::HandleWebSocketClose};
    transport_->OnError += {this, &ChatClient::HandleWebSocketError};
    transport_->OnMessage += {this, &ChatClient::HandleWebSocketMessage};
}

// The transport is shared and may outlive this client, while its events hold a plain pointer to
// it. Both Dispose and the destructor therefore come through here.
void ChatClient::unsubscribe() {
    transport_->OnOpen -= {this, &ChatClient::HandleWebSocketOpen};
    transport_->OnClose -= {this, &ChatClient::HandleWebSocketClose};
    transport_->OnError -= {this, &ChatClient::HandleWebSocketError};
    transport_->OnMessage -= {this, &ChatClient::HandleWebSocketMessage};
}

void ChatClient::Dispose() {
    if (std::exchange(isDisposed_, true)) return;
    // Unsubscribing comes first, so the closing below no longer reaches the handlers and listeners
    // hear nothing of it.
    unsubscribe();
    if (ConnectionState() == WebSocketState::Open || ConnectionState() == WebSocketState::Connecting)
        transport_->CloseAsync();
    transport_->Dispose();
    // Frames still queued are given up here.
    pending_.clear();
}

Task<> ChatClient::ConnectAsync(std::string url, std::string authToken) {
    // Keeps the client alive while the coroutine is suspended, even if its owner lets go of it
    // meanwhile.
    const auto self = shared_from_this();
    require(!url.empty(), "url");
    require(!authToken.empty(), "authToken");
    note("ConnectAsync called with URL: " + withoutToken(url));
    // An open connection is kept as it is; the new address and token are not used.
    if (ConnectionState() == WebSocketState::Open) co_return note("Already connected.");
    try {
        co_await transport_->ConnectAsync(url, {{"Authorization", "Bearer " + authToken}});
    } catch (const std::exception& fault) {
        // The transport's text may quote the address, so the token is cut out before the text
        // reaches the log and the listeners.
        const std::string message = withoutToken(fault.what());
        complain("Connection failed: " + message);
        NotifyError("Connection Failed", message);
        NotifyConnectionStatusChanged(false, "Connection Exception");
        throw;
    }
}

// Closing counts as over, so a close that is under way isn't started a second time.
static bool isOver(WebSocketState state) {
    return state == WebSocketState::Closed || state == WebSocketState::Closing;
}

Task<> ChatClient::DisconnectAsync() {
    const auto self = shared_from_this();
    if (isOver(ConnectionState())) co_return;
    try {
        // Success is not announced here; that is left to HandleWebSocketClose. A failure is
        // reported but not thrown, so HandleWebSocketError can start this without awaiting it.
        co_await transport_->CloseAsync();
    } catch (const std::exception& fault) {
        complain("Disconnection error - ", fault);
        NotifyError("Disconnection Error", fault.what());
        NotifyConnectionStatusChanged(false, "Disconnection Exception");
    }
}

Task<std::optional<AckPayloadWrapper>> ChatClient::SendMessageAsync(std::string channelId,
                                                                    std::string messageType, Json payload,
                                                                    bool waitForAck,
                                                                    Cancellation cancellation) {
    const auto self = shared_from_this();
    require(!channelId.empty(), "channelId");
    require(!messageType.empty(), "messageType");
    require(!payload.isNull(), "payload");
    const Outgoing frame{channelId, messageType, payload};
    // A queued frame returns at once even with waitForAck. It has no ID yet; the drain gives it
    // one, so the caller can't match a later acknowledgement to it.
    if (ConnectionState() != WebSocketState::Open) {
        enqueue(frame);
        co_return std::nullopt;
    }
    const std::string id = newGuid();
    try {
        if (waitForAck) co_return co_await transmitAcknowledged(frame, id, cancellation);
        co_await transmit(frame, id);
        co_return std::nullopt;
    } catch (const TimeoutError&) {
        // The frame may have reached the server, so it isn't queued: it could then arrive twice.
        // Cancellation below doesn't queue either.
        complain("Timeout waiting for acknowledgment for message ID: " + id);
        throw;
    } catch (const OperationCanceled& fault) {
        reportFailedSend(fault);
        throw;
    } catch (const std::exception& fault) {
        reportFailedSend(fault);
        // The frame joins the end of the queue and the caller still gets the exception. A caller
        // that sends it again would have it delivered twice. Nothing starts a drain here: a
        // running one picks it up, or else the next opening does.
        pending_.push_back(frame);
        throw;
    }
}

void ChatClient::enqueue(Outgoing frame) {
    note("WebSocket not open, message queued: " + frame.type + " to " + frame.channel);
    pending_.push_back(std::move(frame));
    if (pending_.size() > LargeQueue)
        note(format("Pending messages queue is large: {0} messages", pending_.size()));
    // Listeners are told only when the transport is closed. While it is connecting or closing, the
    // frame waits with just the note above.
    if (ConnectionState() == WebSocketState::Closed)
        NotifyError("Send Error",
                    "Not connected to the server. Message queued for delivery after reconnection.");
}

// A server ends the connection over a text that isn't UTF-8.
Task<> ChatClient::transmit(const Outgoing& frame, const std::string& id) {
    // This is no coroutine: frame and id are read before the task is returned and not afterwards.
    const Json envelope = Json::object(
        {{"id", id}, {"type", frame.type}, {"channel", frame.channel}, {"payload", frame.payload}});
    note("Sending " + frame.type + " to " + frame.channel + " with ID: " + id);
    return transport_->SendTextAsync(validUtf8(withoutNulls(envelope).text()));
}

Task<AckPayloadWrapper> ChatClient::transmitAcknowledged(Outgoing frame, std::string id,
                                                         Cancellation cancellation) {
    const auto self = shared_from_this();
    // The handler sets its own copy of this, and the wait below sees the result, since copies
    // share one state.
    const Completion<AckPayloadWrapper> answer;
    const FrameEvent<AckPayloadWrapper>::Handler listen = [answer, id, own = frame.channel](
                                                              const std::string& channel,
                                                              const AckPayloadWrapper& ack) {
        // Several sends may listen at once, so each takes only the acknowledgement that names its
        // own channel and frame ID.
        if (channel != own || ack.SourceEventId != id) return;
        note(format("Received ack for channel {0}, client message ID: {1}, message ID: {1}", channel, id));
        answer.set(ack);
    };
    // Listening starts before sending, because the acknowledgement may come while the send is
    // still suspended.
    MessageAcknowledged += listen;
    // Takes the handler off on every way out: an answer, a timeout, a cancellation or a failed
    // send.
    const Finally leave([&] { MessageAcknowledged -= listen; });

    co_await transmit(frame, id);
    // The AckSeconds start once the send has finished, so a slow send doesn't use them up. The
    // answer is checked first afterwards, so it wins over a cancellation that comes at the same
    // moment.
    co_await Wait::until([&] { return answer.isDone(); }, AckSeconds, cancellation);
    if (answer.isDone()) {
        note("Successfully received ack for message ID: " + id);
        co_return answer.task().result();
    }
    if (cancellation.isCancelled()) throw OperationCanceled();
    complain("Acknowledgment timed out for message ID: " + id);
    throw TimeoutError("Server acknowledgment timed out");
}

void ChatClient::reportFailedSend(const std::exception& fault) {
    complain("Failed to send message - ", fault);
    NotifyError("Send Error", fault.what());
}

// A frame that fails keeps its place at the front. The next opening goes on where a closing stopped the
// drain.
Task<> ChatClient::ProcessPendingMessagesAsync() {
    // A connection can close and open again during a pause; a second loop would then mix up the
    // order. This return stands before the Finally, so it doesn't clear the flag of the loop that
    // is running.
    if (std::exchange(isDraining_, true)) co_return;
    const auto self = shared_from_this();
    // Declared after self and so destroyed before it: the client still exists when the flag is
    // cleared.
    const Finally done([this] { isDraining_ = false; });
    while (!pending_.empty() && ConnectionState() == WebSocketState::Open) {
        // The frame is taken out before the await, since sends may add to the queue and Dispose
        // may clear it meanwhile.
        const Outgoing frame = std::move(pending_.front());
        pending_.pop_front();
        note("Sending queued message: " + frame.type + " to " + frame.channel);
        try {
            co_await transmit(frame, newGuid());
        } catch (const std::exception& fault) {
            // Back at the front, it is tried again after the pause, under a new ID, if the
            // transport is still open.
            pending_.push_front(frame);
            reportFailedSend(fault);
            complain("Error sending queued message: ", fault);
        }
        // Spreads out the queue: 50 frames take at least 2.5 seconds.
        co_await Wait::seconds(DrainPauseSeconds);
    }
}

void ChatClient::HandleWebSocketOpen() {
    // Listeners hear of the connection before the queue starts to drain. What they send from their
    // handler can go out ahead of the queued frames.
    NotifyConnectionStatusChanged(true, "");
    ProcessPendingMessagesAsync();
}

void ChatClient::HandleWebSocketClose(const std::string& reason) {
    NotifyConnectionStatusChanged(false, reason);
}

// A connection that is reported lost must be gone too, or nobody would open another.
void ChatClient::HandleWebSocketError(const std::string& errorMessage) {
    NotifyError("WebSocket Error", errorMessage);
    // When the transport is already closed or closing, the change of status is left to
    // HandleWebSocketClose.
    if (isOver(ConnectionState())) return;
    DisconnectAsync();
    NotifyConnectionStatusChanged(false, "WebSocket Error Occurred");
}

void ChatClient::HandleWebSocketMessage(const std::string& messageBytes) {
    const std::optional<IncomingMessageWrapper> frame = accept(messageBytes);
    if (!frame) return;
    try {
        ProcessMessageByType(*frame);
    } catch (const std::exception& fault) {
        // A fault in one frame or in its listener costs that frame only and doesn't reach the
        // transport.
        complain("Error processing message of type " + frame->Type + ": ", fault);
    }
}

// Shows up to ten bytes in hex: {"id" gives 7B-22-69-64-22. Without the cast to unsigned char,
// bytes from 80 upwards could turn negative.
static std::string firstBytes(std::string_view bytes) {
    std::string digits;
    for (const char byte : bytes.substr(0, 10))
        digits += format(digits.empty() ? "{0:X2}" : "-{0:X2}", int(static_cast<unsigned char>(byte)));
    return digits;
}

// Lets accept log the reason and return none in a single statement.
static std::nullopt_t drop(const std::string& why) {
    complain(why);
    return std::nullopt;
}

std::optional<IncomingMessageWrapper> ChatClient::accept(const std::string& bytes) {
    if (bytes.empty()) return drop("Received empty message");
    note("Received message bytes (first 10): " + firstBytes(bytes));
    const std::string text = validUtf8(bytes);
    // A cheap test before parsing. It is strict about the ends: even a line break after the last
    // brace makes the frame count as non-JSON.
    if (!text.starts_with('{') || !text.ends_with('}'))
        return drop("Received non-JSON message: " + withoutToken(shortened(text, 50)));
    note("Received: " + withoutToken(shortened(text, 200)));
    try {
        const auto frame = wireAs<IncomingMessageWrapper>(parseWire(bytes));
        // Type picks the event and Channel goes to its listeners, so both must be there. A missing
        // Id is let through.
        if (frame.Type.empty()) return drop("Received message with missing type");
        if (frame.Channel.empty()) return drop("Received message with missing channel");
        return frame;
    } catch (const JsonError& fault) {
        complain("JSON Deserialization Error - ", fault);
        // Broken JSON is announced to listeners, while the drops above are only logged.
        NotifyError("Message Parse Error", fault.what());
        return std::nullopt;
    }
}

// The event's own type decides how the payload tree is read. A null payload raises no event.
template <class Payload>
static void deliver(const ChatClient::FrameEvent<Payload>& event, const std::string& channel,
                    const Json& payload) {
    if (!payload.isNull()) event(channel, wireAs<Payload>(payload));
}

void ChatClient::ProcessMessageByType(const IncomingMessageWrapper& frame) {
    // The case of the type doesn't matter: ACKED and acked are the same.
    const std::string type = lowerCase(frame.Type);
    if (type == "message_created") return deliver(MessageCreated, frame.Channel, frame.Payload);
    if (type == "message_updated") return deliver(MessageUpdated, frame.Channel, frame.Payload);
    if (type == "message_deleted") return deliver(MessageDeleted, frame.Channel, frame.Payload);
    if (type == "denied") return deliver(RequestDenied, frame.Channel, frame.Payload);
    if (type != "acked") return note("Received unhandled message type: " + frame.Type);
    if (!frame.Payload.isNull()) HandleAckMessage(frame.Channel, wireAs<AckPayloadWrapper>(frame.Payload));
}

void ChatClient::HandleAckMessage(const std::string& channelId, const AckPayloadWrapper& ack) {
    // History arrives as an acknowledgement but goes to its own event. It returns before
    // MessageAcknowledged, so it doesn't end the wait of a send.
    if (lowerCase(ack.PayloadType) == "history_delivered")
        return deliver(HistoryReceived, channelId, ack.Payload);
    try {
        MessageAcknowledged(channelId, ack);
    } catch (const std::exception& fault) {
        complain("Error invoking MessageAcknowledged: ", fault);
    }
}

// A listener's exception stops here. Otherwise it would keep HandleWebSocketOpen from starting the
// drain, or take the place of the fault that ConnectAsync rethrows.
void ChatClient::NotifyConnectionStatusChanged(bool isConnected, const std::string& reason) {
    try {
        ConnectionStatusChanged(isConnected, reason);
    } catch (const std::exception& fault) {
        complain("Error in ConnectionStatusChanged handler: ", fault);
    }
}

// Guarded likewise, so a failing listener can't keep SendMessageAsync from queueing the frame that
// failed.
void ChatClient::NotifyError(const std::string& title, const std::string& message) {
    try {
        ErrorOccurred(title, message);
    } catch (const std::exception& fault) {
        complain("Error in ErrorOccurred handler: ", fault);
    }
}

}  // namespace VimbelSocial
