/*
 * Registers the themes as entities, finds the one whose id is stored, and puts it in place of the
 * catalogue's theme config. The banner's background is repainted whenever a theme config is
 * updated.
 */
#include "app/themes.h"

#include "components/app.h"
#include "framework/saving/player_prefs.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"

static constexpr std::string_view IdKey = "Oskeln.Theme.Id", DefaultId = "Default";

std::string CurrentThemeId() { return PlayerPrefs::GetString(IdKey, DefaultId); }

void paintBannerBackground() {
    if (const auto ads = OskelnService::Instance().AdService)
        ads->SetBannerBackgroundColor(Configs::Theme->BannerBackgroundColor);
}

// Without any theme that can be read the catalogue's own serves; the interface looks plain then, but works.
void chooseTheme(Contexts& contexts) {
    for (const auto& theme : ConfigCatalog::Get<ScriptableThemesConfig>().Themes) {
        // Empty entries are skipped, and of two themes with the same id the first one stays.
        if (theme && !GetEntityWithTheme(contexts.app, theme->Id))
            contexts.app.CreateEntity().AddTheme(theme->Id, theme);
    }
    ConfigCatalog::ConfigUpdated() += [](Config& config) {
        if (dynamic_cast<PrefabThemeConfig*>(&config)) paintBannerBackground();
    };
    const AppEntity* chosen = GetEntityWithTheme(contexts.app, CurrentThemeId());
    if (!chosen) chosen = GetEntityWithTheme(contexts.app, std::string(DefaultId));
    if (!chosen) return logError("Themes", "There is no theme \"Default\"");
    ConfigCatalog::OverrideConfig(chosen->theme().Value);
    // Saves what was really chosen: a stored id that no longer exists gives way to "Default" for
    // later starts, too.
    PlayerPrefs::SetString(IdKey, chosen->theme().Id);
}
