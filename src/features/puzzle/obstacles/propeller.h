// One to three arms that turn by a quarter at a time. A ring lights up before each turn, and the arms wait as
// long as a resting snake lies in their way; one that comes along while they turn is hit.
#pragma once

#include "engine/render/mesh_view.h"
#include "engine/scene/routine.h"
#include "engine/scene/tween.h"
#include "features/puzzle/obstacles/hazard.h"
#include "features/shared/levels/level_config.h"
#include "framework/config/config_catalog.h"

struct ScriptablePropellerConfig : Config {
    float PropellerAlarmTime = 0.7f;
    float PropellerTimeMin = 0.5f, PropellerSpeedMin = 5;  // whatever a level says
    bool PropellerIgnoreCollision = false;                 // turn whoever lies there
    float PropellerAlarmAlpha = 1, PropellerAlarmRotation = 90;
    Ease PropellerAlarmMovementCurve = Ease::OutQuad, PropellerAlarmCollisionCurve = Ease::OutBounce;
    FIELDS(Config, PropellerAlarmTime, PropellerTimeMin, PropellerSpeedMin, PropellerIgnoreCollision,
           PropellerAlarmAlpha, PropellerAlarmRotation, PropellerAlarmMovementCurve,
           PropellerAlarmCollisionCurve)
};

namespace Configs {
inline constexpr ConfigOf<ScriptablePropellerConfig> Propeller{};
}

class PropellerArm final : public Behaviour {
public:
    Ref<SceneObject> Blade;  // one unit long
    Ref<BoxCollider> Collider;
    FIELDS(Behaviour, Blade, Collider)

    void Setup(float reach, float degrees);
};

class Propeller final : public Hazard {
public:
    Ref<SceneObject> Rotor, Alarm;
    Ref<SceneObject> Sweep;  // marks the ground as far as the arms reach
    std::vector<Ref<PropellerArm>> PropellerArms;
    Ref<Drawable> AlarmRenderer;
    FIELDS(Hazard, Rotor, Alarm, Sweep, PropellerArms, AlarmRenderer)

    void Setup(std::shared_ptr<PropellerConfig> config);
    CoilvaneEntity* entity() const override;
    // No snake at rest lies where any arm would sweep.
    bool CheckMovePossible() const;

protected:
    bool spares(const SnakeController& snake) const override;
    void strike(SnakeController& snake) override;

private:
    Routine turn();
    bool isFree(const PropellerArm& arm) const;

    std::shared_ptr<PropellerConfig> config_;
    Tween turning_;
    Routine moving_;
};
