// What the mode does later. All of it ends when the mode closes:
//
//     whileOpen().after(0.5f, [this] { celebrate(); });
#pragma once

#include "engine/scene/delayed_call.h"

namespace TapToBuild {

class DelayedCalls {
public:
    // In real time.
    void after(float seconds, std::function<void()> call) {
        keep(callLater(nullptr, seconds, std::move(call)).realTime());
    }
    void keep(Tween tween) {
        std::erase_if(calls_, [](const TimerHandle& each) { return !each.isActive(); });
        calls_.emplace_back(std::move(tween));
    }
    void kill() { calls_.clear(); }

private:
    std::vector<TimerHandle> calls_;
};

inline DelayedCalls& whileOpen() {
    static DelayedCalls& calls = *new DelayedCalls;
    return calls;
}

}  // namespace TapToBuild
