// What describes a season: its times and switches, its levels with their rewards, and its theme.
#pragma once

#include "engine/graphics/material.h"
#include "engine/scene/checked_content.h"
#include "features/meta/battle_pass/battle_pass_products.h"
#include "features/meta/battle_pass/reward_plugins.h"
#include "framework/config/config_catalog.h"

// The stem of a pass's stored keys and reports. Settings and entry button name one and the same asset.
struct BattlePassIdReference final : DataAsset {
    // EventId() gives this out by reference, so the asset must outlive that use.
    std::string Value;
    FIELDS(DataAsset, Value)
};

struct BattlePassInstanceLevelConfiguration final : Record {
    // The season's faults() reports a cost below 1.
    std::int32_t LevelUpCost = 1;  // tokens
    // Both go through the same check in faults(), a null one too: the installer's reward kinds
    // decide about it.
    std::shared_ptr<IBattlePassRewardConfiguration> Free, Premium;
    FIELDS(Record, LevelUpCost, Free, Premium)
};

struct BattlePassSettingsConfiguration final : Record {
    std::shared_ptr<BattlePassIdReference> EventId;
    // The order counts, as a level is known by its place in this list.
    std::vector<BattlePassInstanceLevelConfiguration> Levels;
    FIELDS(Record, EventId, Levels)
};

struct BattlePassNotifications final : Record {
    std::string TrackingID;
    // Must differ from the others in NotificationsList, or the theme's faults() reports it.
    std::int32_t ID = 0;
    std::string TitleKey, BodyKey;
    float DeliveryTimeInHours = 0;  // after the start, or before the end
    // Decides how the delivery time is read: 6 hours run from the start when false, and back from
    // the end when true.
    bool TimeIsCalculatedBySubtractingToTheEndDate = false;
    bool IsRelatedToTheLastChance = false;    // the end is that of the last chance then
    float CancelIfPlayerOpensAppInHours = 0;  // after the start; 0: never
    bool CancelIfPlayerPurchasesInApp = false;
    FIELDS(Record, TrackingID, ID, TitleKey, BodyKey, DeliveryTimeInHours,
           TimeIsCalculatedBySubtractingToTheEndDate, IsRelatedToTheLastChance, CancelIfPlayerOpensAppInHours,
           CancelIfPlayerPurchasesInApp)
};

struct RewardStateDisplayConfig final : Record {
    Color IconColor;
    std::shared_ptr<Material> IconMaterial;
    // Icons keep their own size by default; a scale of zero would make them vanish.
    Vector3 IconScale = One;
    Color BackgroundColor;
    FIELDS(Record, IconColor, IconMaterial, IconScale, BackgroundColor)
};

// One look for each state that GetDisplayStateConfig knows. A further state needs a member here
// and a case there, or asking for it throws.
struct RewardDisplayConfig final : Record {
    RewardStateDisplayConfig Locked, Claimable, Claimed;
    FIELDS(Record, Locked, Claimable, Claimed)
    const RewardStateDisplayConfig& GetDisplayStateConfig(RewardState state) const;
};

struct RewardLevelStateDisplayConfig final : Record {
    // A dark grey: 0x2C is 44 of 255 in each channel.
    Color TextColor = Color::hex(0x2C2C2C);
    FIELDS(Record, TextColor)
};

// A level has only two looks; being claimable or claimed is a matter of its rewards.
struct RewardLevelDisplayConfig final : Record {
    RewardLevelStateDisplayConfig Locked, Unlocked;
    FIELDS(Record, Locked, Unlocked)
};

// How a season looks and what it sells, apart from its times and levels. Its faults() checks the
// template names, the two current products and the reminders' ids, but not the text keys, the
// sprite or the colours.
struct BattlePassThemeConfiguration final : DataAsset, CheckedContent {
    // Names of templates
    std::string IntroPopup = "BattlePassIntroPopup", MainScreenPopup = "BattlePassMainScreen",
                OfferPopup = "BattlePassOfferPopup", TokensBoosterPopup = "BattlePassTokensBoosterPopup",
                IapSuccessPopup = "BattlePassIapSuccessPopup", RewardCellsView = "BattlePassUiViewCell";
    std::string EarnMoreTokensKey = "BattlePass.Notifications.EarnMoreTokens",
                AlreadyClaimedKey = "BattlePass.Notifications.AlreadyClaimed";
    std::vector<BattlePassNotifications> NotificationsList;
    std::shared_ptr<Sprite> ThemeCurrencySprite;
    // Must be set, and its id must be found among the store's items; the same goes for
    // TokensBoosterIapProduct.
    std::shared_ptr<BattlePassGetAllRewardsIapProduct> GetAllRewardsIapProduct;
    // Their ids still count in HasGetAllRewardsIapProductId. Empty entries are passed over, and
    // faults() doesn't look for these in the store.
    std::vector<std::shared_ptr<BattlePassGetAllRewardsIapProduct>> PreviousGetAllRewardsIapProducts;
    std::shared_ptr<BattlePassTokensBoosterIapProduct> TokensBoosterIapProduct;
    bool ShowIntroPopupOnFirstActive = true;
    Color TokensLevelProgressColor;
    RewardDisplayConfig FreeRewardDisplay, PremiumRewardDisplay;
    RewardLevelDisplayConfig RewardLevelDisplay;
    FIELDS(DataAsset, IntroPopup, MainScreenPopup, OfferPopup, TokensBoosterPopup, IapSuccessPopup,
           RewardCellsView, EarnMoreTokensKey, AlreadyClaimedKey, NotificationsList, ThemeCurrencySprite,
           GetAllRewardsIapProduct, PreviousGetAllRewardsIapProducts, TokensBoosterIapProduct,
           ShowIntroPopupOnFirstActive, TokensLevelProgressColor, FreeRewardDisplay, PremiumRewardDisplay,
           RewardLevelDisplay)

