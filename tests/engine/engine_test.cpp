/*
 * Starts the engine without a window, lets listeners write the events they hear into a shared list
 * and compares that list after the engine has stopped. The tests take the list with std::exchange,
 * which leaves it empty for the next one. One follows the order of events at the end, the other a
 * sleep of the machine, using a clock that the test moves by hand.
 */
#include "engine/engine.h"
#include "device/device.h"

#include <filesystem>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/canvas/user_input.h"

namespace {

std::vector<std::string> told;

struct NamedListener : Behaviour {
    FIELDS(Behaviour)
    void eachStep() override { told.push_back(UserInput::pressed() ? "pass with click" : "pass"); }
    void whenPaused(bool paused) override { told.push_back(paused ? "paused" : "goes on"); }
    void whenFocused(bool focused) override { told.push_back(focused ? "focused" : "unfocused"); }
    void whenQuitting() override { told.push_back("quits"); }
    void whenDestroyed() override { told.push_back("destroyed"); }
};

struct NightWatch : Behaviour {
    FIELDS(Behaviour)
    void whenPaused(bool paused) override {
        // The hour is read during the call, so it shows what time the clock gives to a listener at
        // that moment.
        told.push_back(format("{0} at {1}", paused ? "paused" : "goes on", Clock::utcNow().hour()));
    }
};

// What a click in the last frame began is finished by one more pass before anything is saved.
TEST(Engine, EndsInOrder) {
    const std::string data = std::filesystem::temp_directory_path() / "engine_test";
    Engine::start({.dataFolder = data, .width = 100, .height = 200, .hasWindow = false}, Device::phone());
    SceneObject::create("listener").add<NamedListener>();
    UserInput::put({InputEvent::PointerDown, 0, {10, 10}});
    Engine::frame(0.02);
    // No frame follows this release, so stop() has to run the step that handles it. That is the
    // second "pass", which comes before "paused".
    UserInput::put({InputEvent::PointerUp, 0, {10, 10}});
    Engine::stop();
    EXPECT_THAT(std::exchange(told, {}),
                testing::ElementsAre("pass with click", "pass", "paused", "unfocused", "quits", "destroyed"));
    std::filesystem::remove_all(data);
}

TEST(Engine, HearsOfASleepEvenIfItEndsAsTheMachineWakes) {
    const std::string data = std::filesystem::temp_directory_path() / "engine_test";
    const auto clock = std::make_shared<SteppedClock>(DateTime(2026, 3, 2, 23));
    Clock::source(clock);
    Engine::start({.dataFolder = data, .width = 100, .height = 200, .hasWindow = false}, Device::phone());
    SceneObject::create("listener").add<NightWatch>();
    // Eight hours after 23:00 it is 7:00. No frame lies between the sleep and stop(), yet the
    // listener hears of the pause with the old hour, of the waking, and then of the pause that
    // belongs to stopping.
    clock->sleep(8 * 3600);
    Engine::stop();
    Clock::source(nullptr);
    EXPECT_THAT(std::exchange(told, {}), testing::ElementsAre("paused at 23", "goes on at 7", "paused at 7"));
    std::filesystem::remove_all(data);
}

}  // namespace
