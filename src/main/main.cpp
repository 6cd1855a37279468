// The game's window: starts the engine, loads the first scene, and runs until it is closed.
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <string_view>

#include "device/device.h"
#include "engine/base/log.h"
#include "engine/core/asset_library.h"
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

static void readSize(const char* text, EngineOptions& options) {
    constexpr int Smallest = 100, Largest = 8192;
    // At most six digits are read for each number, so neither can overflow an int. The values go
    // straight into the options; a bad size throws below, and the game doesn't start with it.
    const bool isSize = std::sscanf(text, "%6dx%6d", &options.width, &options.height) == 2;
    if (!isSize || std::min(options.width, options.height) < Smallest ||
        std::max(options.width, options.height) > Largest)
        throw std::runtime_error("A window of that size can't be played in");
}

static void readScript(const std::string& path) {
    std::ifstream file(path);
    if (!file) throw std::runtime_error("The script " + path + " can't be read");
    try {
        const Json script = Json::parse(std::string(std::istreambuf_iterator<char>(file), {}));
        // Thrown inside the try, so a script of the wrong shape gets the same message with its
        // path as one that can't be parsed.
        if (!script.isObject()) throw JsonError("an object was expected");
        Device::script(script);
    } catch (const JsonError& fault) {
        throw std::runtime_error("The script " + path + " is broken: " + fault.what());
    }
}

// False for what is no option.
static bool readOption(std::string_view name, const char* value, EngineOptions& options) {
    if (name == "--size")
        readSize(value, options);
    else if (name == "--data")
        options.dataFolder = value;
    else if (name == "--content")
        options.contentFolder = value;
    else if (name == "--script")
        readScript(value);
    else
        return false;
    return true;
}

// Looks for the folder that people made, and for one file of each kind that the build adds to it.
static void findContent(const std::string& folder) {
    if (!std::filesystem::exists(folder + "/scenes/Boot.json"))
        throw std::runtime_error("The game's content is not in " + folder);
    // Must come before the loop, because AssetLibrary::file looks up the paths below.
    AssetLibrary::contentFolder(folder);
    for (const char* path :
         {"scenes/Start.json", "scenes/Main.json", "sprites/coin.png", "sounds/tap.wav",
          "fonts/Quicksand.ttf", "fonts/CherryBomb.otf", "fonts/NotoColorEmoji.ttf", "levels/100.json"}) {
        if (const std::string file = AssetLibrary::file(path); !std::filesystem::exists(file))
            throw std::runtime_error("The game's content is incomplete: there is no " + file);
    }
}

static void play(const EngineOptions& options) {
    // By default, writing to a pipe that nobody reads any more would end the process.
    std::signal(SIGPIPE, SIG_IGN);  // whoever reads the log may go before the game does
    // Comes before the engine starts, so missing content ends the run with a plain message.
    findContent(options.contentFolder);
    // The options have been read by now, so --debug already decides how much is logged.
    logFrom(Phone::isDebugBuild() ? LogLevel::Debug : LogLevel::Warning);
    Engine::start(options, Device::phone());
    // These signals ask the engine to quit instead of killing the process. They are set once the
    // engine has started, since the handler calls into it.
    for (const int signal : {SIGTERM, SIGINT, SIGHUP}) std::signal(signal, [](int) { Engine::quit(); });
    startGame();
    Engine::run();
}

// Returns 0 after a finished game or for --help, 2 for an option that is unknown or lacks its
// value, and 1 when reading the options or playing throws.
int main(int count, char** arguments) {
    EngineOptions options{
        .contentFolder = CONTENT_FOLDER, .locksDataFolder = true, .width = 540, .height = 960};
    try {
        for (int i = 1; i < count; ++i) {
            const std::string_view name = arguments[i];
            // This option takes no value, so it is tested before the index moves on. The others
            // use two arguments each: in "--size 720x1280" the second step reaches the size, and a
            // name at the very end has none and leads to the usage text.
            if (name == "--debug") {
                Phone::isDebugBuild(true);
            } else if (++i == count || !readOption(name, arguments[i], options)) {
                std::cerr << Usage;
                return name == "--help" ? 0 : 2;
            }
        }
        play(options);
    } catch (const std::exception& fault) {
        // The full stop is added here, so the messages thrown above go without one.
        std::cerr << fault.what() << ".\n";
        return 1;
    }
}
