// Every feature's settings by name: Configs::Coin->Enabled. Whoever reads one includes its record.
#pragma once

#include "framework/config/config_catalog.h"

namespace TapToBuild {
// These records live in a namespace, so they have to be declared here before Configs can name
// them: a qualified name such as ::TapToBuild::X can only refer to a type that is already
// declared. The global records need no such list, since they are declared where they are first
// named. A new record of this namespace needs its line here as well as its member below.
struct ScriptableTapToBuildConfig;
struct ScriptableTapToBuildAdsConfig;
struct ScriptableTapToBuildBalancingTestConfig;
struct ScriptableTapToBuildBoardConfig;
struct ScriptableTapToBuildBoardImportConfig;
struct ScriptableTapToBuildBoardObjectConfig;
struct ScriptableTapToBuildEffectsConfig;
struct ScriptableTapToBuildEventsConfig;
struct ScriptableTapToBuildConfigImportConfig;
struct ScriptableTapToBuildLootConfig;
struct ScriptableTapToBuildWorldConfig;
struct ScriptableTapToBuildExpertsConfig;
struct ScriptableTapToBuildGenericBoostersConfig;
struct ScriptableTapToBuildOfferConfig;
struct ScriptableTapToBuildOfflineEarningConfig;
struct ScriptableTapToBuildRewardedVideosConfig;
struct ScriptableTapToBuildStoreConfig;
struct ScriptableTapToBuildUpgradesConfig;
}  // namespace TapToBuild

