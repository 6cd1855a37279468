// A made board as the game reads it. The middle of what lies there comes to the origin, and snakes are
// numbered from 1 in an order in which they can leave.
#pragma once

#include "engine/base/json.h"
#include "extras.h"
#include "space.h"

Json levelFile(const Recipe& recipe, const Board& board, const Extras& extras);
Json levelFile(const Recipe& recipe, const SpaceKnot& knot);
