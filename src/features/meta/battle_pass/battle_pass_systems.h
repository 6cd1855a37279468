// The rules of season passes. Their order is written in battle_pass_feature.cpp.
#pragma once

#include "components/battle_pass.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"

using BattlePassStartCondition = std::function<bool(const BattlePassEntity&)>;

// Handles the entities that have got a component, or a new value of it.
class BattlePassReaction : public ReactiveSystem<BattlePassEntity> {
protected:
    BattlePassReaction(const Matcher<BattlePassEntity>& component)
        : ReactiveSystem(battlePass(), {component.Added()}), component_(component) {}

    bool Filter(BattlePassEntity& entity) final { return component_.Matches(entity); }

private:
    const Matcher<BattlePassEntity>& component_;
};

// --- the season: season_systems.cpp ---

struct TryStartBattlePassOnCompletedLevelsSystem final : UnfilteredReactiveSystem<GameEntity> {
    TryStartBattlePassOnCompletedLevelsSystem();

    void Trigger() override;
};

struct BattlePassTryStartSystem final : BattlePassReaction {
    BattlePassTryStartSystem(BattlePassStartCondition mayStart);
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
    double lastStep_ = 0;
};

// For a game that decides by three flags whether a pass runs. This one sets none of them.
struct BattlePassSetIsActiveSystem final : ReactiveSystem<BattlePassEntity> {
    BattlePassSetIsActiveSystem();

    bool Filter(BattlePassEntity& pass) override { return pass.isBattlePass(); }
    void Execute(Entities passes) override;
};

struct BattlePassNotificationsSystem final : BattlePassReaction {
    BattlePassNotificationsSystem() : BattlePassReaction(BattlePassMatcher::BattlePassActive()) {}

    void Execute(Entities passes) override;
};

struct BattlePassNotificationsCancelOnIAPBuySystem final : BattlePassReaction {
    BattlePassNotificationsCancelOnIAPBuySystem()
        : BattlePassReaction(BattlePassMatcher::BattlePassGetAllRewardsIapPurchased()) {}

    void Execute(Entities passes) override;
};

struct BattlePassSetIntroPopupShowLevelSystem final : BattlePassReaction {
    BattlePassSetIntroPopupShowLevelSystem() : BattlePassReaction(BattlePassMatcher::BattlePass()) {}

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

    bool Filter(GameEntity& entity) override;
    void Execute(Entities) override;
};

struct BattlePassTokensBoosterSystem final : IInitializeSystem, IExecuteSystem {
    void Initialize() override;
    void Execute() override;
};

// Multiplies what was received while a booster runs, and makes one grant of it for each pass.
struct UpdateTokensAmountSystem final : BattlePassReaction {
    UpdateTokensAmountSystem() : BattlePassReaction(BattlePassMatcher::TokensReceived()) {}

    void Execute(Entities receipts) override;
};

struct BattlePassLevelUpSystem final : BattlePassReaction {
    BattlePassLevelUpSystem() : BattlePassReaction(BattlePassMatcher::BattlePassGrantTokens()) {}

    void Execute(Entities grants) override;
};

// Reports the receipts, and ends them.
struct BattlePassCurrencyReceivedSystem final : BattlePassReaction {
    BattlePassCurrencyReceivedSystem() : BattlePassReaction(BattlePassMatcher::TokensReceived()) {}

    void Execute(Entities receipts) override;
};

struct BattlePassRewardAvailableSystem final : BattlePassReaction {
    BattlePassRewardAvailableSystem() : BattlePassReaction(BattlePassMatcher::BattlePassLevel()) {}

    void Execute(Entities passes) override;
};

// Stores the states of rewards, and marks a pass whose last one was claimed.
struct BattlePassRewardStateSystem final : BattlePassReaction {
    BattlePassRewardStateSystem() : BattlePassReaction(BattlePassMatcher::BattlePassRewardState()) {}

    void Execute(Entities rewards) override;
};

// A finger points at the rewards of the first level while they wait.
struct BattlePassRewardTutorialSystem final : ReactiveSystem<BattlePassEntity> {
    BattlePassRewardTutorialSystem();

    bool Filter(BattlePassEntity& reward) override { return reward.hasBattlePassRewardState(); }
    void Execute(Entities rewards) override;
};
