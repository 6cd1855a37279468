/*
 * Strikes a touching snake unless it is spared; hasStruck_ is set before the strike, so further
 * touches do nothing.
 */
#include "features/obstacles/hazard.h"

#include "features/snakes/snake_controller.h"

void Hazard::touchedBy(SnakeController& snake) {
    if (hasStruck_ || spares(snake)) return;
    hasStruck_ = true;
    strike(snake);
}

void HazardTouch::whenEntered(Collider& other) {
    SnakeController* snake = SnakeController::of(other);
    if (snake) object().getAbove<Hazard>()->touchedBy(*snake);
}
