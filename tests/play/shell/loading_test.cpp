/*
 * Watches the start of the game from outside, through telemetry, log lines and the loading bar,
 * and then what depends on a finished start: saving at the end, remote settings, the question
 * about reminders and the debug console. Most tests first wait for the "loading_end" event.
 * Whatever has to observe or disturb the loading is set up before that wait, because the steps run
 * while the player waits.
 */
#include "components/game.h"
#include "device/debug_screen.h"
#include "device/device.h"
#include "device/notification_center.h"
#include "device/telemetry.h"
#include "ecs/contexts.h"
#include "engine/base/format.h"
#include "engine/canvas/user_input.h"
#include "engine/engine.h"
#include "engine/platform/phone.h"
#include "features/flow/level/level_progress.h"
#include "framework/config/framework_configs.h"
#include "framework/config/settings_records.h"
#include "framework/loading/feature_service.h"
#include "framework/loading/loader_names.h"
#include "framework/saving/player_prefs.h"
#include "framework/services/notification_service.h"
#include "framework/services/oskeln_service.h"
#include "monetization/advertising.h"
#include "play/console.h"
#include "play/map.h"

// Counts over the whole log, so an expected 1 means that the event came exactly once so far.
static int reported(std::string_view event) {
    const auto& all = Telemetry::log();
    return int(std::count_if(all.begin(), all.end(), [&](const Report& each) { return each.name == event; }));
}
static bool hasLoaded() { return reported("loading_end") > 0; }

TEST(Loading, EveryStepIsReportedAndTheBarEndsFull) {
    play(Profile(), [](Player& player) {
        std::vector<float> bar;
        // Subscribed before the first wait, or the first steps would be missed.
        OskelnService::Instance().LoadingProgressed += [&](float value) { bar.push_back(value); };
        ASSERT_TRUE(player.waitUntil(&hasLoaded, 1));
        player.wait(0.1);
        EXPECT_EQ(reported("loading_step"), 41);
        EXPECT_EQ(reported("loading_end"), 1);
        // With 41 steps the first one alone fills at least 1/41 of the bar, about 0.024.
        EXPECT_GE(bar.front(), 1.0f / 41);
        EXPECT_EQ(bar.back(), 1);
    });
}

TEST(Loading, AFailingStepIsNamedAndTheSplashScreenGoes) {
    // A feature with a single loader that throws as soon as it runs.
    struct Broken final : IFeature {
        std::vector<std::unique_ptr<Loader>> GetLoaders() override {
            std::vector<std::unique_ptr<Loader>> loaders;
            loaders.push_back(makeLoader(LoaderKey{"BrokenLoader"}, "broken", {}, {DisableSplashScreenLoader},
                                         [] { throw std::runtime_error("no luck"); }));
            return loaders;
        }
    };
    play(Profile(), [](Player& player) {
        std::string errors;
        // Errors are strung together without a separator, so the comparison below fails on a
        // second error as well as on a missing one.
        const int sink = addLogSink([&](LogLevel level, std::string_view source, std::string_view text) {
            if (level == LogLevel::Error) errors += format("{0}: {1}", source, text);
        });
        // Registered before the loading runs; "loading_end" must still come although this step
        // throws.
        FeatureService::Register<Broken>();
        ASSERT_TRUE(player.waitUntil(&hasLoaded, 1));
        EXPECT_TRUE(player.waitUntil([&] { return !player.sees("SplashScreen"); }, 2));
        EXPECT_EQ(errors, "Loader broken failed: no luck");
        // The sink writes into a local string and must not outlive it.
        removeLogSink(sink);
    });
}

TEST(Leaving, WhatIsWrittenAtThePauseOrAtTheEndIsThereAtTheNextStart) {
    for (const EndOfRun end : {EndOfRun::Killed, EndOfRun::Quit}) {
        Profile profile;
        play(
            profile,
            [end](Player& player) {
                ASSERT_TRUE(player.waitUntil(&hasLoaded));
                // Takes any arguments, so the same function fits both events.
                const auto write = [](auto...) { PlayerPrefs::SetInt("LastWord", 7, false); };
                OskelnService& service = OskelnService::Instance();
                // An orderly end raises Deinited, and the value is written only then. A kill gives
                // no such chance, so in the other case the write hangs on the pause, which is
                // brought about here.
                if (end == EndOfRun::Quit) return service.Deinited += write;
                service.AppPausedService.PauseChanged += write;
                Engine::pause(true);
            },
            end);
        // Read at once, without waiting for the loading: the value must be there from the
        // beginning.
        play(profile, [](Player&) { EXPECT_EQ(PlayerPrefs::GetInt("LastWord"), 7); });
    }
}

