// What one level is to be like.
//
// A recipe is a line: the level's number, its seed, how many snakes it has, and whatever differs from what
// that many snakes usually get. "41 7 14 tangle=0.9 picture=heart keys=1". The same line always makes the
// same level.
#pragma once

#include <string>

enum class Bends { Soft, Square, Curled };

struct Recipe {
    // Throws for a line that is none.
    explicit Recipe(const std::string& line);

    int id = 0;
    unsigned seed = 0;
    int snakes = 0;
    std::string picture;              // its file (pictures.h); none for a plain board
    float room = 51;                  // square body widths for each snake
    int shortest = 15, longest = 24;  // in body widths: "length=15-24"
    float tangle = 0.7f;              // 0: many snakes can leave at once; 1: each waits for others
    Bends bends = Bends::Soft;        // "bends=square": in quarter turns; "curled": rolled up at the tail
    int fold = 1;                     // "fold=3": turned by a third the board looks the same
    int layers = 1;                   // more than one: a knot in space, that many snakes deep

    int tubes = 0, traps = 0, propellers = 0, balls = 0;
    int keys = 0, doubleKeys = 0;  // ropes with one padlock, and with two
    int ice = 0, glue = 0, bombs = 0, hungry = 0, gems = 0;
};
