// What the building game sells, when it offers it, and what its videos are worth.
#pragma once

#include "engine/scene/checked_content.h"
#include "framework/config/config_catalog.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/store/product_grants.h"

namespace TapToBuild {

// What a pack of hard currency shows and gives. HardCurrencyAmount is both the number on the cell
// and the amount that give() pays out, so the offer and the goods agree.
struct ShopIapData : Record {
    std::string Name, IconPath;
    int HardCurrencyAmount = 0;
    FIELDS(Record, Name, IconPath, HardCurrencyAmount)
};

// Hard currency for real money.
class ShopIapProduct final : public ModeProduct {
public:
    // The member bears the name of its type, so the type is written with its namespace.
    // Unqualified, the name would change its meaning inside the class, which C++ doesn't allow.
    TapToBuild::ShopIapData ShopIapData;
    FIELDS(ModeProduct, ShopIapData)

    void give() const override;
};

// Soft currency for hard currency.
struct ShopSoftCurrencyData : Record {
    // Name becomes the name of the cell's object and also goes into the payment's details, so
    // renaming a pack changes what analytics receives.
    std::string Name, IconPath;
    // SoftCurrencyAmount is the amount before coinsOf multiplies it for the player's latest board;
    // HardCurrencyAmount is the price and stays as it is. Both must be above 0.
    BigInteger SoftCurrencyAmount, HardCurrencyAmount;
    FIELDS(Record, Name, IconPath, SoftCurrencyAmount, HardCurrencyAmount)
};

// An expert chest in the store. A Price of 0 makes it the free one, which faults() accepts for the
// first option alone.
struct ShopExpertOptionData : Record {
    std::string LootId;
    int Price = 0;
    FIELDS(Record, LootId, Price)
};

// Amount is the number of tickets, Price what they cost in hard currency. Both defaults of 0 are
// faults, so the content has to set them.
struct ShopTicketData : Record {
    int Amount = 0, Price = 0;
    FIELDS(Record, Amount, Price)
};

// Only TicketAmount is checked to be positive; a HardCurrency of 0 passes.
struct ShopOneTimeTicketOfferData : Record {
    int TicketAmount = 0, HardCurrency = 0;
    FIELDS(Record, TicketAmount, HardCurrency)
};

struct ScriptableTapToBuildStoreConfig : Config, CheckedContent {
    std::string StoreAssetsFolderPath;  // stands before the name of an icon
    // Held by their general type, so they need not be a ShopIapProduct. Each must also stand once
    // in the list of Configs::Iap, or faults() reports it.
    std::shared_ptr<ScriptableIapItem> PermanentWorkerIAPProduct, FirstTimeTicketOfferIAPProduct,
        ThirtyDaysPackIAPProduct;
    // The order counts: a pack's place decides which cell template it gets, and packs beyond the
    // last template share that one. The same holds for SoftCurrencyShopOptions.
    std::vector<std::shared_ptr<ShopIapProduct>> IapShopOptions;
    std::vector<std::shared_ptr<ShopSoftCurrencyData>> SoftCurrencyShopOptions;
    std::vector<std::shared_ptr<ShopExpertOptionData>> ExpertShopOptions;  // the first is the free one
    ShopTicketData TicketShopOption;
    ShopOneTimeTicketOfferData OneTimeTicketShopOption;
    FIELDS(Config, StoreAssetsFolderPath, PermanentWorkerIAPProduct, FirstTimeTicketOfferIAPProduct,
           ThirtyDaysPackIAPProduct, IapShopOptions, SoftCurrencyShopOptions, ExpertShopOptions,
           TicketShopOption, OneTimeTicketShopOption)

    std::shared_ptr<Sprite> icon(const std::string& file) const;
    // Returns one text for each finding; an empty list means that the checks found nothing.
    std::vector<std::string> faults() const override;
};

// Says from which level and how often offers are made, and how the permanent worker moves and
// works.
struct ScriptableTapToBuildOfferConfig : Config, CheckedContent {
    int StoreOfferPopupUnlockLevel = 0;
    // The 0 is no usable default: faults() asks for a positive number, so the content has to set
    // one. The same goes for ThirtyDaysHardCurrencyPackRewardAmount.
    int StoreOfferPopupFrequency = 0;  // evolutions
    int ThirtyDaysHardCurrencyPackOfferUnlockLevel = 0;
    int ThirtyDaysHardCurrencyPackTotalOfferDays = 30;
    int ThirtyDaysHardCurrencyPackRewardAmount = 0;
    int PermanentWorkerUnlockLevel = 0;
    // Despite its name a duration: a larger number makes the worker slower. At 0.5 a way of 4
    // units takes 2 seconds.
    float PermanentWorkerMoveSpeed = 0;  // seconds a unit
    // Also a duration: 0.5 means two taps a second, 2 means one tap in two seconds. It must be
    // above 0.
    float PermanentWorkerTickSpeed = 1;  // seconds between taps
    Vector2Int PermanentWorkerHomeLocation;
    FIELDS(Config, StoreOfferPopupUnlockLevel, StoreOfferPopupFrequency,
           ThirtyDaysHardCurrencyPackOfferUnlockLevel, ThirtyDaysHardCurrencyPackTotalOfferDays,
           ThirtyDaysHardCurrencyPackRewardAmount, PermanentWorkerUnlockLevel, PermanentWorkerMoveSpeed,
           PermanentWorkerTickSpeed, PermanentWorkerHomeLocation)

