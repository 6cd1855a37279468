// A WebSocket to a server, plain ("ws://") or over TLS ("wss://").
//
// Everything is told on the main thread at the beginning of a frame. A connection ends with exactly one call
// of `closed` when it was open, and with one of `failed` when it never was; after that connect() may be
// called again. Letting go of the socket ends the connection, and nothing more is told.
#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/event.h"

enum class SocketState { Closed, Connecting, Open, Closing };

// A message arrives in pieces of at most 8,192 bytes.
struct SocketPiece {
    std::string bytes;
    bool isText = true;
    bool isLast = true;
};

struct SocketOptions {
    std::vector<std::pair<std::string, std::string>> headers = {};  // of the opening request
    double timeout = 30;                                            // seconds until the connection must stand
    // A server that says nothing for half of that time is pinged, and for all of it, given up.
    double longestSilence = 60;
    std::size_t largestMessage = std::size_t(16) << 20;  // a longer one ends the connection
};

class SocketConnection;

class WebSocket {
public:
    static constexpr int NormalClosure = 1000;

    WebSocket();
    WebSocket(const WebSocket&) = delete;
    ~WebSocket();

    Event<> opened;
    Event<const SocketPiece&> received;
    // The server's status, 0 when it gave none or the connection broke, and the reason for people.
    Event<int, const std::string&> closed;
    Event<const std::string&> failed;

    void connect(const std::string& url, SocketOptions options = {});
    // Sent whole and in order; false when the socket isn't open.
    bool send(std::string text);
    // Everything sent before still goes out.
    void close(int status = NormalClosure, const std::string& reason = {});
    SocketState state() const { return state_; }

private:
    friend class SocketConnection;
    void letGo();  // of the connection, which says its farewell alone

    std::shared_ptr<SocketConnection> connection_;
    SocketState state_ = SocketState::Closed;
};
