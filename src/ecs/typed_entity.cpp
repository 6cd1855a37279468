/*
 * Switches flags and keeps lists of event listeners as components of an entity. A change to a list
 * edits the shared object and then goes through replaceListeners, which puts it into a newly
 * requested record; removal of the component is the exception.
 */
#include "ecs/typed_entity.h"

void TypedEntity::setFlag(int index, bool value) {
    static FlagComponent flag;
    if (value == HasComponent(index)) return;
    if (!value) return RemoveComponent(index);
    // What comes back from entities is this very record.
    ComponentPool& pool = GetComponentPool(index);
    // Takes one pointer out for the one that goes in. Otherwise each round of switching off and on
    // would leave another pointer to the same flag in the pool.
    if (!pool.empty()) pool.pop_back();
    AddComponent(index, flag);
}

void TypedEntity::addListener(int index, EventListener& listener) {
    auto listeners =
        HasComponent(index) ? GetComponent<ListenerComponent>(index).value : std::make_shared<Listeners>();
    listeners->add(listener);
    replaceListeners(index, std::move(listeners));
}

// The entity must have the component already, whereas addListener starts a new list when it is
// missing.
void TypedEntity::removeListener(int index, const EventListener& listener, bool removeComponentWhenEmpty) {
    // This copy of the pointer keeps the list alive while its component is removed or replaced.
    auto listeners = GetComponent<ListenerComponent>(index).value;
    listeners->remove(listener);
    if (removeComponentWhenEmpty && listeners->empty())
        RemoveComponent(index);
    else
        replaceListeners(index, std::move(listeners));
}

void TypedEntity::addListeners(int index, std::shared_ptr<Listeners> listeners) {
    auto& record = CreateComponent<ListenerComponent>(index);
    record.value = std::move(listeners);
    AddComponent(index, record);
}

void TypedEntity::replaceListeners(int index, std::shared_ptr<Listeners> listeners) {
    auto& record = CreateComponent<ListenerComponent>(index);
    record.value = std::move(listeners);
    ReplaceComponent(index, &record);
}
