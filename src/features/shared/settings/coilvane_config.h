// The settings of the puzzle and of the smaller features around it. Levels are numbered as the player sees
// them, from 1; times are seconds unless a name says otherwise.
#pragma once

#include "engine/core/curve.h"
#include "features/shared/skins/skin_data.h"
#include "framework/config/config_catalog.h"
#include "framework/config/guarded_config.h"
#include "monetization/iap_service.h"

// How snakes slide.
struct SnakeMovementConfig : Record {
    std::int32_t Speed = 30;        // units a second
    std::int32_t WiggleCount = 10;  // how often a snake that leaves swings from side to side, and how far
    float WiggleSpread = 1;
    FIELDS(Record, Speed, WiggleCount, WiggleSpread)
};

struct ScriptableCoilvaneConfig : Config, GuardedConfig {
    using Product = std::shared_ptr<ScriptableIapItem>;

    // Bonus levels are offered before the start level and then at every so many. When all were played they
    // come again, but for the sequential ones.
    bool BonusWithRewarded = false, BonusLevelsEnabled = true;
    std::int32_t BaseBonusLevelTime = 30, BonusLevelsRetryExtraSeconds = 15, BonusCurrencyPerSnake = 5;
    std::int32_t SequentialBonusLevels = 2, BonusStartLevel = 13, BonusLevelCadence = 10;

    // Boss levels, likewise
    bool BossLevelsEnabled = true, BossWithRewarded = false;
    std::int32_t BossStartLevel = 26, BossLevelCadence = 20, SequentialBossLevels = 2;
    bool OverrideBossLevelSetEnabled = false;
    std::int32_t OverrideBossLevelSet = 0;

    // The camera climbs by these steps until a level fits, and then a little further.
    float DynamicCameraStep = 1, DynamicCameraPadding = 36;

    // Challenges: from when, how often they are recommended, and what of them is for sale
    std::int32_t ChallengeEnableLevel = 20;
    bool ChallengePopupEnabled = true;
    std::int32_t ChallengePopupStart = 29, ChallengePopupCadence = 30;
    std::int32_t ChallengeLevelSetIndex = 0;
    bool ChallengeIAPEnabled = true, ChallengeIAPAll = true, ChallengeIAPButtonOnScreenTop = false;
    float ChallengeIAPTimerInDays = 1;
    std::int32_t ChallengeIAPInitialUnlockedLevels = 5, ChallengeIAPUnlockLevelsAmount = 10;

    // The multiplier that can be bought, and how long its offer stands
    bool IsCoinMultiplierEnabled = true;
    std::int32_t CoinMultiplierLevelOffer = 24, CoinMultiplierFactor = 2;
    Product CoinMultiplayerProduct;
    bool CanCoinMultiplierOfferExpire = true;
    float CoinMultiplierOfferTimeOut = 2, CoinMultiplierDuration = 0;  // days

    // The offer comes again, sooner to those who looked at it; a limit of −1 is none.
    bool IsCoinMultiplierOfferRecurrent = true;
    std::int32_t RecurrentOfferTimesLimit = 3;
    std::int32_t LevelsForRecurrentOfferForInterestedUsers = 25, LevelsForRecurrentOffer = 40;

    // Better numbers on the multiplier bar, offered to those who use it; at least four, and no more than
    // the bar has pieces.
    bool CoinMultiplierUpgradeEnabled = true;
    std::int32_t CoinMultiplierUpgradeMinLevel = 35, CoinMultiplierUpgradeInteractionsRequired = 5;
    bool CoinMultiplierUpgradeDiscounted = false;
    std::string CoinMultiplierUpgradedValues = "3,4,6,10";
    Product CoinMultiplayerUpgradeProduct, CoinMultiplayerUpgradeDiscountedProduct;

    // How the game feels
    ::SnakeMovementConfig SnakeMovementConfig;
    float TouchAreaSize = 2;  // how far beside a snake a finger may come down
    float HapticCoinAmplitude = 0.4f, HapticCoinFrequency = 0.6f;
    float SplashScreenFadeTime = 0.4f;
    float SnakeColliderDistance = 2, SnakeColliderSizeMultiplier = 1.5f;

