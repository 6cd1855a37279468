// An event whose handlers don't know each other: one that fails is logged, and the others have their turn.
#pragma once

#include "engine/base/log.h"
#include "engine/core/event.h"

template <class... Args>
class GuardedEvent {
public:
    using Handler = Delegate<Args...>;

    explicit GuardedEvent(const char* origin) : origin_(origin) {}

    void operator+=(Handler handler) {
        const Handler guard = [handler, origin = origin_](Args... args) {
            guarded(origin, [&] { handler(args...); });
        };
        guards_.emplace_back(std::move(handler), guard);
        event_ += guard;
    }
    // Takes out the last equal handler.
    void operator-=(const Handler& handler) {
        for (std::size_t i = guards_.size(); i-- > 0;) {
            if (guards_[i].first != handler) continue;
            event_ -= guards_[i].second;
            return void(guards_.erase(guards_.begin() + std::ptrdiff_t(i)));
        }
    }
    void operator()(Args... args) const { event_(args...); }

private:
    const char* origin_;                               // for the log
    std::vector<std::pair<Handler, Handler>> guards_;  // each handler, and what calls it
    Event<Args...> event_;
};
