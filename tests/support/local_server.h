// A small real server on the loopback address, for HTTP and WebSockets.
//
//     LocalServer server([](const LocalServer::Request&) { return LocalServer::Answer{.body = "hello"}; });
//     HttpCall call({.url = server.url("/greeting")});
//     ASSERT_TRUE(frameUntil([&] { return call.isDone(); }));
//
// The handlers run on the threads of the servers, one call at a time.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/net/http.h"

class LocalServer {
public:
    using Headers = std::map<std::string, std::string, IgnoreCase>;

    struct Request {
        std::string verb, target, body;
        Headers headers;
    };
    struct Answer {
        int status = 200;
        std::string body = {};
        Headers headers = {};
        bool isSilent = false;  // never answers; the client must lose its patience
        bool breaksOff = false;
    };
    using Handler = std::function<Answer(const Request&)>;

    // What a WebSocket client sent, and how to talk back to it.
    class Peer {
    public:
        virtual void send(const std::string& text, std::size_t pieceSize = 0) = 0;  // in pieces of that size
        virtual void close(int status, const std::string& reason) = 0;
        virtual void breakOff() = 0;
        // From the call for another client, and without TLS only. A client that doesn't keep up is thrown
        // out.
        virtual void push(const std::string& bytes, bool isText = true) = 0;

        Request opening;
        std::function<void()> whenGone;  // runs like a handler

    protected:
        ~Peer() = default;
    };
    using Listener = std::function<void(Peer&, const std::string& message)>;

    using Doorman =
        std::function<bool(const Request&)>;  // whether a WebSocket may open; without one, all may

    explicit LocalServer(Handler handler, Listener listener = {}, Doorman doorman = {});
    // Speaks TLS. The certificate is good for "localhost" and for whoever trusts certificateFile().
    struct Secure {
        std::string certificateFile;
    };
    LocalServer(Secure secure, Handler handler, Listener listener = {});
    ~LocalServer();

    int port() const;
    std::string url(const std::string& target = "/") const;        // http, https
    std::string socketUrl(const std::string& target = "/") const;  // ws, wss
    // Every request so far, upgrades to a WebSocket included, in the order of their arrival.
    std::vector<Request> requests() const;

private:
    struct State;
    std::unique_ptr<State> state_;
};

// Lets results in frame by frame until the condition holds; false when it doesn't within five seconds.
bool frameUntil(const std::function<bool()>& condition);
