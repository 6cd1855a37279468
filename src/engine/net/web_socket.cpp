/*
 * Runs WebSocket connections on one Boost.Asio thread and reports to the main thread through the
 * Inbox. WebSocket::connect() parses the address, builds a ConnectionOver for a plain or a TLS
 * stream and opens it; its coroutine converse() shakes hands, reads piece after piece until a
 * fault stops it, and tells the end. send() and close() are posted to the socket thread, where a
 * second coroutine, write(), empties the queue. A WebSocket that lets go clears `owner`, so the
 * connection can still say farewell but reaches nobody.
 */
#include "engine/net/web_socket.h"

#include <openssl/ssl.h>

#include <algorithm>
#include <atomic>
#include <utility>

#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/connect.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <deque>
#include <optional>
#include <thread>

#include "engine/base/inbox.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace ws = boost::beast::websocket;
using asio::use_awaitable;
using asio::ip::tcp;

namespace {

// The most that one read takes. With 32 untold pieces, up to 262144 bytes of a connection wait for
// the main thread.
constexpr std::size_t PieceSize = 8192;
// Reading rests while the main thread is this far behind, so a server that sends without end fills neither
// the memory nor a frame.
constexpr int MostUntoldPieces = 32;
constexpr std::chrono::milliseconds ReadingRest(10);

struct Address {
    bool isSecure = false;
    std::string host, port, target;
};

// "wss://chat.example.com:8443/team?id=5"
std::optional<Address> parse(std::string_view url) {
    // The example gives the host "chat.example.com", the port "8443" and the target "/team?id=5".
    Address address;
    if (url.starts_with("wss://"))
        address.isSecure = true;
    else if (!url.starts_with("ws://"))
        return std::nullopt;
    // Host and target go into the lines of the handshake, where a blank or line break would end
    // them early.
    if (std::any_of(url.begin(), url.end(), [](unsigned char c) { return c <= ' ' || c == 127; }))
        return std::nullopt;
    url.remove_prefix(url.find("//") + 2);
    std::string_view place = url.substr(0, url.find_first_of("/?#"));
    url.remove_prefix(place.size());
    url = url.substr(0, url.find('#'));
    // The target must begin with a slash: "?id=5" becomes "/?id=5", and nothing becomes "/".
    address.target = (url.starts_with('/') ? "" : "/") + std::string(url);
    // An IPv6 address has colons of its own, so the search starts at the bracket: in "[::1]:8080"
    // it finds the one at 5, not the one at 1.
    const std::size_t colon = place.find(':', place.find(']') == place.npos ? 0 : place.find(']'));
    address.port =
        colon == place.npos ? (address.isSecure ? "443" : "80") : std::string(place.substr(colon + 1));
    place = place.substr(0, colon);
    if (place.starts_with('[') && place.ends_with(']')) place = place.substr(1, place.size() - 2);
    address.host = place;
    if (address.host.empty()) return std::nullopt;
    return address;
}

std::chrono::microseconds duration(double seconds) {
    return std::chrono::microseconds(std::int64_t(seconds * 1e6));
}

// The thread on which all connections live. It begins with the first and ends with the program.
class SocketThread {
public:
    // The thread uses io at once, so thread_ has to stay the last member, built after io and
    // busy_.
    SocketThread() : thread_([this] { io.run(); }) {}
    ~SocketThread() {
        io.stop();
        thread_.join();
    }
    asio::io_context io;

private:
    // Without this, run() would return as soon as no connection had work for it.
    asio::executor_work_guard<asio::io_context::executor_type> busy_{io.get_executor()};
    std::thread thread_;
};

asio::io_context& socketThread() {
    static SocketThread instance;
    return instance.io;
}

}  // namespace

// One connection from its opening to its end. `owner` belongs to the main thread and everything else to the
// socket thread, where the connection keeps itself alive until it has ended.
class SocketConnection : public std::enable_shared_from_this<SocketConnection> {
public:
    explicit SocketConnection(WebSocket* owner) : owner(owner) {}
    virtual ~SocketConnection() = default;
    virtual void open(Address address, SocketOptions options) = 0;
    virtual void send(std::string text) = 0;
    virtual void close(ws::close_reason reason) = 0;

    WebSocket* owner;

    void tellEnd(bool wasOpen, int status, std::string reason) {
        tell([=](WebSocket& socket) {
            // Comes first, so the state is Closed when the handler runs and it may connect again
            // from there.
            socket.letGo();
            if (wasOpen)
                socket.closed(status, reason);
            else
                socket.failed(reason);
        });
    }

protected:
    template <class F>
    void tell(F news) {
        // Holding the connection keeps it and its `owner` valid until the message is delivered.
        Inbox::post([self = shared_from_this(), news = std::move(news)] {
            if (self->owner) news(*self->owner);
        });
    }
    void tellOpened() {
        tell([](WebSocket& socket) {
            if (socket.state_ != SocketState::Connecting) return;  // closed meanwhile
            socket.state_ = SocketState::Open;
            socket.opened();
        });
    }
    void tellPiece(SocketPiece piece) {
        ++untoldPieces_;
        Inbox::post([self = shared_from_this(), piece = std::move(piece)] {
            // Counted down even without an owner, or a reader waiting for the count to fall would
            // never go on.
            --self->untoldPieces_;
            if (self->owner) self->owner->received(piece);
        });
    }

