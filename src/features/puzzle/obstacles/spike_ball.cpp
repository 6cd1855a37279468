/*
 * Sends a ball around a closed spline and turns its drawing to match. Setup fixes the track and a
 * signed speed, and eachStep applies that speed again or holds the ball while it is paused or has
 * struck. A strike marks the ball's entity as stuck and kills the snake.
 */
#include "features/puzzle/obstacles/spike_ball.h"

#include "engine/base/random.h"
#include "features/puzzle/snakes/snake_controller.h"

CoilvaneEntity* SpikeBall::entity() const {
    return GetEntityWithSpikeBall(board(), const_cast<SpikeBall*>(this));
}

void SpikeBall::Setup(std::shared_ptr<SpikeBallConfig> config) {
    Computer->kind(config->SplineType.kind());
    Computer->isClosed(true);
    SplineExtensions::SetPoints(*Computer, config->GetPoints(), 1);
    Computer->rebuild();
    const float speed =
        config->SpeedOverride > 0 ? config->SpeedOverride : Configs::PlexenObstacles->SpikeBallDefaultSpeed;
    speed_ = config->MoveForward ? speed : -speed;
    Follower->speed(speed_);
    Follower->fraction(config->InitialPosition);
    spin_ = Random::global().onSphere();
    lastPosition_ = ModelTransform->position();
    board().CreateEntity().AddSpikeBall(this);
}

void SpikeBall::eachStep() {
    Follower->speed(hasStruck() || isPaused() ? 0 : speed_);
    const ScriptablePlexenObstaclesConfig& config = *Configs::PlexenObstacles;
    const Vector3 position = ModelTransform->position(), way = position - lastPosition_;
    lastPosition_ = position;
    // A way of 0.1 along x gives a turn of length 0.1, which at the default 38 is 3.8 degrees.
    // Without movement rotation the same random vector serves at each step, so the spin is steady.
    const Vector3 turn = config.SpikeBallMovementRotation ? Vector3(way.z, 0, -way.x) : spin_;
    const float degrees = length(turn) * config.SpikeBallRotationMultiplier;
    // The ball is a flat drawing, so it rolls like a wheel seen from the side.
    if (degrees > 0) ModelTransform->turn(Up, turn.x > turn.z ? degrees : -degrees, true);
}

void SpikeBall::strike(SnakeController& snake) {
    Follower->speed(0);
    if (CoilvaneEntity* own = entity()) own->isSpikeBallStuck(true);
    snake.SpikeBallHitSnake();
}
