// The steps of the start, under the names by which they wait for each other.
#pragma once

#include "framework/loading/loader.h"

// Gives the steps of the start constant keys, so that loaders can name each other in their wait
// lists without including each other's code. Keys are equal when their texts are equal, so each
// text here must stay unique: LoaderCollection refuses a second loader with the same key. The
// views point at string literals, which live as long as the program, so keys can be copied freely.
// The order of the lines has no effect on the start, which follows from the wait lists. A key
// alone starts nothing; waiting for one that has no loader in the collection is logged and
// otherwise ignored.
inline constexpr LoaderKey DisableSplashScreenLoader{"DisableSplashScreenLoader"};
inline constexpr LoaderKey RemoteConfigLoader{"RemoteConfigLoader"};
inline constexpr LoaderKey InitOskelnLoader{"InitOskelnLoader"};
inline constexpr LoaderKey FirebaseLoader{"FirebaseLoader"};
inline constexpr LoaderKey AddressablesLoader{"AddressablesLoader"};
// In the example of loader.h this key is made with AddressablesLoader as its only previous one.
// Its wait list then holds that single key, and it starts in the turn in which the other's finish
// is heard, whether that one succeeded or failed.
inline constexpr LoaderKey ConfigLoader{"ConfigLoader"};
inline constexpr LoaderKey LocaleServiceLoader{"LocaleServiceLoader"};
inline constexpr LoaderKey CreateAdsLoader{"CreateAdsLoader"};
inline constexpr LoaderKey ShowAppOpenAdsLoader{"ShowAppOpenAdsLoader"};
inline constexpr LoaderKey InitializeAnalyticsLoader{"InitializeAnalyticsLoader"};
inline constexpr LoaderKey InitAdsLoader{"InitAdsLoader"};
inline constexpr LoaderKey ZunderServicesLoader{"ZunderServicesLoader"};
inline constexpr LoaderKey ZunderCrashReporterLoader{"ZunderCrashReporterLoader"};
inline constexpr LoaderKey LtvServiceLoader{"LtvServiceLoader"};
inline constexpr LoaderKey InitAppInstallLoader{"InitAppInstallLoader"};
inline constexpr LoaderKey CreateTrackingLoader{"CreateTrackingLoader"};
inline constexpr LoaderKey InitFirstSessionLoader{"InitFirstSessionLoader"};
inline constexpr LoaderKey InitNotificationsLoader{"InitNotificationsLoader"};
inline constexpr LoaderKey CreateIapServiceLoader{"CreateIapServiceLoader"};
inline constexpr LoaderKey SetDefaultAdsDisabledStrategyLoader{"SetDefaultAdsDisabledStrategyLoader"};
inline constexpr LoaderKey InitSessionServiceLoader{"InitSessionServiceLoader"};
inline constexpr LoaderKey CheckNotificationsPermissionsLoader{"CheckNotificationsPermissionsLoader"};
inline constexpr LoaderKey ReachabilityLoader{"ReachabilityLoader"};
inline constexpr LoaderKey AppRatingLoader{"AppRatingLoader"};
inline constexpr LoaderKey TapticFeedbackLoader{"TapticFeedbackLoader"};
inline constexpr LoaderKey AttributionServiceLoader{"AttributionServiceLoader"};
inline constexpr LoaderKey DestroyTempSplashScreenLoader{"DestroyTempSplashScreenLoader"};
inline constexpr LoaderKey CreateLocalBackendLoader{"CreateLocalBackendLoader"};
inline constexpr LoaderKey IBackendUserDataLoader{"IBackendUserDataLoader"};
inline constexpr LoaderKey InitIapServiceLoader{"InitIapServiceLoader"};
inline constexpr LoaderKey GameSwitcherLoader{"GameSwitcherLoader"};
inline constexpr LoaderKey InitAudioLoader{"InitAudioLoader"};
inline constexpr LoaderKey PreWarmLoader{"PreWarmLoader"};
inline constexpr LoaderKey SafeAreaLoader{"SafeAreaLoader"};
inline constexpr LoaderKey InitLocalizationLoader{"InitLocalizationLoader"};
inline constexpr LoaderKey InitThemesLoader{"InitThemesLoader"};
inline constexpr LoaderKey SetBannerBackgroundLoader{"SetBannerBackgroundLoader"};
inline constexpr LoaderKey AddressableAssetsCatalogLoader{"AddressableAssetsCatalogLoader"};
inline constexpr LoaderKey CreateAppSystemsLoader{"CreateAppSystemsLoader"};
inline constexpr LoaderKey InitAppSystemsLoader{"InitAppSystemsLoader"};
inline constexpr LoaderKey IUILoader{"IUILoader"};
