// The canvas on which coins fly to their counter. All coins of a flight follow one tween; each has a bow and
// a start of its own.
#pragma once

#include "engine/canvas/picture.h"
#include "framework/helpers/object_pool.h"
#include "ui/views/zunder_view.h"

class FlyingCurrencyView final : public ZunderView, public IAnyStartFlyingParticlesListener {
public:
    Ref<Picture> Particle;  // what flies; the others are copies of it

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyStartFlyingParticles(GameEntity& entity, const FlyingParticleType& type, const Vector2& start,
                                   std::int32_t amount) override;

    FIELDS(ZunderView, Particle)

private:
    struct Flight;
    Ref<Picture> newParticle();
    void move(Flight& flight, float time);

    ObjectPool<Ref<Picture>> pool_{[this] { return newParticle(); },
                                   [](const Ref<Picture>& particle, bool isTaken) {
                                       if (particle) particle->object().active(isTaken);
                                   }};
};
