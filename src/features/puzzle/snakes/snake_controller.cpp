// What a snake is, and what a tap on it leads to.

#include "features/puzzle/snakes/snake_controller.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/base/format.h"
#include "engine/render/camera.h"
#include "engine/scene/delayed_call.h"
#include "features/economy/rewards/booster_service.h"
#include "features/puzzle/board/gameplay_factory.h"
#include "features/puzzle/board/layers.h"
#include "features/puzzle/board/level_container_view.h"
#include "features/puzzle/obstacles/golden_snake.h"
#include "features/puzzle/obstacles/snake_lock.h"
#include "features/puzzle/snakes/tube.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "features/shared/settings/haptics.h"
#include "features/shared/skins/skin_game_service.h"
#include "framework/audio/sound_api.h"

static constexpr float Gap = 2.5f;       // what stays free between a head and the snake ahead
static constexpr float Nearness = 0.1f;  // a way shorter than this isn't worth a move
static constexpr int MostTubes = 10;     // passed in one go

// Snakes in space have more room around them.
static constexpr float SpaceThickness = 1.25f;

// The way out is long enough for the body to follow the head off the screen.
static constexpr float BoardReach = 400, SpaceReach = 1200;

CoilvaneEntity* SnakeController::SnakeEntity() const {
    return GetEntityWithSnake(board(), const_cast<SnakeController*>(this));
}

SnakeController* SnakeController::of(const Collider& collider) {
    return collider.object().getAbove<SnakeController>();
}

// The first point speaks for the whole body. It is read in local space, and a path without points
// counts as size 1.
float SnakeController::pointSize() const {
    return computer->pointCount() > 0 ? computer->point(0, Spline::Space::Local).size : 1;
}

float SnakeController::headSize() const { return pointSize() * splineMesh->radius; }

// --- set-up and looks ---

void SnakeController::Setup(std::shared_ptr<::SnakeConfig> config) {
    // The kind comes first, because takeShape builds the path and measures its length for the
    // colliders.
    computer->kind(config->SplineType.kind());
    takeShape(std::move(config), "Snake");
}

void SnakeController::takeShape(std::shared_ptr<::SnakeConfig> config, const std::string& kind) {
    MovementConfig = Configs::Coilvane->SnakeMovementConfig;
    SnakeConfig = std::move(config);
    ID = SnakeConfig->ID;
    object().name(kind + " " + std::to_string(ID));
    isCoiled = SnakeConfig->IsCoiled;
    splineMesh->isSeenFromAbove = LevelService::CurrentLevelType() != LevelKind::Plexen3D;
    // Set before the points, since RebuildColliders scales each collider by this radius.
    if (!splineMesh->isSeenFromAbove) splineMesh->radius = SpaceThickness;
    SetPointsAndRebuild(SnakeConfig->GetPoints(), SnakeConfig->bodySize(), true);
    colorEnum = SnakeConfig->Color;
}

void SnakeController::SetPointsAndRebuild(const std::vector<Vector3>& points, float size,
                                          bool doRebuildColliders) {
    SplineExtensions::SetPoints(*computer, points, size);
    computer->rebuild();
    if (doRebuildColliders) RebuildColliders();
}

void SnakeController::RebuildColliders() {
    // Works once in a snake's life: a length that is already known means the colliders exist.
    // Later changes of the path have to move them instead, as ReviveSnake does.
    if (snakeLength_ > 0.01) return;
    snakeLength_ = computer->length();
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    const float distance = std::max(config.SnakeColliderDistance, 2.0f);
    const float height = distance * std::max(config.SnakeColliderSizeMultiplier, 0.5f);
    // The body is cut into pieces no longer than the distance, with a collider at both ends of
    // each. A length of 10 at a distance of 3 gives 4 pieces and 5 colliders, at 0, 0.25, 0.5,
    // 0.75 and 1. The first collider has to be there beforehand, as the others are copies of it.
    const int count = std::max(1, int(std::ceil(snakeLength_ / distance)));
    for (int i = 0; i <= count; ++i) {
        if (i > 0) colliders.emplace_back(&copyOf(*colliders[0], colliderContainer.get()));
        CapsuleCollider& collider = *colliders[std::size_t(i)];
        collider.object().name("Collider " + std::to_string(i));
        collider.object().localScale({pointSize() * splineMesh->radius, 1, 1});
        collider.height(height);
        auto* positioner = collider.get<SplinePositioner>();
        positioner->spline(computer.get());
        positioner->fraction(double(i) / count);
        positioners_.emplace_back(positioner);
    }
}

