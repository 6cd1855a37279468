/*
 * Runs the request queue against HTTP servers on the loopback interface and checks what arrives,
 * in which order, what is saved and how long it waits after a refusal. The fixture puts a stepped
 * clock and a folder of its own under the queue, and runUntil alternates game frames with queue
 * steps until a condition holds. The servers answer from their own threads, so progress is read
 * from atomics or from a locked copy, and the plain list of taken reports once the queue has
 * emptied. A queue that ends leaves its reports in a file, from which the next queue starts.
 */
#include "publisher/request_queue.h"

#include <unistd.h>

#include <atomic>
#include <filesystem>

#include "engine/base/clock.h"
#include "engine/base/codec.h"
#include "engine/base/files.h"
#include "engine/base/inbox.h"
#include "engine/core/wait.h"
#include "publisher/publisher_ids.h"
#include "publisher/signed_call.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "support/local_server.h"

// A server that takes reports whose signature is right and notes what they say.
struct ReportServer {
    // Gets the running number of the request, counted from 1. The server's thread calls it, so a
    // test sets it before the first request.
    std::function<bool(int)> refuses = [](int) { return false; };
    std::atomic<int> asked = 0, unsignedOnes = 0;
    std::vector<std::string> taken;  // read after the server has rested
    LocalServer server{[this](const LocalServer::Request& request) -> LocalServer::Answer {
        // The key is the GameSecret from SetUp, and the body is signed exactly as it arrived, so
        // one changed byte would count as unsigned.
        const std::string signature = toHex(hmacSha256("secret", request.body));
        if (request.headers.at("Authorization") != signature || request.headers.at("GameID") != "game")
            ++unsignedOnes;
        // A refused report is counted but not noted as taken, so its later repetition does not
        // look like a duplicate.
        if (refuses(++asked)) return {.status = 503};
        // The report travels as a text inside the "data" member, so a test that wants its fields
        // has to parse that text once more.
        taken.push_back(Json::parse(request.body)["data"].asText());
        return {};
    }};
};

class Reports : public testing::Test {
protected:
    void SetUp() override {
        Clock::source(clock);
        // The process id keeps test processes that run side by side out of each other's saved
        // queues.
        Files::folder(testing::TempDir() + "reports-" + std::to_string(::getpid()));
        publisherIds().GameId = "game";
        publisherIds().GameSecret = "secret";
    }
    void TearDown() override {
        // A saved queue left behind would be loaded by the next test's queue.
        std::filesystem::remove_all(Files::folder());
        Clock::source(nullptr);
    }

    // Half a second of the game's time in each step, and no more real time than the network needs.
    bool runUntil(RequestQueue& queue, const std::function<bool()>& condition) {
        return frameUntil([&] {
            Clock::beginFrame(0.1);
            clock->utc += TimeSpan::ofSeconds(0.4);
            queue.step();
            return condition();
        });
    }

    std::shared_ptr<SteppedClock> clock =
        std::make_shared<SteppedClock>(DateTime(2026, 3, 2, 9, 0, 0, 0, DateKind::Universal));
};

// Reports overtake each other on the way; by their order the server knows how they came about.
TEST_F(Reports, AThousandEventsArriveOnceAndInOrderThroughAServerThatRefusesEveryThird) {
    ReportServer publisher;
    // Repetitions are counted too, so a report can be refused more than once before it gets
    // through.
    publisher.refuses = [](int request) { return request % 3 == 0; };
    publisherIds().ProductionHost = publisher.server.url("");
    VimbelCore& core = SceneObject::create("Vimbel").add<VimbelCore>();
    for (int i = 0; i < 1000; ++i) Vimbel::Event("event", i);
    RequestQueue& queue = core.queue();
    ASSERT_TRUE(runUntil(queue, [&] { return queue.size() == 0; }));
    // The queue belongs to the core, so the reference above is not used after this line.
    core.object().destroyNow();
    EXPECT_EQ(publisher.unsignedOnes, 0);

    std::vector<std::pair<int, int>> events;
    for (const std::string& report : publisher.taken) {
        const Json event = Json::parse(report);
        events.emplace_back(event["order"].asInteger(), event["level"].asInteger());
    }
    // Sorting by the order number undoes the overtaking. Entry i must then be (i, i): the numbers
    // start at 0, follow the calls, and none is missing or doubled.
    std::sort(events.begin(), events.end());
    ASSERT_EQ(events.size(), 1000u);
    for (int i = 0; i < 1000; ++i) ASSERT_EQ(events[std::size_t(i)], std::pair(i, i));
}

