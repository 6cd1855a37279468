// The interface's part in the application: its systems in the frame and its services at the start.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"
#include "framework/config/config.h"
#include "framework/config/config_catalog.h"
#include "framework/loading/feature_service.h"

struct PrefabUiConfig : Config {
    std::string SettingsScreenView = "SettingsScreen";
    FIELDS(Config, SettingsScreenView)
};

namespace Configs {
inline constexpr ConfigOf<PrefabUiConfig> Ui{};
}

// The screen that the settings name, or the usual one where they name none that exists.
void openSettings(GameContext& game);

// Before the game's rules: where views will stand, and what the player or the application asked for.
class UiRequestsFeature final : public Feature {
public:
    explicit UiRequestsFeature(Contexts& contexts);
};

// After the rules and before the events: what was opened takes its place on the stacks and gets its view.
class UiViewsFeature final : public Feature {
public:
    explicit UiViewsFeature(Contexts& contexts);
};

class UiFeature final : public IFeature {
public:
    std::vector<std::unique_ptr<Loader>> GetLoaders() override;
    // The way to the player's choices about his data.
    std::unique_ptr<IFeatureSettingsView> InstantiateSettingsSection(SceneObject& parent) override;
};
