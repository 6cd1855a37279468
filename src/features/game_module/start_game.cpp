/*
 * Sets up the shared contexts, registers the game, interface and backend features, and loads the
 * "Boot" scene once the list is filled.
 */
#include "features/game_module/start_game.h"

#include "app/game_feature.h"
#include "engine/template.h"
#include "features/game_module/coilvane.h"
#include "framework/framework_loaders.h"
#include "ui/ui_feature.h"

void startGame() {
    Contexts::sharedInstance(nullptr);
    auto& features = FeatureService::GetFeatures();
    // Without this a second call would register every feature twice.
    features.clear();
    features.push_back(std::make_unique<GameFeature>(Games{std::make_shared<Coilvane>()}));
    features.push_back(std::make_unique<UiFeature>());
    features.push_back(std::make_unique<LocalBackendFeature>());
    loadScene("Boot");
}
