// The game's window: starts the engine, loads the first scene, and runs until it is closed.
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <iterator>
#include <string_view>

#include "device/device.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/platform/phone.h"
#include "features/game/start_game.h"

static constexpr const char* Usage = R"(The game takes these options:
  --size WIDTHxHEIGHT   the window's size (540x960)
  --data FOLDER         where progress is kept
  --content FOLDER      what the game is made of
  --script FILE         how the phone's services answer, such as {"rewarded.show": ["skip"], "store.buy": ["cancel"]}
  --debug               with cheats, and a console behind the key left of "1"
)";

int main(int count, char** arguments) {
    EngineOptions options;
    options.width = 540;
    options.height = 960;
    options.contentFolder = CONTENT_FOLDER;
    for (int i = 1; i < count; ++i) {
        const std::string_view name = arguments[i];
        if (name == "--debug") {
            Phone::isDebugBuild(true);
            continue;
        }
        const char* value = i + 1 < count ? arguments[++i] : nullptr;
        if (name == "--size" && value) {
            char* rest = nullptr;
            options.width = int(std::strtol(value, &rest, 10));
            options.height = *rest == 'x' ? int(std::strtol(rest + 1, nullptr, 10)) : 0;
        } else if (name == "--data" && value) {
            options.dataFolder = value;
        } else if (name == "--content" && value) {
            options.contentFolder = value;
        } else if (name == "--script" && value) {
            std::ifstream file(value);
            Device::script(Json::parse(std::string(std::istreambuf_iterator<char>(file), {})));
        } else {
            std::cerr << Usage;
            return name == "--help" ? 0 : 2;
        }
    }
    if (options.width < 100 || options.height < 100) {
        std::cerr << "A window of that size can't be played in.\n";
        return 2;
    }
    if (Phone::isDebugBuild()) logFrom(LogLevel::Debug);
    Engine::start(options, Device::phone());
    startGame();
    Engine::run();
}