TEST_F(Reports, ASocialCallTellsHowItEnded) {
    LocalServer server([](const LocalServer::Request& request) {
        // Just a signed PUT gets 200. The body repeats the path so that the callback below can
        // recognise "/odd", and "/gone" loses its connection without an answer.
        const bool isSigned = request.headers.at("Authorization") == toHex(hmacSha256("secret", "{}"));
        return LocalServer::Answer{.status = isSigned && request.verb == "PUT" ? 200 : 409,
                                   .body = request.target,
                                   .breaksOff = request.target == "/gone"};
    });
    // Makes one call and returns a trace of the callbacks that ran. An error with an empty message
    // leaves no trace, so the expected "error" also demands a message.
    const auto outcome = [&](const char* path, bool isPut) {
        std::string told;
        const Task<> call = PostWithResponseSocial(
            {.url = server.url(path),
             .body = "{}",
             .isPut = isPut,
             .onResponse =
                 [&](const HttpAnswer& answer) {
                     if (answer.body == "/odd") throw std::runtime_error("odd");
                     told += "answer";
                 },
             .onFailedResponse = [&](const HttpAnswer& answer) { told += std::to_string(answer.status); },
             .onError = [&](const std::string& message) { told += message.empty() ? "" : "error"; }});
        frameUntil([&] {
            // The frames have no length, so no game time passes while the call is under way.
            Clock::beginFrame(0);
            Wait::step();
            return call.isDone();
        });
        return told;
    };
    EXPECT_EQ(outcome("/team", true), "answer");
    EXPECT_EQ(outcome("/team", false), "409");
    EXPECT_EQ(outcome("/gone", true), "error");
    // The callback throws before it writes its mark. The empty trace shows that the exception is
    // not passed on to onError either.
    EXPECT_EQ(outcome("/odd", true), "") << "An answer that was delivered is no error";
}

TEST_F(Reports, SurviveAnEndInTheMiddle) {
    ReportServer publisher;
    {
        LocalServer silent([](const LocalServer::Request&) { return LocalServer::Answer{.isSilent = true}; });
        RequestQueue queue;
        for (int i = 0; i < 20; ++i) queue.add(silent.url("/v3/event"), std::to_string(i));
        // The end comes while eight requests hang without an answer. They must be in the file as
        // well, since nobody has confirmed them.
        ASSERT_TRUE(runUntil(queue, [&] { return silent.requests().size() == 8; }));
        queue.end();
    }
    // The saved reports find the server under its new address.
    std::string saved = Files::read(RequestQueue::File).value();
    const Json document = Json::parse(saved);
    ASSERT_EQ(document["queue"].size(), 20u);
    const std::string old = document["queue"][0]["url"].asText();
    // Each turn replaces one occurrence. Both servers were alive at once and so had different
    // ports, which means the new address does not contain the old one and the loop ends.
    for (std::size_t at; (at = saved.find(old)) != saved.npos;)
        saved.replace(at, old.size(), publisher.server.url("/v3/event"));
    Files::write(RequestQueue::File, saved);

    RequestQueue next;
    ASSERT_TRUE(runUntil(next, [&] { return next.size() == 0; }));
    EXPECT_EQ(publisher.taken.size(), 20u);
    EXPECT_EQ(std::set(publisher.taken.begin(), publisher.taken.end()).size(), 20u);
}

