// What a rocket booster looks like: a large rocket arrives over the dimmed board and splits into one for each
// snake that is marked. They land just before their snakes are driven off, but only show it.
#pragma once

#include "engine/sound/sound.h"
#include "ui/views/effects.h"

// Flies nose first, along its object's forward direction.
class RocketView final : public Behaviour {
public:
    Ref<SceneObject> Rocket;  // what is seen of it
    Ref<ParticleEmitter> Trail, Explosion, Blaze;
    FIELDS(Behaviour, Rocket, Trail, Explosion, Blaze)

    using Path = std::array<Vector3, 4>;  // of a Bezier curve
    void SetupLaunch(Vector3 position, float scale, bool useBlaze);
    Tween fly(const Path& path, float seconds);
    Tween swell(float seconds);  // out of nothing, and thin again at the end
    Tween Explode(bool explode);
};

class RocketsView final : public EffectView {
public:
    static constexpr float Interval = 0.25f;  // seconds from one small rocket to the next

    Ref<RocketView> Rocket;
    Ref<SpriteView> Fade;
    std::shared_ptr<SoundAsset> Explosion, Launch;
    FIELDS(EffectView, Rocket, Fade, Explosion, Launch)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;

protected:
    void whenCreated() override;

private:
    void split();
    void launchAt(Vector3 target, float delay);

    float initialAlpha_ = 0;
    Tween arrival_;
    std::vector<Ref<RocketView>> copies_;
};
