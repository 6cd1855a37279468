// A ball full of spikes rolls around a closed track for ever, or until it hits a snake.
#pragma once

#include "engine/splines/spline_follower.h"
#include "features/puzzle/obstacles/hazard.h"
#include "features/shared/levels/level_config.h"
#include "framework/config/config_catalog.h"

struct ScriptablePlexenObstaclesConfig : Config {
    float SpikeBallDefaultSpeed = 12;
    bool SpikeBallMovementRotation = true;   // rolls as far as it goes; else it only spins
    float SpikeBallRotationMultiplier = 38;  // degrees a unit, or a frame
    FIELDS(Config, SpikeBallDefaultSpeed, SpikeBallMovementRotation, SpikeBallRotationMultiplier)
};

namespace Configs {
inline constexpr ConfigOf<ScriptablePlexenObstaclesConfig> PlexenObstacles{};
}

class SpikeBall final : public Hazard {
public:
    Ref<Spline> Computer;
    Ref<SplineFollower> Follower;
    Ref<SceneObject> ModelTransform;
    FIELDS(Hazard, Computer, Follower, ModelTransform)

    void Setup(std::shared_ptr<SpikeBallConfig> config);
    CoilvaneEntity* entity() const override;

protected:
    void eachStep() override;
    void strike(SnakeController& snake) override;

private:
    float speed_ = 0;
    Vector3 spin_, lastPosition_;
};
