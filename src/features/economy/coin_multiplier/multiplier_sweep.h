// The light of the multiplier bar: it crosses the pieces from left to right at a steady pace, and begins
// again on the left. Every bar on the screen has an entity that says where its light stands.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

class InteractiveCoinMultiplierView;

struct InteractiveCoinMultiplierService {
    static GameEntity& CreateInteractiveCoinMultiplier(Contexts& contexts,
                                                       InteractiveCoinMultiplierView& view);
    // One for each piece. Where the upgrade has fewer than that, the others stay as they were.
    static std::vector<float> GetMultipliers(bool getUpgradedValues);
    // The first normal levels end without it.
    static bool CheckMultiplierAvailable();
};

class InteractiveCoinMultiplierFeature final : public Feature {
public:
    explicit InteractiveCoinMultiplierFeature(Contexts& contexts);
};

namespace InteractiveCoinMultiplier {

// The numbers hold for the whole run.
class InitializeSystem final : public IInitializeSystem {
public:
    explicit InitializeSystem(Contexts& contexts) : game_(contexts.game) {}
    void Initialize() override;

private:
    GameContext& game_;
};

class AvailableSystem final : public UnfilteredReactiveSystem<GameEntity> {
public:
    explicit AvailableSystem(Contexts& contexts);

protected:
    void Trigger() override;

private:
    GameContext& game_;
};

class SweepSystem final : public IExecuteSystem {
public:
    explicit SweepSystem(Contexts& contexts);
    void Execute() override;

private:
    Group<GameEntity>& moving_;
    float cycle_ = 2;  // seconds: the last that made sense
};

}  // namespace InteractiveCoinMultiplier
