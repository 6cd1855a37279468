// Coins that the player has won but doesn't have yet. They are stored with the win, and if the run ends
// before they are in the purse, the next one begins by paying them.
#pragma once

#include <cstdint>

class OwedCoins {
public:
    // What a result shows and waits to have collected. A later promise replaces an earlier one.
    static void promise(std::int32_t coins);
    // The result pays now, whatever amount it has come to; call it together with the collecting.
    static void settle() { promise(0); }

    // On their way to the purse, beside what is promised: between a request to collect coins and the pass of
    // the rules that answers it, or while a popup asks how they are to be paid.
    static void setOut(std::int32_t coins);
    static void arrive(std::int32_t coins) { setOut(-coins); }
    static std::int32_t underWay();

    static void payWhatIsLeft();
};
