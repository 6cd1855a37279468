/*
 * Describes the start of the application as a table of loaders, each with the keys it must follow,
 * the keys that must wait for it, and its work. Both kinds of keys together make the order, so a
 * loader may also wait for one that only the other's row names, and the two must never close a
 * circle. State passes between steps through services, the configuration and one shared flag. The
 * splash screen's loader divides what the player waits for from the rest. The local backend adds
 * the loaders for stored progress and the store.
 */
#include "app/framework_loaders.h"

#include "app/loading_sequence.h"
#include "device/debug_console.h"
#include "device/vendor_call.h"
#include "engine/base/preferences.h"
#include "engine/platform/phone.h"
#include "engine/scene/delayed_call.h"
#include "engine/scene/scene_object.h"
#include "framework/config/build_info.h"
#include "framework/config/framework_configs.h"
#include "framework/loading/loader_names.h"
#include "framework/reports/tracking.h"
#include "framework/saving/key_migration.h"
#include "framework/saving/user_data.h"
#include "framework/saving/wallet.h"
#include "framework/services/app_rating_service.h"
#include "framework/services/locale_service.h"
#include "framework/services/notification_service.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/reachability_service.h"
#include "framework/services/sessions_service.h"
#include "framework/services/taptic_feedback_service.h"
#include "monetization/analytics_consent.h"
#include "monetization/attribution.h"
#include "monetization/iap_service.h"
#include "monetization/ltv_service.h"
#include "monetization/start.h"

// Counted in real time by the timer in start, for each vendor by itself.
static constexpr float VendorPatienceSeconds = 5;

// Whether a vendor's service comes up. One that says nothing doesn't hold up the start for long.
static Task<bool> start(Vendor vendor, Telemetry::Parameters parameters = {}) {
    // The vendor's callback and the timer hold copies of the same completion, so the wait below
    // ends with the vendor's word or, after 5 seconds, with "silence".
    const Completion<std::string> answer;
    callVendor(vendor, "start", std::move(parameters),
               [answer](const std::string& word) { answer.set(word); });
    callLater(nullptr, VendorPatienceSeconds, [answer] { answer.set("silence"); }).realTime();
    const std::string word = co_await answer;
    // Only "done" counts as success. Any other word, "silence" included, is logged with the
    // vendor's name and gives false; nothing is thrown, so the loader that waits here still ends.
    if (word != "done")
        logError("Loader", std::string(enumName(enumNames(vendor), int(vendor))) + ": " + word);
    co_return word == "done";
}

static void trackStep(Loader& loader) {
    // The fraction is cut off and not rounded: 1234.9 is reported as 1234.
    const auto duration = std::int64_t(loader.Duration());
    logDebug("Tracking", format("TrackLoadingStep, stepName: {0}, duration: {1}", loader.Name(), duration));
    track("loading_step", 1, {{"step_name", loader.Name()}, {"step_duration_msec", duration}});
}

// Steps that are still at work report themselves when they end, the present one among them.
static void trackSteps(const LoaderCollection& loaders) {
    for (const auto& loader : loaders.loaders()) {
        if (loader->Duration() > 0)
            trackStep(*loader);
        else
            loader->OnLoaderFinished += &trackStep;
    }
}

static void loadProgress() {
    // The old keys are moved first, because the wallet and the user data are read right afterwards
    // and would miss values still stored under their former names. Migrations and currency ids
    // both come from the configuration, so this must not run before ConfigLoader. finishLoading
    // comes last, when the wallet is filled.
    for (const KeyMigration& each : Configs::App->LocalMigrations) moveStoredValue(each.OldKey, each.NewKey);
    Wallet::Instance().LoadWallet(Configs::App->CurrencyIds);
    UserData::Instance().finishLoading();
}