// Holds one empty handle per settings record and no values of its own. Configs::Coin->Enabled
// calls ConfigOf::operator->, which asks ConfigCatalog::Get for the ScriptableCoinConfig in use,
// and that loads it on the first read. As each read asks again, a record put in by OverrideConfig
// is seen from the next read on. A reference taken through * doesn't follow such a change, so ask
// again rather than keep one.
struct Configs {
    // The framework
    static constexpr ConfigOf<struct ScriptableAppConfig> App{};
    // The word struct inside the angle brackets declares the record in the global namespace, not
    // inside Configs. An incomplete type is enough here, because ConfigOf stores nothing and its
    // operators are compiled only where they are used. There the record must be complete, since
    // Get casts from Config to it.
    static constexpr ConfigOf<struct ScriptableServiceConfig> Service{};
    static constexpr ConfigOf<struct ScriptableIapConfig> Iap{};
    static constexpr ConfigOf<struct ScriptableDynamicInterstitialConfig> DynamicInterstitial{};
    // The application and its interface
    static constexpr ConfigOf<struct ScriptableXpromoConfig> Xpromo{};
    static constexpr ConfigOf<struct ScriptableDebugTimeConfig> DebugTime{};
    // Prefab and Scriptable records are reached in the same way. featureOf drops either word, so
    // this one is "Game" to ConfigCatalog::find, and its server keys begin with "Game_" unless its
    // remote() gives others.
    static constexpr ConfigOf<struct PrefabGameConfig> Game{};
    static constexpr ConfigOf<struct PrefabLightingConfig> Lighting{};
    static constexpr ConfigOf<struct PrefabPhysicsConfig> Physics{};
    static constexpr ConfigOf<struct ScriptableSafeAreaConfig> SafeArea{};
    static constexpr ConfigOf<struct PrefabThemeConfig> Theme{};
    static constexpr ConfigOf<struct ScriptableCoilvaneServiceConfig> CoilvaneService{};
    static constexpr ConfigOf<struct ScriptableCoilvaneAdsConfig> CoilvaneAds{};
    static constexpr ConfigOf<struct PrefabUiConfig> Ui{};
    // The puzzle
    static constexpr ConfigOf<struct ScriptableBombConfig> Bomb{};
    static constexpr ConfigOf<struct ScriptableGemsConfig> Gems{};
    static constexpr ConfigOf<struct ScriptableGlueConfig> Glue{};
    static constexpr ConfigOf<struct ScriptableKeyLockConfig> KeyLock{};
    static constexpr ConfigOf<struct ScriptablePropellerConfig> Propeller{};
    static constexpr ConfigOf<struct ScriptablePlexenObstaclesConfig> PlexenObstacles{};
    static constexpr ConfigOf<struct ScriptableBaseLevelsConfig> BaseLevels{};
    static constexpr ConfigOf<struct ScriptableCoilvaneConfig> Coilvane{};
    static constexpr ConfigOf<struct PrefabLevelConfig> Level{};
    // find compares whole names, so "LevelLives" never reaches the LevelLivesCount record below.
    static constexpr ConfigOf<struct ScriptableLevelLivesConfig> LevelLives{};
    static constexpr ConfigOf<struct ScriptableLevelLivesCountConfig> LevelLivesCount{};
    static constexpr ConfigOf<struct ScriptableLevelMovesConfig> LevelMoves{};
    static constexpr ConfigOf<struct ScriptableLevelTimesConfig> LevelTimes{};
    // Coins, boosters, rewards
    static constexpr ConfigOf<struct ScriptableBoostersConfig> Boosters{};
    // The member's name matters only to the code that reads it. The class name does more: "Coin"
    // is cut from it for find, for the debug page and for default server keys like Coin_SkipPrice,
    // and the stored asset is looked up by the class name as well. Renaming the class therefore
    // changes all of these.
    static constexpr ConfigOf<struct ScriptableCoinConfig> Coin{};
    static constexpr ConfigOf<struct PrefabCurrencyConfig> Currency{};
    static constexpr ConfigOf<struct PrefabLevelCurrencyConfig> LevelCurrency{};
    static constexpr ConfigOf<struct ScriptableNotificationsConfig> Notifications{};
    // Special levels and the map
    static constexpr ConfigOf<struct ScriptableBonusLevelsConfig> BonusLevels{};
    static constexpr ConfigOf<struct ScriptableBossLevelsConfig> BossLevels{};
    static constexpr ConfigOf<struct ScriptableSagaLevelsConfig> SagaLevels{};
    static constexpr ConfigOf<struct ScriptableSagaMapConfig> SagaMap{};
    static constexpr ConfigOf<struct ScriptablePlexen3DConfig> Plexen3D{};
    static constexpr ConfigOf<struct ScriptablePlexen3DLevelsConfig> Plexen3DLevels{};
    // readSetting cuts a name like "Challenge_RechargeSeconds" at the first underscore to get the
    // feature, so a class name with an underscore in its feature couldn't be found that way.
    static constexpr ConfigOf<struct PrefabChallengeConfig> Challenge{};
    static constexpr ConfigOf<struct ScriptableChallengeLevelsConfig> ChallengeLevels{};
    // Skins, seasons, races
    static constexpr ConfigOf<struct PrefabSkinConfig> Skin{};
    static constexpr ConfigOf<struct ScriptableCoilvaneRewardsConfig> CoilvaneRewards{};
    static constexpr ConfigOf<struct ScriptableCoilvaneSkinsConfig> CoilvaneSkins{};
    static constexpr ConfigOf<struct ScriptableWinStreakConfig> WinStreak{};
    static constexpr ConfigOf<struct ScriptableAdventureModeConfig> AdventureMode{};
    static constexpr ConfigOf<struct ScriptableCoilvaneMonthlyCalendarConfig> CoilvaneMonthlyCalendar{};
    static constexpr ConfigOf<struct ScriptableEasterBattlePassConfig> EasterBattlePass{};
    static constexpr ConfigOf<struct ScriptableDailyRaceConfig> DailyRace{};
    static constexpr ConfigOf<struct ScriptableLeaderboardConfig> Leaderboard{};
    static constexpr ConfigOf<struct ScriptableDozAzavConfig> DozAzav{};
    static constexpr ConfigOf<struct ScriptableCityBuildingConfig> CityBuilding{};
    static constexpr ConfigOf<struct ScriptableGrabberConfig> Grabber{};
    static constexpr ConfigOf<struct ScriptableGrabberLevelProgressionConfig> GrabberLevelProgression{};
    // The building mode
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildConfig> TapToBuild{};
    // The leading :: starts the search in the global namespace, so it is plain that the namespace
    // is meant and not the member TapToBuild of this struct.
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildAdsConfig> TapToBuildAds{};
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildBalancingTestConfig>
        TapToBuildBalancingTest{};
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildBoardConfig> TapToBuildBoard{};
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildBoardImportConfig> TapToBuildBoardImport{};
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildBoardObjectConfig> TapToBuildBoardObject{};
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildEffectsConfig> TapToBuildEffects{};
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildEventsConfig> TapToBuildEvents{};
    // Here the member is shorter than the feature: ScriptableTapToBuildConfigImportConfig loses
    // only its first word and its last "Config", so texts and keys must say
    // "TapToBuildConfigImport".
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildConfigImportConfig> TapToBuildImport{};
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildLootConfig> TapToBuildLoot{};
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildWorldConfig> TapToBuildWorld{};
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildExpertsConfig> TapToBuildExperts{};
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildGenericBoostersConfig>
        TapToBuildGenericBoosters{};
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildOfferConfig> TapToBuildOffer{};
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildOfflineEarningConfig>
        TapToBuildOfflineEarning{};
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildRewardedVideosConfig>
        TapToBuildRewardedVideos{};
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildStoreConfig> TapToBuildStore{};
    // The order of the members has no effect on loading, because a record is loaded by its first
    // read and not when these constants are made.
    static constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildUpgradesConfig> TapToBuildUpgrades{};
};
