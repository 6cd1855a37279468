/*
 * A small HTTP and WebSocket server for tests, reachable on the loopback interface alone. One
 * thread accepts clients and each client gets a thread with blocking reads, which answers requests
 * through the handler until the connection ends or turns into a WebSocket. Each server's own lock
 * guards its noted requests, its open sockets and the sign that it is ending. The lock shared by
 * all servers is held while a test's callbacks run, so these run one at a time and must not wait
 * for each other. The destructor shuts the sockets to wake the threads and then joins them.
 */
#include "support/local_server.h"

#include <openssl/crypto.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <pthread.h>

#include <algorithm>
#include <utility>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <chrono>
#include <cstdio>
#include <mutex>
#include <set>
#include <thread>

#include "engine/base/inbox.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = boost::beast::http;
namespace ws = boost::beast::websocket;
using asio::ip::tcp;

// A process that is forked while another thread holds a lock, such as one of OpenSSL's, finds it closed for
// ever. So the servers' threads handle requests under this lock, and a fork waits for it.
static std::mutex working;
// Runs in the forking thread just before the fork. The two functions registered with it open the
// lock again, one in the parent and one in the child.
static void waitForServers() {
    working.lock();
    // Requests are parsed outside the lock, so holding it is not enough. This call returns once
    // the table is complete.
    http::string_to_field({});  // the table behind it may just be in the making
}
// The variable exists for its initialiser, which registers the functions before main starts.
[[maybe_unused]] static const int forksWait =
    ::pthread_atfork(&waitForServers, [] { working.unlock(); }, [] { working.unlock(); });

// A certificate for "localhost" that signs itself.
static asio::ssl::context makeCertificate(const std::string& file) {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    // Versions count from zero, so 2 means version 3, the one that allows extensions.
    X509_set_version(certificate, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    // Valid from an hour ago, so that a clock that is slightly off does no harm.
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"),
                               -1, -1, 0);
    X509_set_issuer_name(certificate, name);
    // Clients compare the host with this extension, and many ignore the common name.
    X509_EXTENSION* host = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost");
    X509_add_ext(certificate, host, -1);
    X509_EXTENSION_free(host);
    // The signature covers what has been set so far, so it has to come last.
    X509_sign(certificate, key, EVP_sha256());

    if (std::FILE* out = std::fopen(file.c_str(), "w")) {
        PEM_write_X509(out, certificate);
        std::fclose(out);
    }
    asio::ssl::context tls(asio::ssl::context::tls_server);
    SSL_CTX_use_certificate(tls.native_handle(), certificate);
    SSL_CTX_use_PrivateKey(tls.native_handle(), key);
    // The context holds references of its own to both, so these can go.
    X509_free(certificate);
    EVP_PKEY_free(key);
    return tls;
}

// A whole WebSocket message as a server sends it.
static std::string frameOf(const std::string& bytes, bool isText) {
    // Below 126 the length fits into the second byte. Up to 65535 that byte is 126 and two bytes
    // follow, above that it is 127 and eight follow. A length of 300 gives 126, 1, 44, with the
    // highest byte first.
    const int lengthBytes = bytes.size() < 126 ? 0 : bytes.size() < 0x10000 ? 2 : 8;
    // The high bit marks the frame as the last of its message, and the low bits say text or
    // binary. A server's frames carry no mask.
    std::string frame(1, isText ? '\x81' : '\x82');
    frame += char(lengthBytes == 0 ? bytes.size() : lengthBytes == 2 ? 126 : 127);
    for (int i = lengthBytes - 1; i >= 0; --i) frame += char(bytes.size() >> 8 * i);
    return frame + bytes;
}

struct LocalServer::State {
    Handler handler;
    Listener listener;
    Doorman doorman;
    std::optional<asio::ssl::context> tls;

    asio::io_context io;
    // Port 0 lets the system choose a free one. The acceptor already listens once it is built, so
    // a client may connect before the thread has started.
    tcp::acceptor acceptor{io, {asio::ip::address_v4::loopback(), 0}};
    std::thread listening;

    std::mutex lock;
    std::vector<Request> requests;
    std::set<int> open;  // sockets that the end of the server must shut
    // Filled by the listening thread alone, and read by the destructor after that thread has been
    // joined.
    std::vector<std::thread> talking;
    bool isEnding = false;

