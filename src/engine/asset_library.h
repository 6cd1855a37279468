// Everything that is loaded by its address.
//
// An address is a path below content/ without its ending: "popups/NoAdsPopup". The class that is asked for
// decides the folder and the loader; loaders register themselves. What is loaded once is shared from then on,
// and forgotten by forgetUnused() when nobody holds it.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/asset.h"

class AssetLibrary {
public:
    // None when there is no such asset, with a warning.
    template <class T>
    static std::shared_ptr<T> load(std::string_view address) {
        return std::dynamic_pointer_cast<T>(load(className<T>(), address));
    }
    static std::shared_ptr<Asset> load(std::string_view className, std::string_view address);
    static bool exists(std::string_view className, std::string_view address);
    static std::vector<std::string> addresses(std::string_view className);
    static void forgetUnused();

    // How a class of assets is read: from which folder, with which endings, and what makes one of a file.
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
