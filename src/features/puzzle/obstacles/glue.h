// A blob of slime with an end on each of two snakes. The pair moves as one: a tap moves both or neither, one
// that is stopped stops the other, and they die together.
#pragma once

#include "components/coilvane.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "engine/scene/tween.h"
#include "features/puzzle/obstacles/obstacle_effects.h"
#include "features/puzzle/obstacles/rider.h"
#include "features/shared/levels/level_config.h"
#include "framework/config/config_catalog.h"

struct ScriptableGlueConfig : Config {
    SoundClips GlueAppearClips, GlueBumpClips;
    std::shared_ptr<SoundAsset> GlueStretchClip;
    FIELDS(Config, GlueAppearClips, GlueBumpClips, GlueStretchClip)
};

namespace Configs {
inline constexpr ConfigOf<ScriptableGlueConfig> Glue{};
}

class Glue final : public Behaviour {
public:
    Ref<Rider> RightBone, LeftBone;
    Ref<Spline> Strand;  // between them
    FIELDS(Behaviour, RightBone, LeftBone, Strand)

    void Setup(std::shared_ptr<GlueConfig> config, const Snakes& snakes);
    static void tearOff(CoilvaneEntity& snake);  // for a booster that takes it away alone
    void CreateStretchSound();
    void ShakeSlime(bool doLoop);
    void spit();
    void KillTweens();
    void Remove();  // both snakes are on their own again
    std::int32_t GetRightGluedSnake() const { return RightBone->snakeId(); }
    std::int32_t GetLeftGluedSnake() const { return LeftBone->snakeId(); }

protected:
    void eachLateStep() override;

private:
    void appear();

    Tween appearing_, shaking_;
};

// Runs right after the taps, so that its moves are counted like all others.
struct GluedSnakeTappedSystem final : ReactiveSystem<CoilvaneEntity> {
    GluedSnakeTappedSystem() : ReactiveSystem(board(), {CoilvaneMatcher::SnakeTapped().Added()}) {}

    void Execute(Entities taps) override;
};

struct GluedSnakeBumpedSystem final : ReactiveSystem<CoilvaneEntity> {
    GluedSnakeBumpedSystem() : ReactiveSystem(board(), {CoilvaneMatcher::SnakeBumped().Added()}) {}

    void Execute(Entities snakes) override;
};

struct GluedSnakeDeadSystem final : ReactiveSystem<CoilvaneEntity> {
    GluedSnakeDeadSystem() : ReactiveSystem(board(), {CoilvaneMatcher::SnakeDead().Added()}) {}

    void Execute(Entities snakes) override;
};