    std::int32_t InitCurrency = 100;  // a new player's coins

    // The daily gift: from which start of the game, how many a day, and its coins
    bool DailyGiftEnabled = true;
    std::int32_t DailyGiftMinSession = 3, DailyGiftLimit = 1, DailyGiftMin = 50, DailyGiftMax = 150;

    std::shared_ptr<::SnakeSkinCatalog> SnakeSkinCatalog;
    std::shared_ptr<::AccessoryCatalog> AccessoryCatalog;
    std::shared_ptr<::EnvironmentsCatalog> EnvironmentsCatalog;

    std::string GameWrapperTargetSceneName = "Main";

    // Golden snakes: after so many won levels; so many others lie in the way of one
    bool GoldenSnakeEnabled = true;
    std::int32_t GoldenSnakeMinimumLevel = 10, DefaultGoldenSnakeHitCount = 2, GoldenSnakeCoins = 50;

    Product LifeProduct, NoAdsProduct;
    Product UnlockAllNormalChallenges, Unlock10NormalChallenges;
    Product UnlockAllHardChallenges, Unlock10HardChallenges;

    // The multiplier bar of the result popups. Switched off it stands still, yet is shown.
    bool InteractiveCoinMultiplierEnabled = true;
    std::int32_t InteractiveCoinMultiplierMinLevel = 7, InteractiveCoinMultiplierLevelInterval = 1;
    std::string InteractiveCoinMultiplierMultipliers = "2,3,4,5";
    float InteractiveCoinMultiplierMoveCycleDuration = 2;
    bool InteractiveCoinMultiplierChallengeBossEnabled = true;
    bool InteractiveCoinMultiplierChallengeBonusEnabled = true;
    float InteractiveCoinMultiplierAppearDelay = 0.6f;

    // The templates of what stands on a board
    std::string SnakePrefab = "Snake", TrapPrefab = "Trap", SpikeBallPrefab = "SpikeBall";
    std::string PropellerPrefab = "Propeller", TubePrefab = "Tube", SnakeLockPrefab = "SnakeLock";
    std::string BombPrefab = "Bomb", GemPrefab = "Gem", GluePrefab = "Glue";
    std::string CarnivorePrefab = "CarnivoreSnake", FrozenSnakePrefab = "FrozenSnake";

    // Which levels are played: another set than the usual one, for comparisons between players
    bool OverrideLevelSetEnabled = false;
    std::int32_t OverrideLevelSet = 0;

    // The coins for going on with a lost level, by what ended it
    std::int32_t TimeRevivePrice = 100, CaughtRevivePrice = 150, MovesRevivePrice = 100;

    // Moves and time, on the levels from this number to that one
    bool LevelMovesEnabled = true, LevelMovesEasyEnabled = false;
    std::int32_t LevelMovesMinimumLevel = 11, LevelMovesMaximumLevel = 100'000, LevelMovesToRecover = 5;
    bool LevelTimesEnabled = false;
    std::int32_t LevelTimesMinimumLevel = 11, LevelTimesMaximumLevel = 100'000;

    // The coins for a won level. A medium one pays what a normal one does, whatever stands here.
    std::int32_t NormalLevelReward = 25, MediumLevelReward = 25;
    std::int32_t HardLevelReward = 40, VeryHardLevelReward = 60;

    bool NoAdsBannerEnabled = true;
    std::int32_t NoAdsBannerUnlockLevel = 12;

    float SnakeHitFailDelay = 1;  // from a snake's death to the level's end
    std::string GoldSparklePrefab = "GoldSparkle";

    // The store's packs of coins, and the bend of their flight to the purse
    bool StoreEnabled = true;
    std::vector<Product> IapShopOptions;
    Curve ShopParticlesCurve = Curve::easeInOut();

    // The way into the building mode
    bool TapToBuildIdleEnabled = true, IsTapToBuildReminderEnabled = true;
    std::int32_t TapToBuildIdleUnlockLevel = 30;
    std::int32_t TapToBuildFirstReminder = 33, TapToBuildIdleReminderFrequency = 15;

