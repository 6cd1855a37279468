// What stands in the hand's way.
#pragma once

#include "engine/render/particles.h"
#include "engine/render/sprite_strips.h"
#include "features/meta/grabber/level_view.h"
#include "ui/tweens/tween_animation.h"

namespace Grabber {

class BoxObstacleView final : public GameElementView {
public:
    FIELDS(GameElementView)
};

class MovableBoxView final : public GameElementView {
public:
    void SetupEntity(GameEntity& entity) override;
    // Moves the box out of what it overlaps, along x or y, unless something solid is in the way.
    void Separate(const Contact2D& collision);
    FIELDS(GameElementView, rigidbody2D_)

private:
    Ref<Body2D> rigidbody2D_;
};

class BricksObstacleView final : public GameElementView {
public:
    void SetupEntity(GameEntity& entity) override;
    FIELDS(GameElementView)

private:
    void whenTouched(GameEntity& entity) override;
};

class BombObstacleView final : public GameElementView {
public:
    void SetupEntity(GameEntity& entity) override;
    FIELDS(GameElementView, activationAnimation_)

private:
    void whenTouched(GameEntity& entity) override;

    Ref<TweenAnimation> activationAnimation_;
};

// Stays solid until it has swung open.
class LockView final : public GameElementView, public IOpenedListener {
public:
    std::int32_t number() const { return lockID_; }
    void Link(Contexts& contexts, GameEntity& entity) override;
    void SetupEntity(GameEntity& entity) override;
    void OnOpened(GameEntity& entity) override;
    FIELDS(GameElementView, openAnimation_, lockID_)

private:
    void whenTouched(GameEntity& entity) override;

    Ref<TweenAnimation> openAnimation_;
    std::int32_t lockID_ = 0;
};

// Shines along its object's x axis.
class LaserView final : public GameElementView {
public:
    void SetupEntity(GameEntity& entity) override;
    FIELDS(GameElementView, lineRenderer_, fx_)

private:
    void eachLateStep() override;

    Ref<LineView> lineRenderer_;
    Ref<ParticleEmitter> fx_;
    std::shared_ptr<std::vector<Vector3>> laserTrajectory_;  // the LaserSystem writes it
};

// Spins, and goes back and forth along its points.
class MovingObstacleView final : public GameElementView {
public:
    void SetupEntity(GameEntity& entity) override;
    FIELDS(GameElementView, rigidbody_, rotationSpeed_, movePoints_, moveSpeed_, rail_)

private:
    void whenCreated() override;
    void whenTouched(GameEntity& entity) override;
    void eachPhysicsStep() override;

    Ref<Body2D> rigidbody_;
    float rotationSpeed_ = 0, moveSpeed_ = 0;  // degrees and units a second
    std::vector<Ref<SceneObject>> movePoints_;
    RefOrNone<LineView> rail_;

    std::vector<Vector3> movePositions_;
    std::int32_t currentIndex_ = 0, directionMultiplier_ = 1;
};

}  // namespace Grabber

// Its body follows an object that the template animates.
class SkullView final : public Grabber::GameElementView, public IKilledListener {
public:
    void Link(Contexts& contexts, GameEntity& entity) override;
    void SetupEntity(GameEntity& entity) override;
    void OnKilled(GameEntity& entity) override;
    FIELDS(GameElementView, rigidbody2D_, moveTransform_, hitAnimation_, visual_, killedAnimations_)

private:
    void whenTouched(GameEntity& entity) override;
    void eachPhysicsStep() override;

    Ref<Body2D> rigidbody2D_;
    Ref<SceneObject> moveTransform_, visual_;
    Ref<TweenAnimation> hitAnimation_;
    std::vector<Ref<TweenAnimation>> killedAnimations_;  // below the visual, which outlives the skull
};