// Only adds the loaders; their work runs later, when their turn comes. The work keeps references
// to progress and loaders, so both must live until the loading is over.
void addFrameworkLoaders(LoaderCollection& loaders, LoadingProgress& progress,
                         Ref<SceneObject> firstLoadingScreen) {
    const auto add = [&](LoaderKey key, const char* name, Loader::Keys after, Loader::Keys before,
                         auto work) {
        loaders.Add(makeLoader(key, name, std::move(after), std::move(before), std::move(work)));
    };
    // Carries the result of firebase_async to initialize_analytics. It is shared because this
    // function may have returned by the time they run. It begins as false and has its final value
    // once FirebaseLoader is over, which is why the reader names that key.
    const auto isAnalyticsUp = std::make_shared<bool>();
    OskelnService& service = OskelnService::Instance();

    // The milestone of the start: what the player must wait for comes before, the rest after it.
    add(DisableSplashScreenLoader, "disable_splash_screen",
        {LtvServiceLoader, CreateIapServiceLoader, ShowAppOpenAdsLoader},
        {CheckNotificationsPermissionsLoader}, [&progress] { progress.LastStep(); });
    // Builds other than debug ones always fetch the remote values; a debug build does so only if
    // UseRemoteConfig is set. That switch is itself in the configuration, hence the wait for
    // ConfigLoader.
    add(RemoteConfigLoader, "remote_config_async", {InitOskelnLoader, ConfigLoader}, {}, [] {
        if (!Phone::isDebugBuild() || Configs::App->UseRemoteConfig) ConfigCatalog::UpdateRemoteConfigs();
    });
    // The main loop waits for this one.
    add(InitOskelnLoader, "init_oskeln", {}, {}, [] { BuildInfo::load().showInDebugConsole(); });
    add(FirebaseLoader, "firebase_async", {}, {}, [=]() -> Task<> {
        *isAnalyticsUp = co_await start(Vendor::Analytics);
        // Consent is applied only to a service that came up. After a failure the loader ends all
        // the same, and tracking starts with the flag still false.
        if (*isAnalyticsUp) applyAnalyticsConsent();
    });
    // Has no work and serves as a point in the order: loaders that need addressable assets name
    // it, and so stay behind whatever is put here.
    add(AddressablesLoader, "addressables_async", {}, {}, [] {});
    // The bare dereferences are made for their effect, and their results are dropped. Steps that
    // read the configuration must follow this one, by naming it or through another key such as
    // CreateTrackingLoader.
    add(ConfigLoader, "configs_addressables", {AddressablesLoader}, {}, [] {
        *Configs::App;
        *Configs::Service;
        *Configs::Iap;
    });
    add(LocaleServiceLoader, "locale_service_async", {InitOskelnLoader}, {},
        [] { return LocaleService::Instance().Load(); });
    add(CreateAdsLoader, "create_ads_async",
        {AddressablesLoader, InitFirstSessionLoader, ConfigLoader, InitAppInstallLoader, InitOskelnLoader,
         CreateTrackingLoader, IUILoader, IBackendUserDataLoader, RemoteConfigLoader},
        {}, &createAds);
    add(ShowAppOpenAdsLoader, "ShowAppOpenAds", {CreateAdsLoader, RemoteConfigLoader}, {}, &showAppOpenAds);
    // Waits for InitFirstSessionLoader because it reads IsFirstSession. It goes through the whole
    // collection as it is at that moment, so the loaders that features have added are reported
    // too.
    add(InitializeAnalyticsLoader, "initialize_analytics",
        {FirebaseLoader, InitFirstSessionLoader, CreateTrackingLoader, InitOskelnLoader}, {},
        [=, &loaders, &service] {
            startTracking(*isAnalyticsUp, service.IsFirstSession);
            trackSteps(loaders);
        });
    // Also waits for SetDefaultAdsDisabledStrategyLoader, which isn't in this list but names
    // InitAdsLoader among those that come after it.
    add(InitAdsLoader, "initialize_ads",
        {CreateAdsLoader, RemoteConfigLoader, CreateTrackingLoader, ShowAppOpenAdsLoader}, {}, &startAds);
    // The opening of the store waits for this loader, so the limit in start also bounds how long a
    // silent vendor can hold the store back.
    add(ZunderServicesLoader, "zunder_services_async", {}, {},
        [] { return start(Vendor::OnlineServices, {{"environment", "production"}}); });
    add(ZunderCrashReporterLoader, "zunder_crash_reporter", {}, {},
        [] { Telemetry::always(Vendor::CrashReports, "user_id", Phone::deviceId()); });
    add(LtvServiceLoader, "ltv_service", {CreateTrackingLoader, IBackendUserDataLoader}, {},
        [] { LtvService::Instance().TrackLtv(); });
    add(InitAppInstallLoader, "init_app_install", {InitOskelnLoader}, {}, &initAppInstall);
    // Without work, like AddressablesLoader. Because it follows ConfigLoader, whoever names it has
    // the configuration as well.
    add(CreateTrackingLoader, "create_tracking", {ConfigLoader}, {}, [] {});
    add(InitFirstSessionLoader, "init_first_session", {InitOskelnLoader}, {}, &initFirstSession);
    add(InitNotificationsLoader, "init_notifications", {InitOskelnLoader}, {},
        [] { NotificationService::Instance().Init(); });
    add(CreateIapServiceLoader, "create_iap_service",
        {ConfigLoader, CreateTrackingLoader, InitOskelnLoader, RemoteConfigLoader, IUILoader,
         ReachabilityLoader, AddressablesLoader},
        {}, &createIapService);
    // No work of its own: advertisements know by then whether the player has paid to be rid of them.
    add(SetDefaultAdsDisabledStrategyLoader, "set_default_ads_disabled_strategy",
        {CreateAdsLoader, IBackendUserDataLoader}, {InitAdsLoader, DisableSplashScreenLoader}, [] {});
    add(InitSessionServiceLoader, "init_session_service",
        {ConfigLoader, CreateTrackingLoader, InitOskelnLoader, InitNotificationsLoader,
         IBackendUserDataLoader},
        {}, [&service] { service.SessionsService = std::make_shared<SessionsService>(); });
    // The start doesn't wait for the player's answer.
    add(CheckNotificationsPermissionsLoader, "check_notifications_permissions_ui",
        {InitSessionServiceLoader, InitNotificationsLoader, CreateTrackingLoader, InitOskelnLoader}, {},
        [] { NotificationService::Instance().CheckPermission(); });
    // The service is initialized in any case, while the checking begins only if UseReachability is
    // set. The purchase service waits for this loader too, not only the splash screen.
    add(ReachabilityLoader, "reachability", {IUILoader, CreateTrackingLoader, InitOskelnLoader},
        {DisableSplashScreenLoader}, [] {
            ReachabilityService::Instance().Init();
            if (Configs::App->UseReachability) ReachabilityService::Instance().StartCheckingReachability();
        });
    add(AppRatingLoader, "app_rating", {IUILoader, CreateTrackingLoader, InitOskelnLoader}, {},
        [&service] { service.AppRating = std::make_shared<AppRatingService>(); });
    // Asking for the instance is the whole work: it exists from here on, and its first use in play
    // doesn't have to make it.
    add(TapticFeedbackLoader, "taptic_feedback", {}, {}, [] { TapticFeedbackService::Instance(); });
    add(AttributionServiceLoader, "attribution_service",
        {InitOskelnLoader, CreateTrackingLoader, CreateAdsLoader}, {},
        [] { AttributionService::Instance().Init(); });
    add(DestroyTempSplashScreenLoader, "destroy_temp_splash_screen_loader", {IUILoader}, {},
        [firstLoadingScreen] {
            // Asked when the loader runs and not when it is made, since the screen may be absent.
            // It waits for the interface, which then covers what this screen has hidden.
            if (firstLoadingScreen) firstLoadingScreen->destroyNow();
        });
}

// The first loader stands for the service that keeps the progress, the second for the progress being there.
std::vector<std::unique_ptr<Loader>> LocalBackendFeature::GetLoaders() {
    std::vector<std::unique_ptr<Loader>> loaders;
    // The running game keeps what it has read of the data until its next start.
    DebugConsole::option({"User data", "DeleteUserData", &Preferences::removeAll});
    loaders.push_back(makeLoader(CreateLocalBackendLoader, "create_local_backend", {InitOskelnLoader}, {},
                                 [] { UserData::Instance(); }));
    loaders.push_back(makeLoader(IBackendUserDataLoader, "local_backend_user_data_async",
                                 {InitOskelnLoader, CreateLocalBackendLoader, ConfigLoader}, {},
                                 &loadProgress));
    // The splash screen waits for the purchase service to be created but, by these keys, not for
    // the store to open, which may depend on an outside service.
    loaders.push_back(makeLoader(InitIapServiceLoader, "init_iap_service_async",
                                 {CreateIapServiceLoader, CreateAdsLoader, ZunderServicesLoader}, {},
                                 &openStore));
    return loaders;
}
