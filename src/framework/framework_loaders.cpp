/*
 * Splits the framework's start into steps: a loader gives its base a key, a name and, where it has
 * them, the keys of other loaders, and does its work in Load. Here that work is done within the
 * call, and the task returned is empty. The steps meet in shared state: ConfigLoader touches the
 * configs, from which the remote update and the wallet later take their settings.
 */
#include "framework/framework_loaders.h"

#include "engine/phone.h"
#include "engine/scene_object.h"
#include "framework/configs.h"
#include "framework/framework_configs.h"
#include "framework/loading_sequence.h"
#include "framework/oskeln_service.h"
#include "framework/user_data.h"
#include "framework/wallet.h"

void addFrameworkLoaders(LoaderCollection& loaders, LoadingProgress& progress,
                         Ref<SceneObject> firstLoadingScreen) {
    loaders.Add<DisableSplashScreenLoader>(progress);
    // Added ahead of InitOskelnLoader and ConfigLoader, although its constructor names the keys of
    // both.
    loaders.Add<RemoteConfigLoader>();
    loaders.Add<InitOskelnLoader>();
    loaders.Add<AddressablesLoader>();
    loaders.Add<ConfigLoader>();
    loaders.Add<DestroyTempSplashScreenLoader>(std::move(firstLoadingScreen));
}

// The progress is held by reference, so it must outlive this loader.
DisableSplashScreenLoader::DisableSplashScreenLoader(LoadingProgress& progress)
    : Loader(loaderOf<DisableSplashScreenLoader>(), "disable_splash_screen",
             {loaderOf<class LtvServiceLoader>(), loaderOf<class CreateIapServiceLoader>(),
              loaderOf<class ShowAppOpenAdsLoader>()},
             {loaderOf<class CheckNotificationsPermissionsLoader>()}),
      progress_(progress) {}

Task<> DisableSplashScreenLoader::Load(LoaderCollection&) {
    progress_.LastStep();
    return {};
}

DestroyTempSplashScreenLoader::DestroyTempSplashScreenLoader(Ref<SceneObject> screen)
    : Loader(loaderOf<DestroyTempSplashScreenLoader>(), "destroy_temp_splash_screen_loader",
             {loaderOf<struct IUILoader>()}),
      screen_(std::move(screen)) {}

Task<> DestroyTempSplashScreenLoader::Load(LoaderCollection&) {
    // Without a first loading screen there is nothing to destroy, and the step still completes.
    if (screen_) screen_->destroyNow();
    return {};
}

InitOskelnLoader::InitOskelnLoader() : Loader(loaderOf<InitOskelnLoader>(), "init_oskeln") {}

Task<> InitOskelnLoader::Load(LoaderCollection&) {
    // Called for its effect alone; the instance is not kept here.
    OskelnService::Instance();
    return {};
}

AddressablesLoader::AddressablesLoader() : Loader(loaderOf<AddressablesLoader>(), "addressables_async") {}

// The library of assets needs no time of its own.
Task<> AddressablesLoader::Load(LoaderCollection&) { return {}; }

ConfigLoader::ConfigLoader()
    : Loader(loaderOf<ConfigLoader>(), "configs_addressables", {loaderOf<AddressablesLoader>()}) {}

Task<> ConfigLoader::Load(LoaderCollection&) {
    *Configs::App;
    *Configs::Service;
    return {};
}

RemoteConfigLoader::RemoteConfigLoader()
    : Loader(loaderOf<RemoteConfigLoader>(), "remote_config_async",
             {loaderOf<InitOskelnLoader>(), loaderOf<ConfigLoader>()}) {}

Task<> RemoteConfigLoader::Load(LoaderCollection&) {
    // A release build updates without looking at the setting; a debug build does so only when
    // UseRemoteConfig is on.
    if (!Phone::isDebugBuild() || Configs::App->UseRemoteConfig) ConfigCatalog::UpdateRemoteConfigs();
    return {};
}

CreateLocalBackendLoader::CreateLocalBackendLoader()
    : Loader(loaderOf<CreateLocalBackendLoader>(), "create_local_backend", {loaderOf<InitOskelnLoader>()}) {}

Task<> CreateLocalBackendLoader::Load(LoaderCollection&) {
    UserData::Instance();
    return {};
}

// Registers under the key of IBackendUserDataLoader, not its own class, so that others can name
// the user data without knowing where it comes from.
LocalBackendUserDataLoader::LocalBackendUserDataLoader()
    : Loader(loaderOf<IBackendUserDataLoader>(), "local_backend_user_data_async",
             {loaderOf<InitOskelnLoader>(), loaderOf<CreateLocalBackendLoader>(), loaderOf<ConfigLoader>()}) {
}

Task<> LocalBackendUserDataLoader::Load(LoaderCollection&) {
    // The wallet is loaded before FinishLoading, so whoever reacts to the latter finds the
    // currencies in place.
    Wallet::Instance().LoadWallet(Configs::App->CurrencyIds);
    UserData::Instance().FinishLoading();
    return {};
}

std::vector<std::unique_ptr<Loader>> LocalBackendFeature::GetLoaders() {
    std::vector<std::unique_ptr<Loader>> loaders;
    loaders.push_back(std::make_unique<CreateLocalBackendLoader>());
    loaders.push_back(std::make_unique<LocalBackendUserDataLoader>());
    return loaders;
}
