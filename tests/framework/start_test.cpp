/*
 * Checks how the app starts: the order of the loaders, the progress bar, and a start in which
 * services stay silent, saved data is damaged or content can't be loaded. LoaderCollection orders
 * the loaders by what they depend on, LoadingSequence runs the whole start, and PrewarmService
 * loads groups of assets and asks the player when that fails.
 */
#include <fstream>

#include "app/framework_loaders.h"
#include "app/game_feature.h"
#include "app/loading_sequence.h"
#include "engine/base/files.h"
#include "engine/base/preferences.h"
#include "engine/content.h"
#include "framework/app.h"
#include "framework/loading/loader_names.h"
#include "framework/services/prewarm_service.h"

using testing::ElementsAre;

TEST_F(App, TheSplashScreenWaitsForWhatThePlayerNeeds) {
    PerformanceService profiler;
    LoaderCollection loaders(profiler);
    LoadingProgress progress;
    addFrameworkLoaders(loaders, progress, {});
    // It does nothing, but its dependencies give the UI its place in the order.
    loaders.Add(makeLoader(IUILoader, "ui_async", {InitOskelnLoader, InitAppSystemsLoader}, {}, [] {}));
    for (auto& loader : GameFeature({}).GetLoaders()) loaders.Add(std::move(loader));
    for (auto& loader : LocalBackendFeature().GetLoaders()) loaders.Add(std::move(loader));
    loaders.PrepareLoading(DisableSplashScreenLoader, nullptr);
    std::vector<std::string> before = loaders.order();
    // What remains is all that the player waits for behind the splash screen. The comparison is
    // exact, so a new loader or dependency that lands before this point has to be entered in the
    // list below.
    before.erase(std::find(before.begin(), before.end(), "DisableSplashScreenLoader"), before.end());
    EXPECT_THAT(before,
                ElementsAre("AddressablesLoader", "ConfigLoader", "CreateTrackingLoader", "InitOskelnLoader",
                            "CreateLocalBackendLoader", "IBackendUserDataLoader", "LtvServiceLoader",
                            "RemoteConfigLoader", "InitThemesLoader", "CreateAppSystemsLoader",
                            "InitAppSystemsLoader", "IUILoader", "ReachabilityLoader",
                            "CreateIapServiceLoader", "InitFirstSessionLoader", "InitAppInstallLoader",
                            "CreateAdsLoader", "ShowAppOpenAdsLoader", "SetDefaultAdsDisabledStrategyLoader",
                            "PreWarmLoader", "InitLocalizationLoader", "SetBannerBackgroundLoader"));
}

TEST_F(App, TheBarCreepsTowardsTheNextStep) {
    LoadingProgress progress;
    progress.Init(41);
    EXPECT_FLOAT_EQ(progress.UpdateProgress(), 1 / 41.0f);
    progress.NextStep();
    // Half a second after the step the bar has gone from 1/41 to 1.5/41, so it moves between steps
    // too.
    frames(5, 0.1);
    EXPECT_FLOAT_EQ(progress.UpdateProgress(), 1.5f / 41);
}

// Nobody answers, and what was saved is damaged.
TEST_F(App, TheStartGetsThroughInABadWorld) {
    // Neither the install date nor the last session can be used as saved, and the reminder file
    // breaks off after five bytes. Each has to be passed over without stopping the start.
    Preferences::setText("Oskeln.App.Install", "yesterday");
    Preferences::setText("Oskeln.Session.LastSession", "-5");
    Files::write("notifications.bin", "\1\xFF\xFF\xFF\x7F");
    // These two calls get no answer at all, so the start must go on without them.
    for (const char* question : {"Analytics.start", "OnlineServices.start"})
        Device::script(question, "silence");
    FeatureService::Register<LocalBackendFeature>();
    LoadingSequence sequence({});
    sequence.Start();
    frames(400);
    EXPECT_TRUE(sequence.IsComplete()) << sequence.Loaders().stillLoading();
    const std::vector<std::string> sent = reports();
    // One report for each loader, so none was left out or reported twice.
    EXPECT_EQ(std::count(sent.begin(), sent.end(), "loading_step"), sequence.Loaders().loaders().size());
    EXPECT_EQ(std::count(sent.begin(), sent.end(), "loading_end"), 1);
    // The list of features is shared by the whole program, and a later test would get this one
    // too. The checks above don't end the test when they fail, so this line is still reached.
    FeatureService::GetFeatures().clear();
}

TEST(GuardedEvent, AFailingHandlerTakesNobodysTurnAway) {
    GuardedEvent<int> event("Test");
    int heard = 0;
    // Kept under a name because -= has to be given the same delegate as +=.
    const Delegate<int> hear = [&](int value) { heard += value; };
    event += [](int) { throw std::runtime_error("no luck"); };
    event += hear;
    // The first handler throws, yet the second hears 2 and nothing reaches the caller. Once
    // removed it doesn't hear the 3, so the sum stays 2.
    event(2);
    event -= hear;
    event(3);
    EXPECT_EQ(heard, 2);
}

TEST_F(App, OnlyWhatFailedIsLoadedAgain) {
    // The folders bear the labels of the two groups below. The second holds broken JSON, so that
    // group fails while the first loads.
    const Content content(
        {{"data/first/A.json", R"({"type": "ScriptableAppConfig"})"}, {"data/second/B.json", "{"}});
    auto config = std::make_shared<PreWarmConfig>();
    for (const char* label : {"first", "second"}) {
        config->CriticalGroups.push_back(std::make_shared<PreWarmGroup>());
        config->CriticalGroups.back()->Label = label;
    }
    std::vector<AssetLoad> loads;
    popups->whenNoInternet = [&] {
        // Notes the loads as they stand when the popup comes, before the file is mended. The first
        // group's is loads[0], and the same one must still be there at the end.
        for (const auto& group : config->CriticalGroups) loads.push_back(group->Execute());
        // The stream is a temporary and closes with this statement, so the file is complete before
        // the next try reads it.
        std::ofstream(AssetLibrary::file("data/second/B.json")) << R"({"type": "ScriptableAppConfig"})";
    };
    const Task<> loading = PrewarmService::Init(config);
    frames(10);
    EXPECT_TRUE(loading.isDone());
    EXPECT_THAT(popups->diary, ElementsAre("no internet"));
    EXPECT_EQ(config->CriticalGroups[0]->Execute(), loads.at(0));
}
