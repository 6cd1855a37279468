// The rules of season passes. Their order is written in battle_pass_feature.cpp.
#pragma once

#include "components/battle_pass.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"

using BattlePassStartCondition = std::function<bool(const BattlePassEntity&)>;

// --- the season: season_systems.cpp ---

struct TryStartBattlePassOnCompletedLevelsSystem final : UnfilteredReactiveSystem<GameEntity> {
    TryStartBattlePassOnCompletedLevelsSystem();

    void Trigger() override;
};

struct BattlePassTryStartSystem final : ReactiveSystem<BattlePassEntity> {
    explicit BattlePassTryStartSystem(BattlePassStartCondition mayStart);
    static void TryStartBattlePass(BattlePassEntity& pass);  // whatever the game's conditions say

    void Execute(Entities passes) override;

private:
    const BattlePassStartCondition mayStart_;
};

// Runs the season down, then its last chance.
struct BattlePassCountdownSystem final : IInitializeSystem, IExecuteSystem {
    void Initialize() override;
    void Execute() override;

private:
    DateTime lastStep_;
};

// For a game that decides by three flags whether a pass runs. This one sets none of them.
struct BattlePassSetIsActiveSystem final : ReactiveSystem<BattlePassEntity> {
    BattlePassSetIsActiveSystem();

    bool Filter(BattlePassEntity& pass) override { return pass.isBattlePass(); }
    void Execute(Entities passes) override;
};

struct BattlePassNotificationsSystem final : ReactiveSystem<BattlePassEntity> {
    BattlePassNotificationsSystem()
        : ReactiveSystem(battlePass(), {BattlePassMatcher::BattlePassActive().Added()}) {}

    void Execute(Entities passes) override;
};

// Who has all rewards, bought or earned, needs none at all.
struct BattlePassNotificationsCancelOnIAPBuySystem final : ReactiveSystem<BattlePassEntity> {
    BattlePassNotificationsCancelOnIAPBuySystem()
        : ReactiveSystem(battlePass(), {BattlePassMatcher::BattlePassGetAllRewardsIapPurchased().Added(),
                                        BattlePassMatcher::BattlePassAllRewardsClaimed().Added()}) {}

    void Execute(Entities passes) override;
};

struct BattlePassSetIntroPopupShowLevelSystem final : ReactiveSystem<BattlePassEntity> {
    BattlePassSetIntroPopupShowLevelSystem()
        : ReactiveSystem(battlePass(), {BattlePassMatcher::BattlePass().Added()}) {}

    void Execute(Entities passes) override;
};

// Once in a run, until the player has seen the pass's screen.
struct BattlePassIntroPopupShowOnLevelStart final : UnfilteredReactiveSystem<GameEntity> {
    BattlePassIntroPopupShowOnLevelStart();

    void Trigger() override;
};

// --- from a won level to a reward that can be claimed: token_systems.cpp ---

struct AwardTokensOnLevelCompleteSystem final : ReactiveSystem<GameEntity> {
    AwardTokensOnLevelCompleteSystem();

    void Execute(Entities) override;
};

struct BattlePassTokensBoosterSystem final : IInitializeSystem, IExecuteSystem {
    void Initialize() override { Execute(); }
    void Execute() override;
};

// Multiplies what was received while a booster runs, and makes one grant of it for each pass.
struct UpdateTokensAmountSystem final : ReactiveSystem<BattlePassEntity> {
    UpdateTokensAmountSystem()
        : ReactiveSystem(battlePass(), {BattlePassMatcher::TokensReceived().Added()}) {}

    void Execute(Entities receipts) override;
};

struct BattlePassLevelUpSystem final : ReactiveSystem<BattlePassEntity> {
    BattlePassLevelUpSystem()
        : ReactiveSystem(battlePass(), {BattlePassMatcher::BattlePassGrantTokens().Added()}) {}

    void Execute(Entities grants) override;
};

// Reports the receipts, and ends them.
struct BattlePassCurrencyReceivedSystem final : ReactiveSystem<BattlePassEntity> {
    BattlePassCurrencyReceivedSystem()
        : ReactiveSystem(battlePass(), {BattlePassMatcher::TokensReceived().Added()}) {}

    void Execute(Entities receipts) override;
};

struct BattlePassRewardAvailableSystem final : ReactiveSystem<BattlePassEntity> {
    BattlePassRewardAvailableSystem()
        : ReactiveSystem(battlePass(), {BattlePassMatcher::BattlePassLevel().Added()}) {}

    void Execute(Entities passes) override;
};

// Stores the states of rewards, and marks a pass whose last one was claimed.
struct BattlePassRewardStateSystem final : ReactiveSystem<BattlePassEntity> {
    BattlePassRewardStateSystem()
        : ReactiveSystem(battlePass(), {BattlePassMatcher::BattlePassRewardState().Added()}) {}

    void Execute(Entities rewards) override;
};

// A finger points at the rewards of the first level while they wait.
struct BattlePassRewardTutorialSystem final : ReactiveSystem<BattlePassEntity> {
    BattlePassRewardTutorialSystem();

    bool Filter(BattlePassEntity& reward) override { return reward.hasBattlePassRewardState(); }
    void Execute(Entities rewards) override;
};
