// How the mode's entities get views, and how they name each other.
//
// Only entities of the Game context have views. So each view of the mode stands on a pair: the Game entity
// carries what the interface needs, the TapToBuild entity that is returned here carries the mode's data.
//
//     CreateGamePopup("DiscoveryPopup").AddNewDiscovery(id);
#pragma once

#include "components/tap_to_build.h"
#include "ecs/systems.h"
#include "ui/views/effects.h"

namespace TapToBuild {

TapToBuildEntity& CreateLinkEntity(GameEntity& viewEntity);

TapToBuildEntity& CreateGameScreen(std::string asset, bool isPooled = false);
TapToBuildEntity& CreateGamePopup(std::string asset, bool isPooled = false);
TapToBuildEntity& CreateModalPopup(std::string asset, bool isPooled = false);
TapToBuildEntity& CreateGameCanvasView(std::string asset, bool isPooled = false);
TapToBuildEntity& CreateAppCanvasView(std::string asset, bool isPooled = false);
TapToBuildEntity& CreateCanvasView(std::string asset, Ref<::IView> parent, bool isPooled = false);
// The pair ends with the effect.
TapToBuildEntity& CreateEffect(std::string asset, const EffectPlace& place = {});

// A view in the world for an entity that exists already.
GameEntity& AddAsset(TapToBuildEntity& entity, std::string asset);
GameEntity& AddAssetString(TapToBuildEntity& entity, std::string address);

// An entity for later. A destroyed entity's memory soon serves another one; this reads as none then.
class EntityHandle {
public:
    EntityHandle() = default;
    EntityHandle(TapToBuildEntity& entity) : entity_(&entity), creationIndex_(entity.creationIndex()) {}

    TapToBuildEntity* get() const {
        return entity_ && entity_->isEnabled() && entity_->creationIndex() == creationIndex_ ? entity_
                                                                                             : nullptr;
    }
    explicit operator bool() const { return get(); }
    TapToBuildEntity* operator->() const { return get(); }
    TapToBuildEntity& operator*() const { return *get(); }

private:
    TapToBuildEntity* entity_ = nullptr;
    int creationIndex_ = 0;
};

// Every entity that is made while the mode runs has an EntityId. Ids are never stored.
class EntityIdFeature final : public Feature {
public:
    EntityIdFeature();
};

}  // namespace TapToBuild
