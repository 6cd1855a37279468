#include "framework/helpers/assets_loader_service.h"

namespace {

struct Kept {
    AssetReference reference;
    AssetLoad load;  // tells one reference from another of the same address
    std::string category;
};

// In the order of their coming.
std::vector<Kept>& kept() {
    static auto& all = *new std::vector<Kept>;
    return all;
}

}  // namespace

// An asset that failed to load is let go of, so that the next request tries again.
void AssetsLoaderService::keep(AssetReference reference, std::string category) {
    const AssetLoad load = reference.handle();
    if (load.status() == AssetLoad::Status::Failed) return reference.release();
    const auto isSame = [&](const Kept& each) { return each.load == load; };
    if (!load.isDone() || std::any_of(kept().begin(), kept().end(), isSame)) return;
    kept().push_back({reference, load, category.empty() ? DefaultCategory : std::move(category)});
    OnAssetLoaded(reference);
}

void AssetsLoaderService::ReleaseAsset(AssetReference reference) {
    std::erase_if(kept(), [&](const Kept& each) { return each.load == reference.handle(); });
    reference.release();
    OnAssetUnloaded(reference);
}

void AssetsLoaderService::ReleaseAssetsCategory(const std::string& category) {
    for (const Kept& each : std::vector(kept())) {
        if (each.category == category) ReleaseAsset(each.reference);
    }
}

void AssetsLoaderService::ReleaseAll() {
    for (const Kept& each : std::vector(kept())) ReleaseAsset(each.reference);
}
