// Coins for coming back: offered once in a run, with its first level or menu, until the day's gifts are
// taken. A day begins with the first start of the game on it.
#pragma once

#include "ecs/systems.h"

class DailyGiftFeature final : public Feature {
public:
    DailyGiftFeature();
};
