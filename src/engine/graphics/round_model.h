// Models that are seen from all sides, written down like those in model.h.
//
//     {"egg": [[-2, 0.8, 0.8, 0], [0, 1.5, 1.2, 0], [2, 0, 0, -0.1]], "balls": [
//         {"at": [0.8, 0.7, 0], "radius": 0.7, "looks": [0.3, 0.9, 0.4], "picture": 80}]}
//
// A head is an egg that looks along +z, given by slices from its neck to the tip of its snout: z, half the
// width, half the height, and how far it is lifted. Its balls come in pairs, one on each side. A ball of one
// colour has a "color"; an eye bears the view's picture, which is wrapped around where it looks, over so many
// degrees to each side.
//
//     {"sheet": [60, 0]}
//
// A sheet is a square one unit wide, bent by so many degrees: from its middle down to its left and right
// edge, and from its lower edge to its upper one.
#pragma once

#include <memory>

#include "engine/base/json.h"
#include "engine/graphics/mesh.h"

std::shared_ptr<Mesh> buildRoundHead(const Json& recipe);
std::shared_ptr<Mesh> buildSheet(const Json& recipe);
