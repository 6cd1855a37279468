// The application's services in a phone that nobody holds: a fresh folder, a clock that moves with the
// frames, and an interface that notes what it is asked to show.
#pragma once

#include <filesystem>

#include "device/device.h"
#include "device/telemetry.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "framework/config/framework_configs.h"
#include "framework/reports/tracking.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/popups_ui_service.h"
#include "support/local_server.h"

struct ShownPopups final : IPopupsUIService {
    std::vector<std::string> diary;
    // Lets a test play the part of the user while the popup is open, for instance by bringing the
    // network back.
    std::function<void()> whenNoInternet;

    Task<> ShowNoInternetPopup() override {
        diary.push_back("no internet");
        // The frame in between makes the caller really wait for the popup, as it would for a
        // person.
        co_await Wait::frame();
        if (whenNoInternet) whenNoInternet();
    }
    void ShowReachabilityPopup() override { diary.push_back("offline"); }
    void HideReachabilityPopup() override { diary.push_back("online"); }
    void ShowAsyncLoading(bool) override { diary.push_back("wait"); }
    void HideAsyncLoading() override { diary.push_back("go on"); }
};

// The fixture for tests that need the engine running. Much of what it touches is shared by the
// whole program, so the constructor clears what earlier tests left and the destructor takes back
// what it set.
struct App : testing::Test {
    const std::shared_ptr<SteppedClock> clock =
        std::make_shared<SteppedClock>(DateTime(2026, 3, 2, 9, 0, 0, 0, DateKind::Universal));
    const std::shared_ptr<ShownPopups> popups = std::make_shared<ShownPopups>();
    // The process number keeps test runs that go on side by side out of each other's folders.
    const std::string folder = testing::TempDir() + "framework_test_profile_" + std::to_string(::getpid());
    OskelnService& service = OskelnService::Instance();

    App() {
        std::filesystem::remove_all(folder);
        // The clock is set before the engine starts, so that nothing in the start sees the real
        // time.
        Clock::source(clock);
        Device::forgetScript();
        Telemetry::reset();
        resetTracking();
        Engine::start({.dataFolder = folder, .hasWindow = false}, Device::phone());
        service.PopupsUI = popups;
        Configs::App->UseRemoteConfig = false;
    }
    ~App() override {
        // The constructor changed these settings in the catalog. Once removed, they are loaded
        // afresh for the next test.
        ConfigCatalog::RemoveConfig<ScriptableAppConfig>();
        service.PopupsUI = nullptr;
        service.SessionsService = nullptr;
        service.IsFirstSession = false;
        Engine::stop();
        Clock::source(nullptr);
        // The folder goes after the engine that was working in it has stopped.
        std::filesystem::remove_all(folder);
    }

    // At the default 0.02 seconds, 50 frames make one second of the stepped clock.
    void frames(int count, double seconds = 0.02) {
        for (int i = 0; i < count; ++i) {
            Engine::frame(seconds);
            service.Update();
        }
    }
    // While the world outside takes its time.
    bool framesUntil(const std::function<bool()>& condition) {
        // Unlike frames(), this moves the engine alone and does not call service.Update().
        return frameUntil([&] {
            Engine::frame(0.02);
            return condition();
        });
    }
    // What analytics heard since the last question.
    std::vector<std::string> reports() {
        std::vector<std::string> names;
        for (const Report& report : Telemetry::log()) names.push_back(report.name);
        Telemetry::reset();
        return names;
    }
};
