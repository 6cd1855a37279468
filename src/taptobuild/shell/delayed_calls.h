// Calls that a system of the mode makes later, in real time. They end with it, and when it is torn down:
//
//     later_.after(0.5f, [this] { celebrate(); });
//     void TearDown() override { later_.kill(); }
#pragma once

#include "engine/scene/delayed_call.h"

namespace TapToBuild {

class DelayedCalls {
public:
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

// For those that aren't a system: killed when the mode closes.
DelayedCalls& whileOpen();

}  // namespace TapToBuild
