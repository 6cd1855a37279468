/*
 * Finds assets by kind and address and keeps what it has loaded in a cache. Loaders are registered
 * per kind with add(); the first lookup of a kind then lists its files from the content folder and
 * from the one beside the executable. Short addresses are turned into full ones before the cache
 * is asked, so different forms of an address share one asset. Changing the content folder drops
 * lists and caches, and the next lookup lists anew.
 */
#include "engine/core/asset_library.h"

#include <filesystem>

namespace {

struct Kind {
    AssetLibrary::Loader loader;
    std::map<std::string, std::string, std::less<>> files;      // by address; listed when first needed
    std::map<std::string, std::string, std::less<>> addresses;  // by bare name; empty where several bear it
    std::map<std::string, std::shared_ptr<Asset>, std::less<>> loaded;
    // Addresses whose read() is still running; mustLoad() uses them to notice circles.
    std::set<std::string, std::less<>> loading;
    bool isListed = false;
};

struct State {
    std::map<std::string, Kind, std::less<>> kinds;
    std::string contentFolder = "content";
};

State& state() {
    static State& instance = *new State;  // outlives every static object that may still hold an asset
    return instance;
}

const std::string& builtFolder() {
    static const std::string folder =
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content";
    return folder;
}

// An address may leave out its first folders, unless two files would then have the same.
void noteShortForms(Kind& kind, const std::string& address) {
    // For "ui/icons/star" start is 0, 3 and 9, which notes "ui/icons/star", "icons/star" and
    // "star". Then find() fails, min() gives the size 13, and 14 ends the loop; without min() the
    // failed result plus one would wrap to 0 and the loop would never end.
    for (std::size_t start = 0; start < address.size();
         start = std::min(address.find('/', start), address.size()) + 1) {
        // emplace() keeps an entry that is already there. A different address empties it, and it
        // stays empty however many more follow; the same address from the second folder leaves it
        // as it is.
        std::string& meant = kind.addresses.emplace(address.substr(start), address).first->second;
        if (meant != address) meant.clear();
    }
}

void list(Kind& kind, const std::filesystem::path& folder) {
    if (!std::filesystem::is_directory(folder)) return;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        const std::string file = entry.path().lexically_relative(folder).generic_string();
        for (const std::string& ending : kind.loader.endings) {
            if (!file.ends_with(ending)) continue;
            const std::string address = file.substr(0, file.size() - ending.size());
            // The first file noted for an address wins, so the order in which folders are listed
            // decides.
            kind.files.emplace(address, entry.path().string());
            noteShortForms(kind, address);
        }
    }
}

// Files that people made hide those of the same address that the build made.
void list(Kind& kind) {
    // Files that appear after this are not noticed until contentFolder() is given another folder.
    if (std::exchange(kind.isListed, true)) return;
    list(kind, state().contentFolder + "/" + kind.loader.folder);
    list(kind, builtFolder() + "/" + kind.loader.folder);
}

Kind* findKind(std::string_view name) {
    const auto found = state().kinds.find(name);
    if (found == state().kinds.end()) return nullptr;
    // Listing happens here, so whoever gets a kind from this function finds its files filled in.
    list(found->second);
    return &found->second;
}

// The address with its folders; none when there is no such file. So an address, which may come from outside,
// never becomes a path.
const std::string* findAddress(const Kind& kind, std::string_view address) {
    // Full addresses go first: with files "star" and "icons/star" the short form "star" is
    // ambiguous, yet it still finds the file of exactly that address.
    if (const auto found = kind.files.find(address); found != kind.files.end()) return &found->first;
    const auto named = kind.addresses.find(address);
    return named == kind.addresses.end() || named->second.empty() ? nullptr : &named->second;
}

std::string titleOf(std::string_view kind, std::string_view address) {
    return std::string(kind) + " \"" + std::string(address) + "\"";
}

}  // namespace

