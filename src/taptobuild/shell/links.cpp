/*
 * Pairs each view's entity in the Game context with an entity of the mode, and lets the mode's
 * entity answer for its partner's view and assets. The Create functions make both halves and
 * return the mode's, while AddAsset and AddAssetString give an existing entity a new partner and
 * return that one. Handlers on the Game entity's destruction keep the pair consistent: they clear
 * the link and, for pairs from CreateLinkEntity, mark the other half as destroyed.
 */
#include "taptobuild/shell/links.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "ui/modal/opening_views.h"

// Without a link the answer is false, so this may be asked of any entity of the mode.
bool TapToBuildEntity::hasView() const {
    return hasLinkedGameEntity() && linkedGameEntity().Value->hasView();
}
bool TapToBuildEntity::hasAsset() const {
    return hasLinkedGameEntity() && linkedGameEntity().Value->hasAsset();
}
bool TapToBuildEntity::hasAssetString() const {
    return hasLinkedGameEntity() && linkedGameEntity().Value->hasAssetString();
}
// Unlike the has functions, these take the link for granted. Ask hasView, hasAsset or
// hasAssetString first.
ViewComponent& TapToBuildEntity::view() const { return linkedGameEntity().Value->view(); }
AssetComponent& TapToBuildEntity::asset() const { return linkedGameEntity().Value->asset(); }
AssetStringComponent& TapToBuildEntity::assetString() const {
    return linkedGameEntity().Value->assetString();
}

namespace TapToBuild {

// An entity that outlives its view's entity loses the link, which would soon lead to a stranger.
static void link(TapToBuildEntity& entity, GameEntity& viewEntity) {
    viewEntity.AddLinkedTapToBuildEntity(&entity);
    entity.AddLinkedGameEntity(&viewEntity);
    // The handler may run long after the entity is gone and its memory serves another, so it holds
    // an EntityHandle and not a reference. It also compares the link with the entity that goes,
    // since the owner may have been linked to a different one by then.
    viewEntity.OnDestroyEntity += [owner = EntityHandle(entity)](Entity& gone) {
        if (owner && owner->hasLinkedGameEntity() && owner->linkedGameEntity().Value == &gone)
            owner->RemoveLinkedGameEntity();
    };
}

// The new entity is there for the view alone, so it goes with it whatever kind of view that is.
TapToBuildEntity& CreateLinkEntity(GameEntity& viewEntity) {
    TapToBuildEntity& entity = mode().CreateEntity();
    link(entity, viewEntity);
    viewEntity.OnDestroyEntity += [partner = EntityHandle(entity)](Entity&) {
        // Only sets the mark, and only while the partner still lives; the handle is empty
        // otherwise.
        if (partner) partner->isDestroyed(true);
    };
    return entity;
}

TapToBuildEntity& CreateGameScreen(std::string asset, bool isPooled) {
    // The global function makes the Game entity with its view, and the caller gets the mode's
    // half. The functions below work the same way.
    return CreateLinkEntity(::CreateGameScreen(game(), std::move(asset), isPooled));
}
TapToBuildEntity& CreateGamePopup(std::string asset, bool isPooled) {
    return CreateLinkEntity(::CreateGamePopup(game(), std::move(asset), isPooled));
}
TapToBuildEntity& CreateModalPopup(std::string asset, bool isPooled) {
    return CreateLinkEntity(::CreateModalPopup(game(), std::move(asset), isPooled));
}
TapToBuildEntity& CreateGameCanvasView(std::string asset, bool isPooled) {
    return CreateLinkEntity(::CreateGameCanvasView(game(), std::move(asset), isPooled));
}
TapToBuildEntity& CreateAppCanvasView(std::string asset, bool isPooled) {
    return CreateLinkEntity(::CreateAppCanvasView(game(), std::move(asset), isPooled));
}
TapToBuildEntity& CreateCanvasView(std::string asset, Ref<::IView> parent, bool isPooled) {
    return CreateLinkEntity(::CreateCanvasView(game(), std::move(asset), parent, isPooled));
}
TapToBuildEntity& CreateEffect(std::string asset, const EffectPlace& place) {
    return CreateLinkEntity(::CreateEffect(game(), std::move(asset), place));
}

// The entity existed before its view, so it isn't marked when the view's entity goes; it only
// loses the link.
GameEntity& AddAsset(TapToBuildEntity& entity, std::string asset) {
    GameEntity& viewEntity = game().CreateEntity();
    viewEntity.AddAsset(std::move(asset));
    link(entity, viewEntity);
    return viewEntity;
}

GameEntity& AddAssetString(TapToBuildEntity& entity, std::string address) {
    GameEntity& viewEntity = game().CreateEntity();
    viewEntity.AddAssetString(std::move(address), true);
    link(entity, viewEntity);
    return viewEntity;
}

namespace {

struct InitializeEntityIdSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override {
        mode().OnEntityCreated += {this, &InitializeEntityIdSystem::number<TapToBuildEntity>};
        game().OnEntityCreated += {this, &InitializeEntityIdSystem::number<GameEntity>};
    }
    void TearDown() override {
        // These have to name the same object and methods as in Initialize, or the contexts would
        // go on calling this system after the mode has closed.
        mode().OnEntityCreated -= {this, &InitializeEntityIdSystem::number<TapToBuildEntity>};
        game().OnEntityCreated -= {this, &InitializeEntityIdSystem::number<GameEntity>};
    }

private:
    template <class E>
    void number(IContext&, Entity& entity) {
        // The cast holds because each context is subscribed with the type of its own entities.
        static_cast<E&>(entity).AddEntityId(entity.creationIndex());
    }
};

}  // namespace

EntityIdFeature::EntityIdFeature() { Add<InitializeEntityIdSystem>(); }

}  // namespace TapToBuild
