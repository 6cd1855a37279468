// What a time freeze looks like: frost gathers into a ball below the board, which is thrown at the clock.
#pragma once

#include "ui/views/effects.h"

class SnowBallView final : public EffectView {
public:
    Ref<SceneObject> SnowBallBody;
    Ref<SpriteView> Fade;
    Ref<ParticleEmitter> ExplosionParticles, ConcentrationParticles;
    float Offset = 0.1f;  // of the clock from the upper edge, as a part of the screen's height
    FIELDS(EffectView, SnowBallBody, Fade, ExplosionParticles, ConcentrationParticles, Offset)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;

private:
    Vector3 clockPlace() const;
    void burst();

    Tween throw_;
};
