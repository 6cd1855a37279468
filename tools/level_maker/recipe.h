// What one level is to be like.
//
// A recipe is a line: the level's number, its seed, how many snakes it has, and whatever differs from what
// that many snakes usually get. "41 7 14 tangle=0.9 shape=heart keys=1". The same line always makes the same
// level.
#pragma once

#include <string>

enum class Shape { Plain, Round, Diamond, Heart, Ring, Cross };

struct Recipe {
    // Throws for a line that is none.
    explicit Recipe(const std::string& line);

    int id = 0;
    unsigned seed = 0;
    int snakes = 0;
    Shape shape = Shape::Plain;
    int width = 0, height = 0;      // of the lattice: "board=11x14"
    int layers = 1;                 // more than one: in space
    int shortest = 0, longest = 0;  // in nodes: "length=5-9"
    float tangle = 0;               // 0: most snakes can leave at once; 1: each waits for others

    int tubes = 0, traps = 0, propellers = 0, balls = 0;
    int keys = 0, doubleKeys = 0;  // ropes with one padlock, and with two
    int ice = 0, glue = 0, bombs = 0, hungry = 0, gems = 0;
};
