// What the hand picks up: gems, keys, the armour and coins.
#pragma once

#include "engine/render/sprite_view.h"
#include "engine/scene/routine.h"
#include "features/meta/grabber/level_view.h"
#include "ui/tweens/tween_animation.h"

namespace Grabber {

// One that listens to Follow can't be touched while it is carried, and flies back to its place when it is
// dropped; the others stay where they fall.
class GrabbableView : public GameElementView, public IFollowListener, public IFollowRemovedListener {
public:
    void SetupEntity(GameEntity& entity) override;
    void OnFollow(GameEntity& entity, const Ref<SceneObject>& target) override;
    void OnFollowRemoved(GameEntity& entity) override;
    FIELDS(GameElementView, colliders_)

protected:
    void whenTouched(GameEntity& entity) override;

private:
    void enableColliders(bool enabled);

    std::vector<Ref<Collider2D>> colliders_;
};

class ArmoredPowerUpView final : public GrabbableView {
public:
    void Link(Contexts& contexts, GameEntity& entity) override;
    void SetupEntity(GameEntity& entity) override;
    void OnFollow(GameEntity& entity, const Ref<SceneObject>& target) override;
    void OnFollowRemoved(GameEntity& entity) override;
    FIELDS(GrabbableView, bubble_, gauntlet_)

private:
    void showAsWorn(bool isWorn);

    Ref<SceneObject> bubble_, gauntlet_;
};

class KeyView final : public GrabbableView {
public:
    std::int32_t number() const { return keyID_; }
    void SetupEntity(GameEntity& entity) override;
    FIELDS(GrabbableView, keyID_)

private:
    std::int32_t keyID_ = 0;
};

// A gem. Touching it makes the arm pull back; it counts once the hand is home.
class TargetView final : public GrabbableView {
public:
    void Link(Contexts& contexts, GameEntity& entity) override;
    FIELDS(GrabbableView, rigidbody_, collider_, collectedShowAnim_)

private:
    void whenTouched(GameEntity& entity) override;
    Routine RemoveWhenArrive();

    Ref<Body2D> rigidbody_;
    Ref<Collider2D> collider_;
    Ref<TweenAnimation> collectedShowAnim_;
};

class CoinView final : public GameElementView, public CheckedContent {
public:
    void Link(Contexts& contexts, GameEntity& entity) override;
    void SetupEntity(GameEntity& entity) override;
    std::vector<std::string> faults() const override;
    FIELDS(GameElementView, spriteRenderer_, frames_, frameTiming_)

private:
    void whenTouched(GameEntity& entity) override;
    void eachStep() override;
    void showFrame(std::size_t index);

    Ref<SpriteView> spriteRenderer_;
    std::vector<std::shared_ptr<Sprite>> frames_;
    std::vector<float> frameTiming_;  // seconds, one for each frame

    std::size_t frameIndex_ = 0;
    float animationCooldown_ = 0;
};

// Shows its frames once, where its entity is, and ends with the last.
class FlipbookOneShotFx final : public ZunderView {
public:
    void Link(Contexts& contexts, GameEntity& entity) override;
    FIELDS(ZunderView, spriteRenderer_, frames_, framesPerSecond_)

private:
    void eachStep() override;
    void showFrame(std::size_t index);

    Ref<SpriteView> spriteRenderer_;
    std::vector<std::shared_ptr<Sprite>> frames_;
    float framesPerSecond_ = 20;

    std::size_t frameIndex_ = 0;
    float currentCooldown_ = 0;
};

}  // namespace Grabber
