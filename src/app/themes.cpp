#include "app/themes.h"

#include "components/app.h"
#include "framework/player_prefs.h"

static constexpr std::string_view IdKey = "Oskeln.Theme.Id", DefaultId = "Default";

// Without any theme that can be read the catalogue's own serves; the interface looks plain then, but works.
void chooseTheme(Contexts& contexts) {
    for (const auto& theme : ConfigCatalog::Get<ScriptableThemesConfig>().Themes) {
        if (theme && !GetEntityWithTheme(contexts.app, theme->Id))
            contexts.app.CreateEntity().AddTheme(theme->Id, theme);
    }
    const AppEntity* chosen = GetEntityWithTheme(contexts.app, PlayerPrefs::GetString(IdKey, DefaultId));
    if (!chosen) chosen = GetEntityWithTheme(contexts.app, std::string(DefaultId));
    if (!chosen) return logError("Themes", "There is no theme \"Default\"");
    ConfigCatalog::OverrideConfig(chosen->theme().Value);
    PlayerPrefs::SetString(IdKey, chosen->theme().Id);
}
