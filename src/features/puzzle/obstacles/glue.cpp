/*
 * Ties two snakes together with a stretching blob and makes them act as a pair. Setup gives both
 * snakes a gluedSnake component that names the other snake and this blob, and the systems for
 * taps, bumps and deaths find the partner through it. Remove takes those components away, after
 * which the systems pass both snakes over. The strand holds no state of its own: it is laid out
 * anew each late step from where the two ends are.
 */
#include "features/puzzle/obstacles/glue.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/shared/levels/level_service.h"

void Glue::Setup(std::shared_ptr<GlueConfig> config, const Snakes& snakes) {
    SnakeController* right = findSnake(snakes, config->SnakeIdRight);
    SnakeController* left = findSnake(snakes, config->SnakeIdLeft);
    // A missing snake, or one glued to itself, ends Setup before either snake is touched, so no
    // component is left pointing at a destroyed blob.
    if (!right || !left || right == left) {
        logError("Glue", "Glue needs two snakes, not " + std::to_string(config->SnakeIdRight) + " and " +
                             std::to_string(config->SnakeIdLeft));
        return object().destroy();
    }
    // The link goes both ways because either snake may be the one that is tapped, bumped or
    // killed.
    right->SnakeEntity()->ReplaceGluedSnake(left, this);
    left->SnakeEntity()->ReplaceGluedSnake(right, this);
    const Vector3 upright{0, LevelService::GetIterationLevelCounterRotation(), 0};
    RightBone->ride(*right, config->RightPositionerPercent);
    RightBone->object().rotation(parseRotation(config->RightBoneRotation, upright));
    LeftBone->ride(*left, config->LeftPositionerPercent);
    LeftBone->object().rotation(parseRotation(config->LeftBoneRotation, upright));
    // Remove finds this entity again by the blob itself.
    board().CreateEntity().AddGlue(this);
    appear();
}

void Glue::appear() {
    // The full scales are read before the tweens start from zero, as they are what the ends grow
    // to. The right end grows from 0 to 0.7 seconds, the left from 0.2 to 1.
    const Vector3 right = RightBone->object().localScale(), left = LeftBone->object().localScale();
    appearing_ =
        TweenSequence(this)
            .insert(0, Tween::scale(RightBone, right, 0.7f).from(TweenValue(Vector3{})).ease(Ease::OutBack))
            .insert(0.2f, Tween::scale(LeftBone, left, 0.8f).from(TweenValue(Vector3{})).ease(Ease::OutBack));
    playObstacleSound(anyOf(Configs::Glue->GlueAppearClips));
}

// The slime has a waist, grows thin as they part, and tears in the end.
void Glue::eachLateStep() {
    constexpr float Longest = 45;
    const auto end = [](const Ref<Rider>& bone) { return bone->object().position(); };
    const Vector3 right = end(RightBone), left = end(LeftBone);
    // The smaller end sets the thickness, so the strand stays thin until both ends have grown.
    const float scale = std::min(RightBone->object().scale().x, LeftBone->object().scale().x);
    // Falls from 1 when the ends meet to 0 at 45 units. At a distance of 9 it is 0.8, which at
    // full scale makes the strand 1.04 at its ends and 0.48 at the waist.
    const float slack = 1 - distance(right, left) / Longest;
    // Set in both directions, so a torn strand shows again if the ends come back within reach.
    Strand->object().active(slack > 0);
    if (slack <= 0) return;
    const auto at = [&](float part, float size) {
        return SplinePoint{lerp(right, left, part), size * scale * slack};
    };
    const SplinePoint points[] = {at(0, 1.3f), at(0.3f, 0.6f), at(0.7f, 0.6f), at(1, 1.3f)};
    Strand->points(points);
}

void Glue::CreateStretchSound() {
    constexpr float Apart = 10;  // degrees
    if (!RightBone->snake() || !LeftBone->snake()) return;
    const Vector3 right = normalized(RightBone->snake()->GetLookDirection());
    const Vector3 left = normalized(LeftBone->snake()->GetLookDirection());
    if (right == Vector3{} || left == Vector3{}) return;
    // The dot product of unit vectors is the cosine of their angle, so smaller than cos 10°, about
    // 0.985, means further apart than 10 degrees. Snakes that leave side by side don't stretch the
    // slime and make no sound.
    if (dot(right, left) < std::cos(Apart * DegreesToRadians))
        playObstacleSound(Configs::Glue->GlueStretchClip, {1, 1});
}

void Glue::ShakeSlime(bool doLoop) {
    // Growing and shaking both drive the scale of the ends, so whatever still runs is brought to
    // its end before a new shake starts.
    appearing_.complete();
    shaking_.complete();
    const auto shake = [](const Ref<Rider>& bone) { return Tween::shakeScale(bone, One * 0.4f, 0.5f, 4); };
    shaking_ = TweenSequence(this).append(shake(RightBone)).join(shake(LeftBone));
    if (doLoop) shaking_.yoyo();
}

void Glue::spit() {
    ShakeSlime(false);
    showBurst("GlueSpit", LeftBone->object().position());
    showBurst("GlueSpit", RightBone->object().position());
    playObstacleSound(anyOf(Configs::Glue->GlueBumpClips));
}

