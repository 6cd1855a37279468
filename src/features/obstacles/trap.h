// A trap patrols along a path of its own, from node to node. While it rests at one, it snaps at the first
// snake that slides over it. It never sets out to where a snake lies.
#pragma once

#include "engine/animator.h"
#include "engine/curve.h"
#include "engine/particles.h"
#include "engine/routine.h"
#include "engine/spline_follower.h"
#include "engine/template.h"
#include "features/levels/level_config.h"
#include "features/obstacles/hazard.h"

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
