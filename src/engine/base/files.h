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

    // For as long as the process lives. False: another one has it.
    static bool lockFolder();

    // None: there is no such file, or it can't be read, which is logged.
    static std::optional<std::string> read(std::string_view name);
    // For what must not be taken for absent and overwritten: none only where there is no such file.
    static std::optional<std::string> readOrThrow(std::string_view name);
    static bool write(std::string_view name, std::string_view content, Care care = Care::Quick);
    // The same by its whole path, from any thread. What it replaces may be kept under another one.
    static bool replace(const std::string& path, std::string_view content, Care care,
                        const std::string& keepAs = {});
    static bool exists(std::string_view name);
    static bool remove(std::string_view name);
    // The names of all files below a folder, in order.
    static std::vector<std::string> list(std::string_view folder = {});
};