// An enforced skin is stored on the entity and wins over later calls that don't enforce one. So a
// snake turned golden stays golden when another skin is set the usual way.
void SnakeController::SetSkin(SkinEnum newSkinEnum, bool enforcedSkin) {
    CoilvaneEntity* entity = SnakeEntity();
    if (entity && enforcedSkin)
        entity->ReplaceSnakeEnforcedSkin(newSkinEnum);
    else if (entity && entity->hasSnakeEnforcedSkin())
        newSkinEnum = entity->snakeEnforcedSkin().Value;
    // Has to be set before isTreasure and SetupSkin are called, as both read it.
    EquippedSkin = newSkinEnum == SkinEnum::Undefined ? SkinEnum::Skin1A : newSkinEnum;
    if (isTreasure() && !sparkle_) {
        const TemplateOf<GoldenSnakeSparkler> prefab(
            AssetLibrary::load<Template>(Configs::Coilvane->GoldSparklePrefab));
        GoldenSnakeSparkler& sparkle = prefab.instantiate(&object());
        sparkle.Initialize(*computer, *splineMesh);
        sparkle_ = &sparkle.object();
    }
    SetupSkin(newSkinEnum);
    // Comes after SetupSkin, because the accessory hangs on the head and that call makes a new
    // one.
    SetAccessory(SkinGameService::GetSelectedAccessory());
    // Its colour alone would not tell the golden snake from the yellow and orange ones around it.
    if (entity && entity->isGoldenSnake()) showHalo(true);
}

void SnakeController::turnGolden() {
    // The mark comes first: SetSkin looks at it to decide on the sparkle and the halo.
    if (CoilvaneEntity* entity = SnakeEntity()) entity->isGoldenSnake(true);
    SetSkin(SkinEnum::SkinGold, true);
}

// The golden skin alone doesn't make a treasure. It takes a bonus level or a snake marked as
// golden as well.
bool SnakeController::isTreasure() const {
    const CoilvaneEntity* entity = SnakeEntity();
    return EquippedSkin == SkinEnum::SkinGold &&
           (LevelService::CurrentLevelType() == LevelKind::Bonus || (entity && entity->isGoldenSnake()));
}

// Dresses the snake in EquippedSkin, not in the argument. An unknown skin falls back to Skin1A,
// and if that is missing too, it throws.
void SnakeController::SetupSkin(SkinEnum) {
    std::shared_ptr<SnakeSkin> skin = SnakeSkinService::GetSnakeSkin(EquippedSkin);
    if (!skin) skin = SnakeSkinService::GetSnakeSkin(SkinEnum::Skin1A);
    if (!skin) throw std::runtime_error("There is no skin for snakes");
    // A skin with an imitation shows its true form only on a treasure.
    skin_ = skin->Imitation && !isTreasure() ? skin->Imitation : skin;

    // The old head is kept until the end, so that a move hint hanging on it can be moved to the
    // new head first. Destroyed earlier, it would take the hint along.
    const Ref<::SnakeHead> previous = SnakeHead;
    const auto& head = splineMesh->isSeenFromAbove ? skin_->Head : skin_->HeadInSpace;
    SnakeHead = head.instantiate(&object()).get<::SnakeHead>();
    SnakeHead->Positioner->spline(computer.get());
    SnakeHead->Positioner->place(1, splineMesh->clipFrom(), splineMesh->clipTo());
    SnakeHead->SetSize(headSize());
    SnakeHead->wear(skin_->Crest);
    splineMesh->body = skin_->Body;
    splineMesh->tail = skin_->Tail;
    splineMesh->rebuild();
    if (hint_) ShowMoveHint(*hint_);
    if (previous) previous->object().destroy();
    // Comes last, when both the new head and the rebuilt body are there to take the colour.
    RenderSnakeMaterial();
}

