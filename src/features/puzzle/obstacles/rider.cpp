/*
 * Ties an object to a snake by lending its positioner to that snake, which can then move it along
 * with the body. The reference empties when the rider dismounts, and the getters answer null or −1
 * from then on.
 */
#include "features/puzzle/obstacles/rider.h"

#include "features/puzzle/snakes/snake_controller.h"

SnakeController* Rider::snake() const { return snake_.get(); }

CoilvaneEntity* Rider::snakeEntity() const { return snake_ ? snake_->SnakeEntity() : nullptr; }

std::int32_t Rider::snakeId() const { return snake_ ? snake_->ID : -1; }

void Rider::ride(SnakeController& snake, double percent) {
    snake_ = &snake;
    snake.AddPositioner(*SplinePositioner);
    SplinePositioner->fraction(percent);
}

void Rider::dismount() {
    // The reference is emptied before the positioner is handed back, so a second call, such as the
    // one from whenDestroyed, finds nothing to do.
    if (SnakeController* snake = std::exchange(snake_, {}).get()) snake->RemovePositioner(*SplinePositioner);
}

SnakeController* findSnake(const Snakes& snakes, std::int32_t id) {
    if (id == -1) return nullptr;
    const auto found = std::ranges::find(snakes, id, &SnakeController::ID);
    return found == snakes.end() ? nullptr : *found;
}