void AssetLibrary::add(std::string_view className, Loader loader) {
    // Adding a name again replaces the loader only; a list made with the former folder and endings
    // stays.
    state().kinds[std::string(className)].loader = std::move(loader);
}

bool AssetLibrary::exists(std::string_view kindName, std::string_view address) {
    const Kind* kind = findKind(kindName);
    return kind && findAddress(*kind, address);
}

std::shared_ptr<Asset> AssetLibrary::load(std::string_view kind, std::string_view address) {
    std::shared_ptr<Asset> asset;
    if (!exists(kind, address)) {
        logWarning("AssetLibrary", "There is no " + titleOf(kind, address));
        return asset;
    }
    // The result is assigned only when mustLoad() returns, so after a failure it is still null.
    guarded("AssetLibrary", [&] { asset = mustLoad(kind, address); });
    return asset;
}

std::shared_ptr<Asset> AssetLibrary::mustLoad(std::string_view kindName, std::string_view wanted) {
    const std::string title = titleOf(kindName, wanted);
    Kind* kind = findKind(kindName);
    const std::string* address = kind ? findAddress(*kind, wanted) : nullptr;
    if (!address) throw std::runtime_error("There is no " + title);
    if (const auto known = kind->loaded.find(*address); known != kind->loaded.end()) return known->second;

    // read() may load other assets and so come back here. If one of them needs this address again,
    // the insertion fails and the circle ends in an exception instead of endless recursion.
    if (!kind->loading.insert(*address).second) throw std::runtime_error(title + " needs itself");
    std::shared_ptr<Asset> asset;
    try {
        asset = kind->loader.read(kind->files.at(*address), *address);
    } catch (...) {
        // Without this, a later attempt after a failed read would be mistaken for a circle.
        kind->loading.erase(*address);
        throw;
    }
    kind->loading.erase(*address);
    if (!asset) throw std::runtime_error(title + " can't be read");
    asset->address_ = *address;
    // Without a slash rfind() gives npos, and adding one wraps to 0: the whole address is the
    // name.
    asset->name_ = address->substr(address->rfind('/') + 1);
    return kind->loaded[*address] = asset;
}

std::vector<std::string> AssetLibrary::kinds() {
    std::vector<std::string> result;
    for (const auto& [name, kind] : state().kinds) result.push_back(name);
    return result;
}

std::vector<std::string> AssetLibrary::addresses(std::string_view kindName) {
    std::vector<std::string> result;
    if (const Kind* kind = findKind(kindName)) {
        for (const auto& [address, file] : kind->files) result.push_back(address);
    }
    return result;
}

// An asset may be the last user of others, so this goes on until nothing is left to forget.
void AssetLibrary::forgetUnused() {
    std::size_t forgotten = 1;
    while (forgotten > 0) {
        forgotten = 0;
        for (auto& [name, kind] : state().kinds) {
            // A count of 1 means that only the cache holds it. If "b" holds "a", the first pass
            // skips "a" and drops "b", the second drops "a", and the third finds nothing and ends
            // the loop.
            forgotten +=
                std::erase_if(kind.loaded, [](const auto& each) { return each.second.use_count() == 1; });
        }
    }
}

std::string AssetLibrary::file(std::string_view path) {
    std::string made = state().contentFolder + "/" + std::string(path);
    if (std::filesystem::exists(made)) return made;
    // Returned without a look whether it exists, so callers must be ready for a missing file.
    return builtFolder() + "/" + std::string(path);
}

const std::string& AssetLibrary::contentFolder() { return state().contentFolder; }

void AssetLibrary::contentFolder(std::string folder) {
    if (state().contentFolder == folder) return;
    state().contentFolder = std::move(folder);
    for (auto& [name, kind] : state().kinds) {
        kind.files.clear();
        kind.addresses.clear();
        // Assets still held elsewhere live on, but loading their address again makes a new object.
        kind.loaded.clear();
        kind.isListed = false;
    }
}
