// The clock of a level that is played against time, whatever its kind.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

// What a running clock shows after this frame; nothing while it rests. One that runs out keeps its last
// moment, and loses the level unless no more than the awaited snakes are left.
std::optional<float> countDown(float seconds, std::int32_t awaitedSnakes);

// Does so with the time that the level being played has left, if any.
void runClock(std::int32_t awaitedSnakes);

// "01:15". Minutes run on past 59.
std::string minutesAndSeconds(double seconds);
