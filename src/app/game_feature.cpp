/*
 * Gives the start the loaders of the game itself: sound, texts, theme, safe area, app systems and
 * finally the games. The app systems are created early and initialized later, when configuration
 * and theme are there. Most of what the first screens need names DisableSplashScreenLoader as its
 * successor, while the switcher waits for that same loader and so begins the games behind it. The
 * loaders share one Contexts instance, through which the systems reach the switcher.
 */
#include "app/game_feature.h"

#include "app/app_systems.h"
#include "app/themes.h"
#include "engine/core/asset_library.h"
#include "framework/audio/audio.h"
#include "framework/loading/loader_names.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/prewarm_service.h"
#include "framework/text/localization.h"
#include "ui/controls/safe_area.h"

// What the first screens show is loaded before the splash screen goes.
static Task<> preWarm() {
    // Without such an asset nothing is warmed up and the loader ends at once, so the splash screen
    // isn't held back.
    if (const auto config = AssetLibrary::load<PreWarmConfig>("PreWarm Config"))
        co_await PrewarmService::Init(config);
}

// Reads the folders once, so that no later look-up has to.
static void listAssets() {
    for (const std::string& kind : AssetLibrary::kinds()) AssetLibrary::addresses(kind);
}

std::vector<std::unique_ptr<Loader>> GameFeature::GetLoaders() {
    std::vector<std::unique_ptr<Loader>> loaders;
    const auto add = [&](LoaderKey key, const char* name, Loader::Keys after, Loader::Keys before,
                         auto work) {
        loaders.push_back(makeLoader(key, name, std::move(after), std::move(before), std::move(work)));
    };
    Contexts& contexts = Contexts::sharedInstance();

    // The games are copied into the work, which therefore doesn't depend on this feature still
    // being alive. It must follow InitAppSystemsLoader, because startGames adds its switcher to
    // the list that is by then initialized.
    add(GameSwitcherLoader, "game_switcher", {DisableSplashScreenLoader, InitAppSystemsLoader}, {},
        [&contexts, games = games_] { startGames(contexts, games); });
    add(InitAudioLoader, "init_audio_addressables", {AddressablesLoader, InitOskelnLoader}, {},
        [&contexts] { return placeAudioSources(contexts); });
    add(PreWarmLoader, "prewarm_addressables", {AddressablesLoader, ConfigLoader, IUILoader},
        {DisableSplashScreenLoader}, &preWarm);
    add(SafeAreaLoader, "safe_area", {}, {}, [&contexts] { measureSafeArea(contexts); });
    add(InitLocalizationLoader, "init_localization", {InitOskelnLoader}, {DisableSplashScreenLoader},
        [&contexts] { LocalizationService::Instance().Init(contexts); });
    // The theme is chosen before the app systems initialize, so that they find it from their first
    // step on.
    add(InitThemesLoader, "init_themes_addressables", {InitOskelnLoader, AddressablesLoader},
        {InitAppSystemsLoader}, [&contexts] { chooseTheme(contexts); });
    add(SetBannerBackgroundLoader, "set_banner_background", {CreateAdsLoader, InitThemesLoader},
        {DisableSplashScreenLoader}, &paintBannerBackground);
    add(AddressableAssetsCatalogLoader, "addressable_assets_catalog", {AddressablesLoader}, {}, &listAssets);
    // Creating the list needs no configuration, so it can happen well before its initialization.
    // Others can then already find the list and its barriers in the context.
    add(CreateAppSystemsLoader, "create_app_systems", {InitOskelnLoader}, {},
        [&contexts] { createAppSystems(contexts); });
    add(InitAppSystemsLoader, "init_app_systems",
        {AddressablesLoader, ConfigLoader, CreateAppSystemsLoader, InitOskelnLoader},
        {DisableSplashScreenLoader}, [&contexts] { initAppSystems(contexts); });
    return loaders;
}