void SnakeController::RenderSnakeMaterial() {
    const std::shared_ptr<Material> material = skin_->materialFor(colorEnum);
    SnakeHead->Renderer->material(material);
    splineMesh->get<MeshView>()->material(material);
}

void SnakeController::SetColorMaterial(ColorEnum color) {
    colorEnum = color;
    RenderSnakeMaterial();
}

void SnakeController::SetAccessory(AccessoryEnum newAccessoryEnum) {
    // The old accessory goes in any case, so a snake in space, or a choice that the catalog
    // doesn't have, ends up with none.
    if (accessory_) accessory_->destroy();
    accessory_ = nullptr;
    const std::shared_ptr<AccessoryCatalog> catalog = Configs::Coilvane->AccessoryCatalog;
    if (!catalog || LevelService::CurrentLevelType() == LevelKind::Plexen3D) return;
    const auto found = std::ranges::find(catalog->Catalog, newAccessoryEnum, &Accessory::EnumValue);
    if (found != catalog->Catalog.end() && found->Prefab)
        accessory_ = &found->Prefab.instantiate(SnakeHead->HeadParent ? SnakeHead->HeadParent.get()
                                                                      : &HeadTransform());
}

void SnakeController::showHalo(bool isShown) {
    for (MeshView* part : drawnParts()) part->ownValues.set("_Halo", float(isShown));
}

std::array<MeshView*, 2> SnakeController::drawnParts() const {
    return {splineMesh->get<MeshView>(), SnakeHead->Renderer.get()};
}

// Gives the distance to the nearer of body and head, or nothing if the ray misses both.
std::optional<float> SnakeController::seenAlong(const Ray& ray) const {
    std::optional<float> nearest;
    for (MeshView* part : drawnParts()) {
        const std::optional<float> far = part->hitBy(ray);
        if (far && (!nearest || *far < *nearest)) nearest = far;
    }
    return nearest;
}

void SnakeController::SetVisible(bool value) { splineMesh->get<MeshView>()->enabled(value); }

// Hides body, head and sparkle and switches the colliders off. SetVisible alone covers just the
// body; ReviveSnake turns each of them on again.
void SnakeController::vanish() {
    SetVisible(false);
    SnakeHead->object().active(false);
    colliderContainer->active(false);
    if (sparkle_) sparkle_->active(false);
}

void SnakeController::ShowMoveHint(SceneObject& hint) {
    if (CoilvaneEntity* entity = SnakeEntity()) entity->isSnakeHintOn(true);
    hint.parent(&HeadTransform(), false);
    hint.rotation({});  // upright, wherever the head looks
    hint_ = &hint;
}

void SnakeController::hideMoveHint() {
    if (CoilvaneEntity* entity = SnakeEntity()) entity->isSnakeHintOn(false);
    if (hint_) hint_->destroy();
}

// --- probes ---

void SnakeController::ChangeLayers(Layer layer) {
    // All the snake's colliders must change together, because the probes choose by layer. One left
    // behind on the Snake layer would be found by the snake's own rays.
    object().layer(layer);
    colliderContainer->layer(layer);
    for (const Ref<CapsuleCollider>& collider : colliders) collider->object().layer(layer);
    headCollider->object().layer(layer);
    tailCollider->object().layer(layer);
}

// A board is flat to those who look ahead; only levels in space let them look up.
static Vector3 lookAlong(Vector3 before, Vector3 last) {
    if (!board().isPlexen3DEnabled()) before.y = last.y;
    return last - before;
}

Vector3 SnakeController::GetLookDirection() const {
    const std::size_t count = computer->pointCount();
    // A direction takes two points. With fewer the result is zero, and it isn't normalized in any
    // case.
    if (count < 2) return {};
    return lookAlong(computer->point(count - 2).position, computer->point(count - 1).position);
}

