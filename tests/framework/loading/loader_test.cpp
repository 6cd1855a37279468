/*
 * Checks the order in which loaders start and that a bad plan is refused before anything runs.
 * Each loader notes its name in a shared list and then takes one frame. A test adds loaders, calls
 * PrepareLoading with the preferred key and then lets run() turn the frames.
 */
#include "framework/loading/loader.h"

#include "engine/engine.h"
#include "framework/reports/performance_service.h"

using testing::ElementsAre;

namespace {

constexpr LoaderKey Fonts{"Fonts"}, Menu{"Menu"}, Sound{"Sound"}, Ads{"Ads"}, NeverWritten{"NeverWritten"};

std::vector<std::string> started;

struct Start : testing::Test {
    PerformanceService profiler;
    LoaderCollection loaders{profiler};

    void add(LoaderKey key, std::string name, Loader::Keys after = {}, Loader::Keys before = {},
             bool fails = false) {
        loaders.Add(std::make_unique<Loader>(key, name, std::move(after), std::move(before),
                                             [name, fails]() -> Task<> {
                                                 started.push_back(name);
                                                 // The failure comes after the name is noted and
                                                 // before the first wait, so a failed loader still
                                                 // appears in the list.
                                                 if (fails) throw std::runtime_error("no luck");
                                                 co_await Wait::frame();
                                             }));
    }
    bool run(int frames = 40) {
        started.clear();
        const Task<> all = loaders.Load();
        // The limit on frames turns a loader that never ends into a failed test instead of an
        // endless one.
        for (int i = 0; i < frames && !all.isDone(); ++i) Engine::frame(0.02);
        return all.isDone();
    }
};

}  // namespace

TEST_F(Start, LoadersFollowWhatTheyWaitForAndThePreferredComeFirst) {
    add(Menu, "menu", {Fonts});
    add(Sound, "sound");
    add(Fonts, "fonts", {}, {Menu});  // declared from both ends, counted once
    add(Ads, "ads", {Sound, Fonts});
    int steps = 0;
    loaders.PrepareLoading(Menu, [&] { ++steps; });
    EXPECT_TRUE(run());
    // Fonts was added after sound but starts first, because the preferred menu waits for it.
    EXPECT_THAT(started, ElementsAre("fonts", "sound", "menu", "ads"));
    EXPECT_EQ(steps, 4);
}

TEST_F(Start, AFailureHoldsNobodyBack) {
    add(Fonts, "fonts", {}, {}, true);
    // Nobody adds a loader for NeverWritten, and waiting for it must not hold the menu back.
    add(Menu, "menu", {Fonts, NeverWritten});
    loaders.PrepareLoading(Menu, nullptr);
    EXPECT_TRUE(run());
    EXPECT_THAT(started, ElementsAre("fonts", "menu"));
    EXPECT_FALSE(loaders.loaders()[0]->IsLoaded());
}

TEST_F(Start, CirclesAndRepetitionsAreRefused) {
    add(Fonts, "fonts", {Menu});
    add(Menu, "menu", {Fonts});
    EXPECT_ANY_THROW(loaders.PrepareLoading(Menu, nullptr));
    PerformanceService other;
    LoaderCollection twice(other);
    // The same key twice in one list is an error, unlike the dependency declared from both ends
    // above.
    twice.Add(makeLoader(Menu, "menu", {Fonts, Fonts}, {}, [] {}));
    EXPECT_ANY_THROW(twice.PrepareLoading(Menu, nullptr));
}
