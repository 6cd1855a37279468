// The chat's transport: whole messages over a connection that may be opened again and again.
#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "engine/net/web_socket.h"

namespace VimbelSocial {

enum class WebSocketState : std::int32_t { Connecting, Open, Closing, Closed };
const char* nameOf(WebSocketState state);

class IWebSocketClient {
public:
    using Headers = std::vector<std::pair<std::string, std::string>>;

    virtual ~IWebSocketClient() = default;

    Event<> OnOpen;
    Event<const std::string&> OnClose;  // with the reason; at most once, and not for a close of our own
    Event<const std::string&> OnError;
    Event<const std::string&> OnMessage;  // its bytes

    virtual WebSocketState State() const = 0;
    virtual Task<> ConnectAsync(std::string url, Headers headers) = 0;
    virtual Task<> CloseAsync() = 0;
    virtual Task<> SendTextAsync(std::string data) = 0;
    virtual void Dispose() {}
};

// Each connection has a socket of its own, so nothing that an old one still says reaches the next. A connect
// that fails is told by OnError alone.
class ZunderWebSocketClient final : public IWebSocketClient {
public:
    // A longer one ends the connection. Of the others parseWire() refuses the longest, so a page of history
    // that players have filled with long texts costs no more than itself.
    static constexpr std::size_t LargestMessage = 8 << 20;
    static constexpr double HandshakeSeconds = 20;

    WebSocketState State() const override;
    Task<> ConnectAsync(std::string url, Headers headers) override;
    Task<> CloseAsync() override;
    Task<> SendTextAsync(std::string data) override;
    void Dispose() override;

private:
    void onOpened();
    void onFailed(const std::string& why);
    void onPiece(const SocketPiece& piece);
    void onClosed(int status, const std::string& why);
    void dropSocket();

    std::unique_ptr<WebSocket> socket_ = std::make_unique<WebSocket>();
    Completion<> connecting_;
    bool hasBegun_ = false;
    std::string message_;  // as far as it has come
    bool isDropping_ = false;
};

}  // namespace VimbelSocial