TEST_F(Reports, AFullQueueTakesNothingButDecisions) {
    RequestQueue queue;
    // This adds one report more than the queue keeps, and the last one is dropped. A decision is
    // still taken above the limit, and the queue loaded from the file at the end has it too.
    for (std::size_t i = 0; i <= RequestQueue::MostKept; ++i) queue.add("http://127.0.0.1/v3/event", "{}");
    EXPECT_EQ(queue.size(), RequestQueue::MostKept);
    queue.add("http://127.0.0.1/v3/tos/accept", "{}", ReportKind::Decision);
    queue.end();
    EXPECT_EQ(RequestQueue().size(), RequestQueue::MostKept + 1);
}

TEST_F(Reports, WithoutBatchesTheyLeaveTheGameItsOpenFiles) {
    LocalServer server([](const LocalServer::Request& request) {
        return LocalServer::Answer{.isSilent = request.target == "/v3/event"};
    });
    RequestQueue queue;
    // The first queue is never stepped; it merely writes the file from which the next one takes
    // its 600 reports.
    for (int i = 0; i < 600; ++i) queue.add(server.url("/v3/event"), "{}");
    queue.end();
    RequestQueue next;
    next.usesBatches = false;
    ASSERT_TRUE(runUntil(next, [&] { return server.requests().size() >= 250; }));
    const HttpCall later({.url = server.url("/later")});
    ASSERT_TRUE(frameUntil([&] { return later.isDone(); }));
    // 250 reports hang on open connections and the call outside the queue is the one above them.
    // The other 350 reports have to wait.
    EXPECT_EQ(server.requests().size(), 251u);
}

TEST_F(Reports, ThoseThatAreAlwaysRefusedHoldUpNoOlderOne) {
    ReportServer publisher, refuser;
    publisher.refuses = [](int request) { return request == 1; };
    refuser.refuses = [](int) { return true; };
    RequestQueue queue;
    // The older report has been refused once and now rests for longer, while the newer ones still
    // get their first attempt.
    queue.isServerIll = true;
    queue.add(publisher.server.url(), "older");
    ASSERT_TRUE(runUntil(queue, [&] { return publisher.asked == 1; }));
    for (int i = 0; i < 20; ++i) queue.add(refuser.server.url(), "newer");
    ASSERT_TRUE(runUntil(queue, [&] { return refuser.asked == 20; }));
    queue.isServerIll = false;
    // The refuser keeps its twenty reports in the queue for good, so a size of 20 means that the
    // older one has gone through.
    EXPECT_TRUE(runUntil(queue, [&] { return queue.size() == 20; }));
}

TEST_F(Reports, WaitLongerAfterEachRefusalAndWhileTheServerIsIll) {
    ReportServer publisher;
    publisher.refuses = [](int request) { return request <= 2; };
    RequestQueue queue;
    queue.add(publisher.server.url(), "7");
    // The size of 1 makes sure that the refused report is still kept for another attempt.
    const auto tried = [&](int count) {
        return runUntil(queue, [&] { return publisher.asked == count && queue.size() == 1; });
    };
    ASSERT_TRUE(tried(1));
    queue.isServerIll = true;
    const std::int64_t refused = clock->utc.ticks();
    // More than a minute of game time passes without a second attempt while the server counts as
    // ill.
    ASSERT_TRUE(runUntil(queue, [&] { return clock->utc.ticks() > refused + TimeSpan::Minute; }));
    EXPECT_EQ(publisher.asked, 1);
    queue.isServerIll = false;
    ASSERT_TRUE(tried(2));
    // The time of the next attempt was set by the later clock and now lies about sixty days ahead.
    // The queue must not wait for it.
    clock->utc = clock->utc.addDays(-60);
    ASSERT_TRUE(runUntil(queue, [&] { return queue.size() == 0; })) << "with a clock that was ahead";
    EXPECT_EQ(publisher.asked, 3);
}
