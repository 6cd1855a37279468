// A knot in space, on a lattice of several layers.
//
// As on a board, snakes are laid in the reverse order of their leaving, each with a free way out. They run up
// and down as well, and nothing weighs on anything, so nobody needs an arch.
#pragma once

#include <optional>
#include <vector>

#include "engine/base/random.h"
#include "recipe.h"

struct SpaceKnot {
    // The first one leaves first. Each runs from its tail to its head, in steps of the lattice from its
    // corner.
    std::vector<std::vector<Vector3>> snakes;
};

// None when not all snakes found room.
std::optional<SpaceKnot> knotInSpace(const Recipe& recipe, Random& random);