void Glue::KillTweens() {
    appearing_.kill();
    shaking_.kill();
}

void Glue::Remove() {
    for (const Ref<Rider>& bone : {RightBone, LeftBone}) {
        CoilvaneEntity* snake = bone->snakeEntity();
        // Only a component that still names this blob is removed; a snake that has since been
        // given another glue keeps it.
        if (snake && snake->hasGluedSnake() && snake->gluedSnake().Glue.get() == this)
            snake->RemoveGluedSnake();
    }
    if (CoilvaneEntity* own = GetEntityWithGlue(board(), this)) own->Destroy();
    object().destroy();
}

// --- the pair ---

void Glue::tearOff(CoilvaneEntity& snake) {
    // A reference of its own, because Remove takes away the component it was read from. The spit
    // comes before Remove, as it needs the places of the ends.
    const Ref<Glue> glue = snake.hasGluedSnake() ? snake.gluedSnake().Glue : nullptr;
    if (!glue) return;
    glue->spit();
    glue->Remove();
}

// A partner can come along only while it rests on the screen and isn't leaving.
static bool canJoin(SnakeController& partner) {
    const CoilvaneEntity* entity = partner.SnakeEntity();
    return entity && !entity->isSnakeOutOfScreen() && !entity->isSnakeLeavingScreen() && !partner.IsMoving();
}

void GluedSnakeTappedSystem::Execute(Entities taps) {
    // Only the first tap of a batch is answered, and a snake without glue is left alone here.
    const Ref<SnakeController> tapped = taps[0].snakeTapped().Value;
    CoilvaneEntity* entity = tapped ? tapped->SnakeEntity() : nullptr;
    if (!entity || !entity->hasGluedSnake()) return;
    const Ref<SnakeController> partner = entity->gluedSnake().GluedSnake;
    const Ref<Glue> glue = entity->gluedSnake().Glue;
    if (!partner || !canJoin(*partner)) return tapped->TryMovingForward(true);

    // Each other's company doesn't block them.
    bool isBlocked = false, isWayFree = true;
    // Each snake is checked once, with the other as its company. Anything ahead, even the partner,
    // makes the way not free, but only a lock, ice or something other than the partner blocks the
    // pair. If the tapped snake has just its partner ahead and the partner has nothing, isBlocked
    // and isWayFree are both false: they move, but the slime doesn't stretch.
    for (const auto& [snake, other] : {std::pair(tapped, partner), std::pair(partner, tapped)}) {
        RayHit ahead;
        const bool blocked = snake->CheckBlockedSnake(ahead);
        isWayFree &= !ahead;
        const bool isHeld = snake->SnakeEntity()->hasLockAttached() || snake->SnakeEntity()->isFrozenSnake();
        isBlocked |= isHeld || (blocked && !(ahead && SnakeController::of(*ahead.collider) == other.get()));
    }
    if (isBlocked) {
        // One snake that has moved forward before is enough to send both back; otherwise both
        // wiggle on the spot. Either way the two do the same.
        const bool hasMoved = tapped->MoveForwardCount() > 0 || partner->MoveForwardCount() > 0;
        for (const Ref<SnakeController>& snake : {tapped, partner}) {
            if (hasMoved)
                snake->MoveBack();
            else
                snake->WiggleWithoutMovingForward(0.4f);
        }
        return;
    }
    tapped->TryMovingForward(isWayFree);
    partner->TryMovingForward(isWayFree);
    if (isWayFree && glue) {
        glue->CreateStretchSound();
        glue->ShakeSlime(true);
    }
}

void GluedSnakeBumpedSystem::Execute(Entities snakes) {
    for (CoilvaneEntity& snake : snakes) {
        if (!snake.hasGluedSnake()) continue;
        const Ref<SnakeController> partner = snake.gluedSnake().GluedSnake;
        // Only a partner that is on its way forward needs stopping; one at rest, going back or off
        // the screen is left as it is.
        const CoilvaneEntity* entity = partner ? partner->SnakeEntity() : nullptr;
        if (!entity || entity->isSnakeOutOfScreen() || !partner->IsMoving() || partner->IsMovingBackward())
            continue;
        if (snake.gluedSnake().Glue) snake.gluedSnake().Glue->spit();
        if (partner->SnakeHead->Emoji) partner->SnakeHead->Emoji->MakeDisgusted();
        partner->stayHere();
    }
}

void GluedSnakeDeadSystem::Execute(Entities snakes) {
    for (CoilvaneEntity& snake : snakes) {
        if (!snake.hasGluedSnake()) continue;
        const Ref<SnakeController> partner = snake.gluedSnake().GluedSnake;
        const CoilvaneEntity* entity = partner ? partner->SnakeEntity() : nullptr;
        // The check for a dead partner ends the chain: when the partner's own death comes through
        // here, the snake it is glued to is dead already. The partner dies of the cause noted for
        // the lost level, so without one nothing happens.
        if (!entity || entity->isSnakeDead() || !game().hasSnakeDeadLost()) continue;
        partner->KillSnake(game().snakeDeadLost().Cause);
        if (snake.gluedSnake().Glue) snake.gluedSnake().Glue->KillTweens();
    }
}
