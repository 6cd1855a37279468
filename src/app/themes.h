// All themes of the game, and the choice among them: the one that the player had last, or else "Default".
#pragma once

#include "ecs/contexts.h"
#include "ui/theme.h"

struct ScriptableThemesConfig : Config {
    std::vector<std::shared_ptr<PrefabThemeConfig>> Themes;
    FIELDS(Config, Themes)
};

// From then on Configs::Theme is the chosen one.
void chooseTheme(Contexts& contexts);
