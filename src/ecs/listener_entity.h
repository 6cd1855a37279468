// Who listens for changes of any entity does so on an entity of its own.
//
//     listening_ = &CreateListenerEntity(contexts.game);
//     listening_->AddAnyLevelMovesListener(*this);
//
// It stays retained until its maker gives it back, even if someone destroys it meanwhile.
#pragma once

#include "ecs/context.h"

const EntityOwner& listenerEntityOwner();

template <class E>
E& CreateListenerEntity(Context<E>& context) {
    E& entity = context.CreateEntity();
    entity.Retain(listenerEntityOwner());
    return entity;
}

template <class E>
void DestroyListenerEntity(E& entity) {
    entity.Release(listenerEntityOwner());
    if (entity.isEnabled()) entity.Destroy();
}
