#include "taptobuild/upgrades/upgrades.h"

#include "ecs/reactive_system.h"
#include "framework/helpers/random_service.h"
#include "framework/saving/player_prefs.h"
#include "framework/saving/wallet.h"
#include "framework/services/taptic_feedback_service.h"
#include "taptobuild/objects/board_objects.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/store/paying.h"

namespace TapToBuild {

using M = TapToBuildMatcher;

// At the last level the last price stays.
void setUpgradeLevel(TapToBuildContext& game, UpgradeType type, int level) {
    const UpgradeData* data = Configs::TapToBuildUpgrades->find(type);
    TapToBuildEntity* upgrade = GetEntityWithUpgradeType(game, type);
    if (!data || !upgrade) return;
    upgrade->ReplaceUpgradeLevel(level);
    upgrade->isUpgradeMaxed(level >= upgrade->maxLevel().Value);
    if (!upgrade->isUpgradeMaxed() || !upgrade->hasUpgradeCost()) {
        const UpgradeCost& cost = data->UpgradeConfig->GetUpgradeCost(level);
        upgrade->ReplaceUpgradeCost(cost.Type, cost.GetPrice());
    }
    data->UpgradeConfig->ReplaceComponent(game, level);
    PlayerPrefs::SetInt(data->Key, level);
}

class InitializeUpgradesSystem final : public IInitializeSystem {
public:
    explicit InitializeUpgradesSystem(TapToBuildContext& game) : game_(game) {}

    void Initialize() override {
        for (const UpgradeData& data : Configs::TapToBuildUpgrades->Upgrades) {
            if (!data.UpgradeConfig || GetEntityWithUpgradeType(game_, data.Type)) continue;
            TapToBuildEntity& upgrade = game_.CreateEntity();
            upgrade.AddUpgradeType(data.Type);
            upgrade.AddMaxLevel(data.UpgradeConfig->MaxLevel());
            setUpgradeLevel(game_, data.Type, std::max(PlayerPrefs::GetInt(data.Key), 0));
        }
    }

private:
    TapToBuildContext& game_;
};

class HandleUpgradeSystem final : public ReactiveSystem<TapToBuildEntity> {
public:
    explicit HandleUpgradeSystem(TapToBuildContext& game)
        : ReactiveSystem(game, {M::RequestUpgrade().Added()}), game_(game) {}

protected:
    bool Filter(TapToBuildEntity& upgrade) override {
        return upgrade.isRequestUpgrade() && !upgrade.isUpgradeMaxed();
    }
    void Execute(Entities upgrades) override {
        for (TapToBuildEntity& upgrade : upgrades) buy(upgrade);
    }

private:
    void buy(const TapToBuildEntity& upgrade) {
        const UpgradeType type = upgrade.upgradeType().Value;
        const std::string name(enumName(enumNames(type), std::int64_t(type)));
        const int level = upgrade.upgradeLevel().Value;
        const UpgradeCostComponent& cost = upgrade.upgradeCost();
        if (!tryPay(game_, {cost.Type, cost.Value, "tier_upgrade", format("{0}_{1}", name, level)})) return;
        TapticFeedbackService::Instance().Impact(ImpactFeedback::Medium);
        setUpgradeLevel(game_, type, level + 1);
        TrackTierUpgrade(name, level + 1);
    }

    TapToBuildContext& game_;
};

class UpgradeAffordableSystem final : public UnfilteredReactiveSystem<TapToBuildEntity>,
                                      public IInitializeSystem,
                                      public ITearDownSystem {
public:
    explicit UpgradeAffordableSystem(TapToBuildContext& game)
        : UnfilteredReactiveSystem(game, {M::Currency().AddedOrRemoved(), M::UpgradeCost().AddedOrRemoved()}),
          game_(game) {}

    void Initialize() override {
        Wallet::Instance().OnBalanceChanged += {this, &UpgradeAffordableSystem::OnBalanceChanged};
    }
    void TearDown() override {
        Wallet::Instance().OnBalanceChanged -= {this, &UpgradeAffordableSystem::OnBalanceChanged};
    }

protected:
    void Trigger() override {
        for (TapToBuildEntity& goods : game_.GetEntities(M::UpgradeCost()))
            goods.isAffordable(CanAfford(game_, goods.upgradeCost().Type, goods.upgradeCost().Value));
    }

private:
    void OnBalanceChanged(const std::string& currencyId, std::int32_t) {
        if (currencyId == SharedCoinsId && game_.isTapToBuildUsingOskCurrency()) Trigger();
    }

    TapToBuildContext& game_;
};

class ActivateBankSystem final : public ReactiveSystem<TapToBuildEntity> {
public:
    explicit ActivateBankSystem(TapToBuildContext& game)
        : ReactiveSystem(game, {M::Evolved().Added()}), game_(game) {}

protected:
    bool Filter(TapToBuildEntity& object) override {
        return object.isEvolved() && game_.hasEvolutionCurrencyDrop();
    }
    void Execute(Entities evolved) override {
        const EvolutionCurrencyDropComponent& bank = game_.evolutionCurrencyDrop();
        for (const TapToBuildEntity& object : evolved) {
            drop(object, TapToBuildCurrencyType::SoftCurrency, bank.ChanceForSoftCurrency,
                 bank.SoftCurrencyReward);
            drop(object, TapToBuildCurrencyType::HardCurrency, bank.ChanceForHardCurrency,
                 bank.HardCurrencyReward);
        }
    }

private:
    void drop(const TapToBuildEntity& object, TapToBuildCurrencyType currency, float chance,
              const BigInteger& amount) {
        if (!RandomService::Game.chance(chance)) return;
        ReceiveCurrency(game_, currency, "tier_bank_evolution", "", amount);
        AnimateCurrency(game_, currency, amount, pixelOf(object));
    }

    TapToBuildContext& game_;
};

UpgradesFeature::UpgradesFeature(Contexts& contexts) {
    TapToBuildContext& game = contexts.tapToBuild;
    Add<InitializeUpgradesSystem>(game);
    Add<HandleUpgradeSystem>(game);
    Add<UpgradeAffordableSystem>(game);
    Add<ActivateBankSystem>(game);
    addCheat("Buildings", "OpenUpgrades",
             [](TapToBuildContext& mode) { openStore(mode, StoreUiTab::Upgrades); });
}

}  // namespace TapToBuild
