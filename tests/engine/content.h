// Content that a test writes itself, and what the log says about it.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/base/log.h"
#include "engine/core/asset_library.h"
#include "engine/scene/world.h"

// Writes the given files into a fresh temporary folder, points the asset library at it and gathers
// log lines of Warning or above in complaints. The destructor points the library back at "content"
// and deletes the folder.
class Content {
public:
    using Files = std::vector<std::pair<std::string, std::string>>;

    explicit Content(const Files& files) {
        char name[] = "/tmp/content-XXXXXX";
        folder_ = mkdtemp(name);
        for (const auto& [path, text] : files) {
            const std::filesystem::path file = folder_ / path;
            std::filesystem::create_directories(file.parent_path());
            std::ofstream(file) << text;
        }
        AssetLibrary::contentFolder(folder_);
        sink_ = addLogSink([this](LogLevel level, std::string_view, std::string_view text) {
            // Keeps what follows the last slash. Without a slash rfind gives npos, and npos + 1
            // wraps to 0, so the whole text stays.
            if (level >= LogLevel::Warning) complaints.emplace_back(text.substr(text.rfind('/') + 1));
        });
    }
    ~Content() {
        // The sink holds this, so it has to go before complaints does.
        removeLogSink(sink_);
        World::bury();
        AssetLibrary::contentFolder("content");
        World::bury();
        std::filesystem::remove_all(folder_);
    }

    std::vector<std::string> complaints;  // "Popup.json:3: there is no ..."

private:
    std::filesystem::path folder_;
    int sink_;
};
