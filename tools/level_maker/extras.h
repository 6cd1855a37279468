// What sits on the snakes of a finished board, chosen so that the board can still be solved: whatever a snake
// has to wait for leaves before it anyway. No snake has more than one of these things, and each lies where it
// can be seen.
//
// Snakes are named by their places on the board, so a higher number leaves earlier.
#pragma once

#include "board.h"

struct Extras {
    struct Seat {
        int snake, node;
        // Of a row of things, towards the tail.
        Seat further(int places) const { return {snake, node + places * strides(2)}; }
    };
    struct Ice {
        int snake, layers;
    };
    struct Lock {
        Seat held;
        std::vector<int> keys;  // a snake for each padlock
    };
    struct Bomb {
        Seat seat;
        int ticks;
    };
    struct Gem {
        Seat seat;
        int kind;
    };
    struct Glue {
        Seat right, left;
    };

    std::vector<Lock> locks;
    std::vector<Ice> ice;
    std::vector<Glue> glues;
    std::vector<Bomb> bombs;
    std::vector<int> hungry;
    std::vector<Gem> gems;
};

// None when something that the recipe wants finds no place; another try may have more luck.
std::optional<Extras> chooseExtras(const Recipe& recipe, const Board& board, Random& random);
