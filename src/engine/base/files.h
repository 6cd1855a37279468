// The game's own folder: what it keeps between two runs.
//
// A name is a path below that folder, "offers/banner.png". Names may come from outside, so one that would
// lead out of the folder names nothing: reading finds no file and writing fails. A file is replaced as a
// whole: whoever reads it sees the old content or the new one, also when the program dies in between.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Files {
public:
    // Durable content is on the disk when write() returns, so it survives a power cut too; that takes time.
    enum class Care { Quick, Durable };

    static const std::string& folder();
    static void folder(std::string folder);
    static std::string path(std::string_view name);  // empty for a name that leads out of the folder

    static std::optional<std::string> read(std::string_view name);  // none: there is no such file
    static bool write(std::string_view name, std::string_view content, Care care = Care::Quick);
    static bool exists(std::string_view name);
    static bool remove(std::string_view name);
    // The names of all files below a folder, in order.
    static std::vector<std::string> list(std::string_view folder = {});
};
