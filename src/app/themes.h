// All themes of the game, and the choice among them: the one that the player had last, or else "Default".
#pragma once

#include "ecs/contexts.h"
#include "ui/controls/theme.h"

struct ScriptableThemesConfig : Config {
    std::vector<std::shared_ptr<PrefabThemeConfig>> Themes;
    FIELDS(Config, Themes)
};

std::string CurrentThemeId();
// From then on Configs::Theme is the chosen one, and what lies behind the advertisement banner follows it.
void chooseTheme(Contexts& contexts);
void paintBannerBackground();  // once there are advertisements
