/*
 * Checks in which order tasks, waits, races and routines go on while frames pass. The coroutines
 * add lines to one shared list through say(), and heard() takes the list and leaves it empty, so
 * an expectation sees only what was said since the previous call. Passes run inside Engine::frame,
 * where a Pass lets a test act in the middle of a step. The fixture empties the list first and
 * stops what is still waiting afterwards.
 */
#include "engine/core/task.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/routine.h"
#include "engine/scene/tween.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> said;
void say(std::string what) { said.push_back(std::move(what)); }
std::vector<std::string> heard() { return std::exchange(said, {}); }

void frames(int count, double seconds = 0.1) {
    while (count-- > 0) Engine::frame(seconds);
}

struct TaskTest : testing::Test {
    // Drops what the teardown of an earlier test may still have said.
    TaskTest() { heard(); }
    ~TaskTest() override {
        World::clear();
        Tween::stopAll();
        Wait::stopAll();
    }
};

// Does something in its step, as the game's systems do.
struct Pass : Behaviour {
    std::function<void()> Execute;
    void eachStep() override {
        if (!Execute) return;
        // Execute is emptied before it is called, so it runs in one step only. "cleanup" marks the
        // end of that step: lines after it come from coroutines that did not go on inside the
        // call.
        std::exchange(Execute, {})();
        say("cleanup");
    }
};

// The parameters are taken by value so that they live in the coroutine and outlast the caller's
// temporaries while it waits.
Task<> listen(Completion<int> source, std::string name) {
    say(name + " starts");
    say(name + " hears " + std::to_string(co_await source));
}

// Without waiting, it throws before its first suspension, while the caller is still starting it;
// with waiting, it throws in a later frame.
Task<int> failing(bool waits) {
    if (waits) co_await Wait::frame();
    throw std::runtime_error("no luck");
}

Task<> named(std::string name, int frames, Cancellation cancellation = nullptr) {
    co_await Wait::frames(frames, cancellation);
    // A cancelled wait returns early instead of throwing, so the token has to be asked how it
    // ended.
    say(name + (cancellation.isCancelled() ? " cancelled" : " done"));
}

}  // namespace

TEST_F(TaskTest, WaitersGoOnAfterThePassThatCompletesTheirSource) {
    Completion<int> source;
    listen(source, "first");
    listen(source, "second");
    auto& pass = SceneObject::create("pass").add<Pass>();
    frames(1);
    EXPECT_THAT(heard(), ElementsAre("first starts", "second starts"));
    pass.Execute = [&] {
        // The first value stays: set(8) returns false and the listeners hear 7. They go on only
        // after the step, hence "cleanup" comes before them.
        EXPECT_TRUE(source.set(7));
        EXPECT_FALSE(source.set(8));
    };
    frames(1);
    EXPECT_THAT(heard(), ElementsAre("cleanup", "first hears 7", "second hears 7"));
    // The source is already complete, so this listener does not suspend and needs no frame.
    listen(source, "late");
    EXPECT_THAT(heard(), ElementsAre("late starts", "late hears 7"));
}

TEST_F(TaskTest, AWholePassLiesWithinAYield) {
    auto& pass = SceneObject::create("pass").add<Pass>();
    frames(1);
    // The wait begins in the middle of a step. It does not end with that frame but after the whole
    // next step, whose "cleanup" is said first.
    pass.Execute = [] { named("yield", 1); };
    frames(1);
    EXPECT_THAT(heard(), ElementsAre("cleanup"));
    pass.Execute = [] {};
    frames(1);
    EXPECT_THAT(heard(), ElementsAre("cleanup", "yield done"));
}

TEST_F(TaskTest, FailuresReachThoseWhoAwaitOrTheLog) {
    const int sink =
        addLogSink([](LogLevel, std::string_view, std::string_view text) { say(std::string(text)); });
    // Nobody awaits these two tasks, so their exceptions end up in the log: the first fails at
    // once, the second after a frame.
    failing(false);
    failing(true);
    frames(2);
    EXPECT_THAT(heard(), ElementsAre("no luck", "no luck"));
    const auto careful = []() -> Task<> {
        try {
            // allOf waits for the others even after a failure: one task fails in the first frame,
            // yet the exception arrives after "other done" in the third.
            co_await allOf(failing(true), named("other", 3));
        } catch (const std::exception& failure) {
            say(std::string("caught ") + failure.what());
        }
    };
    careful();
    frames(4);
    EXPECT_THAT(heard(), ElementsAre("other done", "caught no luck"));
    removeLogSink(sink);
}

TEST_F(TaskTest, ARaceCancelsTheOthers) {
    const auto run = [](Cancellation outer) -> Task<> {
        std::vector<std::function<Task<>(Cancellation)>> runners;
        for (int frames : {9, 2, 5}) {
            // This lambda is no coroutine itself. It passes its values on to named, which keeps
            // its own copies, so nothing refers to the lambda during the wait.
            runners.push_back(
                [frames](Cancellation others) { return named(std::to_string(frames), frames, others); });
        }
        say("winner " + std::to_string(co_await race(std::move(runners), outer)));
    };
    run(nullptr);
    frames(4);
    // The result is the index of the winner: 2 frames stands at index 1 of {9, 2, 5}. The losers
    // are cancelled only after the race has given its result.
    EXPECT_THAT(heard(), ElementsAre("2 done", "winner 1", "9 cancelled", "5 cancelled"));
    Cancellation outer;
    run(outer);
    // Cancelled before a frame has passed, the runners end in the order of the list, so the one at
    // index 0 comes first and counts as the winner.
    outer.cancel();
    frames(2);
    EXPECT_THAT(heard(), ElementsAre("9 cancelled", "2 cancelled", "5 cancelled", "winner 0"));
}

