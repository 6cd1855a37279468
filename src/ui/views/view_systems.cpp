/*
 * Reacts to entities that gain one of three asset components, loads the template behind the
 * address and either instantiates it or takes a free view from the template's pool. The view is
 * named and linked first and becomes a component of its entity last. Pools are entities too, found
 * by the last part of the template's address.
 */
#include "ui/views/view_systems.h"

#include "engine/core/asset_library.h"
#include "framework/helpers/object_pool.h"

AddViewSystem::AddViewSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::AnyOf(GameMatcher::Asset(), GameMatcher::AssetString(),
                                                        GameMatcher::AssetReference())
                                         .Added()}),
      contexts_(contexts) {}

// A reference wins over a string, and a string over an Asset.
static const std::string& addressOf(const GameEntity& entity) {
    if (entity.hasAssetReference()) return entity.assetReference().Value.address();
    return entity.hasAssetString() ? entity.assetString().Value : entity.asset().Value;
}

bool AddViewSystem::Filter(GameEntity& entity) {
    return !entity.hasView() && !entity.isDestroyed() &&
           (entity.hasAsset() || entity.hasAssetString() || entity.hasAssetReference());
}

void AddViewSystem::Execute(Entities entities) {
    for (GameEntity& entity : entities) {
        if (!guarded("AddViewSystem", [&] { addView(entity); })) entity.isDestroyed(true);
    }
}

static IView& make(const Template& asset, SceneObject* parent) {
    SceneObject& object = asset.instantiate(parent);
    if (auto* view = object.get<IView>()) return *view;
    object.destroy();
    throw std::runtime_error("There is no view on " + object.name());
}

// A pool only keeps: whoever finds it empty makes a new view where it is wanted.
IView& AddViewSystem::takePooled(const Template& asset, const std::string& name, SceneObject* parent) {
    GameEntity* pool = GetEntityWithObjectPool(contexts_.game, name);
    if (!pool) {
        pool = &contexts_.game.CreateEntity();
        pool->AddObjectPool(name, std::make_shared<ObjectPool<Ref<IView>>>([] { return Ref<IView>(); }));
    }
    const Ref<IView> free = pool->objectPool().Value->Get();
    if (!free) return make(asset, parent);
    free->object().parent(parent, false);
    free->object().makeLastSibling();
    return *free;
}

void AddViewSystem::addView(GameEntity& entity) {
    const std::string address = addressOf(entity);
    const auto asset =
        std::static_pointer_cast<Template>(AssetLibrary::mustLoad(assetKind<Template>(), address));
    // "popups/Coin" becomes "Coin". Without a slash rfind gives npos, which wraps to 0 when 1 is
    // added, and the whole address stays.
    const std::string name = address.substr(address.rfind('/') + 1);
    // This sets off the system's own trigger once more. By then the entity has its view, or is
    // flagged as destroyed, and Filter drops it.
    if (!entity.hasAsset()) entity.AddAsset(name);

    const Ref<IView> above = entity.hasParent() ? entity.parent().Value : nullptr;
    SceneObject* parent = above ? &above->object() : nullptr;
    IView& view = entity.isPooled() ? takePooled(*asset, name, parent) : make(*asset, parent);
    // ZunderView::Cleanup looks for the pool by the object's name, so this has to be the name that
    // takePooled used.
    view.object().name(name);
    view.Link(contexts_, entity);
    entity.AddView(&view);
}
