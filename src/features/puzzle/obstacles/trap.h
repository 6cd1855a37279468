// A trap patrols along a path of its own, from node to node. While it rests at one, it snaps at the first
// snake that slides over it. It never sets out to where a snake lies.
#pragma once

#include "engine/animation/animator.h"
#include "engine/core/curve.h"
#include "engine/render/particles.h"
#include "engine/scene/routine.h"
#include "engine/scene/template.h"
#include "engine/splines/spline_follower.h"
#include "features/puzzle/obstacles/hazard.h"
#include "features/shared/levels/level_config.h"

class Trap final : public Hazard {
public:
    Ref<Spline> Computer;
    Ref<SplineFollower> Follower;  // the jaws
    Ref<SphereCollider> Catcher;
    Ref<SplinePositioner> ForwardCheck;  // looks ahead
    RefOrNone<StateAnimator> Animator;
    RefOrNone<ParticleEmitter> FXOnCatch;
    TemplateOf<SceneObject> Stop;           // marks each node
    Curve SpeedCurve = Curve::constant(1);  // a factor by the place on the path
    FIELDS(Hazard, Computer, Follower, Catcher, ForwardCheck, Animator, FXOnCatch, Stop, SpeedCurve)

    std::int32_t ID() const { return trapConfig_ ? trapConfig_->ID : -1; }
    CoilvaneEntity* entity() const override;
    void Setup(std::shared_ptr<TrapConfig> config);
    std::vector<double> CalculatePercentages() const;  // where the nodes lie
    void RemoveTrap();                                 // by a booster

protected:
    bool spares(const SnakeController& snake) const override;
    void strike(SnakeController& snake) override;

private:
    Routine patrol();
    bool canGo(const std::vector<double>& nodes, int from, int way) const;
    float restAt(int node) const;
    void stopMoving();
    void snap();

    std::shared_ptr<TrapConfig> trapConfig_;
    Routine moving_;
};
