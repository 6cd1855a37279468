// What a lost level with moves and a clock has run out of, and how its popup speaks of that.
#pragma once

#include <cstdint>
#include <string>

struct Lack {
    bool moves = false, time = false;

    template <class T>
    T choose(T ofMoves, T ofTime, T ofBoth, T ofNeither) const {
        if (moves) return time ? ofBoth : ofMoves;
        return time ? ofTime : ofNeither;
    }

    std::string title() const;
    // For a button that gives so much of whatever is lacking.
    std::string offer(std::int32_t moreMoves, std::int32_t moreSeconds) const;
};
