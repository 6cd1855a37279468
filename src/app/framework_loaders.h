// The loaders of the framework, in one table.
#pragma once

#include "framework/loading/feature_service.h"

class LoadingProgress;

// All loaders of the framework in their fixed order, to which the features add theirs.
void addFrameworkLoaders(LoaderCollection& loaders, LoadingProgress& progress,
                         Ref<SceneObject> firstLoadingScreen);

// The player's progress and wallet, kept on the device.
class LocalBackendFeature final : public IFeature {
public:
    std::vector<std::unique_ptr<Loader>> GetLoaders() override;
};