    std::atomic<int> untoldPieces_ = 0;
};

namespace {

template <class Stream>
class ConnectionOver final : public SocketConnection {
public:
    template <class... Layer>
    ConnectionOver(WebSocket* owner, Layer&... layer)
        : SocketConnection(owner),
          stream_(socketThread(), layer...),
          resolver_(socketThread()),
          limit_(socketThread()) {}

    void open(Address address, SocketOptions options) override {
        // converse() takes references to the address and options in this lambda, which co_spawn
        // keeps until the coroutine ends.
        asio::co_spawn(
            socketThread(),
            [self = self(), address = std::move(address), options = std::move(options)] {
                return self->converse(address, options);
            },
            asio::detached);
    }

    void send(std::string text) override {
        asio::post(socketThread(), [self = self(), text = std::move(text)]() mutable {
            self->outgoing_.push_back(std::move(text));
            self->startWriting();
        });
    }

    void close(ws::close_reason reason) override {
        asio::post(socketThread(), [self = self(), reason] {
            // The first reason stands: after a close with status 4000, the normal one that letGo()
            // sends changes nothing.
            if (!self->farewell_) self->farewell_ = reason;
            // Before the opening there is nobody to take a farewell, so the attempt is cut off and
            // converse() ends with a fault.
            if (self->isOpen_)
                self->startWriting();
            else
                self->breakOff();
        });
    }

private:
    std::shared_ptr<ConnectionOver> self() {
        return std::static_pointer_cast<ConnectionOver>(shared_from_this());
    }

    // Everything that happens on the connection but the writing.
    asio::awaitable<void> converse(const Address& address, const SocketOptions& options) {
        const auto keepAlive = self();
        try {
            co_await shakeHands(address, options);
            // Set before the timer is cancelled: if its handler is already queued, it sees this
            // and leaves the connection alone.
            isOpen_ = true;
            limit_.cancel();
            tellOpened();
            startWriting();
            // Left only by an exception: the other side's farewell, a broken connection or
            // breakOff().
            for (;;) co_await readPiece();
        } catch (const boost::system::system_error& fault) {
            const bool isFarewell = fault.code() == ws::error::closed;
            std::string reason = isFarewell ? std::string(stream_.reason().reason.c_str()) : fault.what();
            // The fault itself would only say that the operation was cancelled.
            if (isLate_) reason = "The server didn't answer in time";
            // isOpen_ still has its old value here and decides between closed() and failed(). The
            // status is 0 unless a farewell came.
            tellEnd(isOpen_, isFarewell ? int(stream_.reason().code) : 0, std::move(reason));
        }
        isOpen_ = false;
        limit_.cancel();
    }

    asio::awaitable<void> shakeHands(const Address& address, const SocketOptions& options) {
        // One limit for all the steps below together, from looking up the name to the WebSocket's
        // own handshake.
        limit_.expires_after(duration(options.timeout));
        limit_.async_wait([self = self()](boost::system::error_code cancelled) {
            if (cancelled || self->isOpen_) return;
            self->isLate_ = true;
            self->breakOff();
        });
        const auto places = co_await resolver_.async_resolve(address.host, address.port, use_awaitable);
        co_await beast::get_lowest_layer(stream_).async_connect(places, use_awaitable);
        if constexpr (!std::is_same_v<Stream, beast::tcp_stream>) {
            auto& tls = stream_.next_layer();
            // Names the host in the TLS greeting, so a server with several names can choose the
            // right certificate; the callback below then checks that it fits the host.
            SSL_set_tlsext_host_name(tls.native_handle(), address.host.c_str());
            tls.set_verify_callback(asio::ssl::host_name_verification(address.host));
            co_await tls.async_handshake(asio::ssl::stream_base::client, use_awaitable);
        }
        // A larger message makes the read fail, which ends the connection.
        stream_.read_message_max(options.largestMessage);
        constexpr bool IsPinged = true;
        // With pings on, a quiet but living connection answers them and isn't ended for its
        // silence.
        stream_.set_option(ws::stream_base::timeout{duration(options.timeout),  // also of a farewell
                                                    duration(options.longestSilence), IsPinged});
        // The reference is good for as long as it is needed, as the decorator is called during the
        // handshake below.
        stream_.set_option(ws::stream_base::decorator([&options](ws::request_type& request) {
            for (const auto& [name, value] : options.headers) request.set(name, value);
        }));
        // Puts back the brackets that parse() removed: "::1" with port 8080 gives "[::1]:8080".
        // The usual port is left out.
        std::string host =
            address.host.find(':') == std::string::npos ? address.host : "[" + address.host + "]";
        if (address.port != (address.isSecure ? "443" : "80")) host += ":" + address.port;
        co_await stream_.async_handshake(host, address.target, use_awaitable);
    }

