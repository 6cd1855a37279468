// The rules of skins, whatever they look like: each becomes an entity at the start, those that wait for a
// level or a time unlock by themselves, and prices and "new" markers follow what the player owns.
#pragma once

#include "components/game.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

class SkinFeature final : public Feature {
public:
    SkinFeature();
};

struct SkinLevelUnlockSystem final : UnfilteredReactiveSystem<GameEntity> {
    SkinLevelUnlockSystem();

    void Trigger() override;
};

// For the debug console.
struct SkinsCheats final : IInitializeSystem {
    void Initialize() override;

    // Until the game ends, a locked skin is won in that way. For the ways that no skin of the game has.
    static void lendSkinTo(SkinUnlockType way);
};
