#include "features/puzzle/obstacles/carnivore_snake.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/base/clock.h"
#include "engine/scene/delayed_call.h"
#include "features/puzzle/obstacles/bomb.h"
#include "features/puzzle/obstacles/frozen_snake.h"
#include "features/puzzle/obstacles/gem.h"
#include "features/puzzle/obstacles/glue.h"
#include "features/puzzle/obstacles/obstacle_effects.h"
#include "features/puzzle/obstacles/snake_lock.h"
#include "ui/views/effects.h"

void CarnivoreSnakeController::Setup(std::shared_ptr<::SnakeConfig> config) {
    takeShape(std::move(config), "Carnivore snake");
}

// It has a face of its own and wears no skin.
void CarnivoreSnakeController::SetupSkin(SkinEnum) {
    SnakeHead = object().getBelow<::SnakeHead>(true);  // also once it has left
    SnakeHead->SetSize(SnakeConfig->bodySize());
    SnakeHead->Positioner->update();
    splineMesh->rebuild();
    RenderSnakeMaterial();
}

void CarnivoreSnakeController::RenderSnakeMaterial() {
    splineMesh->get<MeshView>()->material(CarnivoreMaterial);
    SnakeHead->Renderer->material(CarnivoreMaterial);
    for (const Ref<Drawable>& part : headRenderers) part->material(CarnivoreMaterial);
}

void CarnivoreSnakeController::open(std::string_view jaws) const {
    if (animator) animator->trigger(jaws);
}

void CarnivoreSnakeController::PerformAnotherSnakeHit(const Ray& ray, const RayHit& anotherSnakeHit,
                                                      float offset) {
    constexpr float ToTheMouth = 1;
    SnakeController* victim = of(*anotherSnakeHit.collider);
    if (victim->isCarnivore()) return SnakeController::PerformAnotherSnakeHit(ray, anotherSnakeHit, offset);
    SnakeController::PerformAnotherSnakeHit(ray, anotherSnakeHit, ToTheMouth);
    if (game().isLevelFailed()) return;
    SnakeHead->SetAnimated(false);
    SnakeHead->HideTongue();
    seize(*victim);
    victim->StopSnake();  // scared stiff, or the jaws would close on nothing
    start(bite(victim, anotherSnakeHit.point));
}

// From here on the level is lost, so the rest is the carnivore's own doing: nothing that happens to the
// victim ends it, and a revival, which takes the carnivore away, does.
void CarnivoreSnakeController::seize(SnakeController& victim) {
    board().isInputEnabled(false);
    SnakeEntity()->isCarnivoreTriggered(true);
    victims_.emplace_back(&victim);
}

Routine CarnivoreSnakeController::swallow(SnakeController& victim) {
    seize(victim);
    DoDamage();
    return start(gulp(&victim));
}

// It turns to whoever it is. Its head may be far away, so the jaws are seen where they close.
Routine CarnivoreSnakeController::gulp(Ref<SnakeController> victim) {
    constexpr float Seconds = 0.5f, Snap = 0.25f;
    const SceneObject& head = victim->HeadTransform();
    const Vector3 place = head.position();
    CreateEffect(game(), "HungryJaws",
                 {.position = place + head.forward() * 2, .rotation = Quaternion::look(-head.forward())});
    turnTo(place, Snap);
    open("Open");
    co_await Wait::seconds(Snap);
    open("Close");
    if (victim) victim->SnakeHead->KillSnake();
    playObstacleSound(BiteSound);
    PlayBiteEffect(place);
    co_await Wait::seconds(Seconds - Snap);
    if (victim) victim->KillSnake(DeadCause::Carnivore);
    game().isLevelFailed(true);
}

Routine CarnivoreSnakeController::bite(Ref<SnakeController> victim, Vector3 place) {
    open("Open");
    co_await Wait::seconds(0.1f);
    while (SnakeEntity() && SnakeEntity()->isSnakeMoving()) co_await Wait::seconds(0.05f);
    if (!victim) co_return;
    open("Close");
    victim->SnakeHead->KillSnake();
    playObstacleSound(BiteSound);
    switch (death) {
        case DeathOption::SuperBite: co_await superBite(*victim, place); break;
        case DeathOption::Particles: co_await dissolve(*victim, place); break;
        case DeathOption::Eating: co_await eat(*victim, place); break;
    }
    co_await Wait::seconds(0.3f);
    game().ReplaceSnakeDeadLost(DeadCause::Carnivore);  // also where no body is left to be killed
    // If the level is lost already, the way on that is on offer may be one that leaves the meal as it is.
    while (game().isLevelFailed()) co_await Wait::frame();
    if (SnakeEntity()) game().isLevelFailed(true);
}

