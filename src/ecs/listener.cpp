#include "ecs/listener.h"

#include <algorithm>

Listener::~Listener() {
    if (mark_) mark_->listener = nullptr;
}

const std::shared_ptr<Listener::Mark>& Listener::mark() {
    if (!mark_) {
        const auto* object = dynamic_cast<const Object*>(this);
        mark_ = std::make_shared<Mark>(Mark{this, LifeLink(object), object != nullptr});
    }
    return mark_;
}

void Listeners::add(Listener& listener) {
    std::erase_if(marks_, [](const auto& mark) { return !mark->get(); });
    marks_.push_back(listener.mark());
}

void Listeners::remove(const Listener& listener) {
    const auto found = std::ranges::find(marks_, listener.mark_);
    if (found != marks_.end()) marks_.erase(found);
    std::erase_if(marks_, [](const auto& mark) { return !mark->get(); });
}

Listener* Listeners::next(std::size_t& position) const {
    while (position < marks_.size())
        if (Listener* listener = marks_[position++]->get()) return listener;
    return nullptr;
}
