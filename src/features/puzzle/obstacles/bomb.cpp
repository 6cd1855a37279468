/*
 * Counts a bomb down with its snake's bumps and turns the last tick into a lost level. Setup ties
 * the bomb to the snake's entity, and BumpSnakeWithBombSystem finds it there to call TickBomb. At
 * zero ExplodeBomb starts a sequence whose flash creates a BombExplosion entity; BombExplodeSystem
 * answers that by throwing and killing snakes, while the sequence itself goes on to fail the level
 * after a delay.
 */
#include "features/puzzle/obstacles/bomb.h"

#include "components/game.h"
#include "device/vibrator.h"
#include "engine/physics/physics_body.h"
#include "engine/render/camera.h"
#include "features/puzzle/obstacles/obstacle_effects.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/shared/levels/level_service.h"

static const MaterialKey Glow = "_OverlayAmount";

void Bomb::Setup(std::shared_ptr<BombConfig> config, const Snakes& snakes) {
    // At least 1, so that a new bomb doesn't count as exploded and TickBomb never divides by zero.
    Ticks = initialTicks_ = std::max(config->NumberOfTicks, 1);
    ExplosionRadius = config->ExplosionRadius;
    TicksLabel->text(std::to_string(Ticks));
    // The glow is tweened on this material, so it must not be shared with other renderers.
    BombRenderer->ownMaterial();
    object().position(parsePoint(config->Position));
    // Its number is to be read on a turned board as well, whether the level names a rotation or not.
    object().angles(parsePoint(config->Rotation) + Up * LevelService::GetIterationLevelCounterRotation());
    SpendMatch(0);

    SnakeController* snake = findSnake(snakes, config->BombSnakeId);
    CoilvaneEntity* entity = snake ? snake->SnakeEntity() : nullptr;
    // Without its snake the bomb still lies at its place, but no entity leads to it, so bumps
    // can't tick it.
    if (!entity) return;
    if (entity->hasBomb()) {
        logError("Bomb", snake->object().name() + " carries a bomb already");
        return object().destroy();
    }
    entity->AddBomb(this);
    ride(*snake, config->Percent);
}

void Bomb::TickBomb() {
    if (hasExploded() || game().isLevelFailed()) return;
    if (--Ticks <= 0) return ExplodeBomb();
    // Finishes the previous tick first, so that two quick bumps don't pull at the same scale and
    // glow.
    ticking_.complete();
    const std::shared_ptr<Material>& material = BombRenderer->material();
    ticking_ = TweenSequence(this)
                   .append(Tween::punchScale(*this, One * 1.2f, 0.2f, 2))
                   .join(Tween::material(this, material, Glow, 0.5f, 0.2f))
                   .append(Tween::material(this, material, Glow, 0, 0.2f))
                   .callAt(0.2f, [this] {
                       // Shown as the glow starts to fade. The last tick never gets here, since
                       // ExplodeBomb blanks the label instead.
                       TicksLabel->text(std::to_string(Ticks));
                       SpendMatch(float(initialTicks_ - Ticks) / float(initialTicks_));
                   });
    playObstacleSound(Configs::Bomb->TickSound, {1, 1});
}

void Bomb::SpendMatch(float spent) {
    // The first MatchOffset of the count burns nothing. With 5 ticks and an offset of 0.2, one
    // tick gives 0.2 - 0.2 = 0, two give 0.2 and all five give 0.8, which leaves the last fifth of
    // the match.
    const float burnt = std::max(spent - MatchOffset, 0.0f);
    MatchMesh->clip(burnt, 1);
    if (MatchParticles) MatchParticles->object().position(MatchSpline->at(burnt).position);
}

