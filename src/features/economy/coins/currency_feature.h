// The rules behind the purse: what is collected reaches it, and a first start finds a few coins there.
#pragma once

#include "ecs/systems.h"

class CurrencyFeature final : public Feature {
public:
    CurrencyFeature();
};
