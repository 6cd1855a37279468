/*
 * Lists listeners through shared marks, which outlive them and tell who is dead.
 */
#include "ecs/listener.h"

#include <algorithm>

EventListener::~EventListener() {
    if (mark_) mark_->listener = nullptr;
}

const std::shared_ptr<EventListener::Mark>& EventListener::mark() {
    if (!mark_) {
        const auto* object = dynamic_cast<const Object*>(this);
        mark_ = std::make_shared<Mark>(Mark{this, LifeLink(object), object != nullptr});
    }
    return mark_;
}

void Listeners::add(EventListener& listener) {
    std::erase_if(marks_, [](const auto& mark) { return !mark->get(); });
    marks_.push_back(listener.mark());
}

void Listeners::remove(const EventListener& listener) {
    // A listener that was never added has a null mark, which equals none in the list.
    const auto found = std::ranges::find(marks_, listener.mark_);
    if (found != marks_.end()) marks_.erase(found);
    std::erase_if(marks_, [](const auto& mark) { return !mark->get(); });
}

EventListener* Listeners::next(std::size_t& position) const {
    // The position moves past dead marks too, so the next call goes on behind the listener
    // returned.
    while (position < marks_.size())
        if (EventListener* listener = marks_[position++]->get()) return listener;
    return nullptr;
}