// Starts at the last point of the path, not at the drawn head. Once the points of a tube are
// appended, it therefore looks out from the tube's far end. The path must have at least one point.
Ray SnakeController::forwardRay() const {
    return {computer->point(computer->pointCount() - 1).position, normalized(GetLookDirection())};
}

SnakeController::Probe SnakeController::CheckForwardHit(std::uint32_t mask, float distance) const {
    const Ray ray = forwardRay();
    return {ray, PhysicsWorld::castRay(ray, mask, distance)};
}

std::size_t SnakeController::CheckForwardHits(std::uint32_t mask, Ray& ray, std::span<RayHit> hits) const {
    ray = forwardRay();
    return PhysicsWorld::castRay(ray, hits, mask);
}

// Asked while this snake is on a layer of its own, so that it doesn't find itself. In space nothing weighs
// on anything.
std::vector<SnakeController*> SnakeController::snakesOnTop() const {
    std::vector<SnakeController*> found;
    if (isCoiled || board().isPlexen3DEnabled()) return found;
    // Casts a ray upwards at each hundredth of the path within the visible part. Each ray reports
    // the nearest snake above it, and a snake hit by several rays is listed once.
    for (double at = splineMesh->clipFrom(); at < splineMesh->clipTo(); at += 0.01) {
        const RayHit hit = PhysicsWorld::castRay({computer->at(at).position, Up}, maskOf(Layer::Snake));
        SnakeController* snake = hit ? of(*hit.collider) : nullptr;
        if (snake && std::ranges::find(found, snake) == found.end()) found.push_back(snake);
    }
    return found;
}

bool SnakeController::CheckBlockedSnake(RayHit& snakeHit) {
    const Layer own = object().layer();
    ChangeLayers(Layer::MovingSnake);
    const bool isCovered = !snakesOnTop().empty();
    snakeHit = CheckForwardHit(maskOf(Layer::Snake)).hit;
    ChangeLayers(own);
    // A snake ahead at 2.55 leaves 0.05 after the gap, which is too little to move, so this one is
    // blocked. At 3 there would be 0.5 left, and it could still slide up to it.
    return isCovered || (snakeHit && snakeHit.distance - Gap <= Nearness);
}

// Answers whether a tap would take the snake off the board, without moving it. It borrows the
// moving layer for its probes and puts the old one back before it returns.
bool SnakeController::canLeave() {
    const CoilvaneEntity* entity = SnakeEntity();
    if (!entity || IsMoving() || entity->hasLockAttached() || entity->isFrozenSnake()) return false;
    const Layer own = object().layer();
    ChangeLayers(Layer::MovingSnake);
    const bool isFree = snakesOnTop().empty() && isWayFree();
    ChangeLayers(own);
    return isFree;
}

// Looks through tubes, as the snake would pass them.
bool SnakeController::isWayFree() const {
    Ray ray = forwardRay();
    for (int pass = 0; pass < MostTubes; ++pass) {
        const RayHit snake = PhysicsWorld::castRay(ray, maskOf(Layer::Snake));
        const RayHit tube = PhysicsWorld::castRay(ray, maskOf(Layer::Tube));
        // Whatever comes first decides: a snake in front of the tube blocks the way, one behind
        // the tube's mouth doesn't matter.
        if (snake && (!tube || snake.distance < tube.distance)) return false;
        if (!tube) return true;
        const auto* entry = tube.collider->object().getAbove<TubeEntry>();
        const std::vector<SplinePoint> points = entry->Tube->GetPoints(entry->IsReverse);
        const Vector3 end = points.back().position;
        // Goes on from the tube's far end, in the direction of its last two points.
        ray = {end, normalized(lookAlong(points.at(points.size() - 2).position, end))};
    }
    // Tubes that lead into each other could go on without end, so after ten the way counts as
    // closed.
    return false;
}

// --- a tap ---