// The sequence is the bomb's own, so a level that is left or goes on after a revive isn't lost to it later.
void Bomb::ExplodeBomb() {
    // Comes before the match and the label are set for good, because the tick's callback writes
    // both.
    ticking_.complete();
    SpendMatch(1);
    TicksLabel->text("");
    exploding_ = TweenSequence(this)
                     .append(Tween::scale(*this, 2, 0.4f))
                     .join(Tween::material(this, BombRenderer->material(), Glow, 0.8f, 0.4f))
                     .call([this] { flash(); })
                     .interval(Configs::Bomb->LevelFailPopUpDelay)
                     .call([this] {
                         game().isLevelFailed(true);
                         Remove();
                     });
}

void Bomb::flash() {
    if (game().hasCamera()) Tween::shakePosition(game().camera().Value, One * 3, 0.2f, 30);
    playEventSound(Configs::Bomb->ExplosionSound, 0.7f);
    Vibrator::play(VibrationPreset::Heavy);
    if (ExplosionParticles) ExplosionParticles->play();
    if (MatchParticles) MatchParticles->stop();
    // Only hidden, not destroyed: the rest of the sequence belongs to this object, and
    // BombExplodeSystem still reads its position, radius and snake.
    BombRenderer->enabled(false);
    MatchMesh->object().active(false);
    board().CreateEntity().AddBombExplosion(this);
}

// Takes the bomb off the entity first, so no bump can tick it while it shrinks. Killing exploding_
// also calls off a lost level that is still waiting in that sequence.
void Bomb::DismantleBombSnake() {
    CoilvaneEntity* entity = snakeEntity();
    if (!entity) return;
    entity->RemoveBomb();
    exploding_.kill();
    dismount();
    Tween::scale(*this, 0, 0.4f).ease(BombDismantleCurve).whenCompleted([this] { object().destroy(); });
}

void Bomb::Remove() {
    if (CoilvaneEntity* entity = snakeEntity(); entity && entity->hasBomb()) entity->RemoveBomb();
    object().destroy();
}

void BumpSnakeWithBombSystem::Execute(Entities snakes) {
    const auto tick = [](CoilvaneEntity* snake) {
        if (snake && snake->hasBomb() && snake->bomb().Value) snake->bomb().Value->TickBomb();
    };
    for (CoilvaneEntity& snake : snakes) {
        // The component sits on one snake and names the other, so both are ticked from here.
        // Either may carry no bomb, and the other may be gone.
        const Ref<SnakeController> other = snake.snakeBumped().Value;
        if (other) tick(other->SnakeEntity());
        tick(&snake);
    }
}

// Bodies are thrown up, away from a point far below the bomb.
void BombExplodeSystem::Execute(Entities explosions) {
    PhysicsWorld::stepTime(Configs::Bomb->FixedDeltaTime);
    for (CoilvaneEntity& explosion : explosions) {
        const Ref<Bomb> bomb = explosion.bombExplosion().Value;
        if (!bomb) continue;
        // The point lies straight below at height -150, so the push is almost upright: a head 10
        // to the side at height 0 is thrown about 4 degrees off the vertical.
        const Vector3 center = bomb->object().position(), below{center.x, -150, center.z};
        // Gathered before any of them is killed, so that the deaths don't happen while the group
        // is being walked.
        Snakes victims;
        for (CoilvaneEntity& entity : board().GetGroup(CoilvaneMatcher::Snake()).GetEntities()) {
            SnakeController* snake = entity.snake().SnakeController.get();
            const bool isNear = distance(snake->HeadTransform().position(), center) <= bomb->ExplosionRadius;
            // The carrier is named as well, since the bomb may sit far down its body, with the
            // head out of the radius.
            if (isNear || snake == bomb->snake()) victims.push_back(snake);
        }
        for (SnakeController* snake : victims) {
            const auto& bones = SnakeRagdollExtension::TransformToRagdoll(*snake);
            const Vector3 away = normalized(snake->HeadTransform().position() - below);
            if (!bones.empty()) bones.back()->get<PhysicsBody>()->push(away * Configs::Bomb->ExplosionForce);
            snake->KillSnake(DeadCause::Bomb);
        }
    }
}
