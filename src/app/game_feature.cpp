#include "app/game_feature.h"

#include "app/app_systems.h"
#include "app/audio.h"
#include "app/localization.h"

std::vector<std::unique_ptr<Loader>> GameFeature::GetLoaders() {
    Contexts& contexts = Contexts::sharedInstance();
    std::vector<std::unique_ptr<Loader>> loaders;
    loaders.push_back(std::make_unique<GameSwitcherLoader>(contexts, games_));
    loaders.push_back(std::make_unique<InitAudioLoader>(contexts));
    loaders.push_back(std::make_unique<InitLocalizationLoader>(contexts));
    loaders.push_back(std::make_unique<CreateAppSystemsLoader>(contexts));
    loaders.push_back(std::make_unique<InitAppSystemsLoader>(contexts));
    return loaders;
}
