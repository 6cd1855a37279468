// The framework's own settings.
#pragma once

#include <string>
#include <vector>

#include "framework/config/config_catalog.h"

// A stored value whose key has changed its name.
struct KeyMigration : Record {
    std::string OldKey, NewKey;
    FIELDS(Record, OldKey, NewKey)
};

struct ScriptableAppConfig : Config {
    // Advertisements
    std::int32_t FirstAdFreeSeconds = 120;  // before the first interstitial
    std::int32_t AdFreeSeconds = 60;        // between two of them
    std::int32_t AdFreeSkips = 5;
    // The application
    std::int32_t TargetFrameRate = 60;
    bool EnableInstagramButton = false;
    std::vector<std::string> CurrencyIds = {"GC"};
    std::vector<KeyMigration> LocalMigrations;  // run before the player's progress is read
    bool UseRemoteConfig = true;                // in debug builds; others always do
    std::string MinimumAppVersion, LatestAppVersion;
    // The network
    std::string ReachabilityHost;
    bool UseReachability = false;
    std::string RegionHost;  // tells in which country the player is
    float ReachabilityOnlineInterval = 30, ReachabilityOfflineInterval = 5;  // seconds
    bool ReachabilityShowOfflinePopup = false;
    bool TapticFeedbackEnabledByDefault = true;
    // For the tools that pack and watch the game.
    std::string AppId;
    std::vector<std::string> AssociatedDomains;
    std::string LoggingHost;
    std::int32_t LoggingPort = 0, ConversionValueTimeWindow = 0;
    FIELDS(Config, FirstAdFreeSeconds, AdFreeSeconds, AdFreeSkips, TargetFrameRate, EnableInstagramButton,
           CurrencyIds, LocalMigrations, UseRemoteConfig, MinimumAppVersion, LatestAppVersion,
           ReachabilityHost, UseReachability, RegionHost, ReachabilityOnlineInterval,
           ReachabilityOfflineInterval, ReachabilityShowOfflinePopup, TapticFeedbackEnabledByDefault, AppId,
           AssociatedDomains, LoggingHost, LoggingPort, ConversionValueTimeWindow)

    const char* remote() const override {
        return "FirstAdFreeSeconds = oskeln_ads_first_interstitial_delay,"
               "AdFreeSeconds = oskeln_ads_interstitial_display_interval,"
               "AdFreeSkips = AdFreeSkips,"
               "MinimumAppVersion = MinimumAppVersion,"
               "LatestAppVersion = LatestAppVersion";
    }
};

enum class BannerPosition : std::int32_t { Top, Bottom };
inline const char* enumNames(BannerPosition) { return "Top, Bottom"; }

struct ScriptableServiceConfig : Config {
    // Tokens of the attribution service; an empty one reports nothing.
    std::string AdjustAppToken, AdjustPurchase, AdjustPurchaseFailed, AdjustNotificationPermission,
        AdjustAdClicked, AdjustLevelComplete, AdjustNotificationOpen, AdjustDeeplinkOpen,
        AdjustConversionValue;
    float ValidationTimeOut = 10;  // seconds
    std::string IosAppId;
    float IapStoreCommission = 0.3f;
    ::BannerPosition BannerPosition = ::BannerPosition::Bottom;
    // Advertisements on returning to the game
    std::string AndroidAppOpenAdUnitId = "app_open", IosAppOpenAdUnitId;
    bool AppOpenAdsEnabled = true;
    std::int32_t AppOpenAdsInitialAdFreeSeconds = 300, AppOpenAdsMinAppPauseSeconds = 30;
    bool AppOpenAdsSplashWarningDisplayed = false;
    float AppOpenMaxAdLoadingWaitTime = 2;  // seconds; 0: none at the start
    FIELDS(Config, AdjustAppToken, AdjustPurchase, AdjustPurchaseFailed, AdjustNotificationPermission,
           AdjustAdClicked, AdjustLevelComplete, AdjustNotificationOpen, AdjustDeeplinkOpen,
           AdjustConversionValue, ValidationTimeOut, IosAppId, IapStoreCommission, BannerPosition,
           AndroidAppOpenAdUnitId, IosAppOpenAdUnitId, AppOpenAdsEnabled, AppOpenAdsInitialAdFreeSeconds,
           AppOpenAdsMinAppPauseSeconds, AppOpenAdsSplashWarningDisplayed, AppOpenMaxAdLoadingWaitTime)

    const char* remote() const override {
        return "IapStoreCommission, AppOpenAdsEnabled, AppOpenAdsInitialAdFreeSeconds, "
               "AppOpenAdsMinAppPauseSeconds,"
               "AppOpenAdsSplashWarningDisplayed, AppOpenMaxAdLoadingWaitTime";
    }
};

namespace Configs {
inline constexpr ConfigOf<ScriptableAppConfig> App{};
inline constexpr ConfigOf<ScriptableServiceConfig> Service{};
}  // namespace Configs
