// The systems that tell listeners of changes, one for each event of the typed layer.
//
// A change is told once a frame, if it still holds by then. Listeners of one entity sit on that entity;
// listeners of any entity may sit on any, usually one that they made for the purpose. They are asked for anew
// for every changed entity, so whoever comes during a call hears of the next one.
#pragma once

#include "ecs/listener.h"
#include "ecs/reactive_system.h"

// Goes through the listeners of one event on some entities.
template <class E>
class ListenerWalk {
public:
    ListenerWalk(EntityRange<E> entities, int component, Listeners& buffer)
        : entities_(entities), component_(component), buffer_(buffer), position_(buffer.size()) {}

    // The next one that lives, or none. The list of each entity is copied when its turn comes, so it may
    // change during the calls.
    template <class T>
    T* next() {
        for (;;) {
            if (EventListener* listener = buffer_.next(position_)) return static_cast<T*>(listener);
            if (entity_ == entities_.size()) return nullptr;
            const E& entity = entities_[entity_++];
            if (!entity.HasComponent(component_)) continue;
            buffer_ = *entity.template GetComponent<ListenerComponent>(component_).value;
            position_ = 0;
        }
    }

private:
    const EntityRange<E> entities_;
    const int component_;
    Listeners& buffer_;
    std::size_t entity_ = 0, position_;
};

template <class E>
struct EventRow {
    std::string_view system;
    int component, listeners;  // indices
    bool isAny, isRemoved;
    // Calls them all with the values that the entity has now, whatever they do to it meanwhile.
    void (*tell)(E& entity, ListenerWalk<E>& listeners);
};

template <class E>
class EventSystem final : public ReactiveSystem<E> {
public:
    EventSystem(Context<E>& context, const EventRow<E>& row)
        : ReactiveSystem<E>(context, {{Matcher<E>::of(row.component, context.contextInfo()),
                                       row.isRemoved ? GroupEvent::Removed : GroupEvent::Added}}),
          row_(row),
          class_(SystemClass::named(row.system)),
          listening_(context.GetGroup(Matcher<E>::of(row.listeners, context.contextInfo()))) {}

    SystemClass systemClass() const override { return class_; }

protected:
    bool Filter(E& entity) override {
        return entity.HasComponent(row_.component) != row_.isRemoved &&
               (row_.isAny || entity.HasComponent(row_.listeners));
    }

    void Execute(EntityRange<E> changed) override {
        Listeners buffer = std::move(buffer_);
        for (E& entity : changed) {
            Entity* const self = &entity;
            const EntitySnapshot<E> anyone = row_.isAny ? listening_.GetEntities() : EntitySnapshot<E>();
            const EntityRange<E> whose = row_.isAny ? EntityRange<E>(anyone) : EntityRange<E>(&self, 1);
            ListenerWalk<E> listeners(whose, row_.listeners, buffer);
            row_.tell(entity, listeners);
        }
        buffer_ = std::move(buffer);
    }

private:
    const EventRow<E>& row_;
    const SystemClass class_;
    const Group<E>& listening_;
    Listeners buffer_;  // lent to the run
};
