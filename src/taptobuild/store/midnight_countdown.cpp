/*
 * Fixes the next local midnight at the first reading and counts down to it: first read at
 * 20:34:15, it shows 03:25:45.
 */
#include "taptobuild/store/midnight_countdown.h"

#include "framework/helpers/time_helpers.h"

namespace TapToBuild {

TimeSpan MidnightCountdown::left() {
    if (!midnight_) midnight_ = Clock::now().date().addDays(1);
    return std::max(*midnight_ - Clock::now(), TimeSpan());
}

std::string MidnightCountdown::text() { return ToStringHMS(left()); }

}  // namespace TapToBuild
