// The beginning of a visit: the balancing version puts its settings in force, and the first board is asked
// for.
//
// The server picks the version, so that one build can try several balances. It counts from the next visit on.
#pragma once

#include "ecs/systems.h"
#include "engine/scene/checked_content.h"
#include "framework/config/config_catalog.h"
#include "taptobuild/shell/main_config.h"

namespace TapToBuild {

struct ScriptableTapToBuildBalancingTestConfig : Config, CheckedContent {
    std::int32_t Version = 0;
    // An entry for each version.
    std::vector<std::shared_ptr<Config>> LootConfigs;
    std::vector<std::shared_ptr<ScriptableTapToBuildConfig>> MainConfigs;
    std::vector<std::shared_ptr<Config>> UpgradesConfigs, GenericBoostersConfigs;
    std::vector<bool> UsingOskCurrency;  // soft currency is the snake game's coins
    FIELDS(Config, Version, LootConfigs, MainConfigs, UpgradesConfigs, GenericBoostersConfigs,
           UsingOskCurrency)
    const char* remote() const override { return "Version"; }

    // Version, if the lists have it; else the content's own; else 0.
    int versionInForce() const;
    std::vector<std::string> faults() const override;
};

class InitializationFeature final : public Feature {
public:
    InitializationFeature();
};

}  // namespace TapToBuild

namespace Configs {
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildBalancingTestConfig> TapToBuildBalancingTest{};
}
