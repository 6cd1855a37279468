// A motion that gathers speed, keeps it, and loses it again.
#pragma once

#include "engine/core/ease.h"

struct EaseFactory {
    // How much of the time goes into the beginning and into the end: together at most all of it.
    static Ease EaseAttackDecay(float attackRatio, float decayRatio);
};
