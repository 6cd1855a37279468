// The time until the next day, as the store's screens show it.
#pragma once

#include "engine/base/clock.h"

namespace TapToBuild {

// Runs until the first local midnight after it was first read; then it stays at zero.
class MidnightCountdown {
public:
    TimeSpan left();
    std::string text();  // "03:25:45"

private:
    std::optional<DateTime> midnight_;
};

}  // namespace TapToBuild
