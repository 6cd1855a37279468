// The building mode's main settings: Configs::TapToBuild. The balancing version picks the variant in force.
#pragma once

#include "engine/graphics/sprite.h"
#include "engine/scene/checked_content.h"
#include "engine/sound/sound.h"
#include "framework/config/config_catalog.h"
#include "taptobuild/shell/kinds.h"

namespace TapToBuild {

// Both ends belong to it.
struct Interval : Record {
    // The default isn't empty: it contains the one value 0.
    std::int32_t Min = 0, Max = 0;
    FIELDS(Record, Min, Max)

    Interval() = default;
    Interval(std::int32_t min, std::int32_t max) : Min(min), Max(max) {}
    // With Min above Max no value belongs to it.
    bool Contains(int value) const { return Min <= value && value <= Max; }
    // From 3 to 5 there are 3 values: 5 - 3 + 1. The default interval has length 1.
    int Length() const { return Max - Min + 1; }
    int Random() const;
};

struct CurrencyConfig : Record {
    TapToBuildCurrencyType Type = TapToBuildCurrencyType::SoftCurrency;
    std::string Key;  // under which the balance is stored
    // The setting is a 32-bit number, though the balance itself may grow beyond that.
    std::int32_t StartingAmount = 0;
    std::shared_ptr<Sprite> Icon;
    std::shared_ptr<SoundAsset> GainAudio, SpendAudio;
    std::string SpendTextRes;  // the effect that rises from the spawn button
    FIELDS(Record, Type, Key, StartingAmount, Icon, GainAudio, SpendAudio, SpendTextRes)
};

struct SpawnDupesConfig : Record {
    std::int32_t Limit = 2;
    float Chance = 0.5f;
    std::int32_t Duration = 90;  // seconds
    FIELDS(Record, Limit, Chance, Duration)
};

struct SpawnIapCratesConfig : Record {
    // No level gets past this default. IapCrates() returns such a plain config when its list is
    // empty, so content without variants keeps the crates locked for practically every player.
    std::int32_t UnlockLevel = std::numeric_limits<std::int32_t>::max();
    Interval InitialInterval, StandardInterval;  // taps until the next one
    std::int32_t Duration = 0;                   // seconds
    std::int32_t Cost = 0;                       // hard currency
    std::string Prefix;
    std::vector<std::string> TypesThatDoNotSpawnIapCrates;
    FIELDS(Record, UnlockLevel, InitialInterval, StandardInterval, Duration, Cost, Prefix,
           TypesThatDoNotSpawnIapCrates)
};

struct TradeItemLevelConfig : Record {
    std::int32_t Level = 0, XpReward = 0, PtReward = 0;
    FIELDS(Record, Level, XpReward, PtReward)
};

struct TutorialStateDefinition : Record, CheckedContent {
    // State is a single bit, while Input is a mask that may join several actions with |. The
    // default None lets no action through, so a definition has to name whatever the player may do
    // in that state.
    TutorialState State = TutorialState::Button;
    InputState Input = InputState::None;
    std::string PathToView;
    FIELDS(Record, State, Input, PathToView)

    std::vector<std::string> faults() const override;
};

struct TutorialPopupDefinition : Record, CheckedContent {
    std::string Key;       // stored once it was shown
    std::string BoardKey;  // on which board
    std::string PathToView;
    FIELDS(Record, Key, BoardKey, PathToView)

