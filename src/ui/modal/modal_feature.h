// The stacks of screens and popups.
//
// There is one stack a category; its topmost view is shown and the others wait beneath. Opening a view flags
// its entity as modal, which puts it on top in the same frame; when the flag or the entity goes, the view
// leaves its stack and the one beneath is resumed. Stacks know nothing of each other: a popup over a screen
// leaves the screen where it is.
//
// Beside them stands a history over all stacks, whose last entry is what the player looks at.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"

class ModalFeature final : public Feature {
public:
    explicit ModalFeature(Contexts& contexts);
};