    bool HasGetAllRewardsIapProductId(const std::string& id) const;
    bool hasTokensBoosterIapProductId(const std::string& id) const;
    std::vector<std::string> faults() const override;
};

// What seasons have in common; a season derives from it. The plain fields can hold values out of
// range, so read the duration and the multiplier through seasonSeconds() and boosterMultiplier(),
// and judge the dates through mayStartAt(). isComplete() must hold before EventId() or the
// installer is used.
class IBattlePassConfig : public Config, public CheckedContent {
public:
    static constexpr std::int32_t Day = 24 * 3600, Week = 7 * Day;

    bool BattlePassEnabled = false;
    std::int32_t InitialBattlePassLevel = 0;
    // The duration is in seconds but the countdown in minutes, so 60 means one hour.
    std::int32_t DurationSeconds = Week, CountdownMinutesTillUrgency = 60;
    bool LastChanceEnabled = true;
    std::int32_t LastChanceDurationSeconds = Day;
    bool TokensBoosterEnabled = true;
    std::int32_t TokensBoosterMultiplier = 2, TokensBoosterDurationSeconds = Day;
    // A season starts only between these two midnights, in universal time and written "MM/dd/yyyy".
    bool HasLimitedDateRange = false;
    // Neither is read by the date checks while HasLimitedDateRange is false, so they may stay
    // empty then.
    std::string StartDate, EndDate;
    bool NotificationsEnabled = true, TutorialEnabled = true;
    bool StartOnCompletedLevels = true;
    std::int32_t BattlePassStartLevel = 1, BattlePassIntroPopupShowLevelOffset = 0;

    std::shared_ptr<BattlePassThemeConfiguration> Theme;
    BattlePassSettingsConfiguration Settings;
    std::shared_ptr<BattlePassInstaller> Installer;

    // Each kind of level has a switch here and an amount below. By default only the first pair is
    // on with an amount above 0; turning on another switch alone leaves its amount at 0.
    bool ReceiveTokensFromLevelComplete = true, ReceiveTokensFromAdventureLevelComplete = false,
         ReceiveTokensFromBonusLevelComplete = false, ReceiveTokensFromPlexen3DLevelComplete = false,
         ReceiveTokensFromBossLevelComplete = false;
    std::int32_t TokenFromLevelComplete = 1, TokenFromAdventureLevelComplete = 0,
                 TokenFromBonusLevelComplete = 0, TokenFromPlexen3DLevelComplete = 0,
                 TokenFromBossLevelComplete = 0;

    FIELDS(Config, BattlePassEnabled, InitialBattlePassLevel, DurationSeconds, CountdownMinutesTillUrgency,
           LastChanceEnabled, LastChanceDurationSeconds, TokensBoosterEnabled, TokensBoosterMultiplier,
           TokensBoosterDurationSeconds, HasLimitedDateRange, StartDate, EndDate, NotificationsEnabled,
           TutorialEnabled, StartOnCompletedLevels, BattlePassStartLevel, BattlePassIntroPopupShowLevelOffset,
           Theme, Settings, Installer, ReceiveTokensFromLevelComplete, TokenFromLevelComplete,
           ReceiveTokensFromAdventureLevelComplete, TokenFromAdventureLevelComplete,
           ReceiveTokensFromBonusLevelComplete, TokenFromBonusLevelComplete,
           ReceiveTokensFromPlexen3DLevelComplete, TokenFromPlexen3DLevelComplete,
           ReceiveTokensFromBossLevelComplete, TokenFromBossLevelComplete)

    const std::string& EventId() const { return Settings.EventId->Value; }
    std::int32_t levelCount() const { return std::int32_t(Settings.Levels.size()); }
    // Counts from 0. at() throws for a level past the end, and for a negative one too, since -1
    // turns into a huge unsigned index.
    std::int32_t costOf(std::int32_t level) const {
        return Settings.Levels.at(std::size_t(level)).LevelUpCost;
    }
    // Zero or less falls back to a week, so that a season always has some length: 0 gives 604,800.
    std::int32_t seasonSeconds() const { return DurationSeconds > 0 ? DurationSeconds : Week; }
    // At least 1, so that multiplying by it can't lessen the tokens: 0 and -3 both count as 1.
    std::int32_t boosterMultiplier() const { return std::max(TokensBoosterMultiplier, 1); }
    // Says nothing of levels or dates; faults() looks at those once this holds.
    bool isComplete() const { return Theme && Installer && Settings.EventId; }
    bool mayStartAt(DateTime universal) const;  // dates that make no sense are logged and say no
    std::vector<std::string> faults() const override;
};

// Adds no settings of its own. The dates are on its remote list, and mayStartAt() parses them anew
// at each call, so it judges the values of the moment.
struct ScriptableEasterBattlePassConfig final : IBattlePassConfig {
    FIELDS(IBattlePassConfig)
    const char* remote() const override { return "BattlePassEnabled, StartDate, EndDate, DurationSeconds"; }
};

namespace Configs {
// Being inline, this is one and the same object in all files that include the header.
inline constexpr ConfigOf<ScriptableEasterBattlePassConfig> EasterBattlePass{};
}
