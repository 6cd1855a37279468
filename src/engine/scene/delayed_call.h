// A call that comes later.
//
//     callLater(this, 0.1f, [this] { snake->trap(); });      not at all when this object has gone by then
//     callLater(nullptr, 0.5f, [] { ... });                  in any case
//
// Without a delay it comes in the next step 4. What it returns can be killed, paused and awaited like any
// other tween, and counts real time after realTime().
#pragma once

#include "engine/scene/tween.h"

Tween callLater(const Object* owner, float seconds, std::function<void()> call);

// How something that is no scene object, such as a system, owns a delayed call or a tween: it ends when the
// handle goes or is given another one.
//
//     thaw_ = callLater(nullptr, seconds, [this] { thaw(); });
class TimerHandle {
public:
    TimerHandle() = default;
    TimerHandle(Tween call) : call_(std::move(call)) {}
    TimerHandle(TimerHandle&& other) noexcept : call_(std::exchange(other.call_, {})) {}
    TimerHandle& operator=(TimerHandle&& other) noexcept {
        std::exchange(call_, std::exchange(other.call_, {})).kill();
        return *this;
    }
    ~TimerHandle() { kill(); }

    void kill() { call_.kill(); }
    bool isActive() const { return call_.isActive(); }

private:
    Tween call_;
};
