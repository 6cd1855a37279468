// Loads the balances, and keeps stamina and tickets coming.
#pragma once

#include "ecs/systems.h"

namespace TapToBuild {

class CurrencyFeature final : public Feature {
public:
    CurrencyFeature();
};

}  // namespace TapToBuild
