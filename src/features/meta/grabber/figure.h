// The player's figure. Its hand is a body that drags steer and solids stop; the arm grows along the hand's
// way, and takes the hand back the same way while HandAnimating is set.
#pragma once

#include "engine/render/particles.h"
#include "engine/render/sprite_strips.h"
#include "engine/render/sprite_view.h"
#include "features/meta/grabber/arm.h"
#include "features/meta/grabber/level_view.h"
#include "ui/tweens/tween_animation.h"

namespace Grabber {

// Where carried things are.
class GrabberHand final : public ZunderChildView {
public:
    FIELDS(ZunderChildView)
};

class GrabberView final : public GameElementView,
                          public CheckedContent,
                          public IAnyGrabberInputListener,
                          public IActiveItemListener,
                          public IActiveItemRemovedListener,
                          public IAnyHandAnimatingListener,
                          public IAnyHandAnimatingRemovedListener {
public:
    void Link(Contexts& contexts, GameEntity& entity) override;
    void Unlink() override;

    void OnAnyGrabberInput(GameEntity& entity, const Vector3& previous, const Vector3& current) override;
    void OnActiveItem(GameEntity& entity, std::int32_t value) override;
    void OnActiveItemRemoved(GameEntity& entity) override;
    void OnAnyHandAnimating(GameEntity& entity) override;
    void OnAnyHandAnimatingRemoved(GameEntity& entity) override;

    std::vector<std::string> faults() const override;

    FIELDS(GameElementView, face_, normalFace_, hitFace_, celebrationFace_, handView_, openHand_, closedHand_,
           rigidbody2D_, hand_, anchor_, lineRenderer_, rotationSpeed_, trashold_, segments_, smooth_,
           winAnimaiton_, winParticles_)

private:
    void eachStep() override;
    void ResetLine();
    void growArm();
    void pullBack();
    void pointHand(Vector3 direction);
    void showArm();

    Ref<SpriteView> face_, handView_;
    std::shared_ptr<Sprite> normalFace_, hitFace_, celebrationFace_, openHand_, closedHand_;
    Ref<Body2D> rigidbody2D_;
    Ref<SceneObject> hand_, anchor_;
    Ref<LineView> lineRenderer_;
    float rotationSpeed_ = 100;
    float trashold_ = 1;  // the length after which the arm gets a new bend
    std::int32_t segments_ = 1, smooth_ = 1;
    Ref<TweenAnimation> winAnimaiton_;
    Ref<ParticleEmitter> winParticles_;

    Vector3 initialHandPosition_;
    Arm arm_;
};

}  // namespace Grabber
