#include "framework/loading/loader.h"

#include "engine/engine.h"
#include "framework/reports/performance_service.h"

using testing::ElementsAre;

namespace {

std::vector<std::string> started;

struct Start : testing::Test {
    PerformanceService profiler;
    LoaderCollection loaders{profiler};

    void add(LoaderKey key, std::string name, Loader::Keys after = {}, Loader::Keys before = {},
             bool fails = false) {
        loaders.Add(std::make_unique<Loader>(key, name, std::move(after), std::move(before),
                                             [name, fails]() -> Task<> {
                                                 started.push_back(name);
                                                 if (fails) throw std::runtime_error("no luck");
                                                 co_await Wait::frame();
                                             }));
    }
    bool run(int frames = 40) {
        started.clear();
        const Task<> all = loaders.Load();
        for (int i = 0; i < frames && !all.isDone(); ++i) Engine::frame(0.02);
        return all.isDone();
    }
};

}  // namespace

TEST_F(Start, LoadersFollowWhatTheyWaitForAndThePreferredComeFirst) {
    add(loaderOf<struct Menu>(), "menu", {loaderOf<struct Files>()});
    add(loaderOf<struct Sound>(), "sound");
    add(loaderOf<struct Files>(), "files", {},
        {loaderOf<struct Menu>()});  // declared from both ends, counted once
    add(loaderOf<struct Ads>(), "ads", {loaderOf<struct Sound>(), loaderOf<struct Files>()});
    int steps = 0;
    loaders.PrepareLoading(loaderOf<struct Menu>(), [&] { ++steps; });
    EXPECT_TRUE(run());
    EXPECT_THAT(started, ElementsAre("files", "sound", "menu", "ads"));
    EXPECT_EQ(steps, 4);
}

TEST_F(Start, AFailureHoldsNobodyBack) {
    add(loaderOf<struct Files>(), "files", {}, {}, true);
    add(loaderOf<struct Menu>(), "menu", {loaderOf<struct Files>(), loaderOf<struct NeverWritten>()});
    loaders.PrepareLoading(loaderOf<struct Menu>(), nullptr);
    EXPECT_TRUE(run());
    EXPECT_THAT(started, ElementsAre("files", "menu"));
    EXPECT_FALSE(loaders.loaders()[0]->IsLoaded());
}

TEST_F(Start, CirclesAndRepetitionsAreRefused) {
    add(loaderOf<struct Files>(), "files", {loaderOf<struct Menu>()});
    add(loaderOf<struct Menu>(), "menu", {loaderOf<struct Files>()});
    EXPECT_ANY_THROW(loaders.PrepareLoading(loaderOf<struct Menu>(), nullptr));
    PerformanceService other;
    LoaderCollection twice(other);
    twice.Add(makeLoader("Menu", "menu", "Files, Files", "", [] {}));
    EXPECT_ANY_THROW(twice.PrepareLoading(loaderOf<struct Menu>(), nullptr));
}
