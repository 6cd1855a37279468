/*
 * Finds, reads and shares assets by class name and address. A class needs its loader added before
 * anything of it can be loaded; load then answers from the cache or looks for a file and lets the
 * loader read it. A path is looked up in the content folder first and then in the one beside the
 * program. Loaded assets stay in the cache until forgetUnused finds that nobody else holds them.
 */
#include "engine/asset_library.h"

#include <filesystem>
#include <map>

#include "engine/log.h"

namespace {

struct State {
    std::map<std::string, AssetLibrary::Loader, std::less<>> loaders;
    std::map<std::pair<std::string, std::string>, std::shared_ptr<Asset>> loaded;  // by class and address
    // A relative path, so it depends on the working directory until another folder is set.
    std::string contentFolder = "content";
};

State& state() {
    // Never deleted, so it is still there for static objects that are destroyed when the program
    // ends.
    static State& instance = *new State;
    return instance;
}

const std::string& builtFolder() {
    // Linux links /proc/self/exe to the running program: /opt/game/app gives /opt/game/content. It
    // is read once, on first use.
    static const std::string folder =
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content";
    return folder;
}

// An address is data: it never leads out of the content.
bool isSafe(std::string_view address) {
    // Two dots in a row are refused anywhere, so "a..b" is no address either.
    return !address.empty() && address[0] != '/' && address.find("..") == std::string_view::npos;
}

// The order of endings counts before the folder. With endings .png and .jpg, a .png beside the
// program wins over a .jpg in the content folder. The result is empty when nothing fits.
std::string fileOf(const AssetLibrary::Loader& loader, std::string_view address) {
    if (!isSafe(address)) return {};
    for (const std::string& ending : loader.endings) {
        std::string file = AssetLibrary::file(loader.folder + "/" + std::string(address) + ending);
        if (std::filesystem::is_regular_file(file)) return file;
    }
    return {};
}

}  // namespace

// A second loader for a class replaces the first; assets that are already loaded stay as they are.
void AssetLibrary::add(std::string_view className, Loader loader) {
    state().loaders[std::string(className)] = std::move(loader);
}

// Looks for the file only: load can still return null when the loader can't read it.
bool AssetLibrary::exists(std::string_view className, std::string_view address) {
    const auto loader = state().loaders.find(className);
    return loader != state().loaders.end() && !fileOf(loader->second, address).empty();
}

std::shared_ptr<Asset> AssetLibrary::load(std::string_view className, std::string_view address) {
    const std::pair key{std::string(className), std::string(address)};
    // While an asset is cached, everyone gets the same object, even if its file has changed since.
    if (const auto known = state().loaded.find(key); known != state().loaded.end()) return known->second;
    const auto loader = state().loaders.find(className);
    const std::string file = loader == state().loaders.end() ? "" : fileOf(loader->second, address);
    if (file.empty()) {
        logWarning("AssetLibrary", "There is no " + key.first + " \"" + key.second + "\"");
        return nullptr;
    }
    std::shared_ptr<Asset> asset = loader->second.read(file, address);
    if (!asset) return nullptr;
    asset->address_ = key.second;
    // "ui/icons/coin" is named "coin". Without a slash rfind gives npos, and npos + 1 wraps to 0,
    // so the whole address is the name.
    asset->name_ = key.second.substr(key.second.rfind('/') + 1);
    // Only successes are stored; after a failure the next call tries again.
    return state().loaded[key] = asset;
}

std::vector<std::string> AssetLibrary::addresses(std::string_view className) {
    std::vector<std::string> result;
    const auto loader = state().loaders.find(className);
    if (loader == state().loaders.end()) return result;
    // Lists the content folder alone, not the one beside the program.
    const std::filesystem::path folder = state().contentFolder + "/" + loader->second.folder;
    if (!std::filesystem::is_directory(folder)) return result;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        const std::string file = std::filesystem::relative(entry.path(), folder).generic_string();
        for (const std::string& ending : loader->second.endings) {
            if (entry.is_regular_file() && file.ends_with(ending)) {
                result.push_back(file.substr(0, file.size() - ending.size()));
                // One address per file, from the first ending that fits.
                break;
            }
        }
    }
    // Directories are walked in no fixed order; sorting makes the result repeatable.
    std::sort(result.begin(), result.end());
    return result;
}

void AssetLibrary::forgetUnused() {
    // A count of one means that only the cache holds the asset. One that is held by another cached
    // asset may take a further call to go.
    std::erase_if(state().loaded, [](const auto& entry) { return entry.second.use_count() == 1; });
}

std::string AssetLibrary::file(std::string_view path) {
    std::string made = state().contentFolder + "/" + std::string(path);
    if (std::filesystem::exists(made)) return made;
    // Returned without a check that it exists, which is why fileOf tests the result.
    return builtFolder() + "/" + std::string(path);
}

const std::string& AssetLibrary::contentFolder() { return state().contentFolder; }
// Doesn't empty the cache: what was loaded from the former folder is still handed out.
void AssetLibrary::contentFolder(std::string folder) { state().contentFolder = std::move(folder); }
