// What the entity classes of the typed layer share.
#pragma once

#include "ecs/entity.h"
#include "ecs/listener.h"

// Whether an entity has a flag says all there is to say, so all flags are one record.
struct FlagComponent final : IComponent {};

class TypedEntity : public Entity {
protected:
    template <class E>
    friend class TypedContext;

    // Does nothing when the flag is as wanted.
    void setFlag(int index, bool value);

    // The list stays the same object; the component that holds it is replaced, so those who watch it hear.
    void addListener(int index, EventListener& listener);
    void removeListener(int index, const EventListener& listener, bool removeComponentWhenEmpty);
    void addListeners(int index, std::shared_ptr<Listeners> listeners);
    void replaceListeners(int index, std::shared_ptr<Listeners> listeners);
};