void CarnivoreSnakeController::turnTo(Vector3 place, float seconds) const {
    SceneObject& head = HeadTransform();
    head.lookAt(place);
    const Vector3 angles = head.localAngles();
    head.localRotation({});
    Tween::rotate(head, angles, seconds);
}

// Pinches the body where the teeth close.
Routine CarnivoreSnakeController::superBite(SnakeController& victim, Vector3 place) {
    const double at = victim.computer->nearest(place);
    turnTo(victim.computer->at(at).position, 0.1f);
    co_await Wait::seconds(0.1f);

    SizeKey pinch;
    pinch.from = at - 0.05;
    pinch.to = at + 0.05;
    pinch.size = -0.6f;
    victim.splineMesh->sizes.push_back(pinch);
    victim.splineMesh->rebuild();
    victim.KillSnake(DeadCause::Carnivore);
    PlayBiteEffect(place);
}

// The body turns to dust, which the mouth breathes in.
Routine CarnivoreSnakeController::dissolve(SnakeController& victim, Vector3 place) {
    constexpr int Grains = 250;
    PlayBiteEffect(place);
    co_await Wait::seconds(0.1f);
    ParticleEmitter& dust = destroySystem.instantiate(HeadTransform().position(), {});
    const SceneObject& body = victim.splineMesh->object();
    dust.colors = {victim.SnakeHead->Renderer->material()->color("_BaseColor")};
    dust.emit(Grains, victim.splineMesh->mesh(), body.matrix());
    callLater(&dust, 3, [&dust] { dust.object().destroy(); });
    victim.vanish();
    co_await Wait::seconds(2);
}

// The body shrinks towards the mouth, bite by bite.
Routine CarnivoreSnakeController::eat(SnakeController& victim, Vector3 place) {
    constexpr double Rest = 6;          // swallowed whole
    constexpr double BiteAPoint = 0.4;  // each bite takes this much for each point of the path
    if (animator) animator->set("Bite", true);
    co_await Wait::seconds(0.1f);
    Spline& body = *victim.computer;
    const double mouth = body.nearest(place);
    while (body.length() > Rest) {
        const double length = body.length();
        const double left = std::max(length - BiteAPoint * double(body.pointCount()), 0.0) / length;
        std::vector<SplinePoint> points = body.points();
        for (SplinePoint& point : points) {
            point.position = body.at(mouth + left * (body.nearest(point.position) - mouth)).position;
        }
        body.points(points);
        body.rebuild();
        PlayBiteEffect(place);
        co_await Wait::seconds(0.5f);
    }
    victim.vanish();
    if (animator) animator->set("Bite", false);
}

void CarnivoreSnakeController::PlayBiteEffect(Vector3 pos) const { showBurst(biteSystem, pos + Up * 2); }

void CarnivoreSnakeController::DoDamage() {
    if (splineMesh->sizes.empty()) splineMesh->sizes.emplace_back();
    const auto swell = [this](float size) {
        splineMesh->sizes[0].size = size;
        splineMesh->rebuild();
    };
    TweenSequence(this)
        .append(Tween::value<float>(this, 0, 0.4f, 0.05f, swell))
        .append(Tween::value<float>(this, 0.4f, 0, 0.05f, swell));
}

// A carnivore that is taken off the board counts as having left, since others may wait for that: for its key,
// its gem, or one more crack in their ice. A snake glued to it is free.
void CarnivoreSnakeController::removeFromBoard() {
    for (const Ref<SnakeController>& victim : victims_) {
        if (victim) victim->ReviveSnake();
    }
    if (CoilvaneEntity* entity = SnakeEntity()) {
        if (entity->hasLockReference()) SnakeWithKeyFreedReactiveSystem::openLockOf(*entity);
        if (entity->hasGem()) FreeSnakeWithGemSystem::freeGemOf(*entity);
        if (entity->hasBomb()) entity->bomb().Value->Remove();
        if (entity->hasGluedSnake() && entity->gluedSnake().Glue) entity->gluedSnake().Glue->Remove();
        FrozenBreakSystem::breakOneLayerOfAll();
        entity->Destroy();
    }
    object().destroy();
}

void ParticlesFlySystem::eachLateStep() {
    const Vector3 goal = object().position();
    std::vector<Particle>& particles = Particles->particles();
    for (std::size_t i = 0; i < particles.size(); ++i) {
        Particle& particle = particles[i];
        if (i == flights_.size())
            flights_.push_back({particle.position, distance(particle.position, goal) / delayPositionScale});
        auto& [from, delay] = flights_[i];
        delay -= Clock::delta();
        if (delay > 0 || distance(particle.position, goal) < 0.1f) continue;
        particle.velocity += normalized(goal - particle.position) * (acceleration * Clock::delta());
        if (distance(from, particle.position) < distance(from, goal)) continue;
        particle.position = goal;
        particle.velocity = {};
        particle.size = 0;
    }
}
