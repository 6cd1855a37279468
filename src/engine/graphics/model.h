// Models that are written down instead of drawn: a few round and flat shapes. Those that name no colour wear
// the material's.
//
//     {"parts": [
//         {"shape": "ball", "size": 2, "color": "#2b2b33"},
//         {"shape": "turned", "outline": [[0.3, 0], [0.3, 0.6], [0, 0.6]], "at": [0, 0.9, 0], "color":
//         "#d98a00"}
//     ]}
//
// Each part has "at", "angles", "size" (one number or three) and "color". The shapes, one unit wide:
//
//   ball, cylinder, cone, capsule (2 high), ring ("thickness": 0.2)
//   turned    an outline [distance from the axis, height], from the top down, turned about the upright axis
//   cut       an outline [x, z], clockwise as seen from above, cut from a plate ("thickness": 0.2); edges are
//             rounded by "bevel"
//   jewel     an outline as for cut, ground into facets around a flat top ("table": 0.55 of its width)
//   box, plate, star ("points": 5, "depth": 0.5), heart, gear: cut, too; "radius" rounds corners
//
// A model that is to be inked is a pillow instead: its right side as seen from above, [x, z] from its
// back, which may be open, to a tip on the axis. It is as round as a ball of the radius "roundness" at its
// edges, reaches "height" up and down, and bears a square picture "picture" units wide around its origin.
//
//     {"pillow": [[0.7, -2], [2, 0], [0, 2]], "roundness": 1.3, "height": 0.9, "picture": 5}
//
// Files lie in content/meshes/.
#pragma once

#include <memory>

#include "engine/base/json.h"
#include "engine/graphics/mesh.h"

std::shared_ptr<Mesh> buildModel(const Json& recipe);
