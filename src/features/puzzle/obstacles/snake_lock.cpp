/*
 * Builds a rope with its padlocks and keys, and undoes them as the keys leave. Setup shapes the
 * rope, pairs each padlock with a snake that carries its key, and then ties the listed snakes. The
 * links live on the snakes' entities: a key snake bears a lock reference with the padlock's index,
 * a tied snake a lock attachment. When a key snake starts to leave, the reactive system opens its
 * padlock, and the last one to open releases the rope.
 */
#include "features/puzzle/obstacles/snake_lock.h"

#include "ecs/contexts.h"
#include "features/puzzle/obstacles/obstacle_effects.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/shared/levels/level_service.h"

static const MaterialKey BaseColor = "_BaseColor", Alpha = "_Alpha";

// Shrinks the key within 0.2 seconds, after ending the tweens on its object that could work
// against it. The object itself stays until its padlock is destroyed.
void SnakeKey::vanish() {
    Tween::killAll(object());
    Tween::scale(*this, 0, 0.2f);
}

// --- a padlock ---

void LockAnimator::SetLockColor(std::size_t number) {
    const std::vector<Color>& palette = Configs::KeyLock->KeyLockPalette;
    if (palette.empty()) return;
    // A number past the end takes the first colour. With the six default colours, 5 gets the last
    // one, while 6 and 7 both get the first.
    color_ = palette[number < palette.size() ? number : 0];
    KeyMeshRenderer->ownMaterial().color(BaseColor, color_);
    LockBodyRenderer->ownMaterial().color(BaseColor, color_);
}

// Needs SetLockColor first, because the key is painted with the colour kept there. The key rides
// at the fraction that its positioner already has.
void LockAnimator::PlaceKey(SnakeKey& key, SnakeController& snake) {
    key_ = &key;
    key.Renderer->ownMaterial().color(BaseColor, color_);
    key.ride(snake, key.SplinePositioner->fraction());
    Tween::shakeAngles(key.Renderer, {0, 20, 0}, 0.9f, 2).yoyo();
}

void LockAnimator::ShakeLock() {
    // A shake still under way is brought to its end first, so that quick taps don't start a new
    // one from a tilted pose.
    shake_.complete();
    shake_ = Tween::shakeAngles(*this, {0, 30, 0}, 0.5f, 8);
}

void LockAnimator::OpenLock() {
    // Set before the animation starts, because SnakeLock::OpenLock asks all padlocks right after
    // this call whether the rope may go.
    isOpen_ = true;
    const float time = Configs::KeyLock->TweenDurationMultiplier, start = Configs::KeyLock->OpenLockDelay;
    shake_.complete();
    if (key_) key_->vanish();
    const Vector3 keyhole = LockKeyTransform->localPosition(), shackle = Shackle->localPosition();
    LockKeyTransform->active(true);
    LockKeyTransform->localPosition(keyhole + Up);
    // With the default 0.8 and a start of 0.25, the key slides in until 0.41 and turns until 0.73.
    // The shackle moves at 0.57 and swings at 0.81, and the padlock shrinks from 1.05 to 1.53.
    TweenSequence(this)
        .callAt(start, [] { playEventSound(Configs::KeyLock->OpenLockClip, 0.6f); })
        .insert(start, Tween::moveLocal(LockKeyTransform, keyhole, time * 0.2f))
        .insert(start + time * 0.2f, Tween::rotate(LockKeyTransform, {0, 90, 0}, time * 0.4f))
        .callAt(start + time * 0.4f,
                [this] {
                    if (OpenLockParticles) OpenLockParticles->play();
                })
        .insert(start + time * 0.4f, Tween::moveLocal(Shackle, shackle + Forward * 0.5f, time * 0.3f))
        .insert(start + time * 0.7f, Tween::rotate(Shackle, {0, 0, -150}, time * 0.3f))
        .insert(start + time, Tween::scale(*this, 0, time * 0.6f).ease(Ease::InBack));
}

void LockAnimator::whenDestroyed() {
    // The key was made under the parent of the rope, not under the padlock, so it wouldn't go by
    // itself.
    if (key_) key_->object().destroy();
}

// --- the rope ---

void SnakeLock::Setup(std::shared_ptr<SnakeLockConfig> config, const Snakes& snakes) {
    config_ = std::move(config);
    object().position(parsePoint(config_->Position));
    object().rotation(parseRotation(config_->Rotation));
    ResetComputer();

    // The first padlock is part of the rope's own object; further ones are made from the template.
    addPadlock(*object().getBelow<LockAnimator>(), config_->KeySnakeId, snakes);
    for (const ExtraLock& extra : config_->ExtraLocks) {
        LockAnimator& padlock =
            LockObject.instantiate(parsePoint(extra.Position), parseRotation(extra.Rotation), &object());
        addPadlock(padlock, extra.KeySnakeId, snakes);
    }
    for (SnakeController* snake : snakes) {
        const std::vector<std::int32_t>& held = config_->LockSnakesIds;
        // Tested after the padlocks are in, since addPadlock may have turned down every one of
        // them.
        if (!Locks.empty() && std::ranges::find(held, snake->ID) != held.end()) hold(*snake);
    }
    RopeRenderer->enabled(!LockedSnakes.empty());
    board().CreateEntity().AddSnakeLock(this);
}

