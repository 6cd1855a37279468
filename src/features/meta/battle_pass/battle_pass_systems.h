// The rules of season passes. Their order is written in battle_pass_feature.cpp.
#pragma once

#include "components/battle_pass.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"

using BattlePassStartCondition = std::function<bool(const BattlePassEntity&)>;

// Handles the entities that have got a component, or a new value of it.
class BattlePassReaction : public ReactiveSystem<BattlePassEntity> {
protected:
    BattlePassReaction(Contexts& contexts, const Matcher<BattlePassEntity>& component)
        : ReactiveSystem(contexts.battlePass, {component.Added()}), component_(component) {}

    bool Filter(BattlePassEntity& entity) final { return component_.Matches(entity); }

private:
    const Matcher<BattlePassEntity>& component_;
};

// --- the season: season_systems.cpp ---

class TryStartBattlePassOnCompletedLevelsSystem final : public UnfilteredReactiveSystem<GameEntity> {
public:
    explicit TryStartBattlePassOnCompletedLevelsSystem(Contexts& contexts);

protected:
    void Trigger() override;
};

class BattlePassTryStartSystem final : public BattlePassReaction {
public:
    BattlePassTryStartSystem(Contexts& contexts, BattlePassStartCondition mayStart);
    static void TryStartBattlePass(BattlePassEntity& pass);  // whatever the game's conditions say

protected:
    void Execute(Entities passes) override;

private:
    const BattlePassStartCondition mayStart_;
};

// Runs the season down, then its last chance.
class BattlePassCountdownSystem final : public IInitializeSystem, public IExecuteSystem {
public:
    void Initialize() override;
    void Execute() override;

private:
    double lastStep_ = 0;
};

// For a game that decides by three flags whether a pass runs. This one sets none of them.
class BattlePassSetIsActiveSystem final : public ReactiveSystem<BattlePassEntity> {
public:
    explicit BattlePassSetIsActiveSystem(Contexts& contexts);

protected:
    bool Filter(BattlePassEntity& pass) override { return pass.isBattlePass(); }
    void Execute(Entities passes) override;
};

class BattlePassNotificationsSystem final : public BattlePassReaction {
public:
    explicit BattlePassNotificationsSystem(Contexts& contexts)
        : BattlePassReaction(contexts, BattlePassMatcher::BattlePassActive()) {}

protected:
    void Execute(Entities passes) override;
};

class BattlePassNotificationsCancelOnIAPBuySystem final : public BattlePassReaction {
public:
    explicit BattlePassNotificationsCancelOnIAPBuySystem(Contexts& contexts)
        : BattlePassReaction(contexts, BattlePassMatcher::BattlePassGetAllRewardsIapPurchased()) {}

protected:
    void Execute(Entities passes) override;
};

class BattlePassSetIntroPopupShowLevelSystem final : public BattlePassReaction {
public:
    explicit BattlePassSetIntroPopupShowLevelSystem(Contexts& contexts)
        : BattlePassReaction(contexts, BattlePassMatcher::BattlePass()) {}

protected:
    void Execute(Entities passes) override;
};

// Once in a run, until the player has seen the pass's screen.
class BattlePassIntroPopupShowOnLevelStart final : public UnfilteredReactiveSystem<GameEntity> {
public:
    explicit BattlePassIntroPopupShowOnLevelStart(Contexts& contexts);

protected:
    void Trigger() override;
};

// --- from a won level to a reward that can be claimed: token_systems.cpp ---

class AwardTokensOnLevelCompleteSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit AwardTokensOnLevelCompleteSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity& entity) override;
    void Execute(Entities) override;
};

class BattlePassTokensBoosterSystem final : public IInitializeSystem, public IExecuteSystem {
public:
    void Initialize() override;
    void Execute() override;
};

// Multiplies what was received while a booster runs, and makes one grant of it for each pass.
class UpdateTokensAmountSystem final : public BattlePassReaction {
public:
    explicit UpdateTokensAmountSystem(Contexts& contexts)
        : BattlePassReaction(contexts, BattlePassMatcher::TokensReceived()) {}

protected:
    void Execute(Entities receipts) override;
};

class BattlePassLevelUpSystem final : public BattlePassReaction {
public:
    explicit BattlePassLevelUpSystem(Contexts& contexts)
        : BattlePassReaction(contexts, BattlePassMatcher::BattlePassGrantTokens()) {}

protected:
    void Execute(Entities grants) override;
};

// Reports the receipts, and ends them.
class BattlePassCurrencyReceivedSystem final : public BattlePassReaction {
public:
    explicit BattlePassCurrencyReceivedSystem(Contexts& contexts)
        : BattlePassReaction(contexts, BattlePassMatcher::TokensReceived()) {}

protected:
    void Execute(Entities receipts) override;
};

class BattlePassRewardAvailableSystem final : public BattlePassReaction {
public:
    explicit BattlePassRewardAvailableSystem(Contexts& contexts)
        : BattlePassReaction(contexts, BattlePassMatcher::BattlePassLevel()) {}

protected:
    void Execute(Entities passes) override;
};

// Stores the states of rewards, and marks a pass whose last one was claimed.
class BattlePassRewardStateSystem final : public BattlePassReaction {
public:
    explicit BattlePassRewardStateSystem(Contexts& contexts)
        : BattlePassReaction(contexts, BattlePassMatcher::BattlePassRewardState()) {}

protected:
    void Execute(Entities rewards) override;
};

// A finger points at the rewards of the first level while they wait.
class BattlePassRewardTutorialSystem final : public ReactiveSystem<BattlePassEntity> {
public:
    explicit BattlePassRewardTutorialSystem(Contexts& contexts);

protected:
    bool Filter(BattlePassEntity& reward) override { return reward.hasBattlePassRewardState(); }
    void Execute(Entities rewards) override;
};