// A slip in a record's list of remote values would otherwise show only when somebody first reads the record.
TEST(RemoteKeys, EachNamesAValueAndASilentServerChangesNone) {
    play(Profile(), [](Player&) {
        for (const ClassInfo* record : settingsRecords()) {
            Config& config = *ConfigCatalog::find(featureOf(*record));
            // The whole record is compared as text, so a change to any written field shows.
            const std::string written = write(config).text();
            config.Update();
            EXPECT_EQ(write(config).text(), written);
        }
    });
}

TEST(Reminders, AreAskedAboutBetweenLevelsAndNotDuringTheStart) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.waitUntil(&hasLoaded, 1));
        Device::hasPlayer(true);
        player.wait(2);
        // The start is over by now, and two more seconds still must not bring the question.
        EXPECT_FALSE(Device::dialog() || NotificationCenter::wasAsked());

        game().ReplaceCompletedLevels(5);
        game().isLevelComplete(true);
        EXPECT_FALSE(player.seesWithin(4, "Allow")) << "nothing covers a reward";
        // Only the step to the next level brings the question; the four seconds on the finished
        // level didn't.
        LevelService::StartNextLevel();
        ASSERT_TRUE(player.seesWithin(1, "Allow"));
        player.tap("Allow");
        player.wait(0.1);
        EXPECT_TRUE(NotificationService::Instance().HasPermissions());
        EXPECT_EQ(reported("notification_permission"), 1);
    });
}

TEST(DebugConsole, ChangesASettingAndRefusesNonsense) {
    play(Profile(), [](Player& player) {
        Phone::isDebugBuild(true);
        // Sends the key first and then the text, if there is any, and leaves a moment for both to
        // be handled.
        const auto press = [&](int key, std::string text = {}) {
            UserInput::put({.kind = InputEvent::KeyDown, .key = key});
            if (!text.empty()) UserInput::put({.kind = InputEvent::Text, .text = std::move(text)});
            player.wait(0.05);
        };
        ASSERT_TRUE(player.waitUntil(&hasLoaded));
        press('`');
        player.tap("SettingsTab");
        player.tap("App");
        player.tap("AdFreeSkips");
        // "12x" is no number, so Enter must leave the default in place. Backspace then takes away
        // the x, and Enter accepts 12.
        press(Key::Delete, "12x");
        press(Key::Enter);
        EXPECT_EQ(Configs::App->AdFreeSkips, ScriptableAppConfig().AdFreeSkips);
        press(Key::Backspace);
        press(Key::Enter);
        EXPECT_EQ(Configs::App->AdFreeSkips, 12);

        pull("AdFreeSeconds", "7");
        EXPECT_EQ(Configs::DynamicInterstitial->AdFreeSeconds, 7) << "which counts from some level on";
    });
}

TEST(DebugConsole, RefusesWhatItsMomentDoesntAllowAndKeepsWhatIsTyped) {
    play(Profile({"SagaMap"}), [](Player& player) {
        Phone::isDebugBuild(true);
        saga::goHome(player, 40);
        // On the map no level is being played, so there is nothing to win.
        for (const char* end : {"LevelComplete", "WinWithSkinProgress"})
            EXPECT_THROW(pull(end), std::logic_error);
        pull("StartTapToBuild");
        player.wait(1);
        // While the other mode runs, these ways into or out of a level are refused.
        for (const char* option : {"PlayBossLevel", "Coilvane", "Unload", "LoadNext"})
            EXPECT_THROW(pull(option), std::logic_error) << option;
        // Returns the mode's level after the key, which tells whether the key got through to it:
        // 'l' raises the level by one.
        const auto type = [&](int key) {
            UserInput::put({.kind = InputEvent::KeyDown, .key = key});
            UserInput::put({.kind = InputEvent::KeyUp, .key = key});
            player.wait(0.1);
            return TapToBuild::mode().playerLevel().Value;
        };
        // The backquote opens and shuts the console. Open, it keeps the 'l' and the level stays 1;
        // the back button doesn't end the mode; shut again, it lets the same key through and the
        // level becomes 2. The third backquote opens it once more.
        EXPECT_EQ(type('`'), 1);
        EXPECT_EQ(type('l'), 1) << "the console took it";
        player.pressBack();
        player.wait(1);
        EXPECT_TRUE(TapToBuild::mode().isTapToBuildGameActive());
        EXPECT_EQ(type('`'), 1);
        EXPECT_EQ(type('l'), 2);
        type('`');
        pull("StopTapToBuild");
        player.wait(1);
        EXPECT_TRUE(DebugScreen::isOpen());
        pull("PlayBossLevel");
        player.wait(1);
        EXPECT_EQ(LevelService::CurrentLevelType(), LevelKind::Boss);
        // The reverse of the refusals above: during a level the mode can't start, but the level
        // can be won.
        EXPECT_THROW(pull("StartTapToBuild"), std::logic_error);
        pull("LevelComplete");
        EXPECT_TRUE(game().isLevelComplete());
    });
}
