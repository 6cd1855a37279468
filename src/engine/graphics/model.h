// The heads of snakes, written down instead of modelled: a head is a pillow.
//
//     {"pillow": [[0.7, -2], [2, 0], [0, 2]], "roundness": 1.3, "height": 0.9, "picture": 5}
//
// "pillow" is its right side as seen from above, [x, z] from its back, which may be open, to a tip on the
// axis. It is as round as a ball of the radius "roundness" at its edges, reaches "height" up and down, and
// bears a square picture "picture" units wide around its origin. Files lie in content/meshes/.
// What is seen from all sides has recipes of its own: see round_model.h.
#pragma once

#include <memory>

#include "engine/base/json.h"
#include "engine/graphics/mesh.h"

std::shared_ptr<Mesh> buildModel(const Json& recipe);
