/*
 * Loads sprites and view templates by reference and puts them to use. AddressableImage hides its
 * picture while it waits and finishes through SetSprite; the asynchronous view function loads the
 * template first and then leaves the rest to the synchronous one.
 */
#include "ui/views/addressable_views.h"

#include "components/game.h"
#include "engine/scene/template.h"
#include "framework/helpers/assets_loader_service.h"

void AddressableImage::whenCreated() {
    if (LoaderImage) LoaderImage->object().active(false);
    if (AutoLoad) Load(AutoLoadRef);
}

Task<> AddressableImage::Load(AssetReference reference, std::shared_ptr<Sprite> fallback) {
    const Ref<AddressableImage> self = this;
    const int wish = ++wishes_;
    if (LoaderImage) LoaderImage->object().active(true);
    Image->enabled(false);
    const auto sprite = co_await AssetsLoaderService::TryLoadAssetAsync(reference, fallback);
    // The image may be gone after the wait, or a newer wish may have come: if load A took number 1
    // and load B number 2, A returns with 1 and touches nothing.
    if (!self || wish != wishes_) co_return;
    SetSprite(sprite ? sprite : fallback);
    if (!Image->sprite()) logError("AddressableImage", "Couldn't load sprite, no fallback available");
}

void AddressableImage::SetSprite(std::shared_ptr<Sprite> sprite) {
    // Counts as a wish too, so a load still under way can't replace a sprite that was set
    // directly.
    ++wishes_;
    if (LoaderImage) LoaderImage->object().active(false);
    Image->enabled(true);
    Image->sprite(std::move(sprite));
}

ZunderView& CreateViewFromAssetReferenceSync(AssetReference reference, GameEntity& entity) {
    ZunderView& view =
        TemplateOf<ZunderView>(AssetsLoaderService::LoadAsset<Template>(reference)).instantiate();
    view.Link(Contexts::sharedInstance(), entity);
    entity.ReplaceView(&view);
    return view;
}

// An entity's memory serves another one after it; the number of its making tells them apart.
Task<Ref<ZunderView>> CreateViewFromAssetReferenceAsync(AssetReference reference, GameEntity& entity) {
    const auto made = entity.creationIndex();
    co_await AssetsLoaderService::LoadAssetAsync<Template>(reference);
    if (!entity.isEnabled() || entity.creationIndex() != made) co_return nullptr;
    co_return &CreateViewFromAssetReferenceSync(reference, entity);
}
