/*
 * Keeps the board's container known to the game context while it exists.
 */
#include "features/levels/level_container_view.h"

#include "components/game.h"
#include "ecs/contexts.h"

void LevelContainerView::whenCreated() { Contexts::sharedInstance().game.ReplaceLevelContainer(this); }

void LevelContainerView::whenDestroyed() {
    GameContext& game = Contexts::sharedInstance().game;
    // Another container may have taken the entry by then, and that one must stay.
    if (game.hasLevelContainer() && game.levelContainer().Value == Ref<LevelContainerView>(this))
        game.RemoveLevelContainer();
}
