// Listeners, and the lists that hold them.
//
// The typed layer declares one interface for each event. Views come and go without signing off, so a list
// holds a mark that tells whether its listener still lives, and the dead are skipped.
#pragma once

#include <memory>
#include <vector>

#include "ecs/component.h"
#include "ecs/entity_set.h"
#include "engine/core/object.h"

class EventListener {
public:
    virtual ~EventListener();

protected:
    EventListener() = default;
    EventListener(const EventListener&) {}  // the copy is on no list
    EventListener& operator=(const EventListener&) { return *this; }

private:
    friend class Listeners;

    struct Mark {
        EventListener* listener;
        LifeLink object;  // for listeners in the scene, which may be gone while someone holds their memory
        bool isObject;

        EventListener* get() const { return isObject && object.isGone() ? nullptr : listener; }
    };
    const std::shared_ptr<Mark>& mark();

    std::shared_ptr<Mark> mark_;
};

// In the order in which they came; who came twice is called twice.
class Listeners {
public:
    void add(EventListener& listener);
    void remove(const EventListener& listener);  // once
    bool empty() const { return marks_.empty(); }
    std::size_t size() const { return marks_.size(); }

    // The next living one from a position on, or none.
    EventListener* next(std::size_t& position) const;

private:
    std::vector<std::shared_ptr<EventListener::Mark>> marks_;
};

// The listeners of one event.
template <class T>
class ListenersOf : public Listeners {
public:
    void add(T& listener) { Listeners::add(listener); }
};

struct ListenerComponent : IComponent {
    std::shared_ptr<Listeners> value;
};
