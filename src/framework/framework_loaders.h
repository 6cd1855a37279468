// The loaders of the framework's own core. Those of the other rooms stand with what they load.
#pragma once

#include "framework/feature_service.h"
#include "framework/loader.h"

class LoadingProgress;

// All loaders of the framework in their fixed order, to which the features add theirs.
void addFrameworkLoaders(LoaderCollection& loaders, LoadingProgress& progress,
                         Ref<SceneObject> firstLoadingScreen);

// The milestone of the start: what the player must wait for comes before, the rest after it.
class DisableSplashScreenLoader final : public Loader {
public:
    explicit DisableSplashScreenLoader(LoadingProgress& progress);
    Task<> Load(LoaderCollection& loaders) override;

private:
    LoadingProgress& progress_;
};

class DestroyTempSplashScreenLoader final : public Loader {
public:
    explicit DestroyTempSplashScreenLoader(Ref<SceneObject> screen);
    Task<> Load(LoaderCollection& loaders) override;

private:
    const Ref<SceneObject> screen_;
};

// The framework service, which the main loop waits for.
class InitOskelnLoader final : public Loader {
public:
    InitOskelnLoader();
    Task<> Load(LoaderCollection& loaders) override;
};

class AddressablesLoader final : public Loader {
public:
    AddressablesLoader();
    Task<> Load(LoaderCollection& loaders) override;
};

class ConfigLoader final : public Loader {
public:
    ConfigLoader();
    Task<> Load(LoaderCollection& loaders) override;
};

class RemoteConfigLoader final : public Loader {
public:
    RemoteConfigLoader();
    Task<> Load(LoaderCollection& loaders) override;
};

// The player's progress and wallet. The first stands for the service that keeps them, the second for their
// being there.
struct IBackendUserDataLoader;

class CreateLocalBackendLoader final : public Loader {
public:
    CreateLocalBackendLoader();
    Task<> Load(LoaderCollection& loaders) override;
};

class LocalBackendUserDataLoader final : public Loader {
public:
    LocalBackendUserDataLoader();
    Task<> Load(LoaderCollection& loaders) override;
};

class LocalBackendFeature final : public IFeature {
public:
    std::vector<std::unique_ptr<Loader>> GetLoaders() override;
};
