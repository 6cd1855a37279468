/*
 * Runs HTTP calls, the poster and web sockets against servers that the tests start themselves. A
 * LocalServer answers by a function of the test and records the requests it got, so both ends of
 * an exchange can be compared. Results arrive while frames pass, which is why the tests wait
 * through frameUntil before they look at them. Sockets report through events, which a diary turns
 * into lines.
 */
#include <cstdlib>
#include <filesystem>
#include <future>

#include "engine/base/codec.h"
#include "engine/base/inbox.h"
#include "engine/net/http.h"
#include "engine/net/web_socket.h"
#include "support/local_server.h"

using testing::ElementsAre;

static HttpAnswer ask(HttpRequest request) {
    const HttpCall call(std::move(request));
    // A call is never done right after it was made, not even one with an empty address; its answer
    // comes with the frames.
    EXPECT_FALSE(call.isDone());
    EXPECT_TRUE(frameUntil([&] { return call.isDone(); }));
    return call.answer();
}

TEST(Http, SendsExactlyWhatWasGiven) {
    LocalServer server(
        [](const auto&) { return LocalServer::Answer{.body = "taken", .headers = {{"X-Place", "DE"}}}; });
    // The length is given because the text has a NUL inside, where the string would otherwise end
    // after 10 bytes. The 14 bytes also include the literal's closing NUL.
    const std::string body("{\"a\":\"\xC3\xA9\"}\0\n ", 14);
    const HttpAnswer answer = ask({.verb = "PUT",
                                   .url = server.url("/v3/open?x=1"),
                                   .headers = {{"Content-Encoding", "gzip"}, {"GameID", "7"}},
                                   .body = body});
    EXPECT_EQ(answer.outcome, HttpOutcome::Success);
    EXPECT_EQ(answer.status, 200);
    EXPECT_EQ(answer.body, "taken");
    // Sent as "X-Place" and found as "x-place": the case of a header name does not matter.
    EXPECT_EQ(answer.headers.at("x-place"), "DE");

    ASSERT_EQ(server.requests().size(), 1u);
    const LocalServer::Request request = server.requests()[0];
    EXPECT_EQ(request.verb, "PUT");
    EXPECT_EQ(request.target, "/v3/open?x=1");
    EXPECT_EQ(request.body, body);
    EXPECT_EQ(request.headers.at("content-encoding"), "gzip");
    EXPECT_EQ(request.headers.at("GameID"), "7");
    // A body alone must not bring in a header that the caller did not give.
    EXPECT_FALSE(request.headers.contains("Content-Type"));
}

TEST(Http, KeepsTheKindsOfFailureApart) {
    LocalServer server([](const LocalServer::Request& request) -> LocalServer::Answer {
        if (request.target == "/missing") return {.status = 404, .body = "no such thing"};
        if (request.target == "/garbled")
            return {.body = "not packed", .headers = {{"Content-Encoding", "gzip"}}};
        // 9 MiB as sent is already too much for an answer.
        if (request.target == "/huge") return {.body = std::string(9 << 20, 'x')};
        // Packed, these 20 MiB are small on the wire, so the limit has to hold for the unpacked
        // size as well.
        if (request.target == "/bomb")
            return {.body = gzip(std::string(20 << 20, 'x')), .headers = {{"Content-Encoding", "gzip"}}};
        if (request.target == "/empty") return {.status = 204};
        return {.breaksOff = true};
    });
    struct Case {
        std::string url;
        HttpOutcome outcome;
        int status;
        std::string body;
    };
    // Refused keeps the status and body of the server. UnreadableData keeps the status but gives
    // no body. NoConnection has status 0, also for a connection that breaks off, an empty address
    // and a scheme other than HTTP.
    for (const Case& each : {
             Case{server.url("/missing"), HttpOutcome::Refused, 404, "no such thing"},
             Case{server.url("/garbled"), HttpOutcome::UnreadableData, 200, ""},
             Case{server.url("/huge"), HttpOutcome::UnreadableData, 200, ""},
             Case{server.url("/bomb"), HttpOutcome::UnreadableData, 200, ""},
             Case{server.url("/empty"), HttpOutcome::Success, 204, ""},
             Case{server.url("/broken"), HttpOutcome::NoConnection, 0, ""},
             Case{"http://127.0.0.1:1/", HttpOutcome::NoConnection, 0, ""},
             Case{"", HttpOutcome::NoConnection, 0, ""},
             Case{"file:///etc/passwd", HttpOutcome::NoConnection, 0, ""},
         }) {
        const HttpAnswer answer = ask({.url = each.url});
        EXPECT_EQ(answer.outcome, each.outcome) << each.url;
        EXPECT_EQ(answer.status, each.status) << each.url;
        EXPECT_EQ(answer.body, each.body) << each.url;
        // There is an error text exactly when the call did not succeed.
        EXPECT_EQ(answer.error.empty(), answer.isSuccess()) << each.url;
    }
    // The line break inside the value must not start a header of its own at the server.
    ask({.url = server.url(), .headers = {{"Name", "a\r\nSmuggled: yes"}}});
    EXPECT_FALSE(server.requests().back().headers.contains("Smuggled"));
}