    void listen() {
        for (;;) {
            boost::system::error_code fault;
            tcp::socket socket = acceptor.accept(fault);
            // Taken after the accept, so a client that comes during the end is either registered
            // in time to be shut or turned away here.
            const std::scoped_lock guard(lock);
            if (fault || isEnding) return;
            socket.set_option(tcp::no_delay(true), fault);
            open.insert(socket.native_handle());
            talking.emplace_back([this, socket = std::move(socket)]() mutable { serve(std::move(socket)); });
        }
    }

    void serve(tcp::socket socket) {
        // Read before the socket is moved away, since it can not be asked afterwards.
        const int handle = socket.native_handle();
        std::optional<beast::ssl_stream<beast::tcp_stream>> secure;
        beast::tcp_stream plain(std::move(socket));
        try {
            if (tls) {
                secure.emplace(std::move(plain), *tls);
                secure->handshake(asio::ssl::stream_base::server);
                talk(*secure);
            } else {
                talk(plain);
            }
        } catch (const boost::system::system_error&) {
            // The client went away; that is its right.
        }
        // The number leaves the list while the socket is still open; the streams close it later,
        // when the function returns. Otherwise the destructor might shut a number that the system
        // has already given to something else.
        const std::scoped_lock guard(lock, working);
        open.erase(handle);
        ::OPENSSL_thread_stop();  // or the thread's end would do it, outside the lock
    }

    template <class Stream>
    void talk(Stream& stream) {
        // Outlives the single request, because a read may already bring the beginning of the next
        // one.
        beast::flat_buffer buffer;
        for (;;) {
            http::request_parser<http::string_body> parser;
            // 100 MiB, as the parser's own limit is far lower.
            parser.body_limit(100 << 20);
            http::read(stream, buffer, parser);
            const http::request<http::string_body> message = parser.release();
            const Request request = note(message);
            // An upgrade that is turned away never reaches the handler and is answered with 401
            // below.
            if (ws::is_upgrade(message) && admits(request)) return chat(stream, message, request);

            Answer answer{.status = 401};
            if (!ws::is_upgrade(message)) {
                // Held for the handler alone. If it were still held during a silent answer, that
                // one client would bring all servers to a halt.
                const std::scoped_lock guard(working);
                answer = handler ? handler(request) : Answer{.status = 404};
            }
            if (answer.breaksOff) return;
            if (answer.isSilent) {
                char nothing;
                // Ends by an exception when the client goes or the server shuts the socket, or by
                // returning when another byte arrives.
                stream.read_some(asio::buffer(&nothing, 1));  // until the client gives up
                return;
            }
            http::response<http::string_body> response(http::status(answer.status), 11);
            for (const auto& [name, value] : answer.headers) response.set(name, value);
            response.body() = std::move(answer.body);
            response.keep_alive(message.keep_alive());
            // Sets the length header from the body, so it has to follow the body.
            response.prepare_payload();
            http::write(stream, response);
            if (!message.keep_alive()) return;
        }
    }

    bool admits(const Request& request) {
        const std::scoped_lock guard(working);
        return !doorman || doorman(request);
    }

    // Notes the request before it is answered, so tests also see those that get silence or a
    // broken connection. If a header is repeated, its last value stays.
    Request note(const http::request<http::string_body>& message) {
        Request request{
            std::string(message.method_string()), std::string(message.target()), message.body(), {}};
        for (const auto& field : message)
            request.headers[std::string(field.name_string())] = std::string(field.value());
        const std::scoped_lock guard(lock);
        requests.push_back(request);
        return request;
    }

    // The WebSocket side of a connection. It borrows the stream that serve owns, so it must not
    // outlive the call of chat.
    template <class Stream>
    struct PeerOver final : Peer {
        ws::stream<Stream&> stream;

