// Advertisements are switched off either for some days or for good. There is one switch for both, so what
// tells them apart is the stored period: without one, nothing ever switches them on again.
//
// A clock that is ahead ends a period too early. So the period stays stored, and goes on once the clock is
// back within its days. It has only so many days of play, though, however the clock is set.
#pragma once

#include <cstdint>

struct NoAdsPeriod {
    // At the start: the App context learns of the period, or that the player is rid of them for good.
    static void restore();
    // From now on, in place of one that runs. Whoever is rid of them for good stays so.
    static void begin(float days);
    static void makeEndless();
    static void followClock();  // ends it, or lets it go on

    static bool isRunning();
    static std::int64_t secondsLeft();  // negative when it is over, 0 without one
};
