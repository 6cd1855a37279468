// Boards that show something: snakes draw a picture, and the others are knotted inside.
//
// A picture is a text file in content/levels/pictures, with a line for each of its strokes: a colour, and the
// corners that a curve rounds off ("red 0,42 16,86 60,100"). A corner that is named twice stays sharp. The
// strokes follow each other around the figure; those after an empty line stand beside it.
#pragma once

#include "plane.h"
#include "recipe.h"

struct Outline {
    struct Piece {
        Path nodes;
        int color;
    };
    Path border;                // closed; none where the picture has nothing but strokes
    std::vector<Piece> pieces;  // one for each snake, with room for a head at either end

    bool holds(Vector2 point) const;
};

// As large as the recipe's other snakes need it.
Outline outlineOf(const Recipe& recipe);
