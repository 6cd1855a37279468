// The grabber, a small game beside the puzzle: the player drags a hand on a stretchy arm up through a cave
// and brings every gem home. No player meets it yet: no menu leads to it, only the debug console does.
#pragma once

#include "ecs/systems.h"

namespace Grabber {

class GrabberGameplay final : public Feature {
public:
    GrabberGameplay();
};

}  // namespace Grabber
