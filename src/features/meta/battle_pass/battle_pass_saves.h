// What a pass keeps in the preferences, one key a value.
//
// Values are written behind all other rules of the pass, so those of one frame are saved together: a level
// with the tokens that it took, a start with its end.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"

struct BattlePassSaves {
    static void load(BattlePassEntity& pass);  // with its rewards
    // For what must be on the disk before the rules run again.
    static void store(const BattlePassEntity& pass);
    static void storeReward(const BattlePassEntity& reward);  // only while its pass is active
    static void forgetMainScreenSeen(const BattlePassEntity& pass);
};

struct BattlePassLoadSystem final : IInitializeSystem {
    void Initialize() override;
};

class BattlePassSaveFeature final : public Feature {
public:
    BattlePassSaveFeature();
};
