// Boards that show something: snakes of one colour draw its outline, and the others are knotted inside.
#pragma once

#include "plane.h"
#include "recipe.h"

struct Outline {
    Path border;               // closed; none where the pieces are all there is, which then follow each other
    std::vector<Path> pieces;  // one for each snake, with room for a head at either end
    int color = 0;

    bool holds(Vector2 point) const;
};

// As large as the recipe's other snakes need it.
Outline outlineOf(const Recipe& recipe);
