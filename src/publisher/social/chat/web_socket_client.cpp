#include "publisher/social/chat/web_socket_client.h"

#include "publisher/social/chat/chat_token.h"
#include "publisher/vimbel_log.h"

namespace VimbelSocial {

static constexpr std::string_view Filter = "ZunderWebSocketClient";

const char* nameOf(WebSocketState state) {
    constexpr const char* Names[] = {"Connecting", "Open", "Closing", "Closed"};
    return Names[int(state)];
}

static std::string closeStatusName(int status) {
    const std::string_view name = enumName(
        "NormalClosure = 1000, EndpointUnavailable, ProtocolError, InvalidMessageType, Empty = 1005, "
        "InvalidPayloadData = 1007, PolicyViolation, MessageTooBig, MandatoryExtension, InternalServerError",
        status);
    return name.empty() ? toText(status) : std::string(name);
}

// A subscriber that throws must not leave the connection half handled.
static void raise(const Event<const std::string&>& event, const char* name, const std::string& argument) {
    try {
        event(argument);
    } catch (const std::exception& fault) {
        VimbelLog::LogError(Filter, format("Error in {0} handler: {1}", name, fault.what()));
    }
}

WebSocketState ZunderWebSocketClient::State() const {
    switch (socket_ ? socket_->state() : SocketState::Closed) {
        case SocketState::Connecting: return WebSocketState::Connecting;
        case SocketState::Open: return WebSocketState::Open;
        case SocketState::Closing: return WebSocketState::Closing;
        case SocketState::Closed: break;
    }
    return WebSocketState::Closed;
}

Task<> ZunderWebSocketClient::ConnectAsync(std::string url, Headers headers) {
    VimbelLog::Log(Filter, "ConnectAsync called with URL: " + withoutToken(url));
    if (State() == WebSocketState::Open || State() == WebSocketState::Connecting) return {};
    hasBegun_ = true;
    message_.clear();
    isDropping_ = false;
    connecting_ = {};
    socket_ = std::make_unique<WebSocket>();
    socket_->opened += {this, &ZunderWebSocketClient::onOpened};
    socket_->failed += {this, &ZunderWebSocketClient::onFailed};
    socket_->received += {this, &ZunderWebSocketClient::onPiece};
    socket_->closed += {this, &ZunderWebSocketClient::onClosed};
    socket_->connect(
        url, {.headers = std::move(headers), .timeout = HandshakeSeconds, .largestMessage = LargestMessage});
    return connecting_.task();
}

void ZunderWebSocketClient::onOpened() {
    connecting_.set();
    OnOpen();
}

void ZunderWebSocketClient::onFailed(const std::string& why) {
    connecting_.set();
    VimbelLog::LogError(Filter, "Connection failed: " + withoutToken(why));
    OnError("Connection Failed: " + withoutToken(why));
}

void ZunderWebSocketClient::onPiece(const SocketPiece& piece) {
    if (!isDropping_ && message_.empty() && !piece.isText && piece.bytes.starts_with('\x89')) {
        VimbelLog::Log(Filter, "Received ping frame (unexpected)");
        isDropping_ = true;
    }
    if (!isDropping_) message_ += piece.bytes;
    if (!piece.isLast || std::exchange(isDropping_, false)) return;
    raise(OnMessage, "OnMessage", std::exchange(message_, {}));
}

void ZunderWebSocketClient::onClosed(int status, const std::string& why) {
    std::string reason;
    if (status == 0 && !why.empty()) {
        reason = "WebSocket error: " + withoutToken(why);
        VimbelLog::Log(Filter, reason);
    } else {
        reason = status ? closeStatusName(status) : "Connection closed by server";
        VimbelLog::Log(Filter, "Received close frame: " + (status ? reason : ""));
    }
    VimbelLog::Log(Filter, "Handling connection close: " + reason);
    raise(OnClose, "OnClose", reason);
}

// A write that fails later ends the connection, and OnClose tells of it.
Task<> ZunderWebSocketClient::SendTextAsync(std::string data) {
    if (socket_ && socket_->send(std::move(data))) co_return;
    const char* state = !socket_ ? "null" : hasBegun_ ? nameOf(State()) : "None";
    throw std::runtime_error(format("WebSocket is not open. State: {0}", state));
}

// The farewell goes out by itself, so a server that never answers it keeps nobody waiting.
Task<> ZunderWebSocketClient::CloseAsync() {
    if (State() == WebSocketState::Closed) return {};
    VimbelLog::Log(Filter, "Closing WebSocket...");
    socket_->close(WebSocket::NormalClosure, "Client closed connection");
    dropSocket();
    VimbelLog::Log(Filter, "CloseAsync finished");
    return {};
}

void ZunderWebSocketClient::Dispose() {
    VimbelLog::Log(Filter, "Dispose called");
    dropSocket();
}

void ZunderWebSocketClient::dropSocket() {
    socket_.reset();
    connecting_.set();
}

}  // namespace VimbelSocial