    std::vector<std::string> faults() const override;
};

// The crates that a video opens.
struct SpawnChestsConfig : Record {
    // The first level at which premium crates are unlocked, that level included; the default of 0
    // unlocks them from level 0 on.
    int PremiumChestUnlockLevel = 0;
    // faults() demands a positive length of both ranges, so default ones have to be replaced by
    // the content.
    Interval InitialRangeToPremium, StandardRangeToPremium;  // presses of the spawn button
    int PremiumCrateDuration = 0;                            // seconds
    std::string Prefix;                                      // of their object ids
    FIELDS(Record, PremiumChestUnlockLevel, InitialRangeToPremium, StandardRangeToPremium,
           PremiumCrateDuration, Prefix)
};

// Durations are seconds, prices hard currency, frequencies evolutions.
struct ScriptableTapToBuildRewardedVideosConfig : Config, CheckedContent {
    // An index into SpawnChestsConfigs, counted from 0. One beyond the end takes the last entry,
    // so shortening the list silently moves such a version to another entry.
    int SpawnChestConfigVersion = 0;
    std::vector<SpawnChestsConfig> SpawnChestsConfigs;

    int RewardedVideoDailyLimitForHardCurrency = 0, RewardedVideoHardCurrencyAmount = 0;
    bool BoosterPurchaseByHardCurrencyEnabled = true;

    int IdleSpeedUpUnlockLevel = 0, IdleSpeedUpOfferFrequency = 0, IdleSpeedUpOfferInitialFrequency = 0;
    // A fraction strictly between 0 and 1.
    float IdleSpeedUpAmount = 0.5f;
    int IdleSpeedUpDuration = 0, IdlePurchasePrice = 0;

    int ActivateWorkersUnlockLevel = 0, ActivateWorkersDuration = 0, ActivateWorkersMaxDuration = 0;
    // The regular frequency must be positive, while faults() doesn't look at the initial one, so a
    // 0 passes there.
    int ActivateWorkerOfferFrequency = 0, ActivateWorkerOfferInitialFrequency = 0;
    float ActivateWorkersActionDuration = 1, ActivatedWorkerTimePerPoint = 0;
    int WorkersPurchasePrice = 0;
    bool FirstActivationFree = true;

    FIELDS(Config, SpawnChestConfigVersion, SpawnChestsConfigs, RewardedVideoDailyLimitForHardCurrency,
           RewardedVideoHardCurrencyAmount, BoosterPurchaseByHardCurrencyEnabled, IdleSpeedUpUnlockLevel,
           IdleSpeedUpOfferFrequency, IdleSpeedUpOfferInitialFrequency, IdleSpeedUpAmount,
           IdleSpeedUpDuration, IdlePurchasePrice, ActivateWorkersUnlockLevel, ActivateWorkersDuration,
           ActivateWorkersMaxDuration, ActivateWorkerOfferFrequency, ActivateWorkerOfferInitialFrequency,
           ActivateWorkersActionDuration, ActivatedWorkerTimePerPoint, WorkersPurchasePrice,
           FirstActivationFree)

    // Without any, one that is never unlocked.
    const SpawnChestsConfig& GetCurrentSpawnChestConfig() const;
    // With an unlock level of 12, level 11 gives false and level 12 true. If no crates are
    // configured, the fallback's unlock level keeps this false.
    bool ArePremiumChestsUnlocked(int level) const {
        return level >= GetCurrentSpawnChestConfig().PremiumChestUnlockLevel;
    }
    // The level itself counts: with a setting of 7, a player at level 7 has it.
    bool IsActivateWorkersUnlocked(int level) const { return level >= ActivateWorkersUnlockLevel; }
    std::vector<std::string> faults() const override;
};

}  // namespace TapToBuild

namespace Configs {
// These are inline, so the sources that include this header share one object of each instead of
// defining it again.
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildOfferConfig> TapToBuildOffer{};
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildRewardedVideosConfig> TapToBuildRewardedVideos{};
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildStoreConfig> TapToBuildStore{};
}  // namespace Configs
