/*
 * Opens and closes a visit to the mode. At the start it swaps the render settings, seeds the
 * game's random numbers, installs the configs of one balancing version, and only then creates the
 * canvases and the request for a board, so that these come after the settings they may depend on.
 * At the end it puts the render settings back.
 */
#include "taptobuild/shell/balancing.h"

#include "ecs/contexts.h"
#include "engine/core/asset_library.h"
#include "engine/graphics/render_settings.h"
#include "framework/helpers/random_service.h"
#include "taptobuild/shell/links.h"

namespace TapToBuild {

int ScriptableTapToBuildBalancingTestConfig::versionInForce() const {
    const auto isKnown = [this](int version) {
        // An empty list rules out no version, while a list of three entries knows 0, 1 and 2. A
        // version must fit all five lists.
        const auto has = [version](const auto& list) { return list.empty() || version < int(list.size()); };
        return version >= 0 && has(LootConfigs) && has(MainConfigs) && has(UpgradesConfigs) &&
               has(GenericBoostersConfigs) && has(UsingOskCurrency);
    };
    if (isKnown(Version)) return Version;
    logWarning("TapToBuild", "There is no balancing version " + std::to_string(Version));
    const auto written = AssetLibrary::load<ScriptableTapToBuildBalancingTestConfig>(
        "ScriptableTapToBuildBalancingTestConfig");
    // 0 is a valid index in any list that isn't empty, so callers may index such a list with the
    // result.
    return written && isKnown(written->Version) ? written->Version : 0;
}

namespace {

struct InitializeGameSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override {
        snakeGameLook_ = std::exchange(RenderSettings::current(), {.ambientColor = Color()});
        RandomService::Game.seed(RandomService::App());
        putVersionInForce(*Configs::TapToBuildBalancingTest);
        CreateGameCanvasView("TapToBuildGameUi");
        CreateAppCanvasView("TapToBuildEffectUi");
        mode().CreateEntity().isRequestBoardLoad(true);
    }

    void TearDown() override { RenderSettings::current() = snakeGameLook_; }

private:
    void putVersionInForce(const ScriptableTapToBuildBalancingTestConfig& balancing) {
        const auto version = std::size_t(balancing.versionInForce());
        const auto install = [version](const auto& variants) {
            // A missing or null entry overrides nothing, and the config that was in force stays.
            if (version < variants.size() && variants[version])
                ConfigCatalog::OverrideConfig(std::shared_ptr<Config>(variants[version]));
        };
        mode().isTapToBuildUsingOskCurrency(!balancing.UsingOskCurrency.empty() &&
                                            balancing.UsingOskCurrency[version]);
        install(balancing.MainConfigs);
        install(balancing.LootConfigs);
        install(balancing.UpgradesConfigs);
        install(balancing.GenericBoostersConfigs);
    }

    RenderSettings snakeGameLook_;
};

}  // namespace

InitializationFeature::InitializationFeature() { Add<InitializeGameSystem>(); }

}  // namespace TapToBuild