    std::vector<std::string> faults() const override;
};

// The balancing version may put another object of this type in force when a visit begins, so read
// the settings through Configs::TapToBuild when they are needed rather than keep a pointer from an
// earlier visit. The values given here are the defaults for a config that sets nothing else.
struct ScriptableTapToBuildConfig : Config {
    std::int32_t DisplayedLockedAreaLevels = 2;
    std::int32_t DiscoveryMenuUnlockLevel = 0, ShopMenuUnlockLevel = 0, ObjectDeletionUnlockLevel = 0;
    std::int32_t MinRequiredEmptyTileAmountForCrateSpawn = 0;
    std::int32_t EvolutionToHouseReward = 0;
    // By default four hours, 14400 seconds, and ten minutes.
    std::int32_t CampCollectDurationSeconds = 4 * 3600, CampCollectCooldownSeconds = 600;
    std::int32_t SoftCurrencyPerSpawn = 10;
    // Stamina
    std::int32_t SecondsPerStamina = 600, StaminaPerVideo = 0, StaminaPerSpawn = 1;
    std::int32_t StaminaHardCurrencyCost = 0, MaxStaminaAmount = 0;
    // Tickets
    bool TicketFeatureEnabled = false;
    std::int32_t TicketFeatureUnlockLevel = 0, InitialOfferTicketAmount = 0;
    std::int32_t OneTimeOfferUnlockLevel = 0, FirstTimeOfferUnlockLevel = 0;

    std::vector<CurrencyConfig> Currencies;
    // An index into DupeConfigs, counted from 0. With three entries, 2 picks the last one, and 3
    // or -1 picks the first. It is separate from the balancing version, which has already picked
    // this whole config.
    std::int32_t DupeConfigVersion = 0;
    std::vector<SpawnDupesConfig> DupeConfigs;
    float ElevationFactorForTiles = 1;
    // Works on IapCrateConfigs in the same way, independently of DupeConfigVersion.
    std::int32_t IapCratesConfigVersion = 0;
    std::vector<SpawnIapCratesConfig> IapCrateConfigs;
    std::int32_t IdleUpgradeHcReward = 0;
    bool NoAdsOfferEnabled = false;
    std::int32_t RatePopupLevelStart = 0, RatePopupLevelInterval = 0;
    // With 100 and 250, GetXpRequiredToLevelUp gives 100 for level 1 and 250 for level 2. The
    // place in the list is the level, so an entry put in the middle shifts all levels after it.
    std::vector<std::int32_t> LevelXpThresholds;  // to leave level 1, 2, 3 and so on
    std::vector<TradeItemLevelConfig> TradeItemLevels;
    std::int32_t BaseTradeXpReward = 0, BaseTradePtReward = 0;
    std::vector<TutorialStateDefinition> TutorialStateDefinitions;
    std::vector<TutorialPopupDefinition> TutorialPopups;

    // Names every field above; a new setting has to be added in both places.
    FIELDS(Config, DisplayedLockedAreaLevels, DiscoveryMenuUnlockLevel, ShopMenuUnlockLevel,
           ObjectDeletionUnlockLevel, MinRequiredEmptyTileAmountForCrateSpawn, EvolutionToHouseReward,
           CampCollectDurationSeconds, CampCollectCooldownSeconds, SoftCurrencyPerSpawn, SecondsPerStamina,
           StaminaPerVideo, StaminaPerSpawn, StaminaHardCurrencyCost, MaxStaminaAmount, TicketFeatureEnabled,
           TicketFeatureUnlockLevel, InitialOfferTicketAmount, OneTimeOfferUnlockLevel,
           FirstTimeOfferUnlockLevel, Currencies, DupeConfigVersion, DupeConfigs, ElevationFactorForTiles,
           IapCratesConfigVersion, IapCrateConfigs, IdleUpgradeHcReward, NoAdsOfferEnabled,
           RatePopupLevelStart, RatePopupLevelInterval, LevelXpThresholds, TradeItemLevels, BaseTradeXpReward,
           BaseTradePtReward, TutorialStateDefinitions, TutorialPopups)

    // A version outside its list means the first.
    const SpawnDupesConfig& Dupes() const;
    // The reference leads into this config's own list, or to a shared default if the list is
    // empty. Don't keep it beyond the life of the config.
    const SpawnIapCratesConfig& IapCrates() const;
    int GetXpRequiredToLevelUp(int level) const;
    // If there are no thresholds, level 1 is already the last.
    bool IsMaxLevel(int level) const { return level >= int(LevelXpThresholds.size()); }
};

}  // namespace TapToBuild

namespace Configs {
// The object has the same name as the mode's namespace, so code inside Configs needs the leading
// :: to reach the type.
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildConfig> TapToBuild{};
}
