/*
 * Clears a lost board of whatever ended the level, so that play can go on. It walks the level's
 * elements for hazards that struck and bombs that exploded, then asks the board for triggered
 * carnivores, which take themselves off. Without a level container it does nothing.
 */
#include "features/puzzle/obstacles/revival.h"

#include "components/game.h"
#include "features/puzzle/board/level_container_view.h"
#include "features/puzzle/obstacles/bomb.h"
#include "features/puzzle/obstacles/carnivore_snake.h"
#include "features/puzzle/obstacles/hazard.h"

void removeWhatHasKilled() {
    if (!game().hasLevelContainer()) return;
    SceneObject& elements = *game().levelContainer().Value->Elements;
    for (Hazard* hazard : elements.allBelow<Hazard>()) {
        if (!hazard->hasStruck()) continue;
        // The entity is fetched while its hazard still exists. A hazard without one loses just its
        // object.
        if (CoilvaneEntity* entity = hazard->entity()) entity->Destroy();
        hazard->object().destroy();
    }
    for (Bomb* bomb : elements.allBelow<Bomb>()) {
        if (bomb->hasExploded()) bomb->Remove();
    }
    for (CoilvaneEntity& entity : board().GetGroup(CoilvaneMatcher::CarnivoreTriggered()).GetEntities())
        static_cast<CarnivoreSnakeController&>(*entity.snake().SnakeController).removeFromBoard();
}
