/*
 * Marks obstacles by kind and moves or animates them. A touch from the hand sets Activated, with
 * an animation for bombs and skulls; the opening of a lock or the death of a skull comes back as
 * an event. Lasers share a list of points with their entity and draw what it holds, while moving
 * obstacles and skulls drive their bodies in the physics step.
 */
#include "features/meta/grabber/obstacles.h"

#include "components/game.h"
#include "engine/physics/physics.h"
#include "framework/helpers/random_service.h"

namespace Grabber {

void MovableBoxView::SetupEntity(GameEntity& entity) {
    GameElementView::SetupEntity(entity);
    entity.isMovableBox(true);
    entity.AddPosition3(object().position());
}

void MovableBoxView::Separate(const Contact2D& collision) {
    Contact2D::Point taken;
    for (const Contact2D::Point& point : collision.points) {
        if (std::abs(point.separation) > taken.separation) taken = point;
    }
    const Vector2 normal = taken.normal;
    // Reduces the normal to its stronger axis, so that the box is never pushed diagonally; a tie
    // goes to y.
    const Vector2 axis = std::abs(normal.x) > std::abs(normal.y) ? Vector2{std::copysign(1.0f, normal.x), 0}
                                                                 : Vector2{0, std::copysign(1.0f, normal.y)};
    // A negative separation makes this point along the axis. A normal of (0.2, 0.98) with a
    // separation of -0.1 gives the axis (0, 1) and a way of (0, 0.1), and the move at the end is
    // then 0.15 upwards.
    const Vector2 way = -axis * taken.separation;
    std::array<Hit2D, 100> hits;
    const std::size_t count = Physics2D::castBox(rigidbody2D_->position(), {1, 1}, way, length(way), hits);
    for (const Hit2D& hit : std::span(hits).first(count)) {
        // The cast also meets the box's own body, which is ignored. Only a surface that faces
        // against the axis blocks the move; one that the box slides along has a dot product near
        // 0.
        if (rigidbody2D_ != hit.collider->get<Body2D>() && dot(hit.normal, axis) < -0.5f) return;
    }
    rigidbody2D_->moveTo(rigidbody2D_->position() + way * 1.5f);
}

void BricksObstacleView::SetupEntity(GameEntity& entity) {
    GameElementView::SetupEntity(entity);
    entity.isBrick(true);
}

void BricksObstacleView::whenTouched(GameEntity& entity) { entity.isActivated(true); }

void BombObstacleView::SetupEntity(GameEntity& entity) {
    GameElementView::SetupEntity(entity);
    entity.isGrabberBomb(true);
}

void BombObstacleView::whenTouched(GameEntity& entity) {
    activationAnimation_->Play();
    entity.isActivated(true);
}

void LockView::Link(Contexts& contexts, GameEntity& entity) {
    GameElementView::Link(contexts, entity);
    entity.AddOpenedListener(*this);
}

void LockView::SetupEntity(GameEntity& entity) {
    GameElementView::SetupEntity(entity);
    entity.AddPathLock(lockID_);
}

void LockView::whenTouched(GameEntity& entity) { entity.isActivated(true); }

void LockView::OnOpened(GameEntity&) {
    // Closing waits for the end of the animation, since it would take the view away before the
    // swing is seen.
    openAnimation_->Play([this] { Close(); });
}

void LaserView::SetupEntity(GameEntity& entity) {
    constexpr std::size_t Points = 5;
    GameElementView::SetupEntity(entity);
    // The entity gets the same list, not a copy, so points written there show up here. All five
    // start at the laser's own position, which gives a line of no length until then.
    laserTrajectory_ = std::make_shared<std::vector<Vector3>>(Points, object().position());
    entity.AddLaser(laserTrajectory_);
    entity.AddPosition3(object().position());
    entity.AddForwardVector(object().right());
}

void LaserView::eachLateStep() {
    if (!laserTrajectory_) return;
    lineRenderer_->points(*laserTrajectory_);
    // The effect sits at the end of the first stretch, so the list must keep at least two points.
    fx_->object().position((*laserTrajectory_)[1]);
}

void MovingObstacleView::whenCreated() {
    // Positions are copied once, so the path stays put even if the point objects move later.
    for (const Ref<SceneObject>& point : movePoints_) movePositions_.push_back(point->position());
    if (rail_) rail_->points(movePositions_);
}

void MovingObstacleView::SetupEntity(GameEntity& entity) {
    GameElementView::SetupEntity(entity);
    entity.isMovingObstacle(true);
}

void MovingObstacleView::whenTouched(GameEntity& entity) { entity.isActivated(true); }

void MovingObstacleView::eachPhysicsStep() {
    constexpr float Arrived = 0.05f;
    const float seconds = PhysicsWorld::stepTime();
    rigidbody_->turnBy(rotationSpeed_ * seconds);
    // With fewer than two points there is no path, and the obstacle only spins.
    if (movePositions_.size() < 2) return;

    const Vector2 way = movePositions_[currentIndex_].xy() - rigidbody_->position();
    if (length(way) > Arrived) {
        // Limited to the distance left, so a fast obstacle doesn't overshoot. At 3 units a second
        // and a step of 0.02 seconds it moves 0.06.
        const float step = std::min(length(way), moveSpeed_ * seconds);
        return rigidbody_->moveTo(rigidbody_->position() + normalized(way) * step);
    }
    // Turns round at either end. With three points, arriving at 2 while going up makes next 3, so
    // the direction flips and the target becomes 1. Having at least two points keeps the index in
    // range after a flip.
    const std::int32_t next = currentIndex_ + directionMultiplier_;
    if (next < 0 || next >= std::ssize(movePositions_)) directionMultiplier_ = -directionMultiplier_;
    currentIndex_ += directionMultiplier_;
}

}  // namespace Grabber

void SkullView::Link(Contexts& contexts, GameEntity& entity) {
    GameElementView::Link(contexts, entity);
    entity.AddKilledListener(*this);
}

void SkullView::SetupEntity(GameEntity& entity) {
    GameElementView::SetupEntity(entity);
    entity.isEnemy(true);
}

void SkullView::whenTouched(GameEntity& entity) {
    hitAnimation_->Play();
    entity.isActivated(true);
}

void SkullView::eachPhysicsStep() { rigidbody2D_->moveTo(moveTransform_->position().xy()); }

void SkullView::OnKilled(GameEntity&) {
    // Detached first, so that the visual and the animations below it don't go with the skull's
    // object.
    visual_->parent(nullptr);
    // The callback holds the visual and not this, as the skull may be gone when the animation
    // ends; the visual is then destroyed here because nothing above it will do so.
    RandomService::View.pick(killedAnimations_)->Play([visual = visual_] { visual->destroy(); });
}
