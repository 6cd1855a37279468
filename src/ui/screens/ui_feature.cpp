/*
 * Puts the interface together: its systems for the frame, the services that show popups and the
 * loading cover, and a privacy button for the settings. The single loader fills the interface
 * slots of OskelnService, so the framework can reach these services only after it has run. It also
 * offers the settings screen in the debug console, through the same openSettings that the header
 * declares.
 */
#include "ui/screens/ui_feature.h"

#include "device/debug_console.h"
#include "engine/scene/template.h"
#include "framework/loading/loader_names.h"
#include "framework/services/oskeln_service.h"
#include "publisher/settings_view.h"
#include "ui/controls/ui_button.h"
#include "ui/modal/async_loading.h"
#include "ui/modal/go_back.h"
#include "ui/modal/modal_feature.h"
#include "ui/modal/opening_views.h"
#include "ui/screens/game_ui_feature.h"
#include "ui/screens/ui_services.h"
#include "ui/views/canvases.h"
#include "ui/views/view_systems.h"

void openSettings(GameContext& game) {
    std::string screen = Configs::Ui->SettingsScreenView;
    // The name comes from configuration, so it is checked before a screen is made from it.
    if (!AssetLibrary::exists("Template", screen)) {
        logError("UiService", "Can't find SettingsView asset reference in config");
        // A freshly made config still carries the default written in the struct, "SettingsScreen",
        // whatever the loaded one says.
        screen = PrefabUiConfig().SettingsScreenView;
    }
    CreateGameScreen(game, screen);
}

UiRequestsFeature::UiRequestsFeature(Contexts& contexts) {
    Add<InitCanvasesSystem>(contexts);
    Add<GoBackSystem>(contexts);
    Add<AsyncLoadingSystem>(contexts);
}

UiViewsFeature::UiViewsFeature(Contexts& contexts) {
    Add<ModalFeature>(contexts);
    Add<GameUiFeature>(contexts);
    Add<AddViewSystem>(contexts);
}

std::vector<std::unique_ptr<Loader>> UiFeature::GetLoaders() {
    std::vector<std::unique_ptr<Loader>> loaders;
    loaders.push_back(makeLoader(IUILoader, "ui_async", {InitOskelnLoader, InitAppSystemsLoader}, {}, [] {
        Contexts& contexts = Contexts::sharedInstance();
        OskelnService& services = OskelnService::Instance();
        // Each service keeps a reference to these contexts; they are the shared instance, not a
        // local copy.
        services.AdsUI = std::make_shared<AdsUIService>(contexts);
        services.IapUI = std::make_shared<IapUIService>(contexts);
        services.PopupsUI = std::make_shared<PopupsUIService>(contexts);
        DebugConsole::option({"Interface", "Open settings", [&contexts] { openSettings(contexts.game); }});
    }));
    return loaders;
}

namespace {

class PrivacySection final : public IFeatureSettingsView {
public:
    // The button is created under the given parent at once, but it does nothing until Init adds
    // its listener.
    explicit PrivacySection(SceneObject& parent)
        : button_(&TemplateOf<UiButtonBase>(AssetLibrary::load<Template>("Gdpr Opt Out Button"))
                       .instantiate(&parent)) {}
    void Init() override {
        button_->AddClickListener([](UiButtonBase&) { VimbelSettings::ShowSettingsView(); });
    }
    void Deinit() override {
        // The button's object stands under the parent, not inside this class, so it has to be
        // destroyed here; the test covers a reference that no longer holds one.
        if (button_) button_->object().destroy();
    }

private:
    const Ref<UiButtonBase> button_;
};

}  // namespace

std::unique_ptr<IFeatureSettingsView> UiFeature::InstantiateSettingsSection(SceneObject& parent) {
    return std::make_unique<PrivacySection>(parent);
}
