#include "features/puzzle/board/level_container_view.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/graphics/model.h"

void LevelContainerView::whenCreated() { Contexts::sharedInstance().game.ReplaceLevelContainer(this); }

void LevelContainerView::whenDestroyed() {
    GameContext& game = Contexts::sharedInstance().game;
    if (game.hasLevelContainer() && game.levelContainer().Value == Ref<LevelContainerView>(this))
        game.RemoveLevelContainer();
}

void LevelContainerView::LayFloor(Vector3 levelSize) {
    constexpr float Margin = 8.5f;  // for heads and tongues on both sides
    const bool hasFloor = levelSize != Vector3{};
    Plate->enabled(hasFloor);
    Ground->enabled(hasFloor);
    const Json size = Json::list({levelSize.x + Margin, 1, levelSize.z + Margin});
    const Json plate = Json::object({{"shape", "plate"}, {"size", size}, {"radius", 4}, {"thickness", 0.01}});
    Plate->mesh(buildModel(Json::object({{"parts", Json::list({plate})}})));
}