    // The bar that fills towards the next skin
    bool NewItemBarEnabled = true;
    std::int32_t NewItemBarUnlockLevel = 4;
    bool NewItemBarHideWhenAllUnlock = true;

    bool SkipEnabled = true;
    std::string SkipPopupRef = "SkipLevelPopup";

    bool InteractableBannerEnabled = false;

    FIELDS(Config, BonusWithRewarded, BonusLevelsEnabled, BaseBonusLevelTime, BonusLevelsRetryExtraSeconds,
           BonusCurrencyPerSnake, SequentialBonusLevels, BonusStartLevel, BonusLevelCadence,
           BossLevelsEnabled, BossWithRewarded, BossStartLevel, BossLevelCadence, SequentialBossLevels,
           OverrideBossLevelSetEnabled, OverrideBossLevelSet, DynamicCameraStep, DynamicCameraPadding,
           ChallengeEnableLevel, ChallengePopupEnabled, ChallengePopupStart, ChallengePopupCadence,
           ChallengeLevelSetIndex, ChallengeIAPEnabled, ChallengeIAPAll, ChallengeIAPButtonOnScreenTop,
           ChallengeIAPTimerInDays, ChallengeIAPInitialUnlockedLevels, ChallengeIAPUnlockLevelsAmount,
           IsCoinMultiplierEnabled, CoinMultiplierLevelOffer, CoinMultiplierFactor, CoinMultiplayerProduct,
           CanCoinMultiplierOfferExpire, CoinMultiplierOfferTimeOut, CoinMultiplierDuration,
           IsCoinMultiplierOfferRecurrent, RecurrentOfferTimesLimit,
           LevelsForRecurrentOfferForInterestedUsers, LevelsForRecurrentOffer, CoinMultiplierUpgradeEnabled,
           CoinMultiplierUpgradeMinLevel, CoinMultiplierUpgradeInteractionsRequired,
           CoinMultiplierUpgradeDiscounted, CoinMultiplierUpgradedValues, CoinMultiplayerUpgradeProduct,
           CoinMultiplayerUpgradeDiscountedProduct, SnakeMovementConfig, TouchAreaSize, HapticCoinAmplitude,
           HapticCoinFrequency, SplashScreenFadeTime, SnakeColliderDistance, SnakeColliderSizeMultiplier,
           InitCurrency, DailyGiftEnabled, DailyGiftMinSession, DailyGiftLimit, DailyGiftMin, DailyGiftMax,
           SnakeSkinCatalog, AccessoryCatalog, EnvironmentsCatalog, GameWrapperTargetSceneName,
           GoldenSnakeEnabled, GoldenSnakeMinimumLevel, DefaultGoldenSnakeHitCount, GoldenSnakeCoins,
           LifeProduct, NoAdsProduct, UnlockAllNormalChallenges, Unlock10NormalChallenges,
           UnlockAllHardChallenges, Unlock10HardChallenges, InteractiveCoinMultiplierEnabled,
           InteractiveCoinMultiplierMinLevel, InteractiveCoinMultiplierLevelInterval,
           InteractiveCoinMultiplierMultipliers, InteractiveCoinMultiplierMoveCycleDuration,
           InteractiveCoinMultiplierChallengeBossEnabled, InteractiveCoinMultiplierChallengeBonusEnabled,
           InteractiveCoinMultiplierAppearDelay, SnakePrefab, TrapPrefab, SpikeBallPrefab, PropellerPrefab,
           TubePrefab, SnakeLockPrefab, BombPrefab, GemPrefab, GluePrefab, CarnivorePrefab, FrozenSnakePrefab,
           OverrideLevelSetEnabled, OverrideLevelSet, TimeRevivePrice, CaughtRevivePrice, MovesRevivePrice,
           LevelMovesEnabled, LevelMovesEasyEnabled, LevelMovesMinimumLevel, LevelMovesMaximumLevel,
           LevelMovesToRecover, LevelTimesEnabled, LevelTimesMinimumLevel, LevelTimesMaximumLevel,
           NormalLevelReward, MediumLevelReward, HardLevelReward, VeryHardLevelReward, NoAdsBannerEnabled,
           NoAdsBannerUnlockLevel, SnakeHitFailDelay, GoldSparklePrefab, StoreEnabled, IapShopOptions,
           ShopParticlesCurve, TapToBuildIdleEnabled, IsTapToBuildReminderEnabled, TapToBuildIdleUnlockLevel,
           TapToBuildFirstReminder, TapToBuildIdleReminderFrequency, NewItemBarEnabled, NewItemBarUnlockLevel,
           NewItemBarHideWhenAllUnlock, SkipEnabled, SkipPopupRef, InteractableBannerEnabled)

