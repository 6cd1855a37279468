// What a pass keeps in the preferences, one key a value.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"

struct BattlePassSaves {
    static void load(BattlePassEntity& pass);                 // with its rewards
    static void store(const BattlePassEntity& pass);          // also what hasn't changed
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
