// Who listens for changes of any entity does so on an entity of its own.
//
//     listening_ = &CreateListenerEntity(game());
//     listening_->AddAnyLevelMovesListener(*this);
//
// It stays retained until its maker gives it back, even if someone destroys it meanwhile.
#pragma once

#include <utility>

#include "ecs/context.h"

const EntityOwner& listenerEntityOwner();

template <class E>
E& CreateListenerEntity(Context<E>& context) {
    E& entity = context.CreateEntity();
    entity.Retain(listenerEntityOwner());
    return entity;
}

inline void DestroyListenerEntity(Entity& entity) {
    entity.Release(listenerEntityOwner());
    if (entity.isEnabled()) entity.Destroy();
}

// A listener entity that goes with its owner.
//
//     ListenerEntity<GameEntity> listener_;
//     listener_.create(game()).AddAnyLevelMovesListener(*this);
template <class E>
class ListenerEntity {
public:
    ListenerEntity() = default;
    ListenerEntity(const ListenerEntity&) = delete;
    ~ListenerEntity() { destroy(); }

    E& create(Context<E>& context) {
        destroy();
        entity_ = &CreateListenerEntity(context);
        return static_cast<E&>(*entity_);
    }
    void destroy() {
        if (entity_) DestroyListenerEntity(*std::exchange(entity_, nullptr));
    }
    E* operator->() const { return static_cast<E*>(entity_); }
    explicit operator bool() const { return entity_; }

private:
    Entity* entity_ = nullptr;  // so that its owner's header needn't know the context
};
