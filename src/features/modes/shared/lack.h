// What a lost level with moves and a clock has run out of, and how its popup speaks of that.
#pragma once

#include <cstdint>
#include <string>

struct Lack {
    // A clock that has run out keeps its last frame, and one that is all but out is no use to go on with.
    static constexpr float RunOut = 0.1f, TooShort = 0.9f;  // seconds

    bool moves = false, time = false;

    static Lack below(float seconds);  // of the level being played

    template <class T>
    T choose(T ofMoves, T ofTime, T ofBoth, T ofNeither) const {
        if (moves) return time ? ofBoth : ofMoves;
        return time ? ofTime : ofNeither;
    }

    std::string title() const;
    // For a button that gives so much of whatever is lacking.
    std::string offer(std::int32_t moreMoves, std::int32_t moreSeconds) const;
};

// A trap has caught a snake, which loses the level whatever is left.
bool hasTrapFired();