        explicit PeerOver(Stream& below) : stream(below) {}
        void send(const std::string& text, std::size_t pieceSize) override {
            stream.text(true);
            if (pieceSize == 0) return void(stream.write(asio::buffer(text)));
            // Just the last piece is marked as the end of the message: 10000 bytes in pieces of
            // 4096 go out as 4096, 4096 and 1808.
            for (std::size_t at = 0; at < text.size(); at += pieceSize) {
                const std::size_t size = std::min(pieceSize, text.size() - at);
                stream.write_some(at + size == text.size(), asio::buffer(text.data() + at, size));
            }
        }
        void close(int status, const std::string& reason) override {
            stream.close({ws::close_code(status), reason});
        }
        void breakOff() override {
            ::shutdown(beast::get_lowest_layer(stream).socket().native_handle(), SHUT_RDWR);
        }
        // The stream belongs to the thread that reads it, so the frame goes past it, in one piece.
        void push(const std::string& bytes, bool isText) override {
            const std::string frame = frameOf(bytes, isText);
            const int socket = beast::get_lowest_layer(stream).socket().native_handle();
            // Does not wait for room in the socket. If part of the frame was left over, the client
            // could no longer tell where the next one begins, so the connection is broken off
            // instead.
            if (::send(socket, frame.data(), frame.size(), MSG_DONTWAIT | MSG_NOSIGNAL) !=
                ssize_t(frame.size()))
                breakOff();
        }
    };

    template <class Stream>
    void chat(Stream& stream, const http::request<http::string_body>& opening, const Request& request) {
        PeerOver<Stream> peer(stream);
        peer.opening = request;
        // The opening request has already been read by talk, so it is handed over instead of being
        // awaited again.
        peer.stream.accept(opening);
        try {
            for (;;) {
                beast::flat_buffer buffer;
                peer.stream.read(buffer);
                // Taken after the read, so a quiet client does not keep the other servers waiting.
                const std::scoped_lock guard(working);
                if (listener) listener(peer, beast::buffers_to_string(buffer.data()));
            }
        } catch (const boost::system::system_error&) {
            // An exception from the listener has released this lock on its way here, so it can be
            // taken again.
            const std::scoped_lock guard(working);
            if (peer.whenGone) peer.whenGone();
        }
    }
};

LocalServer::LocalServer(Handler handler, Listener listener, Doorman doorman)
    : state_(std::make_unique<State>()) {
    state_->doorman = std::move(doorman);
    state_->handler = std::move(handler);
    state_->listener = std::move(listener);
    // Started last, because the threads read the callbacks without a lock.
    state_->listening = std::thread([this] { state_->listen(); });
}

LocalServer::LocalServer(Secure secure, Handler handler, Listener listener)
    : state_(std::make_unique<State>()) {
    state_->handler = std::move(handler);
    state_->listener = std::move(listener);
    // The certificate must be in place before the first client is served, as serve decides by it
    // whether to use TLS.
    state_->tls = makeCertificate(secure.certificateFile);
    state_->listening = std::thread([this] { state_->listen(); });
}

// The inner scope gives the lock back before the joins, because each client's thread needs it to
// sign off. The sockets are shut but not closed, since they belong to those threads.
LocalServer::~LocalServer() {
    {
        const std::scoped_lock guard(state_->lock);
        state_->isEnding = true;
        for (const int socket : state_->open) ::shutdown(socket, SHUT_RDWR);
    }
    ::shutdown(state_->acceptor.native_handle(), SHUT_RDWR);  // wakes the thread that waits for clients
    // Joined first, since it is the one that adds client threads. After this the list no longer
    // grows.
    state_->listening.join();
    for (std::thread& thread : state_->talking) thread.join();
}

int LocalServer::port() const { return state_->acceptor.local_endpoint().port(); }

static std::string addressOf(const char* protocol, bool isSecure, int port, const std::string& target) {
    // The secure address uses the name in the certificate, as a check against the bare number
    // would fail.
    return std::string(protocol) + (isSecure ? "s://localhost:" : "://127.0.0.1:") + std::to_string(port) +
           target;
}
std::string LocalServer::url(const std::string& target) const {
    return addressOf("http", state_->tls.has_value(), port(), target);
}
std::string LocalServer::socketUrl(const std::string& target) const {
    return addressOf("ws", state_->tls.has_value(), port(), target);
}

std::vector<LocalServer::Request> LocalServer::requests() const {
    // Returns a copy, so a test can look through it while clients keep adding to the original.
    const std::scoped_lock guard(state_->lock);
    return state_->requests;
}

// Delivers the inbox on the caller's thread until the condition holds, and gives up with false
// after a minute of real time. The condition is checked first, so one that already holds delivers
// nothing.
bool frameUntil(const std::function<bool()>& condition) {
    const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > patience) return false;
        Inbox::deliver();
        std::this_thread::yield();
    }
    return true;
}
