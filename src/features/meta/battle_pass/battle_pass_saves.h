// What a pass keeps in the preferences, one key a value.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"

struct BattlePassSaves {
    static void load(BattlePassEntity& pass);         // with its rewards
    static void store(const BattlePassEntity& pass);  // also what hasn't changed
    // While its pass isn't active, only that it was claimed.
    static void storeReward(const BattlePassEntity& reward);
    static void forgetMainScreenSeen(const BattlePassEntity& pass);
    // From when its days count, in seconds since 1970, also while the stored start lies ahead.
    static std::int64_t countedStart(const BattlePassEntity& pass);
    // When somebody who had missed the last chance got one of his own; 0: never.
    static std::int64_t lateReturn(const BattlePassEntity& pass);
    static void lateReturn(const BattlePassEntity& pass, std::int64_t second);
};

struct BattlePassLoadSystem final : IInitializeSystem {
    void Initialize() override;
};

class BattlePassSaveFeature final : public Feature {
public:
    BattlePassSaveFeature();
};