TEST_F(TaskTest, WaitsFollowTheirClock) {
    const auto wait = [](std::string name, float seconds, bool isReal) -> Task<> {
        co_await (isReal ? Wait::realSeconds(seconds) : Wait::seconds(seconds));
        say(name);
    };
    const auto hopeInVain = [](float patience) -> Task<> {
        co_await Wait::until([] { return false; }, patience);
        say("out of patience");
    };
    // A frame of 0.1 s now counts as 0.05 s of scaled time. "scaled" needs 0.2 / 0.05 = 4 frames
    // and "real" 0.3 / 0.1 = 3. The patience of until is scaled too, or it would run out in the
    // second frame.
    Clock::timeScale(0.5f);
    wait("scaled", 0.2f, false);
    hopeInVain(0.2f);
    wait("real", 0.3f, true);
    wait("at once", 0, false);
    frames(1);
    EXPECT_THAT(heard(), ElementsAre("at once"));
    frames(3);
    Clock::timeScale(1);
    EXPECT_THAT(heard(), ElementsAre("real", "scaled", "out of patience"));
}

// A task that works on an object may touch it to its end, whatever becomes of the object.
TEST_F(TaskTest, AnOperationHoldsItsObject) {
    struct Worker : Behaviour {
        std::string Name = "worker";
        ~Worker() override { say("freed"); }
        Task<> work() {
            co_await Wait::frames(3);
            say(Name + (isDestroyed() ? " is late" : " is done"));
        }
    };
    auto& worker = SceneObject::create("object").add<Worker>();
    worker.work();
    // The task is still waiting here. Its hold on the worker keeps Name readable until the task
    // ends, and only then is "freed" said.
    worker.object().destroy();
    frames(4);
    EXPECT_THAT(heard(), ElementsAre("worker is late", "freed"));
}

namespace {

struct Walker : Behaviour {
    Routine Moving;

    Routine walk(std::string name, int steps) {
        // Its destructor speaks both when the loop runs out and when the routine is ended in the
        // middle of a wait.
        struct Farewell {
            std::string name;
            ~Farewell() { say(name + " ends"); }
        } farewell{name};
        for (int i = 0; i < steps; ++i) {
            co_await Wait::frame();
            say(name + " walks");
        }
    }
    Routine lead() {
        co_await walk("child", 1);
        say("leader goes on");
        co_await walk("child", 9);
    }
    Routine leave() {
        co_await Wait::frame();
        // Switching off its own object does not cut the routine short here: it runs on to its next
        // wait and ends there.
        object().active(false);
        say("last words");
        co_await Wait::frame();
        say("never said");
    }
};

}  // namespace

TEST_F(TaskTest, RoutinesEndWithTheActivityOfTheirObject) {
    auto& walker = SceneObject::create("walker").add<Walker>();
    // With no steps the routine is over before start returns, so the handle is false.
    EXPECT_FALSE(walker.start(walker.walk("quick", 0)));
    EXPECT_THAT(heard(), ElementsAre("quick ends"));

    walker.Moving = walker.start(walker.lead());
    EXPECT_TRUE(walker.Moving);
    frames(2);
    // The first frame ends the one-step child, lets the leader go on and starts the second child
    // within the same frame; the second frame gives that child its first step.
    EXPECT_THAT(heard(), ElementsAre("child walks", "child ends", "leader goes on", "child walks"));
    walker.object().active(false);
    EXPECT_FALSE(walker.Moving);
    EXPECT_THAT(heard(), ElementsAre("child ends"));
    // Routines that ended with the activity do not come back with it.
    walker.object().active(true);
    frames(2);
    EXPECT_THAT(heard(), IsEmpty());

    walker.start(walker.leave());
    walker.start(walker.walk("other", 9));
    frames(3);
    // leave() switches the object off in the first frame. "other" is ended at that moment, before
    // it has walked, while leave() still gets its last words out.
    EXPECT_THAT(heard(), ElementsAre("other ends", "last words"));
    EXPECT_FALSE(walker.start(walker.walk("refused", 1)));
    heard();

    walker.object().active(true);
    const Routine stopped = walker.start(walker.walk("stopped", 9));
    walker.stop(stopped);
    walker.start(walker.walk("destroyed", 9));
    walker.object().destroy();
    EXPECT_THAT(heard(), ElementsAre("stopped ends", "destroyed ends"));
}

TEST_F(TaskTest, TheEndOfTheFrameComesWhenTheDeadAreGone) {
    struct Mourner : Behaviour {
        Ref<SceneObject> Other;
        Routine watch() {
            co_await Wait::endOfFrame();
            say(Other.isGone() ? "gone" : "still there");
        }
    };
    auto& mourner = SceneObject::create("mourner").add<Mourner>();
    mourner.Other = &SceneObject::create("other");
    mourner.start(mourner.watch());
    // destroy() alone does not make the reference gone at once for good order's sake; the wait
    // ends after the removal, so the routine finds "gone".
    mourner.Other->destroy();
    frames(1);
    EXPECT_THAT(heard(), ElementsAre("gone"));
}
