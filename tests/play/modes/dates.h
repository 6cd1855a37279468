// For tests of what depends on the day.
#pragma once

#include "engine/base/clock.h"

inline void setClock(DateTime universal) {
    const auto clock = std::make_shared<SteppedClock>(universal.withKind(DateKind::Universal));
    clock->seconds = Clock::monotonicSeconds();
    Clock::source(clock);
}
