// A snake that eats others. It slides right up to whoever lies ahead of it and bites; whoever runs into it is
// swallowed. Either way the level is lost. Among themselves carnivores are polite.
#pragma once

#include "engine/scene/template.h"
#include "engine/sound/sound.h"
#include "features/puzzle/snakes/snake_controller.h"

enum class DeathOption : std::int32_t { SuperBite, Particles, Eating };
inline const char* enumNames(DeathOption) { return "SuperBite, Particles, Eating"; }

class CarnivoreSnakeController final : public SnakeController {
public:
    DeathOption death = DeathOption::SuperBite;
    std::vector<Ref<Drawable>> headRenderers;  // further parts of the head
    RefOrNone<StateAnimator> animator;         // the jaws: Open, Close, Bite
    TemplateOf<ParticleEmitter> destroySystem;
    std::string biteSystem;  // an effect
    std::shared_ptr<SoundAsset> BiteSound;
    std::shared_ptr<Material> CarnivoreMaterial;
    FIELDS(SnakeController, death, headRenderers, animator, destroySystem, biteSystem, BiteSound,
           CarnivoreMaterial)

    void Setup(std::shared_ptr<::SnakeConfig> config) override;
    void SetupSkin(SkinEnum skinValue) override;
    void RenderSnakeMaterial() override;
    void PerformAnotherSnakeHit(const Ray& ray, const RayHit& anotherSnakeHit, float offset) override;
    bool isCarnivore() const override { return true; }
    Routine swallow(SnakeController& victim) override;

    // Leaves the board for good, and gives back whom it has eaten.
    void removeFromBoard();

private:
    void seize(SnakeController& victim);
    Routine gulp(Ref<SnakeController> victim);
    void DoDamage();                                  // swells for a moment
    void turnTo(Vector3 place, float seconds) const;  // its head
    Routine bite(Ref<SnakeController> victim, Vector3 place);
    Routine superBite(SnakeController& victim, Vector3 place);
    Routine dissolve(SnakeController& victim, Vector3 place);
    Routine eat(SnakeController& victim, Vector3 place);
    void PlayBiteEffect(Vector3 pos) const;
    void open(std::string_view jaws) const;

    std::vector<Ref<SnakeController>> victims_;
};

// Draws the particles beside it to its own place, those that are far away last.
class ParticlesFlySystem final : public Behaviour {
public:
    Ref<ParticleEmitter> Particles;
    float acceleration = 120, delayPositionScale = 25;
    FIELDS(Behaviour, Particles, acceleration, delayPositionScale)

protected:
    void eachLateStep() override;

private:
    struct Flight {
        Vector3 from;
        float delay;
    };
    std::vector<Flight> flights_;
};
