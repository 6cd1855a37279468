/*
 * Binds a view and its children to one entity and lets go of it again. Link subscribes to the
 * destroyed flag and also to the entity's real end; whichever comes first runs OnDestroyed, which
 * goes through Cleanup to Unlink and then to the pool or to destruction.
 */
#include "ui/views/zunder_view.h"

#include "components/game.h"
#include "ecs/entity_link.h"
#include "framework/helpers/object_pool.h"

void ZunderChildView::Link(Contexts& contexts, GameEntity& entity) {
    contexts_ = &contexts;
    linkedEntity_ = &entity;
}

void ZunderView::Link(Contexts& contexts, GameEntity& entity) {
    contexts_ = &contexts;
    linkedEntity_ = &entity;
    // A view from the pool still has this flag set by its last entity, and Cleanup has switched
    // its object off.
    isClosing_ = false;
    object().active(true);
    ::Link(object(), entity);
    entity.AddGameDestroyedListener(*this);
    entity.OnDestroyEntity += {this, &ZunderView::OnEntityGone};
    for (const Ref<ZunderChildView>& child : ChildViews) {
        if (child)
            child->Link(contexts, entity);
        else
            logError("ZunderView", "ChildView is null for View: " + object().name());
    }
}

void ZunderView::Unlink() {
    // The pointer is cleared before anything else, so a second Unlink finds null and leaves the
    // entity alone.
    if (GameEntity* entity = std::exchange(linkedEntity_, nullptr)) {
        entity->OnDestroyEntity -= {this, &ZunderView::OnEntityGone};
        // An entity that was flagged late may have lost this component already.
        if (entity->hasGameDestroyedListener()) entity->RemoveGameDestroyedListener(*this);
    }
    for (const Ref<ZunderChildView>& child : ChildViews) {
        if (child) child->Unlink();
    }
    if (const EntityLink* link = GetEntityLink(object()); link && link->entity()) ::Unlink(object());
}

void ZunderView::Close() {
    // This only sets the flag; the cleaning up follows when the listener hears of it.
    if (linkedEntity_ && linkedEntity_->isEnabled()) linkedEntity_->isDestroyed(true);
}

void ZunderView::OnDestroyed(GameEntity& entity) {
    isClosing_ = true;
    Cleanup(entity.isPooled());
}

// An entity that is flagged as destroyed after this frame's events ends without one. Its view learns of the
// end here.
void ZunderView::OnEntityGone(Entity&) {
    // When OnDestroyed has run already, for instance in a view that is still leaving the screen,
    // it must not start again.
    if (!isClosing_ && linkedEntity_) guarded(type().name, [&] { OnDestroyed(*linkedEntity_); });
}

void ZunderView::Cleanup(bool isPooled) {
    GameContext& game = contexts_->game;
    Unlink();
    GameEntity* pool = isPooled ? GetEntityWithObjectPool(game, object().name()) : nullptr;
    // A pooled view whose pool can't be found is destroyed like any other.
    if (!pool) return object().destroy();
    object().active(false);
    pool->objectPool().Value->Push(this);
}

// The view's object went without its entity: with a scene, or with the object above it.
void ZunderView::whenDestroyed() {
    if (linkedEntity_) Unlink();
}
