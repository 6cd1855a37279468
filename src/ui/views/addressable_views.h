// What is shown from a reference, and so loaded only when it is needed.
#pragma once

#include "engine/canvas/picture.h"
#include "engine/scene/addressables.h"
#include "ui/views/zunder_view.h"

// A picture that fetches its sprite; another one may stand in meanwhile. The last wish counts.
class AddressableImage final : public Behaviour {
public:
    Ref<Picture> Image;
    RefOrNone<Picture> LoaderImage;
    bool AutoLoad = false;
    AssetReference AutoLoadRef;
    FIELDS(Behaviour, Image, LoaderImage, AutoLoad, AutoLoadRef)

    Task<> Load(AssetReference sprite, std::shared_ptr<Sprite> fallback = nullptr);
    void SetSprite(std::shared_ptr<Sprite> sprite);

protected:
    void whenCreated() override;

private:
    int wishes_ = 0;
};

// The entity's view from that template, for those who can't wait for the views' own pass.
ZunderView& CreateViewFromAssetReferenceSync(AssetReference view, GameEntity& entity);
// None when the entity has gone before the template was there.
Task<Ref<ZunderView>> CreateViewFromAssetReferenceAsync(AssetReference view, GameEntity& entity);
