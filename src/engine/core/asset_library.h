// Everything that is loaded by its address.
//
// An address is a file's name without its ending, with or without the folders above it: "NoAdsPopup" and
// "popups/NoAdsPopup" are one. Where several files bear one name, the bare name means the one that lies in no
// folder, and the others need theirs. The class that is asked for decides where to look and how to read;
// loaders register themselves. What is loaded once is shared from then on, and forgotten by forgetUnused()
// when nobody holds it.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/asset.h"

class AssetLibrary {
public:
    // None when there is no such asset or it can't be read, with a line in the log.
    template <class T>
    static std::shared_ptr<T> load(std::string_view address) {
        return std::dynamic_pointer_cast<T>(load(assetKind<T>(), address));
    }
    static std::shared_ptr<Asset> load(std::string_view kind, std::string_view address);
    // Throws instead.
    static std::shared_ptr<Asset> mustLoad(std::string_view kind, std::string_view address);
    static bool exists(std::string_view kind, std::string_view address);
    static std::vector<std::string> kinds();
    static std::vector<std::string> addresses(std::string_view kind);  // with their folders
    static void forgetUnused();

    // How a class of assets is read: from which folder below the content and those in it, with which endings,
    // and what makes one of a file. It may throw.
    struct Loader {
        std::string folder;
        std::vector<std::string> endings;
        std::function<std::shared_ptr<Asset>(const std::string& file, std::string_view address)> read;
    };
    static void add(std::string_view className, Loader loader);

    // Where a file of the content lies: among what people made, or among what the build made, which stands in
    // the folder content/ beside the program.
    static std::string file(std::string_view path);
    static const std::string& contentFolder();
    static void contentFolder(std::string folder);
};