TEST(Http, WhatIsToldToOneServerGoesToNoOther) {
    LocalServer other([](const auto&) { return LocalServer::Answer{.body = "other"}; });
    LocalServer server([&](const LocalServer::Request& request) -> LocalServer::Answer {
        if (request.target == "/moved") return {.body = "moved"};
        // Status 307 asks the client to repeat the same verb and body at the new place: "/near"
        // leads to the same server, other targets to the other one.
        return {.status = 307, .headers = {{"Location", request.target == "/near" ? "/moved" : other.url()}}};
    });
    EXPECT_EQ(ask({.verb = "POST", .url = server.url("/near"), .body = "secret"}).body, "moved");
    // Following this redirect would hand the body to a server the caller did not name, so the call
    // fails instead.
    EXPECT_FALSE(ask({.verb = "POST", .url = server.url("/far"), .body = "secret"}).isSuccess());
    // Has to be checked before the next call, which does reach the other server.
    EXPECT_TRUE(other.requests().empty());
    EXPECT_EQ(ask({.url = server.url("/far")}).body, "other") << "pages may point anywhere";
}

TEST(Http, LosesItsPatienceAndCanBeAbandoned) {
    LocalServer server([](const auto&) { return LocalServer::Answer{.isSilent = true}; });
    const HttpCall patient({.url = server.url(), .timeout = 0.05});
    bool wasTold = false;
    {
        const HttpCall abandoned({.url = server.url()}, [&](const HttpAnswer&) { wasTold = true; });
        // Waits until both requests have arrived, so that the second call is dropped while it is
        // really under way. Leaving the block destroys it, and its callback must not run after
        // that.
        ASSERT_TRUE(frameUntil([&] { return server.requests().size() == 2; }));
    }
    ASSERT_TRUE(frameUntil([&] { return patient.isDone(); }));
    EXPECT_EQ(patient.answer().outcome, HttpOutcome::NoConnection);
    EXPECT_FALSE(wasTold);
}

