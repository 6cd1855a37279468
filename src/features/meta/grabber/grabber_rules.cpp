/*
 * Decides what a touch leads to. TouchSystem picks the marked elements of one kind and passes them
 * to touch() with the living player, which changes the held item, marks things as destroyed or
 * opened, or sets HandAnimating. That flag is the shared switch: the figure answers it by pulling
 * the arm in, and some rules stay quiet until it is cleared. Coins, followers and laser beams have
 * systems of their own beside this path.
 */
#include "features/meta/grabber/grabber_rules.h"

#include "engine/physics/physics_2d.h"
#include "engine/render/camera.h"
#include "features/meta/grabber/figure.h"
#include "features/meta/grabber/grabber_data.h"
#include "framework/services/taptic_feedback_service.h"
#include "ui/views/effects.h"

namespace Grabber {

GameEntity& createLevelEntity() {
    GameEntity& entity = game().CreateEntity();
    entity.isCleanUpWithLevel(true);
    entity.isGrabberEntity(true);
    return entity;
}

GameEntity* livingPlayer() {
    for (GameEntity& player : game().GetEntities(GameMatcher::Player())) {
        // A player marked as destroyed may still be in the group, so it is passed over.
        if (!player.isDestroyed()) return &player;
    }
    return nullptr;
}

GameEntity* heldItem() {
    // The player stores only the item's id, so the entity is looked up at each call. Callers must
    // expect null.
    const GameEntity* player = livingPlayer();
    return player && player->hasActiveItem() ? GetEntityWithEntityId(game(), player->activeItem().Value)
                                             : nullptr;
}

static SceneObject& objectOf(const GameEntity& entity) { return entity.view().Value->object(); }

static bool isArmoured() {
    const GameEntity* item = heldItem();
    return item && item->isArmoredHandPowerup();
}

static void letGo(GameEntity& player) {
    // Follow goes first, because the item can be found only while the player still has ActiveItem.
    if (GameEntity* item = heldItem(); item && item->hasFollow()) item->RemoveFollow();
    if (player.hasActiveItem()) player.RemoveActiveItem();
}

TouchSystem::TouchSystem(Kind isOfKind, PullBack pullBack)
    : ReactiveSystem(game(), {GameMatcher::Activated().Added()}), isOfKind_(isOfKind), pullBack_(pullBack) {}

bool TouchSystem::Filter(GameEntity& element) {
    // The mark may have been taken back since the change was collected. A view is required because
    // some touches read the element's position.
    return element.isActivated() && element.hasView() && (element.*isOfKind_)();
}

void TouchSystem::Execute(Entities elements) {
    GameEntity* player = livingPlayer();
    // Checked once for the whole batch: if the first element starts a pull-back, the others
    // touched in the same frame still take effect.
    if (!player || (pullBack_ == PullBack::Protects && game().isHandAnimating())) return;
    for (GameEntity& element : elements) touch(element, *player);
}

void BombInteractionSystem::touch(GameEntity&, GameEntity& player) {
    // The hand is emptied before the flag is set, so the figure shows its hit face and the item
    // stays behind.
    letGo(player);
    game().isHandAnimating(true);
}

void BrickInteractionSystem::touch(GameEntity& brick, GameEntity&) {
    // Without armour the brick simply stays, and the hand isn't sent home.
    if (!isArmoured()) return;
    brick.isDestroyed(true);
    CreateEffect(game(), GrabberAddressableAssetsCatalog::current().fx_BrickDestroyRef.address(),
                 {.position = objectOf(brick).position() + Vector3{0, 0, -2}});
    TapticFeedbackService::Instance().Impact(ImpactFeedback::Heavy);
}

void GrabSystem::touch(GameEntity& item, GameEntity& player) {
    // Frees the slot for the new item; the old one stops following and stays where it is.
    letGo(player);
    player.AddActiveItem(item.entityId().Value);
    item.AddFollow(&objectOf(player).getBelow<GrabberHand>()->object());
    // Records where the item lay, before FollowSystem moves it to the hand.
    item.ReplaceInitialTransform(objectOf(item).position(), objectOf(item).rotation());
}

void MovingObstacleActivationSystem::touch(GameEntity&, GameEntity&) {
    // Unlike a bomb, this leaves the held item in the hand on the way home.
    if (!isArmoured()) game().isHandAnimating(true);
}

void LockActivationSystem::touch(GameEntity& lock, GameEntity& player) {
    GameEntity* key = heldItem();
    // A key with value 2 opens only locks with value 2; with another item or an empty hand nothing
    // happens. Locks also react during a pull-back.
    if (!key || !key->hasKey() || key->key().Value != lock.pathLock().Value) return;
    lock.isOpened(true);
    key->isDestroyed(true);
    player.RemoveActiveItem();
}

void EnemyActivationSystem::touch(GameEntity& skull, GameEntity&) {
    // Armour kills the skull and is kept; otherwise the hand goes home with what it holds.
    if (!isArmoured()) return game().isHandAnimating(true);
    TapticFeedbackService::Instance().Notification(NotificationFeedback::Success);
    skull.isKilled(true);
    skull.isDestroyed(true);
}

void KeyPickUpSystem::touch(GameEntity& key, GameEntity& player) {
    if (!player.hasActiveItem()) player.AddActiveItem(key.entityId().Value);
}

CoinPickUpSystem::CoinPickUpSystem()
    : ReactiveSystem(game(), {GameMatcher::AllOf(GameMatcher::Coin(), GameMatcher::Collected()).Added()}) {}

// Not a TouchSystem, so coins are also picked up while the arm pulls back, and no living player is
// needed.
void CoinPickUpSystem::Execute(Entities coins) {
    GrabberLevelData& data = GrabberLevelData::current();
    for (GameEntity& coin : coins) {
        const Vector3 place = objectOf(coin).position();
        data.CoinsCollected(data.CoinsCollected() + 1);
        coin.isDestroyed(true);

        GameEntity& flash = createLevelEntity();
        flash.AddPosition3(place);
        flash.AddAssetReference(GrabberAddressableAssetsCatalog::current().fx_CoinPickUpRef, true);
        const Vector2 onScreen = game().camera().Value->worldToScreen(place).xy();
        // Made without createLevelEntity, so it isn't marked to go with the level.
        game().CreateEntity().AddStartFlyingParticles({"Currency"}, onScreen, 1);
    }
}

FollowSystem::FollowSystem()
    : followers_(game().GetGroup(GameMatcher::AllOf(GameMatcher::Follow(), GameMatcher::View()))) {}

void FollowSystem::Execute() {
    for (const GameEntity& follower : followers_.GetEntities()) {
        const SceneObject* target = follower.follow().Target.get();
        // When the target is gone, the follower stays at its last place.
        if (!target || !follower.view().Value) continue;
        objectOf(follower).position(target->position());
        objectOf(follower).rotation(target->rotation());
    }
}

LaserSystem::LaserSystem()
    : lasers_(game().GetGroup(GameMatcher::AllOf(GameMatcher::Laser(), GameMatcher::Position3(),
                                                 GameMatcher::ForwardVector()))) {}

// Writes the beam's corners; the points that it doesn't need repeat its end. False when it meets the hand.
static bool trace(std::vector<Vector3>& points, Vector2 origin, Vector2 direction) {
    // Both vectors have length 1, so a beam straight against a surface gives a dot product of -1;
    // HeadOn leaves a little room for rounding.
    constexpr float Reach = 100, Clearance = 0.1f, HeadOn = -1 + 1e-6f;
    float remaining = Reach;
    points.front() = origin;
    // The size of the list limits the beam: 4 points allow at most 3 rays. It must hold at least
    // one point for the origin.
    for (auto point = points.begin() + 1; point != points.end(); ++point) {
        const Hit2D hit = Physics2D::castRay(origin, direction, remaining);
        // If the hand is met on the first ray, the points after the origin keep their earlier
        // values.
        if (hit && hit.collider->object().tag() == HandTag) return false;
        std::fill(point, points.end(), hit ? Vector3(hit.point) : point[-1] + direction * remaining);
        // All rays share one reach: after a hit 30 away, the next has 70 left.
        remaining -= hit.distance;
        if (!hit || dot(direction, hit.normal) <= HeadOn || remaining <= 0) break;
        // Starts a little off the surface, so the next ray doesn't hit it again at once.
        origin = hit.point + hit.normal * Clearance;
        direction = hit.normal;
    }
    return true;
}

void LaserSystem::Execute() {
    for (const GameEntity& laser : lasers_.GetEntities()) {
        if (!trace(*laser.laser().LaserTrajectory, laser.position3().Value.xy(),
                   laser.forwardVector().Value.xy()))
            return game().isHandAnimating(true);
    }
}

}  // namespace Grabber