// A level that was lost because the moves ran out takes no more of them. An adventure does, and so does a
// boss that still has time.
bool SnakeController::isRefused() const {
    // A level without a limit on moves counts as having one left, and so refuses nothing here.
    if (!game().isLevelFailed() || movesLeft().value_or(1) > 0) return false;
    const std::string kind = LevelService::CurrentLevelType();
    return kind == LevelKind::Normal || (kind != LevelKind::Adventure && secondsLeft().value_or(0) <= 0);
}

void SnakeController::countMove(CoilvaneEntity& entity) const {
    // A tap costs nothing on a snake that already slides or is unstoppable, nor while wings are
    // ready.
    if (entity.isSnakeMoving() || entity.isSnakeUnstoppable() || board().areSnakeWingsReady()) return;
    game().CreateEntity().isSnakeMoved(true);
    game().ReplaceMovesUsed((game().hasMovesUsed() ? game().movesUsed().Value : 0) + 1);
}

// Wings that are ready wait for a tap: they aren't for one that slides already, or that a rocket drives.
static bool getsWings(const CoilvaneEntity& snake) {
    return board().areSnakeWingsReady() && !snake.isSnakeMoving() && !snake.isSnakeUnstoppable();
}

void SnakeController::takeWings(CoilvaneEntity& entity) {
    // Once this is off, getsWings is false for later passes and taps, so one booster serves one
    // snake.
    board().areSnakeWingsReady(false);
    BoosterService::ConsumeBooster(BoosterType::Wings);
    Configs::Boosters->BoosterWingsPrefab.instantiate(&HeadTransform());
    entity.isSnakeUnstoppable(true);  // nothing harms it while it takes off
}

void SnakeController::TryMovingForward(bool doWiggle) {
    CoilvaneEntity* entity = SnakeEntity();
    if (!entity || isRefused()) return;
    Haptics::PlaySoft();
    // Counted before the outcome is known, so a tap on a tied or covered snake costs a move as
    // well.
    countMove(*entity);
    if (entity->isSnakeDead()) {
        entity->isSnakeDead(false);
        logDebug("Snakes", format("CLIP TO IS AT {0}", splineMesh->clipTo()));
        // A snake still marked dead isn't probed again. It slides back if nearly its whole length
        // is inside the clip, and otherwise carries on with its slide.
        if (splineMesh->clipTo() > 0.95)
            MoveBack();
        else
            movingForward_ = start(slideForward());
        return;
    }
    // Wings count here although they aren't taken yet; probeAhead takes them once it has found a
    // border ahead. Until then they merely let the snake past locks and covering snakes.
    const bool passesAll = entity->isSnakeUnstoppable() || getsWings(*entity);
    if (entity->hasLockAttached() && !passesAll) {
        WiggleWithoutMovingForward(1);
        if (entity->lockAttached().Value) entity->lockAttached().Value->ShakeLockBodies();
        return;
    }

    Haptics::PlaySoft();
    // Keeps the snake out of its own rays. Whoever ends the attempt without a way out, such as
    // struggleUnder or PerformAnotherSnakeHit, has to put it back on the Snake layer, or others
    // would look through it.
    ChangeLayers(Layer::MovingSnake);
    if (!passesAll) {
        if (const auto onTop = snakesOnTop(); !onTop.empty()) return struggleUnder(onTop);
    }
    hideMoveHint();
    probeAhead(doWiggle);
}

// A covered snake may always slide back to its place: elsewhere it may block the very snake that holds it
// down.
void SnakeController::struggleUnder(const std::vector<SnakeController*>& onTop) {
    ChangeLayers(Layer::Snake);
    // A count of 0 stands for a snake that is still in its first place; that one just wiggles, and
    // the snakes on top answer a moment later.
    if (moveForwardCount_ > 0) return MoveBack();
    WiggleWithoutMovingForward(1);
    for (SnakeController* other : onTop)
        callLater(other, 0.15f, [other] { other->WiggleWithoutMovingForward(1); });
}

