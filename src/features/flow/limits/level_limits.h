// What a player has for a level: so many moves, so many seconds, so many lives.
//
// The tables say how many, one row a level; they hold on a range of levels, counted from 1. Time runs from
// the first move on and rests whenever the player can't see the board. A level without a limit doesn't have
// its component.
#pragma once

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"
#include "engine/scene/delayed_call.h"

class LevelLimitsFeature final : public Feature {
public:
    LevelLimitsFeature();
};
