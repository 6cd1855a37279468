// What follows the end of a level, by its kind.
#pragma once

#include <string_view>

struct LevelEnding {
    // Names of templates. While levels count moves or time, the second of each pair comes where there is one.
    struct Popup {
        std::string_view plain, withLimits;
    };

    std::string_view kind;
    Popup won, lost;
    void (*countWin)() = nullptr;  // for the kinds that keep a count of their own

    // A kind that nobody knows ends without anything.
    static const LevelEnding& of(std::string_view kind);
};
