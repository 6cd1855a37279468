#include "engine/engine.h"
#include "device/device.h"

#include <filesystem>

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

// What a click in the last frame began is finished by one more pass before anything is saved.
TEST(Engine, EndsInOrder) {
    const std::string data = std::filesystem::temp_directory_path() / "engine_test";
    Engine::start({.dataFolder = data, .width = 100, .height = 200, .hasWindow = false}, Device::phone());
    SceneObject::create("listener").add<NamedListener>();
    UserInput::put({InputEvent::PointerDown, 0, {10, 10}});
    Engine::frame(0.02);
    UserInput::put({InputEvent::PointerUp, 0, {10, 10}});
    Engine::stop();
    EXPECT_THAT(std::exchange(told, {}),
                testing::ElementsAre("pass with click", "pass", "paused", "unfocused", "quits", "destroyed"));
    std::filesystem::remove_all(data);
}

}  // namespace
