#include "taptobuild/shell/links.h"

#include "components/game.h"
#include "ui/modal/opening_views.h"

bool TapToBuildEntity::hasView() const {
    return hasLinkedGameEntity() && linkedGameEntity().Value->hasView();
}
bool TapToBuildEntity::hasAsset() const {
    return hasLinkedGameEntity() && linkedGameEntity().Value->hasAsset();
}
bool TapToBuildEntity::hasAssetString() const {
    return hasLinkedGameEntity() && linkedGameEntity().Value->hasAssetString();
}
ViewComponent& TapToBuildEntity::view() const { return linkedGameEntity().Value->view(); }
AssetComponent& TapToBuildEntity::asset() const { return linkedGameEntity().Value->asset(); }
AssetStringComponent& TapToBuildEntity::assetString() const {
    return linkedGameEntity().Value->assetString();
}

namespace TapToBuild {

static GameContext& views() { return Contexts::sharedInstance().game; }

// An entity that outlives its view's entity loses the link, which would soon lead to a stranger.
static void link(TapToBuildEntity& entity, GameEntity& viewEntity) {
    viewEntity.AddLinkedTapToBuildEntity(&entity);
    entity.AddLinkedGameEntity(&viewEntity);
    viewEntity.OnDestroyEntity += [owner = EntityHandle(entity)](Entity& gone) {
        if (owner && owner->hasLinkedGameEntity() && owner->linkedGameEntity().Value == &gone)
            owner->RemoveLinkedGameEntity();
    };
}

// The new entity is there for the view alone, so it goes with it whatever kind of view that is.
TapToBuildEntity& CreateLinkEntity(TapToBuildContext& game, GameEntity& viewEntity) {
    TapToBuildEntity& entity = game.CreateEntity();
    link(entity, viewEntity);
    viewEntity.OnDestroyEntity += [partner = EntityHandle(entity)](Entity&) {
        if (partner) partner->isDestroyed(true);
    };
    return entity;
}

TapToBuildEntity& CreateGameScreen(TapToBuildContext& game, std::string asset, bool isPooled) {
    return CreateLinkEntity(game, ::CreateGameScreen(views(), std::move(asset), isPooled));
}
TapToBuildEntity& CreateGamePopup(TapToBuildContext& game, std::string asset, bool isPooled) {
    return CreateLinkEntity(game, ::CreateGamePopup(views(), std::move(asset), isPooled));
}
TapToBuildEntity& CreateModalPopup(TapToBuildContext& game, std::string asset, bool isPooled) {
    return CreateLinkEntity(game, ::CreateModalPopup(views(), std::move(asset), isPooled));
}
TapToBuildEntity& CreateGameCanvasView(TapToBuildContext& game, std::string asset, bool isPooled) {
    return CreateLinkEntity(game, ::CreateGameCanvasView(views(), std::move(asset), isPooled));
}
TapToBuildEntity& CreateAppCanvasView(TapToBuildContext& game, std::string asset, bool isPooled) {
    return CreateLinkEntity(game, ::CreateAppCanvasView(views(), std::move(asset), isPooled));
}
TapToBuildEntity& CreateCanvasView(TapToBuildContext& game, std::string asset, Ref<::IView> parent,
                                   bool isPooled) {
    return CreateLinkEntity(game, ::CreateCanvasView(views(), std::move(asset), parent, isPooled));
}
TapToBuildEntity& CreateEffect(TapToBuildContext& game, std::string asset, const EffectPlace& place) {
    return CreateLinkEntity(game, ::CreateEffect(views(), std::move(asset), place));
}

GameEntity& AddAsset(TapToBuildEntity& entity, std::string asset) {
    GameEntity& viewEntity = views().CreateEntity();
    viewEntity.AddAsset(std::move(asset));
    link(entity, viewEntity);
    return viewEntity;
}

GameEntity& AddAssetString(TapToBuildEntity& entity, std::string address) {
    GameEntity& viewEntity = views().CreateEntity();
    viewEntity.AddAssetString(std::move(address), true);
    link(entity, viewEntity);
    return viewEntity;
}

class InitializeEntityIdSystem final : public IInitializeSystem, public ITearDownSystem {
public:
    explicit InitializeEntityIdSystem(Contexts& contexts) : contexts_(contexts) {}

    void Initialize() override {
        contexts_.tapToBuild.OnEntityCreated += {this, &InitializeEntityIdSystem::number<TapToBuildEntity>};
        contexts_.game.OnEntityCreated += {this, &InitializeEntityIdSystem::number<GameEntity>};
    }
    void TearDown() override {
        contexts_.tapToBuild.OnEntityCreated -= {this, &InitializeEntityIdSystem::number<TapToBuildEntity>};
        contexts_.game.OnEntityCreated -= {this, &InitializeEntityIdSystem::number<GameEntity>};
    }

private:
    template <class E>
    void number(IContext&, Entity& entity) {
        static_cast<E&>(entity).AddEntityId(entity.creationIndex());
    }

    Contexts& contexts_;
};

EntityIdFeature::EntityIdFeature(Contexts& contexts) { Add<InitializeEntityIdSystem>(contexts); }

}  // namespace TapToBuild
