// The five upgrades that last: each is bought level by level in the store and sets one value of the economy.
#pragma once

#include "engine/graphics/sprite.h"
#include "engine/scene/checked_content.h"
#include "framework/config/config_catalog.h"
#include "taptobuild/board/board_data.h"

namespace TapToBuild {

struct UpgradeLevel : Record {
    UpgradeCost Cost;  // of the next level
    FIELDS(Record, Cost)
};

// Levels count from 0; one beyond the list is the nearest in it.
struct UpgradeConfig : DataAsset {
    std::string Name, Description;  // keys of texts; the description has places for the level's figures
    std::shared_ptr<Sprite> Icon;
    FIELDS(DataAsset, Name, Description, Icon)

    // Puts that level's effect in force.
    virtual void ReplaceComponent(int level) const = 0;
    virtual std::vector<std::string> amounts(int level) const { return {GetUpgradeCost(level).Price}; }
    virtual int MaxLevel() const = 0;
    virtual const UpgradeCost& GetUpgradeCost(int level) const = 0;
    virtual std::string GetDescription(int level) const = 0;
};

template <class Level>
struct UpgradeOf : UpgradeConfig {
    std::vector<Level> Levels;

    const Level& GetLevel(int level) const {
        static const Level neutral;
        return Levels.empty() ? neutral : Levels[std::size_t(std::clamp(level, 0, MaxLevel()))];
    }
    int MaxLevel() const final { return std::max(int(Levels.size()) - 1, 0); }
    const UpgradeCost& GetUpgradeCost(int level) const final { return GetLevel(level).Cost; }
};

// A held finger taps faster.
struct AutomationUpgradeLevel : UpgradeLevel {
    float TapFrequencyDivider = 1;
    FIELDS(UpgradeLevel, TapFrequencyDivider)
};
struct AutomationUpgradeConfig final : UpgradeOf<AutomationUpgradeLevel> {
    FIELDS(UpgradeConfig, Levels)
    void ReplaceComponent(int level) const override;
    std::string GetDescription(int level) const override;
};

// Evolutions may drop money.
struct BankUpgradeLevel : UpgradeLevel {
    float ChanceForSoftCurrency = 0, ChanceForHardCurrency = 0;
    std::string SoftCurrencyReward = "0", HardCurrencyReward = "0";
    FIELDS(UpgradeLevel, ChanceForSoftCurrency, ChanceForHardCurrency, SoftCurrencyReward, HardCurrencyReward)
};
struct BankUpgradeConfig final : UpgradeOf<BankUpgradeLevel> {
    FIELDS(UpgradeConfig, Levels)
    std::vector<std::string> amounts(int level) const override;
    void ReplaceComponent(int level) const override;
    std::string GetDescription(int level) const override;
};

// Evolutions may pay several times their experience.
struct CityHallUpgradeLevel : UpgradeLevel {
    float Chance = 0;
    int Multiplier = 1;
    FIELDS(UpgradeLevel, Chance, Multiplier)
};
struct CityHallUpgradeConfig final : UpgradeOf<CityHallUpgradeLevel> {
    FIELDS(UpgradeConfig, Levels)
    void ReplaceComponent(int level) const override;
    std::string GetDescription(int level) const override;
};

// Boosts last longer.
struct MarketingUpgradeLevel : UpgradeLevel {
    float BoostDurationMultiplier = 1;
    FIELDS(UpgradeLevel, BoostDurationMultiplier)
};
struct MarketingUpgradeConfig final : UpgradeOf<MarketingUpgradeLevel> {
    FIELDS(UpgradeConfig, Levels)
    void ReplaceComponent(int level) const override;
    std::string GetDescription(int level) const override;
};

// What comes out of a crate may be further up its chain.
struct WarehouseUpgradeLevel : UpgradeLevel {
    float Chance = 0;
    int Level = 1;
    FIELDS(UpgradeLevel, Chance, Level)
};
struct WarehouseUpgradeConfig final : UpgradeOf<WarehouseUpgradeLevel> {
    std::string AffectedType;  // of the crate
    FIELDS(UpgradeConfig, Levels, AffectedType)
    void ReplaceComponent(int level) const override;
    std::string GetDescription(int level) const override;
};

struct UpgradeData : Record {
    UpgradeType Type = UpgradeType::Automation;
    std::string Key;                                           // under which its level is stored
    std::shared_ptr<TapToBuild::UpgradeConfig> UpgradeConfig;  // none: the entry doesn't count
    FIELDS(Record, Type, Key, UpgradeConfig)
};

struct ScriptableTapToBuildUpgradesConfig : Config, CheckedContent {
    std::vector<UpgradeData> Upgrades;  // in the order of the store
    FIELDS(Config, Upgrades)

    const UpgradeData* find(UpgradeType upgrade) const;
    std::vector<std::string> faults() const override;
};

}  // namespace TapToBuild

namespace Configs {
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildUpgradesConfig> TapToBuildUpgrades{};
}