TEST(Http, PosterGivesBackWhatNoServerTook) {
    LocalServer server([](const LocalServer::Request& request) -> LocalServer::Answer {
        // "refused" gets status 500 and the two "held" bodies get no answer, so they stay under
        // way until they are taken back.
        return {.status = request.body == "refused" ? 500 : 200,
                .isSilent = request.body.starts_with("held")};
    });
    std::vector<std::string> failed;
    HttpPoster poster([&](const HttpRequest& request, const HttpAnswer& answer) {
        failed.push_back(*request.body + " " + std::to_string(answer.status));
    });
    const auto post = [&](const char* body) {
        poster.post({.verb = "POST", .url = server.url(), .body = body});
    };
    for (const char* body : {"taken", "refused", "held 1", "held 2"}) post(body);
    ASSERT_TRUE(frameUntil([&] { return server.requests().size() == 4 && poster.underWay() == 2; }));
    // Only the failure is reported: "taken" succeeded, and the held requests have no outcome yet.
    EXPECT_THAT(failed, ElementsAre("refused 500"));

    std::vector<std::string> unfinished;
    // Unfinished requests come back in the order they were posted, and the poster forgets them, so
    // a second call gives none.
    for (const HttpRequest& request : poster.takeUnfinished()) unfinished.push_back(*request.body);
    EXPECT_THAT(unfinished, ElementsAre("held 1", "held 2"));
    EXPECT_TRUE(poster.takeUnfinished().empty());
}

// Writes down what a socket tells, in a few words each.
struct SocketDiary {
    WebSocket socket;
    std::vector<std::string> lines;
    std::string message;

    // The handlers hold this, so a diary has to stay where it was made.
    SocketDiary() {
        socket.opened += [this] { lines.push_back("opened"); };
        socket.failed += [this](const std::string&) { lines.push_back("failed"); };
        socket.closed += [this](int status, const std::string& reason) {
            lines.push_back("closed " + std::to_string(status) + (status ? " " + reason : ""));
        };
        socket.received += [this](const SocketPiece& piece) {
            EXPECT_LE(piece.bytes.size(), 8192u);
            // The message is not emptied between messages, so a line shows the total so far: "echo
            // 0" gives "text 6" and "echo 1" after it "text 12".
            message += piece.bytes;
            if (piece.isLast)
                lines.push_back((piece.isText ? "text " : "binary ") + std::to_string(message.size()));
        };
    }
    bool waitFor(const std::string& line) {
        // Looks at the last line only, and would wait in vain for one that another line has
        // already followed.
        return frameUntil([&] { return !lines.empty() && lines.back() == line; });
    }
};

static void answerChat(LocalServer::Peer& peer, const std::string& message) {
    // 16484 is 2 * 8192 + 100, so the message does not divide evenly into pieces of 8192 and ends
    // in a short one.
    if (message == "long") peer.send(std::string(16484, 'x'), 8192);
    if (message == "enough") peer.close(1001, "going home");
    if (message == "crash") peer.breakOff();
    if (message.starts_with("echo")) peer.send(message);
}

