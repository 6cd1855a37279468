// The handlers that a plain object has hung on events which outlive it; they are taken off when it ends.
#pragma once

#include <functional>
#include <vector>

template <class Owner>
class Subscriptions {
public:
    explicit Subscriptions(Owner& owner) : owner_(&owner) {}
    Subscriptions(const Subscriptions&) = delete;
    ~Subscriptions() {
        for (const auto& leave : leaving_) leave();
    }

    template <class E, class... Args>
    void add(E& event, void (Owner::*handler)(Args...)) {
        event += {owner_, handler};
        leaving_.push_back([&event, owner = owner_, handler] { event -= {owner, handler}; });
    }

private:
    Owner* const owner_;
    std::vector<std::function<void()>> leaving_;
};
