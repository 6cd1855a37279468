/*
 * Gives the hard currency of a bought pack, looks up store icons and crate settings, and checks
 * the store's configs. Each faults() gathers its findings in a FaultList and goes on after a
 * finding, so that one run names as many as it can.
 */
#include "taptobuild/store/store_config.h"

#include "engine/graphics/sprite.h"
#include "framework/helpers/assets.h"
#include "framework/helpers/sequences.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/shell/fault_list.h"

namespace TapToBuild {

// Called through ModeProduct, either straight from Grant or later for a waiting product. The
// currency is received before the animation starts, so the gain doesn't hang on what is shown.
void ShopIapProduct::give() const {
    const int amount = ShopIapData.HardCurrencyAmount;
    ReceiveCurrency(TapToBuildCurrencyType::HardCurrency, Id(), Id(), amount);
    AnimateHardCurrency(amount, screenCenter());
}

std::shared_ptr<Sprite> ScriptableTapToBuildStoreConfig::icon(const std::string& file) const {
    // The two strings are joined as they stand, so a slash between folder and file has to be part
    // of one of them. checkIcon joins them in the same way and must change along with this.
    return Assets::Load<Sprite>(StoreAssetsFolderPath + file);
}

const SpawnChestsConfig& ScriptableTapToBuildRewardedVideosConfig::GetCurrentSpawnChestConfig() const {
    // Static because the method returns a reference, which has to outlive the call. The unlock
    // level is the largest int, so `level >= PremiumChestUnlockLevel` is false for all lower
    // levels.
    static const SpawnChestsConfig never = [] {
        SpawnChestsConfig config;
        config.PremiumChestUnlockLevel = std::numeric_limits<int>::max();
        return config;
    }();
    // The version is an index that is held within the list: with two entries, version 5 picks the
    // second. Null means that the list is empty.
    const SpawnChestsConfig* current = GetAtIndexClamped(SpawnChestsConfigs, SpawnChestConfigVersion);
    return current ? *current : never;
}

std::vector<std::string> ScriptableTapToBuildStoreConfig::faults() const {
    FaultList found;
    const auto checkIcon = [&](const std::string& file) {
        found.expect(AssetLibrary::exists("Sprite", StoreAssetsFolderPath + file),
                     "there is no icon " + file);
    };
    const auto checkSold = [&](const std::shared_ptr<ScriptableIapItem>& product, const char* name) {
        // The product must be set and stand exactly once in the list of Configs::Iap. One that is
        // missing there can't be found by its id when it waits for delivery, and one listed twice
        // is a fault as well.
        found.expect(product && std::ranges::count(Configs::Iap->Items, product) == 1,
                     format("{0} must name a product that the store is asked for", name));
    };
    checkSold(PermanentWorkerIAPProduct, "PermanentWorkerIAPProduct");
    checkSold(FirstTimeTicketOfferIAPProduct, "FirstTimeTicketOfferIAPProduct");
    checkSold(ThirtyDaysPackIAPProduct, "ThirtyDaysPackIAPProduct");
    for (const auto& pack : IapShopOptions) {
        checkSold(pack, "each of IapShopOptions");
        // checkSold has already reported an empty entry, and the lines below would read through
        // it.
        if (!pack) continue;
        found.expect(pack->ShopIapData.HardCurrencyAmount > 0, pack->name() + " gives nothing");
        checkIcon(pack->ShopIapData.IconPath);
    }
    for (const auto& pack : SoftCurrencyShopOptions) {
        found.expect(pack->SoftCurrencyAmount > 0 && pack->HardCurrencyAmount > 0,
                     pack->Name + " lacks an amount or a price");
        checkIcon(pack->IconPath);
    }
    // The two comparisons must agree: prices 0, 50, 100 pass; 0, 0, 100 fail at the second chest;
    // 10, 50 fail at the first.
    for (std::size_t i = 0; i < ExpertShopOptions.size(); ++i)
        found.expect((ExpertShopOptions[i]->Price == 0) == (i == 0),
                     "the first expert chest is the free one, and no other");
    found.expectPositive({{"TicketShopOption.Amount", TicketShopOption.Amount},
                          {"TicketShopOption.Price", TicketShopOption.Price},
                          {"OneTimeTicketShopOption.TicketAmount", OneTimeTicketShopOption.TicketAmount}});
    return found;
}

std::vector<std::string> ScriptableTapToBuildOfferConfig::faults() const {
    FaultList found;
    // The unlock levels aren't listed, so a level of 0 passes.
    found.expectPositive(
        {{"StoreOfferPopupFrequency", StoreOfferPopupFrequency},
         {"ThirtyDaysHardCurrencyPackTotalOfferDays", ThirtyDaysHardCurrencyPackTotalOfferDays},
         {"ThirtyDaysHardCurrencyPackRewardAmount", ThirtyDaysHardCurrencyPackRewardAmount},
         {"PermanentWorkerTickSpeed", PermanentWorkerTickSpeed}});
    return found;
}

std::vector<std::string> ScriptableTapToBuildRewardedVideosConfig::faults() const {
    FaultList found;
    // Both ends are shut out: the default 0.5 passes, while 0 and 1 are faults.
    found.expect(IdleSpeedUpAmount > 0 && IdleSpeedUpAmount < 1,
                 "IdleSpeedUpAmount must lie between 0 and 1");
    found.expectPositive({{"IdleSpeedUpDuration", IdleSpeedUpDuration},
                          {"IdlePurchasePrice", IdlePurchasePrice},
                          {"ActivateWorkersDuration", ActivateWorkersDuration},
                          {"ActivateWorkersMaxDuration", ActivateWorkersMaxDuration},
                          {"ActivateWorkerOfferFrequency", ActivateWorkerOfferFrequency},
                          {"WorkersPurchasePrice", WorkersPurchasePrice}});
    // An empty list passes, which fits GetCurrentSpawnChestConfig, where it means that premium
    // crates stay locked. All entries are checked, not just the one in use.
    for (const SpawnChestsConfig& crates : SpawnChestsConfigs) {
        found.expect(!crates.Prefix.empty(), "video crates need a Prefix");
        found.expectPositive(
            {{"PremiumCrateDuration", crates.PremiumCrateDuration},
             {"the length of InitialRangeToPremium", crates.InitialRangeToPremium.Length()},
             {"the length of StandardRangeToPremium", crates.StandardRangeToPremium.Length()}});
    }
    return found;
}

}  // namespace TapToBuild
