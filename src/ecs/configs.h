// The configuration of each feature, by name:
//
//     const int lives = Configs::LevelLives().Lives();
//
// The objects belong to the configuration catalogue, which may replace them; so ask again instead of keeping
// them. The features' interfaces are only named here.
#pragma once

#include <functional>
#include <stdexcept>
#include <string_view>

#include "engine/fields.h"

// Gives typed access to configuration objects without including their interfaces. An accessor
// passes its interface type to `get`, which turns the type into a name, asks the shared source for
// the object and casts the untyped pointer back. Nothing is cached here, so a replaced object is
// found on the next call. The source has to be set before the first accessor is used; without it,
// or when it knows no such name, the accessor throws.
class Configs {
public:
    // Finds the object behind an interface, given the interface's name, and gives it as a pointer to exactly
    // that interface. The catalogue sets it when the game starts, a test for itself.
    using Source = std::function<void*(std::string_view interface)>;
    // Replaces the previous source for all accessors at once. References handed out earlier still
    // point to the objects of the old source, so whoever switches sources has to ask again.
    // Setting an empty function brings back the state in which accessors throw.
    static void source(Source source) { source_ = std::move(source); }

    // Advertisements
    static class IDynamicInterstitialConfig& DynamicInterstitial() {
        // The word `class` in the return type also declares the interface in the surrounding
        // namespace, which is why `get` can name it here without an include. A caller that uses
        // members of the result must include the interface's own header.
        return get<IDynamicInterstitialConfig>();
    }

    // The application
    static class IXpromoConfig& Xpromo() { return get<IXpromoConfig>(); }
    static class IDebugTimeConfig& DebugTime() { return get<IDebugTimeConfig>(); }
    static class IGameConfig& Game() { return get<IGameConfig>(); }
    static class ILightingConfig& Lighting() { return get<ILightingConfig>(); }
    static class IPhysicsConfig& Physics() { return get<IPhysicsConfig>(); }
    static class ISafeAreaConfig& SafeArea() { return get<ISafeAreaConfig>(); }
    static class IThemeConfig& Theme() { return get<IThemeConfig>(); }
    static class ICoilvaneServiceConfig& CoilvaneService() { return get<ICoilvaneServiceConfig>(); }

    // The interface
    static class ICoilvaneAdsConfig& CoilvaneAds() { return get<ICoilvaneAdsConfig>(); }
    static class IUiConfig& Ui() { return get<IUiConfig>(); }

    // The board
    static class IBombConfig& Bomb() { return get<IBombConfig>(); }
    static class IGemsConfig& Gems() { return get<IGemsConfig>(); }
    static class IGlueConfig& Glue() { return get<IGlueConfig>(); }
    static class IKeyLockConfig& KeyLock() { return get<IKeyLockConfig>(); }
    static class IPropellerConfig& Propeller() { return get<IPropellerConfig>(); }
    static class IPlexenObstaclesConfig& PlexenObstacles() { return get<IPlexenObstaclesConfig>(); }

    // Levels
    static class IBaseLevelsConfig& BaseLevels() { return get<IBaseLevelsConfig>(); }
    static class ICoilvaneConfig& Coilvane() { return get<ICoilvaneConfig>(); }
    static class ILevelConfig& Level() { return get<ILevelConfig>(); }
    static class ILevelLivesConfig& LevelLives() { return get<ILevelLivesConfig>(); }
    // This is a lookup of its own, apart from LevelLives above: the source is asked for
    // ILevelLivesCountConfig, so one of the two may be found while the other throws. The same
    // holds for other accessors with similar names, such as Plexen3D and Plexen3DLevels.
    static class ILevelLivesCountConfig& LevelLivesCount() { return get<ILevelLivesCountConfig>(); }
    static class ILevelMovesConfig& LevelMoves() { return get<ILevelMovesConfig>(); }
    static class ILevelTimesConfig& LevelTimes() { return get<ILevelTimesConfig>(); }

    // Coins and boosters
    static class IBoostersConfig& Boosters() { return get<IBoostersConfig>(); }
    static class ICoinConfig& Coin() { return get<ICoinConfig>(); }
    static class ICurrencyConfig& Currency() { return get<ICurrencyConfig>(); }
    static class ILevelCurrencyConfig& LevelCurrency() { return get<ILevelCurrencyConfig>(); }
    static class INotificationsConfig& Notifications() { return get<INotificationsConfig>(); }

    // Bonus, boss and 3D levels, the saga map
    static class IBonusLevelsConfig& BonusLevels() { return get<IBonusLevelsConfig>(); }
    static class IBossLevelsConfig& BossLevels() { return get<IBossLevelsConfig>(); }
    static class ISagaLevelsConfig& SagaLevels() { return get<ISagaLevelsConfig>(); }
    static class ISagaMapConfig& SagaMap() { return get<ISagaMapConfig>(); }
    static class IPlexen3DConfig& Plexen3D() { return get<IPlexen3DConfig>(); }
    static class IPlexen3DLevelsConfig& Plexen3DLevels() { return get<IPlexen3DLevelsConfig>(); }

    // Challenges
    static class IChallengeConfig& Challenge() { return get<IChallengeConfig>(); }
    static class IChallengeLevelsConfig& ChallengeLevels() { return get<IChallengeLevelsConfig>(); }

