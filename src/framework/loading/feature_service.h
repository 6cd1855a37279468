// The modules that plug into the start: each brings its loaders and perhaps a section of the settings screen.
#pragma once

#include <memory>
#include <vector>

#include "framework/loading/loader.h"

class SceneObject;

// A feature's part of the settings screen, built when the screen shows and taken down when it hides.
class IFeatureSettingsView {
public:
    virtual ~IFeatureSettingsView() = default;
    virtual void Init() = 0;
    virtual void Deinit() = 0;
};

class IFeature {
public:
    virtual ~IFeature() = default;
    virtual std::vector<std::unique_ptr<Loader>> GetLoaders() { return {}; }
    virtual std::unique_ptr<IFeatureSettingsView> InstantiateSettingsSection(SceneObject&) { return nullptr; }
};

// The features of this build, in their order. The application fills the list before it starts.
class FeatureService {
public:
    static std::vector<std::unique_ptr<IFeature>>& GetFeatures();
    template <class... Features>
    static void Register() {
        (GetFeatures().push_back(std::make_unique<Features>()), ...);
    }
};
