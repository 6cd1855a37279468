/*
 * Turns the figures of an upgrade's level into a component on the mode, and into the text that the
 * player reads about it. Both take their figures through GetLevel, which also accepts a level
 * outside the list, so the text for the level after the current one can be asked for freely. The
 * list of upgrades can be searched by type and checks its own content.
 */
#include "taptobuild/upgrades/upgrades_config.h"

#include "components/tap_to_build.h"
#include "framework/helpers/collections.h"
#include "framework/helpers/numbers.h"
#include "framework/text/localization.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/shell/amounts.h"
#include "taptobuild/shell/fault_list.h"

namespace TapToBuild {

// Rounds instead of cutting off: 1.15f - 1 is slightly less than 0.15 and would otherwise be shown
// as 14.
static int percent(float part) { return RoundToInt(part * 100); }

void AutomationUpgradeConfig::ReplaceComponent(int level) const {
    mode().ReplaceTapFrequencyDivider(GetLevel(level).TapFrequencyDivider);
}

std::string AutomationUpgradeConfig::GetDescription(int level) const {
    // The text names only the gain: a divider of 1.25 gives 25, and the neutral 1 gives 0.
    return format(Localization::find(Description), percent(GetLevel(level).TapFrequencyDivider - 1));
}

void BankUpgradeConfig::ReplaceComponent(int level) const {
    const BankUpgradeLevel& bank = GetLevel(level);
    mode().ReplaceEvolutionCurrencyDrop(bank.ChanceForSoftCurrency, bank.ChanceForHardCurrency,
                                        AsBigInt(bank.SoftCurrencyReward), AsBigInt(bank.HardCurrencyReward));
}

// Adds the rewards to the price, so that faults checks these texts as amounts too.
std::vector<std::string> BankUpgradeConfig::amounts(int level) const {
    const BankUpgradeLevel& bank = GetLevel(level);
    return {bank.Cost.Price, bank.SoftCurrencyReward, bank.HardCurrencyReward};
}

std::string BankUpgradeConfig::GetDescription(int level) const {
    const BankUpgradeLevel& bank = GetLevel(level);
    // The order is chance and reward in soft currency, then the same in hard currency; the places
    // in the text rely on it.
    return format(Localization::find(Description), percent(bank.ChanceForSoftCurrency),
                  ToAA(AsBigInt(bank.SoftCurrencyReward)), percent(bank.ChanceForHardCurrency),
                  ToAA(AsBigInt(bank.HardCurrencyReward)));
}

void CityHallUpgradeConfig::ReplaceComponent(int level) const {
    mode().ReplaceEvolutionXpMultiplier(GetLevel(level).Chance, GetLevel(level).Multiplier);
}

std::string CityHallUpgradeConfig::GetDescription(int level) const {
    return format(Localization::find(Description), percent(GetLevel(level).Chance),
                  GetLevel(level).Multiplier);
}

void MarketingUpgradeConfig::ReplaceComponent(int level) const {
    mode().ReplaceBoostDurationMultiplier(GetLevel(level).BoostDurationMultiplier);
}

std::string MarketingUpgradeConfig::GetDescription(int level) const {
    return format(Localization::find(Description), percent(GetLevel(level).BoostDurationMultiplier - 1));
}

void WarehouseUpgradeConfig::ReplaceComponent(int level) const {
    // The type of crate belongs to the whole upgrade, while chance and level change with each
    // step.
    mode().ReplaceHigherLevelSpawnChance(GetLevel(level).Chance, GetLevel(level).Level, AffectedType);
}

std::string WarehouseUpgradeConfig::GetDescription(int level) const {
    // Passes the chance on without the rounding to whole numbers that percent does.
    return format(Localization::find(Description), toDecimal(GetLevel(level).Chance * 100),
                  GetLevel(level).Level);
}

// Passes over entries without a config, so a later entry of the same type can still be found. The
// pointer leads into Upgrades and holds only as long as that list is unchanged.
const UpgradeData* ScriptableTapToBuildUpgradesConfig::find(UpgradeType upgrade) const {
    const auto found = std::ranges::find_if(
        Upgrades, [&](const UpgradeData& each) { return each.Type == upgrade && each.UpgradeConfig; });
    return found == Upgrades.end() ? nullptr : &*found;
}

std::vector<std::string> ScriptableTapToBuildUpgradesConfig::faults() const {
    FaultList found;
    std::set<std::string> keys;
    // Goes through the types and not through the list, since only so does a missing upgrade come
    // to light.
    for (const UpgradeType upgrade : GetAllValues<UpgradeType>()) {
        const std::string name(enumName(enumNames(upgrade), std::int64_t(upgrade)));
        const UpgradeData* data = find(upgrade);
        if (!found.expect(data, "there is no upgrade " + name)) continue;
        // Two upgrades with one key would overwrite each other's stored level.
        found.expect(!data->Key.empty() && keys.insert(data->Key).second, name + " has no key of its own");
        // Includes the last level, so an empty list is still checked once, with the neutral level.
        for (int level = 0; level <= data->UpgradeConfig->MaxLevel(); ++level) {
            for (const std::string& amount : data->UpgradeConfig->amounts(level))
                found.expectAmount(amount, name + "'s");
        }
    }
    return found;
}

}  // namespace TapToBuild
