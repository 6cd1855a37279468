/*
 * Builds the game's features on the first call and returns that same instance afterwards.
 */
#include "features/game_module/coilvane.h"

#include "features/game_module/game_features.h"

std::shared_ptr<Feature> Coilvane::ViewBarrierSystems() {
    if (!systems_) systems_ = std::make_shared<GameFeatures>(Contexts::sharedInstance());
    return systems_;
}
