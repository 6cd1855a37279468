// Loads what references name and keeps it by category, to let go of a whole category at once.
//
//     const auto board = co_await AssetsLoaderService::LoadAssetAsync<Template>(world.Board, "world");
//     AssetsLoaderService::ReleaseAssetsCategory("world");
//
// Nothing is counted: a reference is loaded once however often it is asked for, and one release ends that.
#pragma once

#include "engine/core/event.h"
#include "engine/scene/addressables.h"

class AssetsLoaderService {
public:
    static constexpr const char* DefaultCategory = "Default";
    static inline Event<const AssetReference&> OnAssetLoaded, OnAssetUnloaded;

    // On the spot, also when it is on its way already.
    template <class T>
    static std::shared_ptr<T> LoadAsset(AssetReference reference, std::string category = DefaultCategory) {
        const AssetLoad load = reference.load<T>();
        load.wait();
        keep(reference, std::move(category));
        return load.result<T>();
    }
    // None for a reference that names nothing, with an error in the log.
    template <class T>
    static Task<std::shared_ptr<T>> LoadAssetAsync(AssetReference reference,
                                                   std::string category = DefaultCategory) {
        if (!reference.hasValidKey())
            logError("AssetsLoaderService", "Invalid addressable reference: " + reference.address());
        return TryLoadAssetAsync<T>(std::move(reference), nullptr, std::move(category));
    }

    // The fallback for a reference that names nothing, and no word about it.
    template <class T>
    static std::shared_ptr<T> TryLoadAsset(AssetReference reference, std::shared_ptr<T> fallback,
                                           std::string category = DefaultCategory) {
        return reference.hasValidKey() ? LoadAsset<T>(reference, std::move(category)) : fallback;
    }
    template <class T>
    static Task<std::shared_ptr<T>> TryLoadAssetAsync(AssetReference reference, std::shared_ptr<T> fallback,
                                                      std::string category = DefaultCategory) {
        if (!reference.hasValidKey()) co_return fallback;
        const AssetLoad load = reference.load<T>();
        co_await Wait::until([&] { return load.isDone() || !load.isValid(); });
        keep(reference, std::move(category));
        co_return load.result<T>();
    }

    static void ReleaseAsset(AssetReference reference);
    static void ReleaseAssetsCategory(const std::string& category);
    static void ReleaseAll();

private:
    static void keep(AssetReference reference, std::string category);
};