    const char* remote() const override {
        return "BonusWithRewarded, BonusLevelsEnabled, BaseBonusLevelTime, BonusLevelsRetryExtraSeconds, "
               "BonusCurrencyPerSnake, BonusStartLevel, BonusLevelCadence, BossWithRewarded, BossStartLevel, "
               "BossLevelCadence, OverrideBossLevelSetEnabled, OverrideBossLevelSet, DynamicCameraPadding, "
               "ChallengeEnableLevel, ChallengePopupEnabled, ChallengePopupStart, ChallengePopupCadence, "
               "ChallengeLevelSetIndex, ChallengeIAPEnabled, ChallengeIAPAll, ChallengeIAPButtonOnScreenTop, "
               "ChallengeIAPTimerInDays, ChallengeIAPInitialUnlockedLevels, ChallengeIAPUnlockLevelsAmount, "
               "IsCoinMultiplierEnabled, CoinMultiplierLevelOffer, CoinMultiplierFactor, "
               "CanCoinMultiplierOfferExpire, CoinMultiplierOfferTimeOut, CoinMultiplierDuration, "
               "IsCoinMultiplierOfferRecurrent, RecurrentOfferTimesLimit, "
               "LevelsForRecurrentOfferForInterestedUsers, LevelsForRecurrentOffer, "
               "CoinMultiplierUpgradeEnabled, CoinMultiplierUpgradeMinLevel, "
               "CoinMultiplierUpgradeInteractionsRequired, CoinMultiplierUpgradeDiscounted, "
               "CoinMultiplierUpgradedValues, InitCurrency, DailyGiftEnabled, DailyGiftMinSession, "
               "DailyGiftLimit, DailyGiftMin, DailyGiftMax, GoldenSnakeEnabled, GoldenSnakeMinimumLevel, "
               "DefaultGoldenSnakeHitCount, GoldenSnakeCoins, InteractiveCoinMultiplierEnabled, "
               "InteractiveCoinMultiplierMinLevel, InteractiveCoinMultiplierLevelInterval, "
               "InteractiveCoinMultiplierMultipliers, InteractiveCoinMultiplierMoveCycleDuration, "
               "InteractiveCoinMultiplierChallengeBossEnabled, "
               "InteractiveCoinMultiplierChallengeBonusEnabled, OverrideLevelSetEnabled, OverrideLevelSet, "
               "LevelMovesEnabled, LevelMovesEasyEnabled, LevelMovesMinimumLevel, LevelMovesMaximumLevel, "
               "LevelMovesToRecover, LevelTimesEnabled, NormalLevelReward, MediumLevelReward, "
               "HardLevelReward, VeryHardLevelReward, NoAdsBannerEnabled, NoAdsBannerUnlockLevel, "
               "StoreEnabled, TapToBuildIdleEnabled, IsTapToBuildReminderEnabled, TapToBuildIdleUnlockLevel, "
               "TapToBuildFirstReminder, TapToBuildIdleReminderFrequency, NewItemBarEnabled, "
               "NewItemBarUnlockLevel, NewItemBarHideWhenAllUnlock, SkipEnabled, InteractableBannerEnabled";
    }
    std::vector<std::string> faults() const override;
};

namespace Configs {
inline constexpr ConfigOf<ScriptableCoilvaneConfig> Coilvane{};
}
