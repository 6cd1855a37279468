/*
 * Reads facts about the build from a JSON file among the assets and shows them in the debug
 * console, with "Unknown" for an empty text.
 */
#include "framework/config/build_info.h"

#include <fstream>
#include <iterator>

#include "device/debug_console.h"
#include "engine/base/format.h"
#include "engine/core/asset_library.h"

BuildInfo BuildInfo::load() {
    BuildInfo info;
    std::ifstream file(AssetLibrary::file("oskeln-build-info.json"));
    // If the file can't be opened the fields keep their defaults, empty texts and zero ticks, and
    // the console can still be filled.
    if (file)
        guarded("BuildInfo",
                [&] { read(info, Json::parse(std::string(std::istreambuf_iterator<char>(file), {}))); });
    return info;
}

void BuildInfo::showInDebugConsole() const {
    const auto show = [](const char* name, const std::string& value) {
        DebugConsole::information("Build", name, value.empty() ? "Unknown" : value);
    };
    show("Oskeln Version", OskelnVersion);
    show("Git Branch", GitBranch);
    show("Git Commit SHA", GitCommitSHA);
    show("Build Timestamp", toText(DateTime(BuildTimestampTicks), "ddd, dd MMM yyyy HH:mm:ss") + " GMT");
}
