// Short things to see: puffs, rings, sparks.
//
//     CreateEffect(game(), "IceBreak", {.position = place, .parent = board});
//
// An effect places itself, plays, and ends its entity after its time; its object goes back to its pool.
#pragma once

#include <optional>

#include "engine/render/particles.h"
#include "engine/render/sprite_view.h"
#include "engine/scene/tween.h"
#include "ui/views/zunder_view.h"

// What isn't said stays as the template has it.
struct EffectPlace {
    std::optional<Vector3> position = {};
    std::optional<Quaternion> rotation = {};
    std::optional<Vector3> scale = {};
    std::optional<Color> color = {};
    Ref<IView> parent = {};
};
GameEntity& CreateEffect(GameContext& game, std::string asset, const EffectPlace& place = {});

class EffectView : public ZunderView {
public:
    float Duration = 1;  // seconds

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;

    FIELDS(ZunderView, Duration)

protected:
    void whenCreated() override;
    void whenDestroyed() override;

private:
    Vector3 initialPosition_, initialScale_;
    Quaternion initialRotation_;
    Tween end_;
};

// A ring that spreads and fades.
class EffectRing final : public Behaviour {
public:
    Vector3 StartScale = One * 0.2f, EndScale = One;
    float ScaleDuration = 0.6f, Delay = 0;  // seconds
    FIELDS(Behaviour, StartScale, EndScale, ScaleDuration, Delay)

    void Play(Color color);

protected:
    void whenCreated() override;
};

// Rings one after the other, and sparks, in the colour that the entity asks for.
class RingEffect final : public EffectView {
public:
    std::vector<Ref<EffectRing>> Rings;
    RefOrNone<ParticleEmitter> Sparks;

    void Link(Contexts& contexts, GameEntity& entity) override;

    FIELDS(EffectView, Rings, Sparks)
};
