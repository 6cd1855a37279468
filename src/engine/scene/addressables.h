// Loading by address without waiting, and handles on what was asked for.
//
//     AssetLoad load = Addressables::load<Template>("NoAdsPopup");
//     load.result<Template>()   // none until it is done; wait<Template>() finishes it on the spot
//
// A load that nobody waits for is done at the beginning of the next frame. All loads of one address give the
// same object. A handle that is released forgets its result; the object stays for as long as anybody else
// holds it.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/asset_library.h"
#include "engine/core/task.h"

// Copies of a handle are one: releasing it invalidates them all.
class AssetLoad {
public:
    enum class Status { None, Succeeded, Failed };

    bool isValid() const;
    bool isDone() const;
    Status status() const;
    template <class T>
    std::shared_ptr<T> result() const {
        return results().empty() ? nullptr : std::dynamic_pointer_cast<T>(results().front());
    }
    // All that a label stands for.
    const std::vector<std::shared_ptr<Asset>>& results() const;
    const std::string& address() const;

    void wait() const;
    template <class T>
    std::shared_ptr<T> wait() const {
        wait();
        return result<T>();
    }
    Task<> task() const;  // ends when the load is done, however it went
    void release();
    bool operator==(const AssetLoad&) const = default;

private:
    friend class Addressables;
    struct Operation;
    std::shared_ptr<Operation> operation_;
};

class Addressables {
public:
    template <class T>
    static AssetLoad load(std::string_view address) {
        return load(assetKind<T>(), address);
    }
    static AssetLoad load(std::string_view kind, std::string_view address);
    // A label is the name of a folder; it stands for all assets in the folders of that name.
    static AssetLoad loadLabel(std::string_view label);
    // Silently, without loading.
    template <class T>
    static bool exists(std::string_view address) {
        return AssetLibrary::exists(assetKind<T>(), address);
    }

    // Hears of every load that fails; DownloadError, perhaps nested in another, tells a failed download.
    // Without a handler failures are logged.
    using ErrorHandler = std::function<void(const AssetLoad&, const std::exception&)>;
    static void onError(ErrorHandler handler);

private:
    static AssetLoad begin(std::string_view title, std::vector<std::pair<std::string, std::string>> wanted);
};

class DownloadError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// An asset that a field names without loading it. Copies share one load.
class AssetReference {
public:
    AssetReference() = default;
    explicit AssetReference(std::string address);

    const std::string& address() const;
    bool hasValidKey() const;  // there is such an asset

    // The reference's own load, begun by the first call.
    template <class T>
    AssetLoad load() {
        return load(assetKind<T>());
    }
    AssetLoad handle() const;  // of that load; invalid before it and after release()
    void release();

    bool operator==(const AssetReference& other) const { return address() == other.address(); }
    static AssetReference fromJson(const Json& json);
    Json toJson() const;

private:
    AssetLoad load(std::string_view kind);
    struct Own;
    std::shared_ptr<Own> own_;
};
