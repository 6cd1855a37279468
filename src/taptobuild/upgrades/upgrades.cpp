/*
 * Keeps each lasting upgrade as an entity of the mode, from its stored level to its next purchase.
 * At the start the entities are created and their levels put in force; later a request on one of
 * them leads to a payment and one more level. Both ways go through setUpgradeLevel, so that level,
 * price, effect and stored value change together. Beside that, one system keeps the flag
 * Affordable in step with prices and balances, and another pays out the drops that the bank
 * upgrade has set for evolutions.
 */
#include "taptobuild/upgrades/upgrades.h"

#include "ecs/contexts.h"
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
void setUpgradeLevel(UpgradeType type, int level) {
    // What find returns has a config, so the lines below use it without a check.
    const UpgradeData* data = Configs::TapToBuildUpgrades->find(type);
    TapToBuildEntity* upgrade = GetEntityWithUpgradeType(mode(), type);
    if (!data || !upgrade) return;
    upgrade->ReplaceUpgradeLevel(level);
    upgrade->isUpgradeMaxed(level >= upgrade->maxLevel().Value);
    // Going from level 4 to a last level of 5 keeps the price that was paid at 4. An entity that
    // starts at 5 has no price yet and takes the one listed for 5, so each has an UpgradeCost
    // afterwards.
    if (!upgrade->isUpgradeMaxed() || !upgrade->hasUpgradeCost()) {
        const UpgradeCost& cost = data->UpgradeConfig->GetUpgradeCost(level);
        upgrade->ReplaceUpgradeCost(cost.Type, cost.GetPrice());
    }
    data->UpgradeConfig->ReplaceComponent(level);
    PlayerPrefs::SetInt(data->Key, level);
}

namespace {

struct InitializeUpgradesSystem final : IInitializeSystem {
    void Initialize() override {
        for (const UpgradeData& data : Configs::TapToBuildUpgrades->Upgrades) {
            // Of two entries with the same type only the first gets an entity.
            if (!data.UpgradeConfig || GetEntityWithUpgradeType(mode(), data.Type)) continue;
            TapToBuildEntity& upgrade = mode().CreateEntity();
            upgrade.AddUpgradeType(data.Type);
            upgrade.AddMaxLevel(data.UpgradeConfig->MaxLevel());
            // Type and highest level must be on the entity by now: setUpgradeLevel finds it by the
            // one and compares with the other. A negative stored level counts as 0.
            setUpgradeLevel(data.Type, std::max(PlayerPrefs::GetInt(data.Key), 0));
        }
    }
};

struct HandleUpgradeSystem final : ReactiveSystem<TapToBuildEntity> {
    HandleUpgradeSystem() : ReactiveSystem(mode(), {M::RequestUpgrade().Added()}) {}

    bool Filter(TapToBuildEntity& upgrade) override {
        // Whether the money suffices isn't asked here; tryPay decides that.
        return upgrade.isRequestUpgrade() && !upgrade.isUpgradeMaxed();
    }
    void Execute(Entities upgrades) override {
        for (TapToBuildEntity& upgrade : upgrades) buy(upgrade);
    }

private:
    // Takes the type, the name and the level before anything changes. A purchase at level 2 is
    // paid under a name that ends in 2 and tracked as level 3.
    void buy(const TapToBuildEntity& upgrade) {
        const UpgradeType type = upgrade.upgradeType().Value;
        const std::string name(enumName(enumNames(type), std::int64_t(type)));
        const int level = upgrade.upgradeLevel().Value;
        const UpgradeCostComponent& cost = upgrade.upgradeCost();
        // Without payment the level, the price and the effect stay as they are.
        if (!tryPay({cost.Type, cost.Value, "tier_upgrade", format("{0}_{1}", name, level)})) return;
        TapticFeedbackService::Instance().Impact(ImpactFeedback::Medium);
        setUpgradeLevel(type, level + 1);
        TrackTierUpgrade(name, level + 1);
    }
};

struct UpgradeAffordableSystem final : UnfilteredReactiveSystem<TapToBuildEntity>,
                                       IInitializeSystem,
                                       ITearDownSystem {
    UpgradeAffordableSystem()
        : UnfilteredReactiveSystem(mode(),
                                   {M::Currency().AddedOrRemoved(), M::UpgradeCost().AddedOrRemoved()}) {}

    void Initialize() override {
        Wallet::Instance().OnBalanceChanged += {this, &UpgradeAffordableSystem::OnBalanceChanged};
    }
    void TearDown() override {
        // Has to match the subscription in Initialize, or the wallet would go on calling a system
        // that is gone.
        Wallet::Instance().OnBalanceChanged -= {this, &UpgradeAffordableSystem::OnBalanceChanged};
    }

    // Goes over all priced entities, not just the changed one, because one balance bears on many
    // prices.
    void Trigger() override {
        for (TapToBuildEntity& goods : mode().GetEntities(M::UpgradeCost()))
            goods.isAffordable(CanAfford(goods.upgradeCost().Type, goods.upgradeCost().Value));
    }

private:
    void OnBalanceChanged(const std::string& currencyId, std::int32_t) {
        // The shared coins matter only while the mode pays with them; its own money is watched
        // through the component Currency.
        if (currencyId == SharedCoinsId && mode().isTapToBuildUsingOskCurrency()) Trigger();
    }
};

struct ActivateBankSystem final : ReactiveSystem<TapToBuildEntity> {
    ActivateBankSystem() : ReactiveSystem(mode(), {M::Evolved().Added()}) {}

    bool Filter(TapToBuildEntity& object) override {
        // The drop exists once a level of the bank upgrade is in force.
        return object.isEvolved() && mode().hasEvolutionCurrencyDrop();
    }
    void Execute(Entities evolved) override {
        const EvolutionCurrencyDropComponent& bank = mode().evolutionCurrencyDrop();
        for (const TapToBuildEntity& object : evolved) {
            // Each currency is drawn for separately, so one evolution can bring both, one or
            // neither.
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
        ReceiveCurrency(currency, "tier_bank_evolution", "", amount);
        AnimateCurrency(currency, amount, pixelOf(object));
    }
};

}  // namespace

UpgradesFeature::UpgradesFeature() {
    Add<InitializeUpgradesSystem>();
    Add<HandleUpgradeSystem>();
    Add<UpgradeAffordableSystem>();
    Add<ActivateBankSystem>();
    addCheat("Buildings", "OpenUpgrades", [] { openStore(StoreUiTab::Upgrades); });
}

}  // namespace TapToBuild