// Looks ahead from the end of the path, again behind each tube that it passes.
void SnakeController::probeAhead(bool doWiggle) {
    CoilvaneEntity& entity = *SnakeEntity();
    // Remembered so that the tube points added below can be taken back if no pass finds a way.
    const std::size_t ownPoints = computer->pointCount();
    const std::int32_t ownCount = moveForwardCount_;
    const double ownLength = computer->length();
    for (int pass = 0; pass < MostTubes; ++pass) {
        // Measured again in each pass, since every tube makes the path longer. The difference from
        // the first length is what the tubes have added.
        length_ = computer->length();
        tubesLength_ = length_ - ownLength;
        pointsBeforeWay_ = computer->pointCount();
        auto [ray, snake] = CheckForwardHit(maskOf(Layer::Snake));
        RayHit tube = CheckForwardHit(maskOf(Layer::Tube)).hit;
        const RayHit border = CheckForwardHit(maskOf(Layer::Border)).hit;
        // An unstoppable snake ignores the others but still follows tubes.
        if (entity.isSnakeUnstoppable()) snake = {};
        const bool flies = getsWings(entity) && border;
        if (flies) {
            // The way is bent upwards: a level direction (1, 0, 0) becomes (1, 1.25, 0), a climb
            // of about 51 degrees. Snakes and tubes ahead then no longer count.
            ray.direction = normalized(ray.direction + Up * 1.25f);
            takeWings(entity);
            snake = tube = {};
        }
        way_ = ray;
        if (snake && (!tube || snake.distance < tube.distance))
            return PerformAnotherSnakeHit(ray, snake, Gap);
        if (tube) {
            PerformTubeEntry(tube);
            // The path now ends behind the tube, so the next pass probes from there.
            continue;
        }
        if (!border) break;
        return takeWayOut(ray, doWiggle);
    }
    logError(object().name(), "THIS SHOULD NEVER HAVE HAPPENED");
    // Neither a border nor a snake was found, or there were too many tubes. The path and the count
    // go back to what they were before the tap.
    computer->keepFirst(ownPoints);
    moveForwardCount_ = ownCount;
    isEnteringTube_ = false;
    ChangeLayers(Layer::Snake);
}

void SnakeController::takeWayOut(const Ray& ray, bool doWiggle) {
    const float reach = board().isPlexen3DEnabled() ? SpaceReach : BoardReach;
    // Grows with the body, so that long snakes get clear too. On a board a snake of length 20 gets
    // (400 + 20) * 2 = 840.
    const float travel = (reach + float(length_)) * 2;
    // This mark is what SnakeWithKeyFreedReactiveSystem waits for, so a padlock opens as its key
    // sets out, not when it is off the screen.
    SnakeEntity()->isSnakeLeavingScreen(true);
    PlaySnakeMoveSound();
    dropCoins();
    if (doWiggle)
        UpdateFinalPointWiggle(ray, travel);
    else
        UpdateFinalPointDirect(ray, travel);
    slideWhenRebuilt();
}

// Once in its life: a glued snake may be stopped on its way out and set out again.
void SnakeController::dropCoins() {
    if (std::exchange(hasDroppedCoins_, true)) return;
    // A treasure drops its bonus, but at most 10 coins; other snakes drop one.
    SnakeHead->PlayLeaveScreen(isTreasure() ? std::min(Configs::Coilvane->BonusCurrencyPerSnake, 10) : 1);
}

void SnakeController::PerformTubeEntry(const RayHit& tubeEntryHit) {
    const auto* entry = tubeEntryHit.collider->object().getAbove<TubeEntry>();
    const std::vector<SplinePoint> points = entry->Tube->GetPoints(entry->IsReverse);
    // The tube's points become part of the snake's own path, in the order in which it passes them.
    // Their number is added to the count, which tells later bumps that the snake has left its
    // place.
    for (const SplinePoint& point : points) computer->append(point);
    moveForwardCount_ += std::int32_t(points.size());
    isEnteringTube_ = true;
}

