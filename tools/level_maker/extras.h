// What sits on and between the snakes of a finished board, chosen so that the board can still be solved:
// whatever a snake has to wait for leaves before it anyway. No snake has more than one of these things.
//
// What moves between them crosses ways out, never bodies, and leaves each way free for longer than a snake
// needs.
//
// Snakes are named by their places on the board, so a higher number leaves earlier.
#pragma once

#include "board.h"

struct Extras {
    struct Ice {
        int snake, layers;
    };
    struct Lock {
        int held, key;
        int node;  // where the rope crosses the held one
    };
    struct Bomb {
        int snake, ticks;
    };
    struct Gem {
        int snake, kind;
    };
    struct Glue {
        struct End {
            int snake, node;
        };
        End right, left;
    };

    std::vector<Lock> locks;
    std::vector<Ice> ice;
    std::vector<Glue> glues;
    std::vector<Bomb> bombs;
    std::vector<int> hungry;
    std::vector<Gem> gems;
    std::vector<std::vector<Step>> traps;  // their paths, from a way out to a place beside all of them
    std::vector<Step> propellers;          // their hubs

    Extras(const Recipe& recipe, const Board& board, Random& random);
    // As many as the recipe wants.
    bool isComplete(const Recipe& recipe) const;
};
