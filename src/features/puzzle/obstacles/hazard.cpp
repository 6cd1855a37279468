/*
 * Passes a snake that enters a trigger on to the hazard above it, which strikes once. A touch that
 * is spared doesn't use up the strike.
 */
#include "features/puzzle/obstacles/hazard.h"

#include "components/game_state.h"
#include "features/puzzle/snakes/snake_controller.h"

bool Hazard::isPaused() const { return gameState().isPause(); }

// A booster never costs the player the snake that it helps.
void Hazard::touchedBy(SnakeController& snake) {
    const CoilvaneEntity* entity = snake.SnakeEntity();
    if (hasStruck_ || spares(snake) || (entity && entity->isSnakeUnstoppable())) return;
    // Set before the strike, so a touch during it is already refused.
    hasStruck_ = true;
    strike(snake);
}

void HazardTouch::whenEntered(Collider& other) {
    SnakeController* snake = SnakeController::of(other);
    if (snake) object().getAbove<Hazard>()->touchedBy(*snake);
}
