// What the player has switched off is off everywhere: the loudspeaker follows the mute switch, and every
// vibration the one for vibrations.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"

class SettingsFeature final : public Feature {
public:
    explicit SettingsFeature(Contexts& contexts);
};