    // Skins and rewards
    static class ISkinConfig& Skin() { return get<ISkinConfig>(); }
    static class ICoilvaneRewardsConfig& CoilvaneRewards() { return get<ICoilvaneRewardsConfig>(); }
    static class ICoilvaneSkinsConfig& CoilvaneSkins() { return get<ICoilvaneSkinsConfig>(); }
    static class IWinStreakConfig& WinStreak() { return get<IWinStreakConfig>(); }

    // Adventure and calendar
    static class IAdventureModeConfig& AdventureMode() { return get<IAdventureModeConfig>(); }
    static class ICoilvaneMonthlyCalendarConfig& CoilvaneMonthlyCalendar() {
        return get<ICoilvaneMonthlyCalendarConfig>();
    }

    // Battle pass
    static class IEasterBattlePassConfig& EasterBattlePass() { return get<IEasterBattlePassConfig>(); }

    // League and daily race
    static class IDailyRaceConfig& DailyRace() { return get<IDailyRaceConfig>(); }
    static class ILeaderboardConfig& Leaderboard() { return get<ILeaderboardConfig>(); }
    static class IDozAzavConfig& DozAzav() { return get<IDozAzavConfig>(); }

    // Side games
    static class ICityBuildingConfig& CityBuilding() { return get<ICityBuildingConfig>(); }
    static class IGrabberConfig& Grabber() { return get<IGrabberConfig>(); }
    static class IGrabberLevelProgressionConfig& GrabberLevelProgression() {
        return get<IGrabberLevelProgressionConfig>();
    }

    // The building game
    static class ITapToBuildConfig& TapToBuild() { return get<ITapToBuildConfig>(); }
    static class ITapToBuildAdsConfig& TapToBuildAds() { return get<ITapToBuildAdsConfig>(); }
    static class ITapToBuildBalancingTestConfig& TapToBuildBalancingTest() {
        return get<ITapToBuildBalancingTestConfig>();
    }
    static class ITapToBuildBoardConfig& TapToBuildBoard() { return get<ITapToBuildBoardConfig>(); }
    static class ITapToBuildBoardImportConfig& TapToBuildBoardImport() {
        return get<ITapToBuildBoardImportConfig>();
    }
    static class ITapToBuildBoardObjectConfig& TapToBuildBoardObject() {
        return get<ITapToBuildBoardObjectConfig>();
    }
    static class ITapToBuildEffectsConfig& TapToBuildEffects() { return get<ITapToBuildEffectsConfig>(); }
    static class ITapToBuildEventsConfig& TapToBuildEvents() { return get<ITapToBuildEventsConfig>(); }
    // The accessor's name is shorter than its interface's. The lookup goes by the interface, so
    // the source is asked for ITapToBuildConfigImportConfig, and that is also the name in the
    // error.
    static class ITapToBuildConfigImportConfig& TapToBuildImport() {
        return get<ITapToBuildConfigImportConfig>();
    }
    static class ITapToBuildLootConfig& TapToBuildLoot() { return get<ITapToBuildLootConfig>(); }
    static class ITapToBuildWorldConfig& TapToBuildWorld() { return get<ITapToBuildWorldConfig>(); }

    // Its economy
    static class ITapToBuildExpertsConfig& TapToBuildExperts() { return get<ITapToBuildExpertsConfig>(); }
    static class ITapToBuildGenericBoostersConfig& TapToBuildGenericBoosters() {
        return get<ITapToBuildGenericBoostersConfig>();
    }
    static class ITapToBuildOfferConfig& TapToBuildOffer() { return get<ITapToBuildOfferConfig>(); }
    static class ITapToBuildOfflineEarningConfig& TapToBuildOfflineEarning() {
        return get<ITapToBuildOfflineEarningConfig>();
    }
    static class ITapToBuildRewardedVideosConfig& TapToBuildRewardedVideos() {
        return get<ITapToBuildRewardedVideosConfig>();
    }
    static class ITapToBuildStoreConfig& TapToBuildStore() { return get<ITapToBuildStoreConfig>(); }
    static class ITapToBuildUpgradesConfig& TapToBuildUpgrades() { return get<ITapToBuildUpgradesConfig>(); }

private:
    // T may be an incomplete type here, as the accessors merely declare it. The result is a plain
    // reference to the source's own object, not const, so what a caller changes through it is seen
    // by others who get the same object.
    template <class T>
    static T& get() {
        // An unset source is treated like an unknown name: both give null and end in the exception
        // below, instead of the `bad_function_call` that calling an empty function would throw.
        void* config = source_ ? source_(className<T>()) : nullptr;
        if (!config) throw std::runtime_error("There is no configuration " + std::string(className<T>()));
        // A cast from `void*` adjusts no address and checks no type. If the interface were a
        // second base, 8 bytes into the object, the source would have to return the object's
        // address plus 8; the address of the whole object would make virtual calls go wrong. So
        // the source must convert to the interface before it drops the type.
        return *static_cast<T*>(config);
    }

    // Being inline, this is one variable for the whole program though the header is included in
    // many places, and it needs no definition elsewhere. It starts out empty.
    inline static Source source_;
};
