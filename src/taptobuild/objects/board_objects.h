// The rules of what stands on the board: taps, stacks, evolution, dragging and throwing away.
#pragma once

#include "ecs/systems.h"

namespace TapToBuild {

// Taps are carried out first, so a stack that one fills evolves in the same pass, and an emptied crate goes.
class BoardObjectFeature final : public Feature {
public:
    BoardObjectFeature();
};

class InputFeature final : public Feature {
public:
    InputFeature();
};

// The pixel of the screen at which an object is drawn.
Vector3 pixelOf(const TapToBuildEntity& object);

// Takes an object off the board at once; its entity goes at the end of the frame.
void removeObject(TapToBuildEntity& object);
void removeWithPoof(TapToBuildEntity& object);

// Puts a new object on a cell and lets it fly there from another.
TapToBuildEntity* throwObject(const std::string& objectId, Vector2Int from, Vector2Int to);

}  // namespace TapToBuild
