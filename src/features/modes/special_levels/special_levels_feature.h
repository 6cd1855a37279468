// The rules of the three special kinds of level.
//
// A boss has moves and a clock, which the days of the calendar borrow; a bonus level has a clock and pays for
// each snake that was freed. Both clocks start with the first move and rest whenever the board is covered.
// Levels in space have no limit at all.
#pragma once

#include "ecs/systems.h"

class SpecialLevelsFeature final : public Feature {
public:
    SpecialLevelsFeature();
};
