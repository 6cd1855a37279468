// A bomb rides on a snake and counts that snake's bumps down. At zero it takes everybody near it along.
#pragma once

#include "components/coilvane.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"
#include "engine/render/particles.h"
#include "engine/render/scene_text.h"
#include "engine/render/sprite_view.h"
#include "engine/scene/tween.h"
#include "engine/sound/sound.h"
#include "engine/splines/spline_mesh.h"
#include "features/puzzle/obstacles/rider.h"
#include "features/shared/levels/level_config.h"
#include "framework/config/config_catalog.h"

struct ScriptableBombConfig : Config {
    float FixedDeltaTime = 1.0f / 60;  // a physics step while bodies fly
    float ExplosionForce = 60;
    float LevelFailPopUpDelay = 1.2f;  // after the flash
    std::shared_ptr<SoundAsset> ExplosionSound, TickSound;
    FIELDS(Config, FixedDeltaTime, ExplosionForce, LevelFailPopUpDelay, ExplosionSound, TickSound)
};

namespace Configs {
inline constexpr ConfigOf<ScriptableBombConfig> Bomb{};
}

class Bomb final : public Rider {
public:
    std::int32_t Ticks = 1;
    float ExplosionRadius = 10;
    Ref<Spline> MatchSpline;  // the fuse, from its burning end to the bomb
    Ref<SplineMesh> MatchMesh;
    float MatchOffset = 0.2f;  // the part of it that is still there when the last tick has gone
    Ref<SpriteView> BombRenderer;
    Ref<SceneText> TicksLabel;
    RefOrNone<ParticleEmitter> MatchParticles, ExplosionParticles;
    Ease BombDismantleCurve = Ease::InBack;
    FIELDS(Rider, Ticks, ExplosionRadius, MatchSpline, MatchMesh, MatchOffset, BombRenderer, TicksLabel,
           MatchParticles, ExplosionParticles, BombDismantleCurve)

    void Setup(std::shared_ptr<BombConfig> config, const Snakes& snakes);
    void TickBomb();
    void DismantleBombSnake();  // without a bang
    void Remove();              // at once, whatever it was about to do
    bool hasExploded() const { return Ticks <= 0; }
    std::int32_t GetBombSnakeId() const { return snakeId(); }

private:
    void ExplodeBomb();
    void flash();
    void SpendMatch(float spent);

    std::int32_t initialTicks_ = 1;
    Tween ticking_, exploding_;
};

// Both snakes of a bump burn a tick of what they carry.
struct BumpSnakeWithBombSystem final : ReactiveSystem<CoilvaneEntity> {
    BumpSnakeWithBombSystem() : ReactiveSystem(board(), {CoilvaneMatcher::SnakeBumped().Added()}) {}

    void Execute(Entities snakes) override;
};

// Throws those whose heads are near, and the snake with the bomb.
struct BombExplodeSystem final : ReactiveSystem<CoilvaneEntity> {
    BombExplodeSystem() : ReactiveSystem(board(), {CoilvaneMatcher::BombExplosion().Added()}) {}

    void Execute(Entities explosions) override;
};
