// The first steps of a player who has nothing saved, and the explanations that come on later boards.
//
// The settings list the tutorial's states, each with the input that it allows and the view that watches for
// its end. Meanwhile crates are free and the board isn't saved, so leaving in the middle starts it over.
#pragma once

#include "ecs/systems.h"

namespace TapToBuild {

class TutorialFeature final : public Feature {
public:
    TutorialFeature();
};

}  // namespace TapToBuild
