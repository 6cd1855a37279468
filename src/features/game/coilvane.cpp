#include "features/game/coilvane.h"

#include "components/coilvane.h"
#include "features/flow/level/level_provider.h"
#include "features/game/game_features.h"

std::shared_ptr<Feature> Coilvane::ViewBarrierSystems() {
    if (!systems_) systems_ = std::make_shared<GameFeatures>();
    return systems_;
}

// Its own context bears no tags, since all that is in it is this game's. Features must find it empty when
// they begin again.
void Coilvane::Reset() {
    systems_.reset();
    for (CoilvaneEntity& entity : board().GetEntities()) entity.Destroy();
}

std::shared_ptr<ILevelProvider> Coilvane::LevelProvider() {
    if (!levelProvider_) levelProvider_ = std::make_shared<CustomLevelProvider>();
    return levelProvider_;
}
