/*
 * Turns names into paths below one process-wide folder, the current directory until folder() sets
 * another, and reads, replaces, deletes and lists the files there. Names pass through path(),
 * whose empty answer for a refused one makes each caller fail in its own way. write() ends in
 * replace(), which fills a file beside the target and then renames it, so half-written content
 * never carries the real name.
 */
#include "engine/base/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <system_error>

#include "engine/base/log.h"

namespace fs = std::filesystem;

// Where a file is written before it takes its name. Nobody else writes here at the same time.
static constexpr std::string_view Unfinished = ".new";

// The string is never freed, so code that runs while the program ends can still use it.
static std::string& dataFolder() {
    static std::string& folder = *new std::string(".");
    return folder;
}

const std::string& Files::folder() { return dataFolder(); }
void Files::folder(std::string folder) { dataFolder() = std::move(folder); }

std::string Files::path(std::string_view name) {
    const fs::path relative(name);
    // Compared part by part: "a..b" passes, while "a/../b" is refused although it would stay
    // inside.
    const bool climbs = std::find(relative.begin(), relative.end(), "..") != relative.end();
    // A zero byte would cut the path short at the system calls, which would then open another file
    // than the one named.
    if (name.empty() || relative.is_absolute() || climbs || name.find('\0') != name.npos) return {};
    return (fs::path(dataFolder()) / relative).string();
}

bool Files::lockFolder() {
    fs::create_directories(dataFolder());
    const int folder = ::open(dataFolder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0)
        throw std::system_error(errno, std::generic_category(), dataFolder() + " can't be opened");
    // The descriptor stays open because closing it would give up the lock. A second call in the
    // same process opens the folder anew and gets false. Errors other than EWOULDBLOCK count as
    // success, so a file system without locks doesn't stop the program.
    return ::flock(folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

std::optional<std::string> Files::read(std::string_view name) {
    try {
        return readOrThrow(name);
    } catch (const std::system_error& fault) {
        logWarning("Files", fault.what());
        return std::nullopt;
    }
}

std::optional<std::string> Files::readOrThrow(std::string_view name) {
    const std::string path = Files::path(name);
    if (path.empty()) return std::nullopt;
    const auto failure = [&](int cause) {
        return std::system_error(cause, std::generic_category(), path + " can't be read");
    };
    const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0 && errno == ENOENT) return std::nullopt;
    if (file < 0) throw failure(errno);
    std::string content;
    char part[65536];
    ssize_t count = 0;
    // A signal can break off the call with EINTR; the loop then tries again and appends nothing. A
    // folder opens without complaint but fails here, so it throws.
    while ((count = ::read(file, part, sizeof part)) > 0 || (count < 0 && errno == EINTR)) {
        if (count > 0) content.append(part, std::size_t(count));
    }
    // Kept before close(), which may overwrite errno.
    const int cause = errno;
    ::close(file);
    if (count < 0) throw failure(cause);
    return content;
}

static bool writeAll(int file, std::string_view content) {
    while (!content.empty()) {
        // One call may take only a part, so the rest follows in the next round.
        const ssize_t count = ::write(file, content.data(), content.size());
        if (count < 0 && errno != EINTR) return false;
        if (count > 0) content.remove_prefix(std::size_t(count));
    }
    return true;
}

// A new name is on the disk only when its folder is.
static void syncFolderOf(const std::string& path) {
    const int folder = ::open(fs::path(path).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return;
    ::fsync(folder);
    ::close(folder);
}

bool Files::write(std::string_view name, std::string_view content, Care care) {
    const std::string path = Files::path(name);
    if (!path.empty()) return replace(path, content, care);
    logError("Files", std::string(name) + " can't be written: it lies outside the folder");
    return false;
}

bool Files::replace(const std::string& path, std::string_view content, Care care, const std::string& keepAs) {
    const auto fail = [&] {
        logError("Files", path + " can't be written: " + std::strerror(errno));
        return false;
    };
    std::error_code ignored;
    fs::create_directories(fs::path(path).parent_path(), ignored);

    // In the same folder, so the rename stays within one file system and swaps the name in one
    // step.
    const std::string unfinished = path + std::string(Unfinished);
    const int file = ::open(unfinished.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return fail();
    bool isWhole = writeAll(file, content);
    // Must come before the rename, or a power cut could leave the real name on content that never
    // reached the disk.
    if (isWhole && care == Care::Durable) isWhole = ::fsync(file) == 0;
    // close() stands first so that it runs after a failed write too.
    isWhole = ::close(file) == 0 && isWhole;
    // The result isn't checked: at the first write there is nothing to keep.
    if (isWhole && !keepAs.empty()) ::rename(path.c_str(), keepAs.c_str());
    if (!isWhole || ::rename(unfinished.c_str(), path.c_str()) != 0) {
        // Logs before unlink(), which may change errno.
        fail();
        ::unlink(unfinished.c_str());
        return false;
    }
    if (care == Care::Durable) syncFolderOf(path);
    return true;
}

bool Files::exists(std::string_view name) {
    std::error_code ignored;
    return fs::is_regular_file(path(name), ignored);
}

bool Files::remove(std::string_view name) { return exists(name) && ::unlink(path(name).c_str()) == 0; }

std::vector<std::string> Files::list(std::string_view folder) {
    std::vector<std::string> names;
    const std::string start = folder.empty() ? dataFolder() : path(folder);
    std::error_code fault;
    // A refused or missing folder sets the fault at once and gives an empty list; a later error
    // ends the walk with the names found so far.
    for (fs::recursive_directory_iterator entry(start, fault), end; !fault && entry != end;
         entry.increment(fault)) {
        // Relative to the data folder and not to the start, so read() takes the name as it is.
        std::string name = entry->path().lexically_relative(dataFolder()).generic_string();
        if (entry->is_regular_file(fault) && !name.ends_with(Unfinished)) names.push_back(std::move(name));
    }
    std::sort(names.begin(), names.end());
    return names;
}
