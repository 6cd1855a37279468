/*
 * Turns contact with the hand into marks on entities and shows what happens to the items
 * afterwards. Touched grabbables become Activated, while coins become Collected at once; carrying
 * is expressed by the Follow component, whose arrival and removal reach the armour as events. A
 * gem gets both marks and runs a routine that waits for the hand before it flies to the player.
 * Coins and one-shot effects play frames by counting down a cooldown each step.
 */
#include "features/meta/grabber/items.h"

#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "features/meta/grabber/grabber_rules.h"

namespace Grabber {

void GrabbableView::SetupEntity(GameEntity& entity) {
    GameElementView::SetupEntity(entity);
    entity.isGrabbable(true);
}

void GrabbableView::whenTouched(GameEntity& entity) { entity.isActivated(true); }

void GrabbableView::OnFollow(GameEntity&, const Ref<SceneObject>&) { enableColliders(false); }

void GrabbableView::OnFollowRemoved(GameEntity& entity) {
    constexpr float Seconds = 0.5f;
    // Without a recorded place there is nowhere to fly to, and an item that is followed again must
    // not be pulled away from its carrier.
    if (entity.hasFollow() || !entity.hasInitialTransform()) return;
    Tween::move(*this, entity.initialTransform().Position, Seconds);
    // Both tweens last equally long, so the end of this one serves for both. Colliders stay off
    // until then, and the entity is looked up afresh because the view may have been unlinked
    // meanwhile.
    Tween::rotate(*this, entity.initialTransform().Rotation.euler(), Seconds).whenCompleted([this] {
        enableColliders(true);
        if (GameEntity* item = LinkedEntity(); item && item->hasInitialTransform())
            item->RemoveInitialTransform();
    });
}

void GrabbableView::enableColliders(bool enabled) {
    for (const Ref<Collider2D>& collider : colliders_) collider->enabled(enabled);
}

void ArmoredPowerUpView::Link(Contexts& contexts, GameEntity& entity) {
    GrabbableView::Link(contexts, entity);
    entity.AddFollowListener(*this);
    entity.AddFollowRemovedListener(*this);
}

void ArmoredPowerUpView::SetupEntity(GameEntity& entity) {
    GrabbableView::SetupEntity(entity);
    entity.isArmoredHandPowerup(true);
}

void ArmoredPowerUpView::OnFollow(GameEntity& entity, const Ref<SceneObject>& target) {
    GrabbableView::OnFollow(entity, target);
    showAsWorn(true);
}

void ArmoredPowerUpView::OnFollowRemoved(GameEntity& entity) {
    GrabbableView::OnFollowRemoved(entity);
    // Asks the entity instead of passing false, so armour that already follows something again
    // keeps its gauntlet.
    showAsWorn(entity.hasFollow());
}

void ArmoredPowerUpView::showAsWorn(bool isWorn) {
    bubble_->active(!isWorn);
    gauntlet_->active(isWorn);
}

void KeyView::SetupEntity(GameEntity& entity) {
    GrabbableView::SetupEntity(entity);
    entity.AddKey(keyID_);
}

void TargetView::Link(Contexts& contexts, GameEntity& entity) {
    GrabbableView::Link(contexts, entity);
    entity.isTarget(true);
}

void TargetView::whenTouched(GameEntity& entity) {
    // Further contacts on the way home must not start a second routine.
    if (entity.isCollected()) return;
    entity.isActivated(true);
    entity.isCollected(true);
    start(RemoveWhenArrive());
}

Routine TargetView::RemoveWhenArrive() {
    co_await Wait::frame();  // the hand grabs nothing once it is on its way back
    // Set here but cleared outside this class; the loop below ends when that happens.
    game().isHandAnimating(true);
    while (game().isHandAnimating()) co_await Wait::frame();

    // The entity may have gone during the wait, so it is looked up only now.
    GameEntity* gem = LinkedEntity();
    if (!gem) co_return;
    gem->isTarget(false);
    collider_->enabled(false);
    // From here the routine moves the gem itself, so it stops following and loses its body before
    // any position is written.
    if (gem->hasFollow()) gem->RemoveFollow();
    rigidbody_->destroy();
    collectedShowAnim_->Play();

    const GameEntity* player = livingPlayer();
    if (!player || !player->hasView()) co_return;
    const Vector3 home = player->view().Value->object().position() + Up;
    while (true) {
        // Covers a share of what is left, so the gem slows as it nears: a frame of 0.05 seconds
        // closes a fifth of the distance, and one of 0.25 or more closes all of it. The loop has
        // no end of its own, and home isn't updated if the player moves.
        const float part = clamp01(Clock::delta() * 4);
        object().position(lerp(object().position(), home, part));
        object().rotation(slerp(object().rotation(), {}, part));
        co_await Wait::frame();
    }
}

void CoinView::Link(Contexts& contexts, GameEntity& entity) {
    GameElementView::Link(contexts, entity);
    showFrame(0);
}

void CoinView::SetupEntity(GameEntity& entity) {
    GameElementView::SetupEntity(entity);
    entity.AddCoin(1);
}

std::vector<std::string> CoinView::faults() const {
    // showFrame reads both lists with at(), and Link asks for frame 0 straight away, so an empty
    // list or a missing time would throw.
    if (!frames_.empty() && frames_.size() == frameTiming_.size()) return {};
    return {"a coin needs frames, and a time for each"};
}

void CoinView::whenTouched(GameEntity& entity) { entity.isCollected(true); }

void CoinView::eachStep() {
    animationCooldown_ -= Clock::delta();
    // Wraps after the last frame: with three frames, index 2 leads to 0.
    if (animationCooldown_ < 0) showFrame(frameIndex_ + 1 < frames_.size() ? frameIndex_ + 1 : 0);
}

void CoinView::showFrame(std::size_t index) {
    frameIndex_ = index;
    spriteRenderer_->sprite(frames_.at(index));
    animationCooldown_ = frameTiming_.at(index);
}

void FlipbookOneShotFx::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    object().position(entity.position3().Value);
    showFrame(0);
}

void FlipbookOneShotFx::eachStep() {
    currentCooldown_ -= Clock::delta();
    if (currentCooldown_ < 0) showFrame(frameIndex_ + 1);
}

void FlipbookOneShotFx::showFrame(std::size_t index) {
    // Running past the end is how the effect finishes; with no frames at all it closes during
    // Link.
    if (index >= frames_.size()) return Close();
    frameIndex_ = index;
    spriteRenderer_->sprite(frames_[index]);
    // At 20 frames a second each frame stays for 0.05 seconds.
    currentCooldown_ = 1 / framesPerSecond_;
}

}  // namespace Grabber