    asio::awaitable<void> readPiece() {
        // While nothing is read, TCP itself slows the server down.
        while (untoldPieces_ >= MostUntoldPieces) {
            asio::steady_timer rest(socketThread(), ReadingRest);
            co_await rest.async_wait(use_awaitable);
        }
        SocketPiece piece;
        piece.bytes.resize(PieceSize);
        // The buffer needs its full size before the read and is cut to what came. A message of
        // 20000 bytes takes at least three pieces, and a character may be split between two.
        piece.bytes.resize(co_await stream_.async_read_some(asio::buffer(piece.bytes), use_awaitable));
        piece.isText = stream_.got_text();
        piece.isLast = stream_.is_message_done();
        tellPiece(std::move(piece));
    }

    // One writer at a time: what was sent goes out in order, the farewell last.
    void startWriting() {
        // The stream allows one write at a time. A running writer finds new text in its loop, so
        // nothing more is needed here.
        if (isWriting_ || !isOpen_) return;
        isWriting_ = true;
        asio::co_spawn(socketThread(), [self = self()] { return self->write(); }, asio::detached);
    }

    asio::awaitable<void> write() {
        const auto keepAlive = self();
        try {
            while (!outgoing_.empty()) {
                // Moved out of the queue because the text must stay in place until it is written,
                // while send() may add more.
                const std::string text = std::move(outgoing_.front());
                outgoing_.pop_front();
                co_await stream_.async_write(asio::buffer(text), use_awaitable);
            }
            if (farewell_) co_await stream_.async_close(*farewell_, use_awaitable);
        } catch (const boost::system::system_error&) {
            breakOff();  // the reader tells what happened
        }
        isWriting_ = false;
    }

    // Whatever converse() waits for, the name or the socket, fails now and leads it to its catch.
    void breakOff() {
        resolver_.cancel();
        beast::get_lowest_layer(stream_).close();
    }

    ws::stream<Stream> stream_;
    tcp::resolver resolver_;
    asio::steady_timer limit_;
    std::deque<std::string> outgoing_;
    std::optional<ws::close_reason> farewell_;
    bool isOpen_ = false, isWriting_ = false, isLate_ = false;
};

}  // namespace

WebSocket::WebSocket() = default;
WebSocket::~WebSocket() { letGo(); }

void WebSocket::connect(const std::string& url, SocketOptions options) {
    if (state_ != SocketState::Closed) return;
    state_ = SocketState::Connecting;
    const std::optional<Address> address = parse(url);
    if (address && address->isSecure) {
        // May go at the end of this block, as OpenSSL counts references and the stream holds one.
        asio::ssl::context tls(asio::ssl::context::tls_client);
        tls.set_default_verify_paths();
        tls.set_verify_mode(asio::ssl::verify_peer);
        connection_ = std::make_shared<ConnectionOver<beast::ssl_stream<beast::tcp_stream>>>(this, tls);
    } else {
        connection_ = std::make_shared<ConnectionOver<beast::tcp_stream>>(this);
    }
    // A bad address gets a connection too, just to report through the Inbox, so failed() isn't
    // called from within connect().
    if (address)
        connection_->open(*address, std::move(options));
    else
        connection_->tellEnd(false, 0, "Not the address of a WebSocket");
}

bool WebSocket::send(std::string text) {
    // True means only that the text was queued, not that it arrived.
    if (state_ != SocketState::Open) return false;
    connection_->send(std::move(text));
    return true;
}

void WebSocket::close(int status, const std::string& reason) {
    if (state_ != SocketState::Open && state_ != SocketState::Connecting) return;
    // A tellOpened() still on its way finds this state and does nothing.
    state_ = SocketState::Closing;
    // The protocol has room for 123 bytes; half a character at the end would be an error to the other side.
    std::size_t length = std::min<std::size_t>(reason.size(), 123);
    while (length < reason.size() && length > 0 && (reason[length] & 0xC0) == 0x80) --length;
    // If a two-byte character starts at 122, reason[123] is its second half, so the length drops
    // to 122 and the character is left out whole.
    connection_->close({ws::close_code(status), reason.substr(0, length)});
}

void WebSocket::letGo() {
    if (!connection_) return;
    // Messages already in the Inbox find no owner and are dropped, so no handler is called after
    // this.
    connection_->owner = nullptr;
    // The posted work holds the connection, which therefore outlives the reset below until its
    // farewell is done.
    connection_->close({ws::close_code::normal, {}});
    connection_.reset();
    state_ = SocketState::Closed;
}