void SnakeLock::ResetComputer() {
    Computer->kind(config_->SplineType.kind());
    SplineExtensions::SetPoints(*Computer, config_->GetPoints(), config_->Size, Spline::Space::Local);
    Computer->rebuild();
}

void SnakeLock::addPadlock(LockAnimator& padlock, std::int32_t keySnakeId, const Snakes& snakes) {
    SnakeController* snake = findSnake(snakes, keySnakeId);
    CoilvaneEntity* entity = snake ? snake->SnakeEntity() : nullptr;
    // A snake can bear one key at most, as its entity holds a single lock reference. A padlock
    // turned down here doesn't enter Locks, so it can't keep the rope closed.
    if (!entity || entity->hasLockReference()) {
        logError("SnakeLock", "Lock " + std::to_string(config_->ID) + " has a padlock without a key: snake " +
                                  std::to_string(keySnakeId) +
                                  (entity ? " has one already" : " isn't there"));
        return padlock.object().destroy();
    }
    // Colours go on from rope to rope, so that every key of a level tells where it belongs.
    padlock.SetLockColor(std::size_t(board().GetGroup(CoilvaneMatcher::LockReference()).count()));
    padlock.object().angles(Up * LevelService::GetIterationLevelCounterRotation());  // upright on the screen
    padlock.PlaceKey(SnakeKeyPrefab.instantiate(object().parent()), *snake);
    // The index is the place that the padlock takes in Locks on the next line, so the order
    // matters. The colour above was also chosen before this reference could be counted.
    entity->AddLockReference(this, std::int32_t(Locks.size()));
    Locks.emplace_back(&padlock);
}

void SnakeLock::hold(SnakeController& snake) {
    CoilvaneEntity* entity = snake.SnakeEntity();
    // A snake that two ropes claim stays with the first, and isn't listed in this one.
    if (!entity || entity->hasLockAttached())
        return logError("SnakeLock", snake.object().name() + " is held by another lock already");
    entity->AddLockAttached(this);
    LockedSnakes.emplace_back(&snake);
}

void SnakeLock::OpenLock(std::int32_t lockId) {
    LockAnimator& padlock = *Locks.at(std::size_t(lockId));
    // Opening twice does nothing, so release() runs just once, with the padlock that completes the
    // set.
    if (padlock.isOpen()) return;
    padlock.OpenLock();
    if (std::ranges::all_of(Locks, [](const Ref<LockAnimator>& each) { return each->isOpen(); })) release();
}

void SnakeLock::OpenAllLock() {
    for (std::size_t i = 0; i < Locks.size(); ++i) OpenLock(std::int32_t(i));
}

void SnakeLock::openIfAllHaveLeft() {
    const auto hasLeft = [](const Ref<SnakeController>& snake) {
        // A snake or entity that no longer exists counts as having left, otherwise the rope would
        // wait for it in vain.
        const CoilvaneEntity* entity = snake ? snake->SnakeEntity() : nullptr;
        return !entity || entity->isSnakeLeavingScreen() || entity->isSnakeOutOfScreen();
    };
    if (std::ranges::all_of(LockedSnakes, hasLeft)) OpenAllLock();
}

// The tied snakes can move at once, while the rope still fades.
void SnakeLock::release() {
    // The fade should touch this rope alone, so it asks for a material of its own before the tween
    // takes hold of it.
    RopeRenderer->ownMaterial();
    Tween::material(this, RopeRenderer->material(), Alpha, 0,
                    Configs::KeyLock->TweenDurationMultiplier * 0.4f)
        .delay(1);
    for (const Ref<SnakeController>& snake : LockedSnakes) {
        CoilvaneEntity* entity = snake ? snake->SnakeEntity() : nullptr;
        if (entity && entity->hasLockAttached()) entity->RemoveLockAttached();
    }
}

void SnakeLock::ShakeLockBodies() {
    for (const Ref<LockAnimator>& padlock : Locks) {
        if (!padlock->isOpen()) padlock->ShakeLock();
    }
}

std::vector<std::int32_t> SnakeLock::GetLockedSnakesIds() const {
    std::vector<std::int32_t> ids;
    for (const Ref<SnakeController>& snake : LockedSnakes) {
        // Snakes that are gone are skipped, so positions here needn't match those in LockedSnakes.
        // GetSnakesWithKey keeps −1 instead, and its positions are padlock numbers.
        if (snake) ids.push_back(snake->ID);
    }
    return ids;
}

std::vector<std::int32_t> SnakeLock::GetSnakesWithKey() const {
    std::vector<std::int32_t> ids;
    for (const Ref<LockAnimator>& padlock : Locks) ids.push_back(padlock->keySnakeId());
    return ids;
}

SnakeWithKeyFreedReactiveSystem::SnakeWithKeyFreedReactiveSystem()
    : ReactiveSystem(board(), {CoilvaneMatcher::SnakeLeavingScreen().Added()}) {}

void SnakeWithKeyFreedReactiveSystem::openLockOf(CoilvaneEntity& keySnake) {
    // Both values are copied out, because the component that holds them is removed before the
    // padlock opens.
    const auto [lock, padlock] =
        std::pair(keySnake.lockReference().SnakeLockReference, keySnake.lockReference().LockId);
    keySnake.RemoveLockReference();
    if (lock) lock->OpenLock(padlock);
}