void SnakeController::PerformAnotherSnakeHit(const Ray& ray, const RayHit& anotherSnakeHit, float offset) {
    lastBumped_ = of(*anotherSnakeHit.collider);
    ChangeLayers(Layer::Snake);
    // The last slide ended with the head still in a tube, with another snake close to the exit. If
    // one is in the way again, this snake goes back.
    if (std::exchange(isInsideTube_, false)) return MoveBack();

    const float way = anotherSnakeHit.distance - offset;
    const bool isEnteringTube = std::exchange(isEnteringTube_, false);
    // Too close to move: a snake in its first place wiggles, one that has moved before goes back.
    // Behind a tube it enters all the same, since the tube itself is a way to go.
    if (way <= Nearness && !isEnteringTube) {
        if (moveForwardCount_ < 1) return WiggleWithoutMovingForward(0.4f);
        return MoveBack();
    }
    // A snake 1.5 behind the exit gives a way of −1, so the gap can't be kept. The path then grows
    // by just 0.01 past the tube, and the flag sends the snake back at its next bump.
    isInsideTube_ = way < 0;
    UpdateFinalPointDirect(ray, way > 0 ? way : 0.01f);
    slideWhenRebuilt();
}

void SnakeController::UpdateFinalPointDirect(const Ray& ray, float travelDistance) {
    computer->append({ray.at(travelDistance), pointSize()});
}

// Swings from side to side until it is out of sight, and then goes on far enough for the tail to follow.
void SnakeController::UpdateFinalPointWiggle(const Ray& ray, float travelDistance) {
    const float size = pointSize(), length = float(length_);
    const int count = MovementConfig.WiggleCount * 10;
    // The travel is shared out over ten points for each wiggle: 3 wiggles make 30 points, which at
    // a travel of 840 lie 28 apart. The lower bound of 1 avoids a division by zero.
    const Vector3 step = ray.direction * (travelDistance / float(std::max(count, 1)));
    const Vector3 left = Quaternion::euler({0, -90, 0}) * ray.direction * MovementConfig.WiggleSpread;
    const ViewCamera* camera = game().hasCamera() ? game().camera().Value.get() : nullptr;
    // The first point lies on the middle line, half a step ahead, so the body leaves straight
    // before the first swing.
    computer->append({ray.origin + step * 0.5f, size});
    for (int i = 1; i <= count; ++i) {
        // Odd points lie to the left, even ones to the right.
        const Vector3 point = ray.origin + step * float(i) + (i % 2 ? left : -left);
        computer->append({point, size});
        // The swings end at the first point out of the camera's sight. Without a camera that is
        // the first one.
        if (camera && IsVisible(*camera, point)) continue;
        // Two body lengths beyond that point leave the tail room to follow. In space with a
        // fade-out, what remains of that distance and another length and a half are added.
        float far = 2 * length;
        if (board().isPlexen3DEnabled() && board().hasFadeoutDistance()) {
            far += board().fadeoutDistance().Value - distance(point, computer->point(0).position) +
                   1.5f * length;
        }
        computer->append({point + ray.direction * far, size});
        break;
    }
    computer->append({ray.origin + Vector3(step.x, 0, step.z) * float(2 * MovementConfig.WiggleCount), size});
}

// --- death and revival ---

// A snake that dies on its way out is on the board again, and counts among those left.
void SnakeController::KillSnake(DeadCause deadCause) {
    // The slide is stopped first, so no routine moves the snake on after its death.
    StopSnake();
    SnakeHead->KillSnake();
    // The loss is recorded for the game even if the snake has no entity.
    game().ReplaceSnakeDeadLost(deadCause);
    if (CoilvaneEntity* entity = SnakeEntity()) {
        entity->isSnakeDead(true);
        entity->isSnakeLeavingScreen(false);
    }
}

void SnakeController::TrapSnake() {
    // The trap calls this a tenth of a second after it struck. Something else may have lost the
    // level by then, and the first cause stands.
    if (game().isLevelFailed()) return;
    KillSnake(DeadCause::Trap);
    SnakeHead->PlayTrapped();
}

void SnakeController::PropellerHitSnake() {
    if (game().isLevelFailed()) return;
    KillSnake(DeadCause::Propeller);
    SnakeHead->PlayBump();
}

