// Three rows of random numbers that don't disturb each other: what a glow or a particle draws never changes
// what the game deals. Whoever needs the same row again makes a Random of their own from a seed.
#pragma once

#include "engine/random.h"

struct RandomService {
    static inline Random App{Random::global()()};
    static inline Random View{Random::global()()};
    static inline Random Game{Random::global()()};
};