TEST(WebSocket, SpeaksInPiecesAndEndsOnce) {
    LocalServer server({}, answerChat);
    SocketDiary diary;
    // A socket that was not connected refuses to send and says so by its result.
    EXPECT_FALSE(diary.socket.send("too early"));
    diary.socket.connect(server.socketUrl("/chat?room=3"), {.headers = {{"Authorization", "Bearer key"}}});
    EXPECT_EQ(diary.socket.state(), SocketState::Connecting);
    ASSERT_TRUE(diary.waitFor("opened"));
    EXPECT_EQ(server.requests()[0].target, "/chat?room=3");
    EXPECT_EQ(server.requests()[0].headers.at("authorization"), "Bearer key");

    for (int i = 0; i < 100; ++i) diary.socket.send("echo " + std::to_string(i));
    diary.socket.send("long");
    // One "opened", 100 echoes and the long message make 102 lines. The sends do not wait for each
    // other, so the text checked below also shows that the order was kept.
    ASSERT_TRUE(frameUntil([&] { return diary.lines.size() == 102; }));
    EXPECT_TRUE(diary.message.starts_with("echo 0echo 1echo 2"));
    EXPECT_TRUE(diary.message.ends_with(std::string(16484, 'x')));

    diary.socket.send("enough");
    ASSERT_TRUE(diary.waitFor("closed 1001 going home"));
    EXPECT_EQ(diary.socket.state(), SocketState::Closed);

    // The same socket is used again after it closed; the diary keeps its lines across the
    // connections.
    diary.socket.connect(server.socketUrl());
    ASSERT_TRUE(diary.waitFor("opened"));
    diary.socket.send("crash");
    // A connection that breaks off closes with status 0, for which the diary leaves out the
    // reason.
    ASSERT_TRUE(diary.waitFor("closed 0"));

    // The answer of 16484 bytes exceeds this limit of 1000, so the socket ends the connection
    // instead of passing the message on.
    diary.socket.connect(server.socketUrl(), {.largestMessage = 1000});
    ASSERT_TRUE(diary.waitFor("opened"));
    diary.socket.send("long");
    ASSERT_TRUE(diary.waitFor("closed 0"));

    diary.socket.connect(server.socketUrl());
    ASSERT_TRUE(diary.waitFor("opened"));
    diary.socket.send("echo last words");
    diary.socket.close();
    EXPECT_EQ(diary.socket.state(), SocketState::Closing);
    // Waits for the state and not for a line, since close() only begins the ending.
    ASSERT_TRUE(frameUntil([&] { return diary.socket.state() == SocketState::Closed; }));
    // Four connections were made above, and each must have opened once and closed once, whichever
    // way it ended.
    EXPECT_EQ(std::count(diary.lines.begin(), diary.lines.end(), "opened"), 4);
    EXPECT_EQ(std::count_if(diary.lines.begin(), diary.lines.end(),
                            [](const std::string& line) { return line.starts_with("closed"); }),
              4);
}

TEST(WebSocket, GivesUpAServerThatNoLongerAnswers) {
    std::promise<void> end;
    // The handler blocks on the shared future, so the server stops answering once it has received
    // a message.
    LocalServer server({}, [hang = end.get_future().share()](auto&, const auto&) { hang.wait(); });
    SocketDiary diary;
    diary.socket.connect(server.socketUrl(), {.longestSilence = 0.5});
    ASSERT_TRUE(diary.waitFor("opened"));
    diary.socket.send("hang");
    // EXPECT and not ASSERT: after a failure the test still has to reach set_value, which lets the
    // blocked handler return before the server is destroyed.
    EXPECT_TRUE(diary.waitFor("closed 0"));
    end.set_value();
}

TEST(WebSocket, SaysWhenThereIsNoConnection) {
    LocalServer server([](const auto&) { return LocalServer::Answer{}; });
    for (const std::string& url :
         {std::string("ws://127.0.0.1:1/"), std::string("http://127.0.0.1/"), std::string()}) {
        SocketDiary diary;
        diary.socket.connect(url);
        ASSERT_TRUE(diary.waitFor("failed")) << url;
        // A connection that never opened reports "failed" alone, without a "closed" after it.
        EXPECT_THAT(diary.lines, ElementsAre("failed"));
        EXPECT_EQ(diary.socket.state(), SocketState::Closed);
    }
}

TEST(WebSocket, TrustsOnlyKnownServers) {
    const std::string certificate = testing::TempDir() + "certificate.pem";
    LocalServer server(LocalServer::Secure{certificate}, {}, answerChat);
    SocketDiary stranger;
    stranger.socket.connect(server.socketUrl());
    EXPECT_TRUE(stranger.waitFor("failed"));

    ::setenv("SSL_CERT_FILE", certificate.c_str(), 1);
    // SSL_CERT_FILE now names the server's certificate as a trusted one. The stranger had to try
    // before that, when the certificate was unknown.
    SocketDiary friendly;
    friendly.socket.connect(server.socketUrl());
    ASSERT_TRUE(friendly.waitFor("opened"));
    friendly.socket.send("echo");
    // The size is that of "echo", the first message in this diary.
    EXPECT_TRUE(friendly.waitFor("text 4"));
    ::unsetenv("SSL_CERT_FILE");
}