void SnakeController::SpikeBallHitSnake() {
    if (game().isLevelFailed()) return;
    KillSnake(DeadCause::SpikeBall);
    static const MaterialKey fadeout = "_FadeoutEnabled";
    const std::shared_ptr<Material>& material = SnakeHead->Renderer->material();
    // RenderSnakeMaterial gives head and body the same material, so switching the fade-out off
    // here reaches both. A material without that setting is left alone.
    if (material && material->has(fadeout)) material->number(fadeout, 0);
    SnakeHead->PlayBump();
}

void SnakeController::StopSnake() {
    // Taken off before the routines stop; a rebuild that is still due could otherwise set the
    // snake sliding again.
    computer->rebuilt -= {this, &SnakeController::HandleSplineRebuiltForGoingForward};
    stop(movingForward_);
    stop(movingBackward_);
    movingForward_ = movingBackward_ = {};
    if (CoilvaneEntity* entity = SnakeEntity()) entity->isSnakeMoving(false);
}

// Puts the snake back to where the level first placed it, whatever state it was in. The path is
// restored last, after movement has stopped and the bones are cut loose, so that nothing bends it
// afterwards.
void SnakeController::ReviveSnake() {
    isEnteringTube_ = isInsideTube_ = false;
    moveForwardCount_ = 0;
    SnakeHead->ReviveSnake();
    StopSnake();
    if (CoilvaneEntity* entity = SnakeEntity()) {
        entity->isSnakeDead(false);
        entity->isSnakeLeavingScreen(false);
        entity->isSnakeOutOfScreen(false);
    }
    SetVisible(true);
    SnakeHead->object().active(true);
    // Both vanish and TransformToRagdoll switch the colliders off.
    colliderContainer->active(true);
    if (sparkle_) sparkle_->active(true);
    splineMesh->sizes.clear();
    ChangeLayers(Layer::Snake);
    // The list is emptied as it is taken, which lets TransformToRagdoll build new bones if the
    // snake is blown up again.
    for (const Ref<RagdollBone>& bone : std::exchange(RagdollBones, {})) {
        if (!bone) continue;
        bone->Computer = nullptr;  // it lives to the end of the frame, and would bend the path once more
        bone->object().destroy();
    }
    // The level's points count from a container that stands at the origin.
    SceneObject& container = *game().levelContainer().Value->Elements;
    container.position({});
    container.rotation({});
    splineMesh->clip(0, 1);
    // The colliders exist already, so they aren't built again but moved onto the restored path.
    SetPointsAndRebuild(SnakeConfig->GetPoints(), SnakeConfig->bodySize(), false);
    UpdateColliderPositions();
    // Only now may the container leave the origin again; moved earlier, it would shift the points
    // that were just set.
    GameplayFactory::ResetContainer(container);
    if (tailPoint) tailPoint->fraction(0);
    MovePositioners();
}

// --- sounds ---

static constexpr float Volume = 0.25f;

// A chosen sound skin is heard in the place of the usual effect, if there is one.
static void playSound(bool skinCounts, std::optional<SoundType> usual) {
    const std::shared_ptr<SoundSkinData> skin = SkinGameService::GetSelectedSoundSkinData();
    // A skin that is chosen but doesn't count for this sound leaves the usual effect in place.
    if (skin && skinCounts)
        SoundAPI::PlayAudio(skin->SoundClip, Volume);
    else if (usual)
        SoundAPI::PlaySfx(*usual, Volume);
}

static bool soundsLikeNoSnake() { return SkinGameService::GetSelectedSound() != SoundEnum::Snake; }

void SnakeController::PlaySnakeMoveSound() { playSound(true, SoundType::SnakeMove); }
void SnakeController::PlaySnakeHitSound() { playSound(soundsLikeNoSnake(), SoundType::SnakeHit); }
// There is no usual effect for a wiggle, so with the plain snake sound it stays silent.
void SnakeController::PlayWiggleSound() { playSound(soundsLikeNoSnake(), {}); }
