// Takes over what players have saved with the game that came before this one. Its keys go as they are
// converted, so a second run finds nothing to do.
#pragma once

#include "ecs/systems.h"

class MigrationFeature final : public Feature {
public:
    MigrationFeature();
};
